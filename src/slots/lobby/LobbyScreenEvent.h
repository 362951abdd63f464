#pragma once

#include "slots/core/GameEvent.h"

namespace zumo {

class LobbyScreenEvent final : public GameEvent {
public:
    /// Takes the player out of the lobby into a machine. Data: its id.
    static constexpr EventType LOBBY_ROOM_CLICK{"LobbyScreenEvent.lobbyRoomClick"};
    /// Shows another lobby. Data: its kind, as a text.
    static constexpr EventType CHANGE_LOBBY{"LobbyScreenEvent.changeLobby"};

    explicit LobbyScreenEvent(EventType type, Value data = {}, int sfsRoomId = -1)
        : GameEvent(type, std::move(data)), sfsRoomId(sfsRoomId) {}
    const int sfsRoomId; ///< the machine's room at the socket server; -1: any
};

/// The row of machines begins to move, or has come to rest.
class LobbySwipeEvent final : public GameEvent {
public:
    static constexpr EventType LOBBY_SWIPE{"LobbyScreenEvent.lobbySwipe"};

    LobbySwipeEvent(EventType type, bool on) : GameEvent(type), on(on) {}
    const bool on;
};

} // namespace zumo
