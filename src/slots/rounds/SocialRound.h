#pragma once

#include "runtime/core/Errand.h"
#include "slots/core/GameState.h"
#include "slots/player/TakenFreePlays.h"
#include "slots/popups/PopupManager.h"
#include "slots/room/GambleEvents.h"
#include "slots/room/LeaveRoom.h"
#include "slots/room/MachineSide.h"
#include "slots/room/RoomMusic.h"
#include "slots/room/SpinEvents.h"
#include "slots/rounds/SocialBonusModel.h"
#include "slots/server/SmartFoxConnector.h"
#include "slots/server/SocketEvents.h"
#include "slots/spin/SpinActions.h"

namespace zumo {

/// Leads the player through a round, from its announcement to its result. The socket server says what comes next, and
/// the game that is played understands it (RoundGame).
///
/// Whatever ends the round, the result's end, the way to the lobby or a lost line, ends it once.
class SocialRound final : public SlotsActor {
public:
    void postConstruct() override;

    /// He takes part, and the countdown has not begun.
    bool isLetIn() const { return _stage == Stage::letIn; }
    /// `popup` is the countdown's data.
    void countDown(std::int64_t secondsLeft, const Value& popup);
    void startPlay(std::int64_t seconds);
    /// So long goes on what goes on now. When the server has forgotten its end, the player is not kept any longer.
    void lasts(std::int64_t seconds);
    /// What he has won is his already; the result tells him. Takes what else is told there.
    void end(std::int64_t win, Value result);

private:
    void onRoom();
    void onMessage(SFSExtResponseEvent& message);
    void abandon();

    // The way in
    void onStarting(const Value& told);
    void answer();
    void onConfirmation(const Value& told);

    void onSpinAnswered(SpinAnsweredEvent& event);
    void onCoinsCounted(UpdateCoinsEvent& event);
    void report();

    void setInRound(bool isInRound);
    void endPlay(std::int64_t win);
    void reportEnd(std::int64_t win);
    void showResult(const Value& result);
    /// `stake`: of it, what he may put on a card.
    void finish(std::int64_t win, std::int64_t stake);
    void askForBalance();
    void takeAwayButtons();
    void withdrawGamble();
    void onRoomMusic(RoomSwitchEvent& event);
    void playRoundMusic();
    bool isStillCelebrated() const;
    /// And its result is not there yet.
    bool isUnderWay() const { return _stage != Stage::rest && _stage != Stage::over; }
    void playMusic(const std::string& sound, std::string_view key, double volume);
    void onLeaving(LeavingEvent& event);
    void onLineLost();
    void onRoomLeft();
    template<class Popup>
    void show(Value data, Callback<const std::string&> closed = {}, bool immediately = true);

    enum class Stage { rest, letIn, countdown, play, over }; ///< over: but for the result
    Stage _stage = Stage::rest;
    Value _announced; ///< who has triggered the round, until the player can answer
    Value _answered;  ///< the same, while he waits to be let in
    Value _spin;      ///< what the server wants to hear of the last one
    Ref<SpinVO> _last;
    bool _isGambling = false;
    bool _wasAutoSpin = false;
    std::int64_t _xpAtStart = 0;
    Ref<Timer> _limit;
    std::shared_ptr<const Errand> _awaited; ///< the server's next word, while the round lasts
    Inject<SocialBonusModel> _model;
    Inject<GameState> _state;
    Inject<SlotsPlayer> _player;
    Inject<TakenFreePlays> _freePlays;
    Inject<SlotRoom> _room;
    Inject<RoomMusic> _music;
    Inject<SpinEnd> _spinEnd;
    Inject<MachineSide> _side;
    Inject<PopupManager> _popups;
    Inject<SmartFoxConnector> _socket;
    Inject<Clock> _clock{"room"};
};

} // namespace zumo
