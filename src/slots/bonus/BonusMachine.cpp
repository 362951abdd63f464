#include "slots/bonus/BonusMachine.h"

#include "slots/bonus/BonusConsole.h"
#include "slots/room/RoomInit.h"
#include "slots/room/RoomModel.h"
#include "slots/room/RoomView.h"
#include "slots/spin/SpinActions.h"

namespace zumo {

FreeSpinsVO::FreeSpinsVO(std::string bonusGameId, const Value& record)
    : bonusGameId(std::move(bonusGameId)),
      pendingId(text(record["pending_id"])),
      pending(static_cast<int>(whole(record["feature_pending_count"]))),
      earnings(whole(record["feature_earnings"])),
      multiplier(static_cast<int>(whole(record["multiplier"]))) {}

void BonusMachine::play(FreeSpinsVO spins, Callback<FlowEnd> ended) {
    _spins = std::move(spins);
    _ended = std::move(ended);
    listen(BonusFreeSpinWinEvent::UPDATE, &BonusMachine::updateFreeSpinCount);
    listen(ActionGetSpinData::SPIN_RESPONSE, &BonusMachine::onAnswer);
    createBonusMachine();
}

void BonusMachine::createBonusMachine() {
    auto& model = room->model();
    _machine = room->machines().add(model.getMainMachineModelClass(), room->machineSettings());
    model.bonusFreeSpinMachineId = _machine->id();
    auto call = make<AMFDataPowerupVO>();
    call->bonus_game_id = _spins.bonusGameId;
    call->pending_id = _spins.pendingId;
    auto load = [id = _machine->id(), call](ActionInitMachineState& action) {
        action.machineId = id;
        action.call = call;
    };
    flows->run(this, {.steps = ActionList().add<ActionInitMachineState>(load),
                      .ended = [this](FlowEnd end) { onBonusMachineCreationComplete(end); }});
}

void BonusMachine::onBonusMachineCreationComplete(FlowEnd end) {
    if (end != FlowEnd::completed) return _ended(end);
    _inPlace = true;
    // Bets made on the console while they last do not count for them.
    auto& own = *room->model().roomSpinVO->console;
    auto& spin = *_roomSpinVO;
    spin.bonusGameId = _spins.bonusGameId;
    spin.pendingId = _spins.pendingId;
    spin.isFreeSpin = true;
    spin.maxWinLineAnimationCount = 1;
    spin.console->currentBet = own.currentBet;
    spin.console->currentLines = spin.console->maxLines = own.currentLines;
    spin.console->totalBet = own.totalBet;
    spin.console->isAutoSpinActive = true;

    dispatch<ConsoleChangeEvent>(ConsoleEvent::CHANGE, make<BonusFreeSpinConsole>(_spins));
    dispatch<RoomBackgroundEvent>(RoomBackgroundEvent::CHANGE, RoomBackGroundVO{_spins.background, "bonus_room_title"});
    dispatch<MachineVisibilityEvent>(MachineVisibilityEvent::SET_VIEW_VISIBILITY, room->machines().mainMachineId(),
                                     false);
    if (_spins.prepare) _spins.prepare(dynamic_cast<SlotMainMachineModel&>(*_machine));
    if (_spins.pause == 0) return spinBonusMachine();
    clock->after(_spins.pause, this, [this] { spinBonusMachine(); });
}

void BonusMachine::spinBonusMachine() {
    dispatch<SlotMachinSpinEvent>(SlotMachinSpinEvent::SPIN, _machine->id(), _roomSpinVO, ActionSwaps(),
                                  Callback<FlowEnd>(this, &BonusMachine::onSpinEnded));
}

void BonusMachine::onSpinEnded(FlowEnd end) {
    const bool more = _spins.untilTold ? !_told : _spins.pending > 0;
    if (end == FlowEnd::completed && more) return spinBonusMachine();
    _ended(end);
}

void BonusMachine::tidyUp() {
    listeners().clear();
    clock->cancel(this);
    auto machine = std::exchange(_machine, nullptr);
    if (!machine || !room->isOpen()) return;
    dispatch<ActionExecutionAbortEvent>(ActionExecutionAbortEvent::ABORT, ActionAbortionReason::SPIN_CLICK,
                                        machine->id());
    if (std::exchange(_inPlace, false)) {
        dispatch<ConsoleEvent>(ConsoleEvent::REMOVE);
        dispatch<RoomBackgroundEvent>(RoomBackgroundEvent::REMOVE);
        dispatch<MachineVisibilityEvent>(MachineVisibilityEvent::SET_VIEW_VISIBILITY, room->machines().mainMachineId(),
                                         true);
    }
    dispatch<SlotMachineEvent>(SlotMachineEvent::REMOVE_ROOM_MACHINE, machine->id());
    room->machines().remove(machine->id());
    room->model().bonusFreeSpinMachineId = -1;
}

} // namespace zumo
