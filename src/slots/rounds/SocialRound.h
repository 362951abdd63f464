#pragma once

#include "slots/core/GameState.h"
#include "slots/core/RoomEvents.h"
#include "slots/popups/PopupManager.h"
#include "slots/room/GambleEvents.h"
#include "slots/room/LeaveRoom.h"
#include "slots/room/RoomMusic.h"
#include "slots/room/SpinEnd.h"
#include "slots/server/SmartFoxConnector.h"
#include "slots/server/SocketEvents.h"

namespace zumo {

/// The game that all players of a room play together now and then, as the room's settings have it.
struct SocialBonusDataVO {
    explicit SocialBonusDataVO(const Value& entry);
    std::string id;
    std::string className; ///< of its panels
    Value assetsConfig = Value::record();
};

/// Whether this room has rounds, and whether the player takes part in one.
class SocialBonusModel final : public SlotsActor {
public:
    void postConstruct() override { listen(SlotRoomEvent::ROOM_START_UI_INIT, &SocialBonusModel::onRoom); }

    std::optional<SocialBonusDataVO> data; ///< nothing where there are none
    bool isUserInSocialRound = false;

private:
    void onRoom();
    Inject<SlotRoom> _room;
};

/// Leads the player through a round, from its announcement to its result. The socket server says what comes next.
///
/// Whatever ends the round, the result's end, the way to the lobby or a lost line, ends it once.
class SocialRound final : public SlotsActor {
public:
    void postConstruct() override;

private:
    void onMessage(SFSExtResponseEvent& message);

    // The way in
    void onStarting(const Value& told);
    void answer();
    void onConfirmation(const Value& told);

    // The race
    void onRoundBeginTimer(const Value& told);
    void onGamePlayStarts(const Value& told);
    void onGamePlayTimer(const Value& told);
    void onTeamScore(const Value& told);
    void onTeamTopPlayers(const Value& told);
    void onUserWinnings(const Value& told);

    void setInRound(bool isInRound);
    void finish(std::int64_t win);
    void onLeaving(LeavingEvent& event);
    void onLineLost();
    void onRoomLeft();
    template<class Popup>
    void show(Value data, Callback<const std::string&> closed = {}, bool immediately = true);

    Value _announced;      ///< who has triggered the round, until the player can answer
    Value _answered;       ///< the same, while he waits to be let in
    bool _hasSpun = false; ///< in this room
    bool _isCountingDown = false;
    bool _isGambling = false;
    Inject<SocialBonusModel> _model;
    Inject<GameState> _state;
    Inject<SlotsPlayer> _player;
    Inject<SlotRoom> _room;
    Inject<RoomMusic> _music;
    Inject<SpinEnd> _spinEnd;
    Inject<PopupManager> _popups;
    Inject<SmartFoxConnector> _socket;
};

} // namespace zumo
