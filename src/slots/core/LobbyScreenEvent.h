#pragma once

#include "slots/core/GameEvent.h"

namespace zumo {

class LobbyScreenEvent final : public GameEvent {
public:
    /// Takes the player out of the lobby into a machine. Data: its id.
    static constexpr EventType LOBBY_ROOM_CLICK{"LobbyScreenEvent.lobbyRoomClick"};
    /// Shows another lobby. Data: its kind, as a text.
    static constexpr EventType CHANGE_LOBBY{"LobbyScreenEvent.changeLobby"};

    /// Shows what is behind one tile of a lobby, as a lobby of its own in its place. Data: its entry of the settings.
    static constexpr EventType SHOW_TOURNAMENT_ROOM_LOBBY{"LobbyScreenEvent.showTournamentRoomLobby"};
    /// And back again.
    static constexpr EventType BACK_TO_TOURNAMENT_MODE_LOBBY{"LobbyScreenEvent.backToTournamentModeLobby"};

    /// The player picks a machine for his free plays. Data: how many he takes with him; 0: none.
    static constexpr EventType FREE_GAME_COUNT_SELECTION{"LobbyScreenEvent.freeGameCountSelection"};

    /// The operator's buttons beside the lobbies' own. Data: whether there is one, whether it can be pressed.
    static constexpr EventType SALE_BUTTON_SHOW{"LobbyScreenEvent.saleButtonShow"};
    static constexpr EventType SALE_BUTTON_ENABLE{"LobbyScreenEvent.saleButtonEnable"};
    static constexpr EventType LOBBY_MORE_GAMES_SHOW{"LobbyScreenEvent.lobbyMoreGamesShow"};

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
