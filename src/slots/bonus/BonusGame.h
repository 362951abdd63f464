#pragma once

#include "runtime/display/TextField.h"
#include "runtime/motion/Motion.h"
#include "runtime/vector/Clip.h"
#include "slots/actions/Action.h"
#include "slots/bonus/BonusGames.h"
#include "slots/core/GameLoop.h"
#include "slots/core/GameState.h"
#include "slots/core/RemoteCall.h"
#include "slots/core/SlotsActor.h"
#include "slots/core/Tables.h"
#include "slots/room/BonusEvents.h"
#include "slots/room/FreeSpins.h"
#include "slots/room/MachineCalls.h"
#include "slots/room/RoomPurse.h"
#include "slots/settings/ConfigManager.h"
#include "slots/toolkit/AnimationsPool.h"
#include "slots/toolkit/Vistrel.h"

namespace zumo {

/// One bonus game: what the server knows of it, and what the room's settings say about its kind.
class BonusGameDataVO final : public Object {
public:
    BonusGameDataVO(std::string game, const Value& settings, Ref<BonusTrigger> trigger);

    const std::string
        game; ///< its name, by which a view that serves several tells them apart: ".bar.hilo.BonusGameHilo"
    const std::string id;
    const Value data;   ///< the game's own settings
    const Value assets; ///< its art
    const Ref<BonusTrigger> trigger;

    /// A picture or file of the game's art. Some games have theirs in a group of their own.
    std::string asset(std::string_view key) const {
        auto& own = assets["assets"][key];
        return text(own.isMissing() ? assets[key] : own);
    }
    bool isResumed() const { return !trigger->win; }
};

/// The screen of a bonus game, above the room. Hidden until its intro has closed.
class BonusGame : public VistrelSprite {
public:
    void init(Ref<BonusGameDataVO> vo);
    const BonusGameDataVO& vo() const { return *_vo; }

    /// Milliseconds that are left to play, in games against the clock.
    virtual void updateTimer(double) {}

private:
    Ref<BonusGameDataVO> _vo;
};

/// Runs a bonus game: intro, play, the end at the server, summary, close. A game derives from it and fills in the steps
/// below, in the order in which they run; what it leaves out is done as written here.
///
/// It closes exactly once, whatever happens: when a step throws or a call is lost, the player is told, and the game
/// waits at the server for his next visit.
class BonusGameMediator : public SlotsMediator<BonusGame> {
public:
    void onRegister() final;
    void onRemove() final;

protected:
    /// Builds the screen, from the settings in vo() and the server's record in initData().
    virtual void init() {}
    /// Shows an intro, or goes on at once.
    virtual void showIntro() { introPopupCallback(); }
    /// The screen comes up, and all that was loaded is there: play, until makeGameEndCall().
    virtual void onIntroComplete() = 0;
    /// What became of a move that was sent with makeGameStartCall().
    virtual void gameStartCallListener(const Value&) {}
    /// What the player has won: shows a summary, or goes on at once.
    virtual void gameEndCallListener(const Value&) { summaryPopupCallback(); }
    /// Whether its win was paid before: with the spin that led to it, say. Its end brings nothing more then.
    virtual bool isPaidBefore() const { return false; }
    /// Seconds until its summary leaves by itself, while spins follow one another; 0: it waits for him.
    virtual std::int64_t summaryStays() const { return whole(vo().assets["summary_popup_delay"]); }
    /// The game closes: takes back what it has put into the room.
    virtual void tidyUp() {}

    /// Hands over a picture that the settings name, when it has come. The game ends when it cannot be had.
    /// Play begins only when it is there.
    void loadPicture(const std::string& asset, std::function<void(const Ref<Texture>&)> take);
    void loadClip(const std::string& asset, std::function<void(const Ref<vec::Clip>&)> take);

    /// The same for whatever else has to come first: each expect() waits for its arrived().
    void expect() { ++_missing; }
    void arrived();
    /// Registers a rig of the settings under this name. Its pictures lie in the atlas that has `texture`, some in a
    /// folder there.
    void loadRig(const std::string& name, const std::string& asset, std::string_view texture,
                 const std::string& folder = "");

    /// A clip of the art that the settings name, with these figures written into it. introPopupCallback() follows.
    void showIntro(std::string_view part, Value figures);
    virtual void introPopupCallback();
    /// The same at the end. summaryPopupCallback() follows.
    void showSummary(std::string_view part, Value figures);
    virtual void summaryPopupCallback() { closeGame(_replay); }
    /// The same where the answer's total holds the spin that won the bonus as well: it is called so, with what the
    /// bonus alone has won beside it.
    void showTotal(std::string_view part, const Value& answer);
    static constexpr const char* withSpin = "TOTAL WIN";
    /// What the bonus alone has won, unless he has seen both counted in one.
    void showWin(std::string_view part, const Value& answer);

    /// Has them played in whatever way the room does that. onFreeSpinsOver() follows; the game ends early when they are
    /// cut off.
    void playFreeSpins(FreeSpinsVO spins);
    virtual void onFreeSpinsOver() { makeGameEndCall(); }

    /// One for each move that the server decides.
    void makeGameStartCall(Value gameStartData = nullptr);
    /// The same where the server only wants to hear of it: play goes on, whatever it answers.
    void tellGameStart(Value gameStartData = nullptr);
    /// Once, when play is over.
    void makeGameEndCall(Value gameEndData = Value::record({{"coins", ""}}));

    /// Play begins; with a time limit onTimeOver() follows at its end.
    void start(double milliseconds = 0);
    /// Play is over: the screen takes no more touches, the time stands.
    void endGame();
    virtual void onTimeOver() { makeGameEndCall(); }

    /// How it has ended at the server, as a message tells it.
    std::string outcome() const;
    /// The game cannot go on.
    void fail(std::string_view why);
    /// Nor can it when reels that play for it did not come to their end. Who leaves the room knows why.
    void fail(FlowEnd how, std::string_view why);
    /// Runs a part of the game that is called from elsewhere: nothing happens when the game is over, and an error ends
    /// it.
    void guard(const std::function<void()>& step);
    template<class C, class... A>
    Callback<A...> guarded(void (C::*method)(A...)) {
        return {this, [this, method](A... outcome) {
                    guard([&] { (static_cast<C*>(this)->*method)(static_cast<A>(outcome)...); });
                }};
    }
    /// Calls later, on the room's clock.
    void after(double seconds, std::function<void()> call);

    void playSound(const std::string& id, std::string key);
    /// A loop in place of the room's music.
    void playLoop(const std::string& id, std::string key, double volume = 0.8);
    void stopSound(std::string key);

    const BonusGameDataVO& vo() const { return view().vo(); }
    const Value& initData() const { return vo().trigger->initData; }

    Inject<SlotRoom> room;
    Inject<Clock> clock{"room"};

private:
    void timerListener(GameLoopEvent& event) final;
    void onAbort(ActionExecutionAbortEvent& event);
    Ref<AMFDataInRoomVO> record(std::string_view dataKey, Value data, double time) const;
    bool hasSeenTotal() const { return _freeSpins && _freeSpins->countSpinBefore(); }
    void callServer(const MachineCalls::Call& call, AMFCallVO::Answer answered);
    void onGameEnd(const ServerAnswer& answer);
    std::int64_t won() const;
    /// Gives him what he has won. Once, when he has seen it or the game closes, however that comes.
    void pay();
    void showPopup(const Class& popup, std::string_view part, std::string_view filler, Value figures,
                   Callback<> closed);
    void closeGame(const Value& replay = {});
    void begin();
    template<class Art>
    void load(const std::string& asset, std::function<void(const Ref<Art>&)> take);

    Inject<MachineCalls> _calls;
    Inject<BonusGames> _games;
    Inject<ConfigManager> _config;
    Inject<GameState> _gameState;
    Inject<GameLoop> _loop;
    Inject<RoomPurse> _purse;
    Ref<FreeSpins> _freeSpins; ///< once some have been played
    std::optional<ServerAnswer> _endAnswer;
    Value _replay;          ///< the server's record of the game that the player has bought after this one
    double _startTime = -1; ///< by the server's clock, in milliseconds; -1: not yet
    double _endTime = -1;
    double _maxTime = 0;
    int _missing = 0; ///< what is still to come before play begins
    bool _introduced = false, _begun = false;
    bool _ending = false; ///< the end call has been made
    bool _paid = false;
    bool _closed = false;
};

} // namespace zumo
