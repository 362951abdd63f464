/*
 * Runs an additional machine in the open room through events and flows that carry its id and its
 * own _settings. add() must come first, since load(), show() and spin() use _model; load()
 * prepares the state, and spin() hands its callback on with the event. remove() undoes this in
 * reverse and may be called again.
 */
#include "slots/room/SecondMachine.h"

#include "slots/room/RoomInit.h"
#include "slots/room/RoomModel.h"
#include "slots/room/SpinEvents.h"

namespace zumo {

SlotMachineModel& SecondMachine::add(const Class& model, Place place) {
    _model = room->machines().add(model, room->machineSettings());
    _place = std::move(place);
    return *_model;
}

void SecondMachine::load(const std::string& bonusGameId, const Value& record, Callback<FlowEnd> loaded) {
    // The settings take the bonus game's bet before loadCall() builds the server call from them.
    _settings->playFree(bonusGameId, record, *room->model().roomSpinVO->console);
    load(loadCall(*_settings), std::move(loaded));
}

void SecondMachine::load(Ref<AMFDataInRoomVO> call, Callback<FlowEnd> loaded) {
    // Id, call and place are copied, so the step does not depend on _model, which remove() may
    // have emptied by then.
    auto load = [id = _model->id(), call, place = _place](ActionInitMachineState& action) {
        action.machineId = id;
        action.call = call;
        action.place = place;
    };
    flows->run(this, {.steps = ActionList().add<ActionInitMachineState>(load), .ended = std::move(loaded)});
}

void SecondMachine::show(bool instead) {
    _isShown = instead;
    auto set = MachineVisibilityEvent::SET_VIEW_VISIBILITY;
    dispatch<MachineVisibilityEvent>(set, room->model().playedMachineId(), !instead);
    dispatch<MachineVisibilityEvent>(set, _model->id(), instead);
}

void SecondMachine::spin(Callback<FlowEnd> ended) {
    dispatch<SlotMachinSpinEvent>(SlotMachinSpinEvent::SPIN, _model->id(), _settings, std::move(ended));
}

void SecondMachine::remove() {
    // Emptying _model first makes a repeated remove() return at once, while the local reference
    // keeps the machine alive for its id below.
    auto machine = std::exchange(_model, nullptr);
    if (!machine || !room->isOpen()) return;
    // _settings is the object that spin() sent, which tells this machine's flow from that of the
    // console.
    dispatch<ActionExecutionAbortEvent>(ActionExecutionAbortEvent::ABORT, ActionAbortionReason::SPIN_CLICK, _settings);
    if (std::exchange(_isShown, false))
        dispatch<MachineVisibilityEvent>(MachineVisibilityEvent::SET_VIEW_VISIBILITY, room->model().playedMachineId(),
                                         true);
    dispatch<SlotMachineEvent>(SlotMachineEvent::REMOVE_ROOM_MACHINE, machine->id());
    room->machines().remove(machine->id());
}

} // namespace zumo
