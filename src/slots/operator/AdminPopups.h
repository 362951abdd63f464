#pragma once

#include "slots/core/GameState.h"
#include "slots/core/RemoteCall.h"
#include "slots/core/SlotsPlayer.h"
#include "slots/core/StartupParams.h"
#include "slots/popups/PopupManager.h"
#include "slots/promotions/SalesAndMessagesEvent.h"
#include "slots/room/BonusEvents.h"
#include "slots/room/SpinEnd.h"
#include "slots/spin/SpinActions.h"
#include "slots/tournament/SlotTournament.h"

namespace zumo {

/// Parameters of calls about one popup, or about the popups of a moment.
class AMFDataAdminPopupVO final : public AMFDataVO {
public:
    std::string event, popup_id;
    void fields(Fields& f) override {
        AMFDataVO::fields(f);
        f("event", event)("popup_id", popup_id);
    }
};

/// The popups that the operator has for this player now. The server chooses them; here they wait for their moment, and
/// leave when they have been shown as often as it wants.
class AdminPopups final : public SlotsActor {
public:
    void postConstruct() override;

    /// Puts records in the place of those with their ids, or adds them.
    void insertAdminpopup(const Value& records);
    /// The record of this id, or a missing one.
    Value getAdminPopupDataByPopupId(const Value& id) const;
    /// Shows one at once, whatever its conditions: another popup leads to it.
    void showFromPopup(const Value& id);
    /// Shows the game's page in the social network. Who has no account there is asked whether he wants one.
    void like();
    /// Until the sale in it is over; 0 when it is, or when there is none.
    static std::int64_t saleSecondsLeft(const Value& record);
    /// A popup has closed. `saleLeft`: seconds for which its sale goes on.
    void popupClosed(const Value& record, bool isTimerPopup, std::int64_t saleLeft);
    /// Popups also come with the answers to spins. The first that has some is the last that is asked, until this.
    void expectNews() { _hasNews = false; }

private:
    void onConnect(const std::string& button);
    void onLoad(AdminPopupEvent& event);
    void onAnswer(const std::string& from, const Value& answer);
    /// `isNew`: it has just come; otherwise the old one stays.
    void onList(const std::string& from, bool isNew);
    /// The moments of a spin wait for its end: nobody reads over reels that turn, and what they ask of the player's
    /// coins is asked of those that he has then.
    void onCheck(CheckAdminPopupEvent& event);
    void onSpinAnswered(SpinAnsweredEvent& event);
    void onBonusGameEnd(BonusGameCloseEvent& event);
    void showNews(const Value& popups);
    void check(const CheckAdminPopupEvent& event);
    void dropEndedSales();
    bool isForLater(std::string_view trigger) const;
    bool isAllowed(const Value& record) const;
    void show(const Value& record, bool immediately, bool isForLobby = false);

    using Records = std::vector<Value>;
    const Records& records() const { return _player->adminPopupData.items(); }
    void keep(Records records);
    void remove(const Value& id, bool force);
    void showLobbyButtons();

    bool _hasNews = false;
    Records _events;                  ///< that have a button in the lobby
    std::multiset<std::string> _open; ///< popups that are shown, or wait for their turn
    Inject<PopupManager> _popups;
    Inject<SpinEnd> _spinEnd;
    Inject<SlotsPlayer> _player;
    Inject<GameState> _state;
    Inject<SlotTournament> _tournament;
    Inject<StartupParams> _parameters;
    Inject<ZumoGameEnvironment> _environment;
};

} // namespace zumo
