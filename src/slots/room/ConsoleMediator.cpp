/*
 * Turns clicks on the console into bets, spins, gambles and popups, and turns the room's events
 * back into texts and button states. Clicks come in through onButton(). What they do to the bet
 * ends in setBet(), which writes into the room's ConsoleVO, and spinReel() takes its stake from
 * there. After a spin onSpinOver() either starts the next one or unlocks the console. Each win,
 * from the reels or from the cards, goes through showWin(), so the ConsoleVO and the counter hold
 * the same number.
 */
#include "slots/room/ConsoleMediator.h"

#include "slots/actions/Flows.h"
#include "slots/analytics/AnalyticsEvents.h"
#include "slots/core/Formats.h"
#include "slots/core/Plaque.h"
#include "slots/core/PlayerEvents.h"
#include "slots/core/RoomEvents.h"
#include "slots/core/SoundEvents.h"
#include "slots/promotions/SalesAndMessagesEvent.h"
#include "slots/room/Paytable.h"
#include "slots/room/RoomActions.h"
#include "slots/shell/Layout.h"
#include "slots/store/StoreEvents.h"

namespace zumo {

namespace {
/// What the operators call the buttons that they count.
constexpr const char* countedClicks[Console::buttonCount] = {
    "Reduce bet", "Increase bet", "Max bet button", "Gamble button", nullptr, nullptr, "Pays help", nullptr};
} // namespace

// The view is built before the rest, because the win counter and showBets() both need its texts.
void ConsoleMediator::onRegister() {
    dispatch<RoomLoadEvent>(RoomLoadEvent::ROOM_LOADING_STAGE, RoomLoadEvent::consoleReady);
    // The second argument is true for any text in the parameter, even for "false"; only an empty
    // one turns it off.
    view().init([this](std::string_view name) { return room->pictures(name); }, !room->getParam("isAutoSpin").empty());
    _win->init(view(), view().text(Console::win));
    showBets();
    listenToView(ConsoleButtonEvent::CONSOLE_CLICK, &ConsoleMediator::onButton);
    listen(ConsoleEvent::INITIALIZE, &ConsoleMediator::onInitialize);
    listen(ConsoleEvent::CHANGE_BET_DENOMINATION, &ConsoleMediator::onNewBets);
    listen(ConsoleEvent::DISABLE_AUTO_SPIN, &ConsoleMediator::onDisableAutoSpin);
    listen(UpdateCoinsEvent::UPDATE_COINS, &ConsoleMediator::onWin);
    listen(GambleEvent::ALLOW_GAMBLE, &ConsoleMediator::onGambleOffer);
    listen(GambleMessageEvent::GAMBLE_MESSAGES, &ConsoleMediator::onGambleTurn);
    listen(FreePlaysEvent::UPDATE, &ConsoleMediator::onFreePlays);
    listen(SpinEvent::TRIGGER_AUTO_SPIN, &ConsoleMediator::onSpinOver);
    listen(SlotMachineEvent::SPIN_ANIMATION_COMPLETE, &ConsoleMediator::onReelsStand);
}

void ConsoleMediator::onButton(ConsoleButtonEvent& event) {
    // The button serves as index, so it must be below buttonCount; a null entry means that the
    // button is not counted. The end of a hold is left out, so that a hold counts once, at its
    // beginning.
    if (auto* label = countedClicks[event.button]; label && event.press != ConsoleButtonEvent::holdEnds)
        dispatch<VerticaForPopupsEvent>(VerticaForPopupsEvent::POPUP_CLICKED, label);
    switch (event.button) {
    // The old win is cleared before anyone asks whether the player can pay, so it is gone even
    // when the spin is refused.
    case Console::spin: showWin(0); return spinReel();
    case Console::autoSpin:
        if (view().activated()) unlock();
        return;
    case Console::betMinus:
    case Console::betPlus: return repeatSteps(event.button, event.press);
    // With no denominations the subtraction wraps round to a huge index, but setBet() returns
    // before it uses it.
    case Console::maxBet: playRoomSound("bet_up"); return setBet(console().denominations.size() - 1);
    case Console::spinStop:
        dispatch<SlotMachineEvent>(SlotMachineEvent::FORCE_STOP, room->machines().mainMachineId());
        return;
    case Console::help:
        dispatch<RoomEvent>(RoomEvent::PAYSHELP_CLICK_SOUND);
        dispatch<PopupRequest<PopupPaytable>>(PopupCreateEvent::CREATE);
        return;
    case Console::gamble:
        // The state changes before the event goes out, so listeners already find the console
        // playing. What they get is the trigger that onGambleOffer() kept last.
        view().setGamble(Console::Gamble::playing);
        dispatch<GambleEvent>(GambleEvent::CLICK, _gambleTriggerVO);
        return;
    default: return;
    }
}

void ConsoleMediator::onInitialize() {
    auto& bets = console().denominations;
    // A list that is already there goes first. The player's bets only fill an empty one, and since
    // `bets` is a reference they stay in the ConsoleVO for later steps.
    if (bets.empty()) bets = player->vo().bets;
    setBet(console().defaultBetPerLineIndex);
}

// The bet stays; only what lies above it is new.
void ConsoleMediator::onNewBets() { showBets(); }

// An index beyond the end means the highest bet: with 5 denominations, 9 becomes 4. A bet of 20 on
// 25 lines then makes a total of 500. Without denominations the bet and the texts stay as they
// were.
void ConsoleMediator::setBet(std::size_t index) {
    auto& vo = console();
    if (vo.denominations.empty()) return;
    _betIndex = std::min(index, vo.denominations.size() - 1);
    vo.currentBet = vo.denominations[_betIndex];
    vo.totalBet = vo.currentBet * vo.currentLines;
    showBets();
}

// Reads nothing but the ConsoleVO, so whoever changes bets there has to call this afterwards. The
// max bet state compares amounts, not indexes.
void ConsoleMediator::showBets() {
    auto& vo = console();
    view().setText(Console::lines, fmt::to_string(vo.currentLines));
    view().setText(Console::bet, formatUint(vo.currentBet));
    view().setText(Console::totalBet, formatUint(vo.totalBet));
    view().setMaxBetUsed(vo.currentBet == vo.maxBet());
}

/// Their bet stands in the place of the player's own, which comes back after them.
void ConsoleMediator::onFreePlays(FreePlaysEvent& event) {
    auto bet = whole(event.data());
    // The player's own bet was never overwritten: below only the two texts change, not currentBet
    // and totalBet. That is why showBets() is enough to bring it back.
    if (bet == 0) return showBets();
    view().setText(Console::bet, formatUint(bet));
    view().setText(Console::totalBet, formatUint(bet * console().currentLines));
}

// Goes round at both ends. With 5 bets, one down from index 0 gives (0 - 1 + 5) % 5 = 4, and one
// up from 4 gives (4 + 1 + 5) % 5 = 0. The sum is signed, and `count` is added so that the
// remainder can't be negative.
void ConsoleMediator::step(int by) {
    auto count = static_cast<std::ptrdiff_t>(console().denominations.size());
    if (count == 0) return;
    playRoomSound(by > 0 ? "bet_up" : "bet_down");
    setBet(static_cast<std::size_t>((static_cast<std::ptrdiff_t>(_betIndex) + by + count) % count));
}

// A tap makes one step. A hold makes one at once and another with each tick of the timer, until
// its end cancels that. Each press first cancels the timer before it, so two of them never step at
// the same time.
void ConsoleMediator::repeatSteps(Console::Button button, ConsoleButtonEvent::Press press) {
    int by = button == Console::betPlus ? 1 : -1;
    if (_repeating) _repeating->cancel();
    _repeating = nullptr;
    if (press == ConsoleButtonEvent::holdEnds) return;
    step(by);
    // A finger that slides off the button ends the hold without a word.
    if (press == ConsoleButtonEvent::holdBegins)
        _repeating = clock->every(0.2, this, [this, button, by] {
            if (view().button(button)->pressed()) return step(by);
            _repeating->cancel();
        });
}

void ConsoleMediator::spinReel() {
    auto& vo = console();
    dispatch<SoundChangeEvent>(SoundChangeEvent::STOP_SOUND, "coinTally");
    // Coins that just equal the stake are enough: 500 pay for 500. A total of 0, as when no bet
    // has been set, is refused like an empty purse.
    if (vo.totalBet <= 0 || player->coins() < vo.totalBet) {
        // No spin will follow that could end the automatic play or unlock the console, so both
        // happen here.
        view().setAutoSpin(false);
        unlock();
        return showLowCoins();
    }
    auto& spin = room->model().roomSpinVO;
    if (room->model().isHideConsoleBtnForceStop) view().showStopButton(false);
    // The view's switch decides; the ConsoleVO and the game state take it over anew with each
    // spin.
    vo.isAutoSpinActive = gameState->isAutoSpin = view().isAutoSpinActive();
    spin->maxWinLineAnimationCount = vo.isAutoSpinActive ? 1 : RoomSpinVO::defaultWinLineAnimationCount;
    view().setGamble(Console::Gamble::none); // that win is history
    view().activateListeners(false);
    // The stake is gone at once; the server's answer then tells the true balance.
    dispatch<CoinsEvent>(CoinsEvent::CREDIT, CallPlace::next(), -vo.totalBet);
    // Goes out after the stake is taken and the spin's settings are written, so listeners find
    // both done.
    dispatch<SpinEvent>(SpinEvent::CLICK, room->machines().mainMachineId(), spin);
    dispatch<RoomEvent>(RoomEvent::SPIN_CLICK_SOUND);
}

// "btn_1" leads to the store. That button and "close_btn" are counted; other answers are not. The
// admin popup is asked for after each answer, whichever it was.
void ConsoleMediator::showLowCoins() {
    auto plaque = make<PlaqueParamVO>("low_coins");
    plaque->showClose = true;
    plaque->closed = {this, [this](const std::string& button) {
                          bool buys = button == "btn_1";
                          if (buys) dispatch<StorePopupOpenEvent>(StorePopupOpenEvent::OPEN);
                          if (buys || button == "close_btn")
                              dispatch<VerticaForPopupsEvent>(VerticaForPopupsEvent::POPUP_CLICKED,
                                                              buys ? "Buy button in Low on Coins pop up"
                                                                   : "Close button in Low on Coins pop up");
                          dispatch<CheckAdminPopupEvent>(SalesAndMessagesEvent::CHECK_AND_SHOW_ADMIN_POPUP,
                                                         "AWARD_ON_LOW_COINS", false);
                      }};
    dispatch<PlaqueEvent>(PlaqueEvent::SHOW, plaque);
}

void ConsoleMediator::onSpinOver(SpinEvent& event) {
    if (!isOwn(event.machineId)) return;
    // The player may have turned the switch while the reels were running, so the game state is
    // brought up to date before the choice below.
    gameState->isAutoSpin = view().isAutoSpinActive();
    if (view().isAutoSpinActive())
        spinReel();
    else
        unlock();
}

void ConsoleMediator::unlock() { flows->run<ActionEnableInteraction>(this); }

void ConsoleMediator::onDisableAutoSpin() { view().setAutoSpin(false); }

void ConsoleMediator::onReelsStand(SlotMachineEvent& event) {
    if (isOwn(event.machineId)) view().showStopButton(false);
}

void ConsoleMediator::onWin(UpdateCoinsEvent& event) {
    if (isOwn(event.machineId)) showWin(event.totalWin);
}

// The gamble passes false for `withSound`; other callers leave it at true.
void ConsoleMediator::showWin(std::int64_t win, bool withSound) {
    console().win = win;
    _win->show(win, withSound);
}

// A trigger without winnings replaces the last offer as well and takes the button's offer back.
// The trigger itself must not be null.
void ConsoleMediator::onGambleOffer(GambleEvent& event) {
    _gambleTriggerVO = event.trigger;
    view().setGamble(event.trigger->winnings > 0 ? Console::Gamble::offered : Console::Gamble::none);
}

// The cards have sounds of their own.
void ConsoleMediator::onGambleTurn(GambleMessageEvent& event) { showWin(event.totalWins, false); }

// A room that has no sound under this name stays silent.
void ConsoleMediator::playRoomSound(std::string_view name, std::string key) {
    if (auto sound = room->sound(name); !sound.empty())
        dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound, SoundOptions{.key = std::move(key)});
}

} // namespace zumo
