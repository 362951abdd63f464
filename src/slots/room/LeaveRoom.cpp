#include "slots/room/LeaveRoom.h"

#include "slots/analytics/AnalyticsEvents.h"
#include "slots/core/RoomEvents.h"
#include "slots/core/ScreenEvents.h"
#include "slots/room/RoomCalls.h"

namespace zumo {

void SaveMachineStateCommand::execute() {
    auto machine = room->isOpen() ? room->machines().main() : nullptr;
    if (!machine || machine->getVO()->reels.empty()) return;
    auto call = make<AMFDataMachineSpin>();
    call->send_immediate = true;
    call->room_id = room->id();
    call->machine_id = machine->serverId;
    for (int stop : machine->stopPositions()) call->stops.push(stop);
    dispatch<AMFCallEvent>(ApplicationEvent::MAKE_AMF_CALL, make<AMFCallVO>("Game.saveMachineState", call));
}

void RoomToLobbyCommand::execute() {
    dispatch(SaveMachineStateCommand::SAVE_MACHINE_STATE);
    dispatch<VerticaAnalyticsEvent>(VerticaAnalyticsEvent::ROOM_LEAVE, Value::record({{"machine_id", room->id()}}));
    dispatch<RoomEvent>(RoomEvent::REMOVE);
    dispatch<GameUIEvent>(GameUIEvent::LEAVE_ROOM, Value::record({{"roomID", room->id()}}));
    dispatch<GameUIEvent>(GameUIEvent::SHOW_LOBBY);
}

} // namespace zumo
