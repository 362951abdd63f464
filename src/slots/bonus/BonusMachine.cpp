/*
 * Plays free spins on a second machine: adds and loads it, swaps console and background, shows it,
 * then starts the loop after an optional pause. Two flags record how far this has come, so that
 * tidyUp() takes back only what was put in place.
 */
#include "slots/bonus/BonusMachine.h"

#include "slots/bonus/BonusConsole.h"
#include "slots/room/RoomModel.h"
#include "slots/room/RoomView.h"

namespace zumo {

void BonusMachine::play(FreeSpinsVO spins, Callback<FlowEnd> ended) {
    _spins = std::move(spins);
    _ended = std::move(ended);
    createBonusMachine();
}

void BonusMachine::createBonusMachine() {
    auto& model = room->model();
    model.beginFreeSpins(machine->add(model.getMainMachineModelClass()).id());
    // Set before loading starts, so that tidyUp() also removes a machine that failed to load or is
    // still loading.
    _isThere = true;
    machine->load(_spins.bonusGameId, _spins.record, {this, &BonusMachine::onBonusMachineCreationComplete});
}

void BonusMachine::onBonusMachineCreationComplete(FlowEnd end) {
    if (end != FlowEnd::completed) return _ended(end);
    _inPlace = true;
    machine->settings().console->isAutoSpinActive = true;
    dispatch<ConsoleChangeEvent>(ConsoleEvent::CHANGE, make<BonusFreeSpinConsole>(_spins));
    if (!_spins.background.empty())
        dispatch<RoomBackgroundEvent>(RoomBackgroundEvent::CHANGE,
                                      RoomBackGroundVO{_spins.background, "bonus_room_title"});
    machine->show();
    if (_spins.prepare) _spins.prepare(dynamic_cast<SlotMainMachineModel&>(machine->model()));
    if (_spins.pause == 0) return spinBonusMachine();
    clock->after(_spins.pause, this, [this] { spinBonusMachine(); });
}

void BonusMachine::spinBonusMachine() {
    loop->play(machine->model().id(), Ref<RoomSpinVO>(&machine->settings()), _spins, _ended);
}

void BonusMachine::tidyUp() {
    // The pause may still be running, and its call would spin a machine that is gone. A second
    // tidyUp() finds the flag cleared and stops here.
    clock->cancel(this);
    if (!std::exchange(_isThere, false) || !room->isOpen()) return;
    machine->remove();
    room->model().endFreeSpins();
    if (!std::exchange(_inPlace, false)) return;
    dispatch<ConsoleEvent>(ConsoleEvent::REMOVE);
    if (!_spins.background.empty()) dispatch<RoomBackgroundEvent>(RoomBackgroundEvent::REMOVE);
}

} // namespace zumo
