/*
 * Sends off the reels' stand and the report first and removes the room afterwards, because the
 * save needs the room still open.
 */
#include "slots/room/LeaveRoom.h"

#include "slots/analytics/AnalyticsEvents.h"
#include "slots/core/RoomEvents.h"
#include "slots/core/ScreenEvents.h"

namespace zumo {

void SaveMachineStateCommand::execute() {
    auto machine = room->isOpen() ? room->machines().main() : nullptr;
    // A machine without reels has no stops, so nothing is sent.
    if (!machine || machine->getVO()->reels.empty()) return;
    if (auto call = calls->save(*machine)) calls->send(*call);
}

void RoomToLobbyCommand::execute() {
    dispatch(SaveMachineStateCommand::SAVE_MACHINE_STATE);
    dispatch<VerticaAnalyticsEvent>(VerticaAnalyticsEvent::ROOM_LEAVE, Value::record({{"machine_id", room->id()}}));
    dispatch<RoomEvent>(RoomEvent::REMOVE);
    dispatch<GameUIEvent>(GameUIEvent::LEAVE_ROOM, room->id());
    dispatch<GameUIEvent>(GameUIEvent::SHOW_LOBBY);
}

} // namespace zumo
