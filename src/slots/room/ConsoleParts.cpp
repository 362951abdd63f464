/*
 * Divides the work of a console among parts that don't call each other. The mediator builds the
 * view, makes the parts that the view's table lists and joins them to it; itself it only counts
 * clicks. Each part then hears all clicks and picks out its own buttons. What they share is the
 * view and the room's ConsoleVO: ConsoleBets writes the bet there, ConsoleSpin pays by it, and
 * ConsoleWin keeps the win in it.
 */
#include "slots/room/ConsoleParts.h"

#include "slots/analytics/AnalyticsEvents.h"
#include "slots/core/ApplicationEvent.h"
#include "slots/core/Formats.h"
#include "slots/core/Plaque.h"
#include "slots/core/PlayerEvents.h"
#include "slots/core/SoundEvents.h"
#include "slots/host/QelEvents.h"
#include "slots/promotions/SalesAndMessagesEvent.h"
#include "slots/room/Paytable.h"
#include "slots/store/StoreEvents.h"

namespace zumo {

void ConsoleMediator::onRegister() {
    // Has to come before the parts join, as their start() already uses buttons and texts.
    view().init([this](std::string_view name) { return room->pictures(name); }, !room->getParam("isAutoSpin").empty());
    listenToView(ConsoleButtonEvent::CONSOLE_CLICK, &ConsoleMediator::onButton);
    for (auto* part : view().table().parts) {
        _parts.push_back(cast<ConsolePart>(injector().make(*part)));
        _parts.back()->join(view());
    }
}

// The parts hold on to the view and listen to it, so they end before the mediator does.
void ConsoleMediator::cleanUp() {
    for (auto& part : _parts) part->cleanUp();
    SlotsMediator<Console>::cleanUp();
}

void ConsoleMediator::onButton(ConsoleButtonEvent& event) {
    // Each button that sends clicks needs a row in the table. A row without `counted` is simply
    // not reported.
    auto row = std::ranges::find(view().table().buttons, event.button, &Console::Table::Button::id);
    if (row->counted && event.press != ConsoleButtonEvent::holdEnds)
        dispatch<VerticaForPopupsEvent>(VerticaForPopupsEvent::POPUP_CLICKED, row->counted);
}

// The view is set first because start() and onButton() reach it through view(). start() comes
// last, so a part may rely on everything else being in place.
void ConsolePart::join(Console& console) {
    _view = Ref(&console);
    listeners().listen(console.nativeDispatcher(), ConsoleButtonEvent::CONSOLE_CLICK, [this](Event& event) {
        // A cast to a reference throws when it fails, so nothing but a ConsoleButtonEvent may be
        // sent under this type.
        auto& click = dynamic_cast<ConsoleButtonEvent&>(event);
        onButton(click.button, click.press);
    });
    start();
}

void ConsolePart::playRoomSound(std::string_view name) {
    if (auto sound = room->sound(name); !sound.empty()) dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound);
}

void ConsoleBets::start() {
    listen(ConsoleEvent::INITIALIZE, &ConsoleBets::onInitialize);
    // The bet stays; only what lies above it is new.
    listen(ConsoleEvent::CHANGE_BET_DENOMINATION, &ConsoleBets::showBets);
    listen(FreePlaysEvent::UPDATE, &ConsoleBets::onFreePlays);
    // Shows what the ConsoleVO holds by now, without waiting for INITIALIZE.
    showBets();
}

void ConsoleBets::onButton(Console::Button button, ConsoleButtonEvent::Press press) {
    if (button == Console::betMinus || button == Console::betPlus) return repeatSteps(button, press);
    if (button != Console::maxBet) return;
    // The sound and the report come even when the highest bet was set already. An empty list makes
    // the index wrap round, but setBet() returns before using it.
    playRoomSound("bet_up");
    setBet(console().denominations.size() - 1);
    dispatch<QelAnalyticsEvent>(QelAnalyticsEvent::QEL_ANALYTICS_EVENT, QelAnalyticsEvent::BET_UP,
                                console().currentBet);
}

void ConsoleBets::onInitialize() {
    auto& bets = console().denominations;
    // Only an empty list is filled from the player's bets; being a reference, it keeps them in the
    // ConsoleVO.
    if (bets.empty()) bets = player->vo().bets;
    setBet(console().defaultBetPerLineIndex);
}

// With bets of 10, 20 and 50, index 7 is cut to 2, so currentBet is 50 and on 20 lines totalBet is
// 1000. Without denominations nothing changes, the texts included.
void ConsoleBets::setBet(std::size_t index) {
    auto& vo = console();
    if (vo.denominations.empty()) return;
    _index = std::min(index, vo.denominations.size() - 1);
    vo.currentBet = vo.denominations[_index];
    vo.totalBet = vo.currentBet * vo.currentLines;
    showBets();
}

void ConsoleBets::showBets() {
    auto& vo = console();
    view().setText(Console::lines, fmt::to_string(vo.currentLines));
    // The bet of the free plays is remembered apart from the ConsoleVO. So it stays on the screen
    // however often the bets are shown anew, and the player's own is still there afterwards.
    const bool isFree = _freePlaysBet > 0;
    view().setText(Console::bet, formatUint(isFree ? _freePlaysBet : vo.currentBet));
    view().setText(Console::totalBet, formatUint(isFree ? _freePlaysBet * vo.currentLines : vo.totalBet));
    view().setMaxBetUsed(vo.currentBet == vo.maxBet());
    // Adding 1 instead of taking it from the size keeps an empty list from wrapping round; such a
    // list is at both ends at once.
    if (player->host.stopsBets) view().setBetEnds(_index == 0, _index + 1 >= vo.denominations.size());
}

/// Their bet stands in the place of the player's own, which comes back after them.
void ConsoleBets::onFreePlays(FreePlaysEvent& event) {
    _freePlaysBet = whole(event.data());
    showBets();
}

// Without `stopsBets` the bet goes round: of 4 bets, one up from index 3 gives (4 + 4) % 4 = 0,
// and one down from 0 gives (-1 + 4) % 4 = 3. With it, a step past an end returns early, without
// sound or report. The report reads currentBet and therefore has to follow setBet().
void ConsoleBets::step(int by) {
    auto count = static_cast<std::ptrdiff_t>(console().denominations.size());
    if (count == 0) return;
    auto next = static_cast<std::ptrdiff_t>(_index) + by;
    // Publishers don't want a bet to jump from one end to the other.
    if (player->host.stopsBets && (next < 0 || next == count)) return;
    playRoomSound(by > 0 ? "bet_up" : "bet_down");
    setBet(static_cast<std::size_t>((next + count) % count));
    dispatch<QelAnalyticsEvent>(QelAnalyticsEvent::QEL_ANALYTICS_EVENT,
                                by > 0 ? QelAnalyticsEvent::BET_UP : QelAnalyticsEvent::BET_DOWN, console().currentBet);
}

// A tap steps at once, but a hold waits for the first tick of its timer. Let go before that, it
// still makes one step; after three ticks it has made three, and letting go adds none. Each press
// cancels the timer of the one before.
void ConsoleBets::repeatSteps(Console::Button button, ConsoleButtonEvent::Press press) {
    int by = button == Console::betPlus ? 1 : -1;
    if (_repeating) _repeating->cancel();
    _repeating = nullptr;
    if (press != ConsoleButtonEvent::holdBegins) {
        // Who lets go at once has meant one step.
        if (press == ConsoleButtonEvent::tap || !_hasRepeated) step(by);
        return;
    }
    _hasRepeated = false;
    _repeating = clock->every(0.2, this, [this, button, by] {
        // Set even when the finger has already slid off, so that the end of this hold won't make a
        // step after all.
        _hasRepeated = true;
        // A finger that slides off the button ends the hold without a word.
        view().button(button)->pressed() ? step(by) : _repeating->cancel();
    });
}

void ConsoleWin::start() {
    // The counter needs its text before the first event can call show().
    _counter->init(view(), view().text(Console::win));
    listen(UpdateCoinsEvent::UPDATE_COINS, &ConsoleWin::onWin);
    listen(UpdateCoinsEvent::UPDATE_SOCIAL_BONUS_WIN, &ConsoleWin::onRoundWin);
    listen(GambleMessageEvent::GAMBLE_MESSAGES, &ConsoleWin::onGambleTurn);
}

void ConsoleWin::onButton(Console::Button button, ConsoleButtonEvent::Press) {
    // Also clears the win when the spin is then refused. Spins that go on by themselves don't come
    // through here.
    if (button == Console::spin) show(0);
}

void ConsoleWin::onWin(UpdateCoinsEvent& event) {
    if (isOwn(event.machineId)) show(event.totalWin);
}

// Takes the total whichever machine the event names, unlike onWin().
void ConsoleWin::onRoundWin(UpdateCoinsEvent& event) {
    show(0); // from which it counts up
    show(event.totalWin);
}

// The cards have sounds of their own.
void ConsoleWin::onGambleTurn(GambleMessageEvent& event) { show(event.totalWins, false); }

// Each win goes through here, so that the ConsoleVO and the counter agree.
void ConsoleWin::show(std::int64_t win, bool withSound) {
    console().win = win;
    _counter->show(win, withSound);
}

void ConsoleSpin::start() {
    // This is the one place where ConsoleSpin writes the game state; its other methods only turn
    // the view's switch. onSpinOver() relies on the state to learn whether someone else has ended
    // the automatic play.
    listeners().listen(view().nativeDispatcher(), Console::AUTO_SPIN_SET,
                       [this](Event&) { gameState->setAutoSpin(view().isAutoSpinActive()); });
    listen(ConsoleEvent::DISABLE_AUTO_SPIN, &ConsoleSpin::onDisableAutoSpin);
    listen(ApplicationEvent::INTERNET_NOT_AVAILABLE, &ConsoleSpin::onDisableAutoSpin);
    listen(ConsoleEvent::GO_ON, &ConsoleSpin::onGoOn);
    listen(ConsoleEvent::DISABLE_FORCE_SPIN_STOP, [this](Event&) { view().showStopButton(false); });
    listen(SpinEvent::TRIGGER_AUTO_SPIN, &ConsoleSpin::onSpinOver);
    listen(SlotMachineEvent::SPIN_ANIMATION_COMPLETE, &ConsoleSpin::onReelsStand);
}

void ConsoleSpin::onButton(Console::Button button, ConsoleButtonEvent::Press) {
    if (button == Console::spin) spin();
    if (button == Console::autoSpin && view().activated()) spinEnd->unlock();
    if (button == Console::spinStop)
        dispatch<SlotMachineEvent>(SlotMachineEvent::FORCE_STOP, room->model().playedMachineId());
}

// Each way into a spin ends here: the button, the automatic play and GO_ON. So the question
// whether the player can pay is asked each time, and a refusal ends the automatic play, too.
void ConsoleSpin::spin() {
    auto& vo = console();
    dispatch<SoundChangeEvent>(SoundChangeEvent::STOP_SOUND, "coinTally");
    if (!purse->canPay(vo)) {
        view().setAutoSpin(false);
        spinEnd->unlock();
        return showLowCoins();
    }
    spinEnd->lock(); // before his coins change: whoever waits for that waits for the win, too
    auto& spin = room->model().roomSpinVO;
    if (room->model().isHideConsoleBtnForceStop) view().showStopButton(false);
    vo.isAutoSpinActive = view().isAutoSpinActive();
    // One round of win lines is enough when the next spin follows by itself or a social round is
    // on.
    const bool isHurried = vo.isAutoSpinActive || room->model().socialRound;
    spin->maxWinLineAnimationCount = isHurried ? 1 : RoomSpinVO::defaultWinLineAnimationCount;
    view().setGamble(Console::Gamble::none); // that win is history
    // Asked once, so that the bet that is reported and the stake that is taken are the same
    // amount.
    const auto price = purse->price(vo);
    if (purse->holdsCoins()) dispatch<QelGameEvent>(QelGameEvent::QEL_GAME_EVENT, QelGameEvent::BET_PLACED, price);
    // The stake is gone at once; the server's answer then tells the true balance.
    purse->add(CallPlace::next(), -price);
    // Set before the click goes out, so that its listeners already find it true.
    room->model().hasSpun = true;
    dispatch<SpinEvent>(SpinEvent::CLICK, room->model().playedMachineId(), spin);
    dispatch<RoomEvent>(RoomEvent::SPIN_CLICK_SOUND);
}

// The store is told the current bet. Only "btn_1" and "close_btn" are counted, while the admin
// popup is asked for after any answer.
void ConsoleSpin::showLowCoins() {
    auto plaque = make<PlaqueParamVO>("low_coins");
    plaque->showClose = true;
    plaque->closed = {this, [this](const std::string& button) {
                          bool buys = button == "btn_1";
                          if (buys) dispatch<StorePopupOpenEvent>(StorePopupOpenEvent::OPEN, console().currentBet);
                          if (buys || button == "close_btn")
                              dispatch<VerticaForPopupsEvent>(VerticaForPopupsEvent::POPUP_CLICKED,
                                                              buys ? "Buy button in Low on Coins pop up"
                                                                   : "Close button in Low on Coins pop up");
                          dispatch<CheckAdminPopupEvent>(SalesAndMessagesEvent::CHECK_AND_SHOW_ADMIN_POPUP,
                                                         "AWARD_ON_LOW_COINS", false);
                      }};
    dispatch<PlaqueEvent>(PlaqueEvent::SHOW, plaque);
}

void ConsoleSpin::onSpinOver(SpinEvent& event) {
    if (!isOwn(event.machineId)) return;
    // The view's switch may still be on when the game state is not. It is turned off before the
    // question below, or another spin would start.
    if (!gameState->isAutoSpin()) view().setAutoSpin(false); // he wants to leave
    if (view().isAutoSpinActive())
        spin();
    else
        spinEnd->unlock();
}

void ConsoleSpin::onDisableAutoSpin() { view().setAutoSpin(false); }

void ConsoleSpin::onGoOn() {
    // The switch goes first, because spin() reads it. If the player can't pay, spin() turns it off
    // again.
    view().setAutoSpin(true);
    spin();
}

void ConsoleSpin::onReelsStand(SlotMachineEvent& event) {
    if (isOwn(event.machineId)) view().showStopButton(false);
}

void ConsoleGamble::start() {
    // A console may come without this button. It is hidden only where both the host and the room
    // ask for that; offers are still listened to.
    auto* button = view().button(Console::gamble);
    if (button && player->host.hidesGamble && room->manner().isHostsOwn) button->setVisible(false);
    listen(GambleEvent::ALLOW_GAMBLE, &ConsoleGamble::onOffer);
}

// The offer is kept for the click that may follow. One without winnings takes the button's offer
// back, and the trigger must not be null.
void ConsoleGamble::onOffer(GambleEvent& event) {
    _offer = event.trigger;
    view().setGamble(_offer->winnings > 0 ? Console::Gamble::offered : Console::Gamble::none);
}

void ConsoleGamble::onButton(Console::Button button, ConsoleButtonEvent::Press) {
    if (button != Console::gamble) return;
    // Comes before the event, so that whoever opens the cards finds the console in this state.
    view().setGamble(Console::Gamble::playing);
    dispatch<GambleEvent>(GambleEvent::CLICK, _offer);
}

void ConsoleHelp::onButton(Console::Button button, ConsoleButtonEvent::Press) {
    if (button != Console::help) return;
    dispatch<RoomEvent>(RoomEvent::PAYSHELP_CLICK_SOUND);
    dispatch<PopupRequest<PopupPaytable>>(PopupCreateEvent::CREATE);
}

} // namespace zumo
