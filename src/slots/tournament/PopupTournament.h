#pragma once

#include "slots/buddy/BuddySpriteList.h"
#include "slots/core/SlotsPlayer.h"
#include "slots/player/TakenFreePlays.h"
#include "slots/room/SlotRoom.h"
#include "slots/settings/ConfigManager.h"
#include "slots/shell/GameUI.h"
#include "slots/shell/Popup.h"
#include "slots/tournament/SlotTournament.h"

namespace zumo {

class PopupTournamentParamVO final : public PopupParamVO {
public:
    using PopupParamVO::PopupParamVO;
    /// What he wanted to go on with is over.
    Callback<> resumeBlocked;
};

/// The windows around contests.
class PopupTournamentBase : public PopupOf<PopupTournamentParamVO> {
public:
    /// The back key does what the close button does.
    static constexpr EventType BACK{"PopupTournament.back"};
    using PopupOf::PopupOf;
    void interrupt() override { dispatchNativeEvent(BACK); }
};

/// What it costs, how it is played, what can be won. Data: the room's entry of the settings.
class PopupTournamentRule final : public PopupTournamentBase {
public:
    using PopupTournamentBase::PopupTournamentBase;
};
/// It is over for him. Data: {roomID, score, rank, prize, goes_on}, the last for who has played all his credits while
/// others play. His place and his prize are there when the server has told them.
class PopupTournamentEnd final : public PopupTournamentBase {
public:
    using PopupTournamentBase::PopupTournamentBase;
};
/// What came of it. Data: a row of the player's history.
class PopupTournamentResult final : public PopupTournamentBase {
public:
    using PopupTournamentBase::PopupTournamentBase;
};
/// How contests work.
class PopupTournamentHelp final : public PopupTournamentBase {
public:
    using PopupTournamentBase::PopupTournamentBase;
};

class PopupTournamentMediator : public SlotsPopupMediator<PopupTournamentBase> {
protected:
    void open() override;
    void onArt() override;
    /// The part of the art that is shown.
    virtual std::string part() const = 0;
    virtual void fill() {}
    virtual void leave() { view().close(); }

    /// A button whose looks are numbered.
    Ref<MovieclipButton> button(const char* name, std::function<void()> pressed) const;
    const Value& data() const { return view().param().data(); }
    void playSound(const char* id, const char* key);
    void showPlayer();
    void showRoom(const Value& settings);
    /// Leads to the rules of this room.
    void playAgain(const Value& roomId);

    Inject<ConfigManager> config;
    Inject<SlotsPlayer> player;
    Inject<SlotRoom> room;

private:
    Inject<BuddyLoadAsset> pictures;
    Ref<ImageHolderVO> _face, _roomIcon;
};

/// Takes the player into a contest: he leaves the machine where he is, pays, joins, and enters the other. One thing at
/// a time.
class PopupTournamentRuleMediator final : public PopupTournamentMediator {
    using Step = void (PopupTournamentRuleMediator::*)();

    void open() override;
    std::string part() const override { return "tournamentRules"; }
    void fill() override;
    void leave() override;
    void popupCloseListener() override;
    void showPrizes();
    /// In the place of the "$" that the art has there.
    void insert(const char* field, const char* setting) const;
    void setBusy(bool busy);
    void press(Step action);

    bool leavesFirst(Step next);
    void onLeft(GameUIEvent& lobby);
    void onStays();
    Step endLeaving();
    void showLobby();

    void play();
    void showLowCoins();
    void join();
    void onJoined(const Value& answer);
    void resume();
    void onResumed(const Value& answer);
    void onFailed();
    void sayUnavailable();
    void enterRoom();
    void backToLobbyRoom();
    /// In its machine, where his last contest was over before he came to read.
    bool canPlayAgain() const {
        return _wasOver && tournament->isTournamentCompleted() && room->id() == text(data()["id"]);
    }

    Value _pending; ///< what he could go on with, or null
    std::int64_t _paid = 0;
    CallPlace _payment;
    bool _wasOver = false, _isBusy = false, _isIn = false;
    Step _next = nullptr;      ///< when he has left the machine
    bool _isAtTheDoor = false; ///< of the lobby, which is not shown yet
    Ref<MovieclipButton> _play, _resume;
    Ref<BuddySpriteList> _prizes;
    Inject<SlotTournament> tournament;
    Inject<SmartFoxConnector> socket;
    Inject<BuddyLoadAsset> faces;
    Inject<TakenFreePlays> freePlays;
    Inject<GameState> state;
    Inject<GameUI> gameUI;
    Inject<Clock> clock;
};

class PopupTournamentEndMediator final : public PopupTournamentMediator {
    std::string part() const override { return "tournamentEnd"; }
    void fill() override;
    void popupCloseListener() override;

    bool _playsAgain = false;
    Ref<MovieclipButton> _again;
};

class PopupTournamentResultMediator final : public PopupTournamentMediator {
    std::string part() const override { return "tournamentResult"; }
    void fill() override;
    void share();

    Ref<MovieclipButton> _again, _share;
};

class PopupTournamentHelpMediator final : public PopupTournamentMediator {
    void open() override;
    std::string part() const override { return "tournament_help"; }
};

} // namespace zumo
