#pragma once

#include "slots/core/SlotsCommand.h"
#include "slots/room/SlotRoom.h"

namespace zumo {

/// Tells the server where the reels of the main machine stand, so that the next visit finds them there.
class SaveMachineStateCommand final : public SlotsCommand {
public:
    static constexpr EventType SAVE_MACHINE_STATE{"SlotsMachineEvent.save_machine_state"};

private:
    void execute() override;
    Inject<SlotRoom> room;
};

/// Takes the player from the room to the lobby.
class RoomToLobbyCommand final : public SlotsCommand {
    void execute() override;
    Inject<SlotRoom> room;
};

} // namespace zumo
