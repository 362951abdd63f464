#include "slots/spin/SpinCommand.h"

#include "slots/core/PlayerEvents.h"
#include "slots/core/RoomEvents.h"
#include "slots/room/RoomModel.h"
#include "slots/room/SpinEvents.h"

namespace zumo {

using Reason = ActionAbortionReason;

void SpinActionQueueExecuteCommand::execute() {
    auto& request = event<SlotMachinSpinEvent>();
    auto machine = room->isOpen() ? room->machines().get(request.machineId) : nullptr;
    if (!machine) return;
    if (auto strips = std::exchange(machine->newStrips, {}); present(strips)) {
        // Strips that cannot be shown leave the machine with those it has.
        log::guarded("SpinActionQueueExecuteCommand", [&] { machine->changeStrips(strips); });
        dispatch<SlotMachineEvent>(SlotMachineEvent::MODEL_UPDATED, machine->id());
    }

    expectAnswer();
    _end = FlowEnd::aborted; // unless it comes to an end of its own
    listen(ActionExecutionAbortEvent::ABORT, &SpinActionQueueExecuteCommand::onAbort);
    _spin = make<SpinVO>(machine->id(), request.settings);
    // Nobody leaves before the server has told what became of his stake.
    auto obeys = [spin = _spin](const ActionExecutionAbortEvent& abort) {
        return abort.reason == Reason::BACK_TO_LOBBY && present(spin->answer);
    };
    flows->run(this, {.steps = room->model().getSpinActionList(*_spin),
                      .data = _spin,
                      .obeys = obeys,
                      .ended = [this](FlowEnd end) { onReelsStand(end); }});
}

void SpinActionQueueExecuteCommand::onReelsStand(FlowEnd end) {
    if (end != FlowEnd::completed || _aborted) return finish(end);
    flows->run(this, {.steps = room->model().getSpinResultActionList(*_spin),
                      .data = _spin,
                      .obeys = [this](auto& abort) { return yieldsTo(abort); },
                      .ended = [this](FlowEnd end) { finish(end); }});
}

void SpinActionQueueExecuteCommand::onAbort(ActionExecutionAbortEvent& event) {
    if (yieldsTo(event)) _aborted = true;
}

bool SpinActionQueueExecuteCommand::yieldsTo(const ActionExecutionAbortEvent& abort) const {
    if (abort.reason == Reason::SPIN_CLICK) return abort.spins.get() == _spin->settings.get();
    return abort.reason != Reason::DEFAULT;
}

void SpinActionQueueExecuteCommand::finish(FlowEnd end) {
    _end = end == FlowEnd::completed && _aborted ? FlowEnd::aborted : end;
    // Whoever plays free spins gives the room back after them.
    // Nor is it a failure when it was called off.
    if (_end == FlowEnd::failed && (_spin->settings->isFreeSpin || _aborted))
        dispatch<SlotMachineEvent>(SlotMachineEvent::STOP_SPIN, _spin->machineId);
    else if (_end == FlowEnd::failed)
        dispatch<RoomFailureEvent>(RoomFailureEvent::FAILED, _spin->machineId);
    // Its machine has been taken from the player: no next spin will give him the room back.
    if (_end == FlowEnd::aborted && room->isOpen() && _spin->settings == room->model().roomSpinVO &&
        _spin->machineId != room->model().playedMachineId())
        spinEnd->unlock();
    auto machine = room->isOpen() ? room->machines().get(_spin->machineId) : nullptr;
    if (machine && present(_spin->answer)) {
        if (auto& map = _spin->answer["symbol_replace_map"]; present(map))
            machine->replaceSymbols(map);
        else
            machine->undoSymbolsReplace();
    }
    answerArrived();
}

void SpinActionQueueExecuteCommand::settleCoins() {
    if (_end == FlowEnd::completed || _spin->coinsUpdated) return;
    auto coins = _spin->win.coins ? _spin->win.coins : WinVO(_spin->answer).coins;
    auto& settings = *_spin->settings;
    if (coins)
        purse->set(_spin->call, *coins);
    else if (_end == FlowEnd::failed && !settings.isFreeSpin && !settings.isInventoryFreeSpin)
        purse->add(_spin->call, purse->price(*settings.console)); // it has cost nothing
}

void SpinActionQueueExecuteCommand::cleanUp() {
    if (_spin) settleCoins();
    event<SlotMachinSpinEvent>().ended(_aborted ? FlowEnd::aborted : _end); // what he has left cannot fail him
}

} // namespace zumo
