#pragma once

#include "slots/core/GameEvent.h"

namespace zumo {

class LobbyScreenEvent final : public GameEvent {
public:
    /// Takes the player into a machine. Data: its id.
    static constexpr EventType LOBBY_ROOM_CLICK{"LobbyScreenEvent.lobbyRoomClick"};
    /// Shows another lobby. Data: its kind, as a text.
    static constexpr EventType CHANGE_LOBBY{"LobbyScreenEvent.changeLobby"};

    using GameEvent::GameEvent;
};

/// The row of machines begins to move, or has come to rest.
class LobbySwipeEvent final : public GameEvent {
public:
    static constexpr EventType LOBBY_SWIPE{"LobbyScreenEvent.lobbySwipe"};

    LobbySwipeEvent(EventType type, bool on) : GameEvent(type), on(on) {}
    const bool on;
};

} // namespace zumo
