#pragma once

#include "slots/core/ScreenEvents.h"
#include "slots/core/SoundEvents.h"
#include "slots/operator/AdminPopups.h"
#include "slots/settings/ConfigManager.h"
#include "slots/shell/Popup.h"
#include "slots/store/PurchaseVO.h"
#include "slots/toolkit/MovieclipButton.h"

namespace zumo {

/// What the server says of one popup: its art, its texts, what its buttons do.
class PopupSalesAndMessagesParamVO final : public PopupParamVO {
public:
    explicit PopupSalesAndMessagesParamVO(Value record = {}) : record(std::move(record)) {}
    Value record;
    bool isForLobby = false; ///< nobody wants it any more when the player has gone into a machine
};

class PopupScreen;

/// A clip of the art and what a press of it does.
struct PopupButton {
    enum Place { main, besideMain, alone };
    vec::Clip* clip;
    Value action;
    Place place;
};

/// A popup of the operator's. All of them are this one: they differ in what the server says.
class PopupSalesAndMessages final : public PopupOf<PopupSalesAndMessagesParamVO> {
public:
    explicit PopupSalesAndMessages(Ref<PopupParamVO> param = {}) : PopupOf(std::move(param)) { isBlockable = true; }
    void interrupt() override;

    std::function<bool()> goBack; ///< for the back key; when it is false, that closes the popup
};

/// Fetches the popup's content and art, carries out what its buttons say, and tells the server.
class PopupSalesAndMessagesMediator final : public SlotsPopupMediator<PopupSalesAndMessages> {
public:
    const Value& record() const { return view().param().record; }
    using PopupMediator::art;
    using PopupMediator::write;
    /// The main one, and the others in their order, as far as the art has clips for them.
    std::vector<PopupButton> buttons() const;

    /// The clip as a button that acts until something has been chosen. Nothing when the art does not have it.
    Ref<MovieclipButton> button(std::string_view name, std::function<void()> pressed);
    void playSound(const std::string& id, std::string_view channel = "XmasCoinClick");

    /// The player has chosen: does it, tells the server with `misc` beside it, and closes with its answer.
    void choose(const Value& action, Value misc = Value::record());
    /// The same with another word for the server than the action's value.
    void answer(const Value& value, Value misc);
    /// He has changed his mind: the buttons act again.
    void reopen() { _hasChosen = false; }

    /// Tells the server, and goes on. `coins` are those that this brings.
    void report(const Value& value, Value misc, std::int64_t coins = 0, AMFCallVO::Answer answered = {});
    /// Coins that an answer told of. The player gets them however the popup closes.
    void reward(const ServerAnswer& answer, std::int64_t coins);
    /// The server has given them; whoever counts them hears of it.
    void addFreePlays(bool choosesNow = false);
    void allowBackKey(bool allowed) { view().isInterruptable = allowed; }
    /// For the analytics: what was won or begun.
    void track(const char* messageType, const Value& value);
    /// In a dialog of its own.
    void thank(const std::string& title, const std::string& message);
    void close() { view().close(); }
    /// The same by its cross.
    void leave();
    /// Follows this one, with what the server says of it then.
    void showAgain() { popups->showFromPopup(record()["popup_id"]); }

    template<class Screen>
    Ref<Screen> makeScreen() {
        return injector().template make<Screen>(*this);
    }

private:
    void open() override;
    void onContent(const Value& answer);
    void giveUp();
    void loadPopupArt();
    void onArt() override;
    void fillTexts();
    void startTimer();
    void bindActions();
    /// Who has friends to tell can do so. Who likes the game is shown its page.
    void bindSocialButtons();
    void share();
    void popupCloseListener() override;

    void onAnswer(const ServerAnswer& answer);
    void carryOut(const Value& action);
    void buy(const Value& pack);
    void onPurchased(PurchaseEvent& event);
    void onNotPurchased(PurchaseEvent& event);
    std::int64_t takeGifts();
    void wait(bool waiting);

    std::vector<Ref<PopupScreen>> _screens; ///< what there is to do in it beyond pressing a button
    bool _hasChosen = false;
    bool _giftsTaken = false;
    bool _isWaiting = false;
    Ref<PurchaseVO> _purchase; ///< under way, or made
    bool _isTimerPopup = false;
    std::function<std::int64_t()> _saleLeft; ///< seconds
    Value _chosen;
    std::vector<Ref<MovieclipButton>> _buttons;
    Inject<AdminPopups> popups;
    Inject<ConfigManager> config;
    Inject<SlotsPlayer> player;
    Inject<GameState> state;
};

} // namespace zumo
