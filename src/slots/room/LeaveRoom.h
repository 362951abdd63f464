#pragma once

#include "slots/core/SlotsCommand.h"
#include "slots/room/MachineCalls.h"

namespace zumo {

/// Tells the server where the reels of the main machine stand, so that the next visit finds them there.
class SaveMachineStateCommand final : public SlotsCommand {
public:
    static constexpr EventType SAVE_MACHINE_STATE{"SlotsMachineEvent.save_machine_state"};

private:
    void execute() override;
    Inject<SlotRoom> room;
    Inject<MachineCalls> calls;
};

/// The player wants to leave the room by himself. Who has a question to him holds the event, which nobody hears after
/// that, and answers it later: true when he leaves, false when he stays.
///
///     _answer = event.hold();
class LeavingEvent final : public GameEvent {
public:
    static constexpr EventType LEAVING{"LeavingEvent.leaving"};
    /// Carries no LeavingEvent: he has been asked, and stays.
    static constexpr EventType STAYS{"LeavingEvent.stays"};

    explicit LeavingEvent(Callback<bool> answer) : GameEvent(LEAVING), _answer(std::move(answer)) {}
    Callback<bool> hold() {
        _isHeld = true;
        stopImmediatePropagation();
        return _answer;
    }
    bool isHeld() const { return _isHeld; }

private:
    const Callback<bool> _answer;
    bool _isHeld = false;
};

/// Takes the player from the room to the lobby.
class RoomToLobbyCommand final : public SlotsCommand {
    void execute() override;
    Inject<SlotRoom> room;
};

} // namespace zumo
