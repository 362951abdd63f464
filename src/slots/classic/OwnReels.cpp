/*
 * Plays free spins on the room's own reels and puts the room back afterwards. Control passes from
 * play through a timed load to onLoaded, which shows the strip of numbers and, after a pause,
 * starts the loop of spins. What is changed on the way is remembered in members, so that tidyUp
 * can undo just as much as was done. The action at the end reloads the machine once a bonus is
 * over.
 */
#include "slots/classic/OwnReels.h"

#include "slots/bonus/BonusConsole.h"
#include "slots/classic/ClassicRooms.h"
#include "slots/room/RoomInit.h"
#include "slots/room/RoomModel.h"
#include "slots/room/RoomView.h"

namespace zumo {

namespace {
Value stripsOf(const SlotMachineModel& machine) {
    auto strips = Value::list();
    for (auto& reel : machine.getVO()->reels) {
        auto& strip = strips.push(Value::list());
        for (auto& symbol : reel->strip) strip.push(symbol->original->id);
    }
    return strips;
}
} // namespace

void OwnReels::play(FreeSpinsVO spins, Callback<FlowEnd> ended) {
    _spins = std::move(spins);
    _ended = std::move(ended);
    // The settings must be switched to free spins before load(), which makes its call from them.
    _settings->playFree(_spins.bonusGameId, _spins.record, *room->model().roomSpinVO->console);
    _settings->console->isAutoSpinActive = true; // of several winning lines one is enough
    auto& line = classicRoomOf(*room);
    dispatch(freeSpins::BEGIN);
    dispatch<ConsoleSlideEvent>(ConsoleEvent::SLIDE, true, line.consoleLeaves);
    clock->after(line.stripComes, this, &OwnReels::load);
}

void OwnReels::load() {
    // At once, so that the game can change them before the first spin.
    auto load = [call = loadCall(*_settings)](ActionReloadMachine& step) {
        step.call = call;
        step.changesAtOnce = true;
    };
    auto machine = room->machines().main();
    // Kept before the reload brings the strips of the free spins; tidyUp gives them back.
    _usualStrips = stripsOf(*machine);
    room->model().beginFreeSpins(machine->id());
    flows->run(this,
               {.steps = ActionList().add<ActionReloadMachine>(load), .ended = [this](FlowEnd end) { onLoaded(end); }});
}

void OwnReels::onLoaded(FlowEnd end) {
    // A load that did not complete ends the whole game with the same outcome, before any strip is
    // shown.
    if (end != FlowEnd::completed) return _ended(end);
    if (_spins.prepare) _spins.prepare(*room->machines().main());
    showStrip();
    clock->after(_spins.pause, this, &OwnReels::spin);
}

void OwnReels::showStrip() {
    auto& line = classicRoomOf(*room);
    auto numbers = _spins;
    numbers.countsAhead = true;
    numbers.gainsCountUp = line.cascades;
    // A common strip without a total takes it from the server's record.
    if (line.strip == FreeSpinStrip::common && numbers.total == 0)
        numbers.total = static_cast<int>(whole(_spins.record["feature_total_count"]));
    // Zero wherever there is no multiplier to show: a 3 stays in a multiplier strip, a 1 becomes
    // 0.
    if (line.strip != FreeSpinStrip::multiplier || numbers.multiplier == 1) numbers.multiplier = 0;
    // Multiplier and meter strips start from what was won already.
    if (countSpinBefore()) numbers.wonBefore = whole(_spins.record["current_win"]);
    _isStripThere = true;
    if (line.hidesSocialBar) dispatch(freeSpins::START);
    dispatch<ConsoleChangeEvent>(ConsoleEvent::CHANGE, make<BonusFreeSpinConsole>(numbers));
    if (_spins.background.empty()) return;
    _hasBackground = true;
    dispatch<RoomBackgroundEvent>(RoomBackgroundEvent::CHANGE,
                                  RoomBackGroundVO{_spins.background, "bonus_room_title", _spins.picture});
}

bool OwnReels::countSpinBefore() const {
    const auto strip = classicRoomOf(*room).strip;
    return strip == FreeSpinStrip::multiplier || strip == FreeSpinStrip::meter;
}

void OwnReels::spin() { loop->play(room->machines().mainMachineId(), _settings, _spins, _ended); }

void OwnReels::tidyUp() {
    // A load or spin that still waits for its time must not start after the end.
    clock->cancel(this);
    // Once the room is closed there is nothing left to put back.
    if (!room->isOpen()) return;
    // The reels may be those of the spin that won them: that one is not meant.
    dispatch<ActionExecutionAbortEvent>(ActionExecutionAbortEvent::ABORT, ActionAbortionReason::SPIN_CLICK, _settings);
    room->model().endFreeSpins();
    // Empty if the game ended before load(); then the machine has kept its strips. The exchange
    // also keeps a second call from setting them again.
    if (auto strips = std::exchange(_usualStrips, {}); present(strips)) {
        // What lies on the reels stays until they turn again.
        auto machine = room->machines().main();
        machine->newStrips = strips;
        // Rooms with tiles of their own for free spins cannot wait for the next spin, so the
        // strips change now and the view is told.
        if (room->model().changesTiles) {
            machine->changeStrips(strips);
            dispatch<SlotMachineEvent>(SlotMachineEvent::MODEL_UPDATED, machine->id());
        }
    }
    // Set only by showStrip, so a game that ended while loading removes no strip.
    if (std::exchange(_isStripThere, false)) {
        dispatch<ConsoleEvent>(ConsoleEvent::REMOVE);
        dispatch(freeSpins::COMPLETE);
    }
    if (std::exchange(_hasBackground, false)) dispatch<RoomBackgroundEvent>(RoomBackgroundEvent::REMOVE);
    dispatch<ConsoleSlideEvent>(ConsoleEvent::SLIDE, false, 0.4);
    dispatch(freeSpins::END);
}

void ActionReloadAfterBonus::execute() {
    auto call = make<AMFDataPowerupVO>();
    call->is_freespin = "0";
    call->canUpdateChallenge = false; // the game's end has told that
    _owed->take();                    // those that were are played, or told again
    // Listens before the reload is run, so that its state cannot arrive unheard.
    listen(SlotMachineEvent::STATE_LOADED, &ActionReloadAfterBonus::onLoaded);
    run(ActionList().add<ActionReloadMachine>([call](auto& step) { step.call = call; }),
        [this](FlowEnd) { actionCompleted(); });
}

} // namespace zumo
