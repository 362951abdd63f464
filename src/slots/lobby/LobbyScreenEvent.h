#pragma once

#include "slots/core/GameEvent.h"

namespace zumo {

class LobbyScreenEvent final : public GameEvent {
public:
    /// Takes the player into a machine. Data: its id.
    static constexpr EventType LOBBY_ROOM_CLICK{"LobbyScreenEvent.lobbyRoomClick"};

    using GameEvent::GameEvent;
};

} // namespace zumo
