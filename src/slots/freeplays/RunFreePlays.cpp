/*
 * Plays the taken free plays one by one when a room opens. execute() reads what the server says is
 * left, locks the controls and starts a loop: announceSpin() waits a second, spin() sends the
 * request, onSpinEnded() adds the win and goes round again until none are left. Then sumUp() and
 * showSummary() tell the result, and finish() settles and unlocks. The answers are kept in _played
 * and _before, and a wish to leave during a spin is kept in _leave until that spin has ended.
 */
#include "slots/freeplays/RunFreePlays.h"

#include "slots/core/ApplicationEvent.h"
#include "slots/core/Formats.h"
#include "slots/core/Plaque.h"
#include "slots/core/PlayerEvents.h"
#include "slots/freeplays/FreePlaySelection.h"
#include "slots/freeplays/Layout.h"
#include "slots/freeplays/PopupFreeGame.h"
#include "slots/room/GambleEvents.h"
#include "slots/room/RoomActions.h"
#include "slots/room/RoomInit.h"
#include "slots/room/RoomModel.h"
#include "slots/room/SpinEvents.h"
#include "slots/spin/WinActions.h"

namespace zumo {

void ActionStartFreePlays::execute() {
    auto& opening = data<RoomInitVO>();
    auto& inventory = opening.answer["inventory"];
    const auto left = whole(inventory["freespin_remaining"]);
    // An ordinary opening. A count that was taken along but that the server does not confirm is
    // cleared.
    if (left == 0 && !opening.endsFreePlays) {
        if (freePlays->count() > 0) freePlays->setLeft(0);
        return actionCompleted();
    }
    // Only a starting value: update() replaces it if the server names a bet_per_line.
    _settings->console->currentBet = room->model().roomSpinVO->console->currentBet;
    // What they had won when he was cut off, if the server tells.
    auto& before = inventory["freeplay_winnings"];
    _totalWin = whole(before);
    // Has to be worked out before update(), which overwrites the count. Plays that he has just
    // brought along have won nothing yet, so their total is known even if the server is silent.
    _isTotalKnown = present(before) || freePlays->count() > 0;
    update(inventory, left);
    // Reached when the opening itself ends the free plays: there is nothing to spin, only a result
    // to show.
    if (left == 0) return showSummary();

    listen(ActionGetSpinData::SPIN_RESPONSE, &ActionStartFreePlays::onAnswer);
    listen(SlotMachineEvent::SPIN_ANIMATION_COMPLETE, &ActionStartFreePlays::onReelsStand);
    listen(BonusGameCloseEvent::CLOSE, &ActionStartFreePlays::onBonusGameEnd);
    listen(LeavingEvent::LEAVING, &ActionStartFreePlays::onLeaving);
    listen(RoomEvent::BEFORE_BONUS_START, &ActionStartFreePlays::onBonusGame);
    // A bonus game that was resumed may just have offered its win.
    dispatch<GambleEvent>(GambleEvent::ALLOW_GAMBLE, make<GambleTriggerVO>());
    _settings->isInventoryFreeSpin = true;
    _settings->maxWinLineAnimationCount = 1;
    _settings->console->isAutoSpinActive = true;
    _settings->console->currentLines = _settings->console->maxLines = room->model().roomSpinVO->console->currentLines;

    _message = make<VistrelSprite>();
    addMessage(*_message, config->getMessageByID("M_167"), SlotViewConfigGlobalKeys::ROOM_FREEPLAY_MESSAGE, *clock);
    viewPort->animationsContainer->addChild(_message);
    tell(config->getMessageByID("M_167"));
    // The first message stays for three seconds: two here and one more in announceSpin().
    run(ActionList::of<ActionDisableInteraction>(), [this](FlowEnd) { after(2, [this] { announceSpin(); }); });
}

void ActionStartFreePlays::tell(const std::string& message, bool areActive) {
    dispatch<FreePlaysMessageEvent>(FreePlaysMessageEvent::MESSAGE, message, areActive);
}

std::string ActionStartFreePlays::others() const {
    const auto left = player->inventoryFreeGameCount;
    return left > 0 ? fmt::format("You still have {} to play.", formatUint(left)) : "";
}

void ActionStartFreePlays::announceSpin() {
    tell(config->getMessageByID("M_172"));
    // The second before a spin is the gap in which he may leave. As _isSpinning is false then,
    // onLeaving() does not hold him back.
    spinEnd->letLeave(true);
    after(1, [this] {
        // Only the first round finds a message here; later ones find null.
        if (auto message = std::exchange(_message, nullptr)) message->removeFromParent();
        spin();
    });
}

void ActionStartFreePlays::update(const Value& inventory, std::int64_t left) {
    const auto told = [&](const char* key, std::int64_t otherwise) {
        return present(inventory[key]) ? whole(inventory[key]) : otherwise;
    };
    freePlays->setLeft(told("freespin_remaining", left));
    auto& bets = *_settings->console;
    bets.currentBet = told("bet_per_line", bets.currentBet);
    dispatch<FreePlaysEvent>(FreePlaysEvent::UPDATE, bets.currentBet);
    player->inventoryFreeGameCount = told("inventory_freespin_count", player->inventoryFreeGameCount);
    if (auto coins = whole(inventory["freeplay_consolation"]); coins > 0) {
        // Only noted here. The coins are credited in settle(), and only if nothing was won by
        // then.
        _consolation = coins;
        _consoled = CallPlace::next();
    }
}

void ActionStartFreePlays::spin() {
    auto& bets = *_settings->console;
    bets.totalBet = bets.currentBet * bets.currentLines;
    // Cleared so that onSpinEnded() can tell a spin without an answer from one that was answered.
    _played = nullptr;
    _before = freePlays->count();
    _isSpinning = true;
    dispatch<SlotMachinSpinEvent>(SlotMachinSpinEvent::SPIN, room->machines().mainMachineId(), _settings,
                                  Callback<FlowEnd>(this, [this](FlowEnd end) { guard([&] { onSpinEnded(end); }); }));
}

void ActionStartFreePlays::onAnswer(SpinAnsweredEvent& event) {
    // Compares the settings by identity, so answers to spins that were started with other settings
    // are ignored.
    if (event.spin->settings == _settings) _played = event.spin;
}

/// The top bar counts it off; all else that it has brought is shown when it has been played.
void ActionStartFreePlays::onReelsStand() {
    if (_played) freePlays->setLeft(leftAfter(*_played));
}

/// A server that does not tell has still played one.
std::int64_t ActionStartFreePlays::leftAfter(const SpinVO& spin) const {
    auto& left = spin.answer["inventory"]["freespin_remaining"];
    // With 5 before the spin and a silent server, 4 are left. Counting from _before gives the same
    // result however often it is asked.
    return present(left) ? whole(left) : _before - 1;
}

void ActionStartFreePlays::onBonusGameEnd(BonusGameCloseEvent& event) {
    // Falls back on the present count, so a silent bonus answer does not count the same spin off
    // twice.
    if (event.answer) update((*event.answer)["inventory"], freePlays->count());
}

/// After the one that is under way.
void ActionStartFreePlays::onLeaving(LeavingEvent& event) {
    if (!_isSpinning) return;
    // Keeps the departure waiting; goOn() or finish() lets it go by calling _leave.
    _leave = event.hold();
    spinEnd->letLeave(false);
}

void ActionStartFreePlays::onSpinEnded(FlowEnd end) {
    _isSpinning = false;
    // A spin that failed or was never answered ends the run without a summary.
    if (end != FlowEnd::completed || !_played) {
        tell("", false); // the next one costs coins
        return finish();
    }
    _totalWin += _played->win.totalWin;
    // Comes before update(), so that a count named by the server has the last word over this
    // subtraction.
    player->inventoryFreeGameCount = std::max<std::int64_t>(player->inventoryFreeGameCount - 1, 0);
    update(_played->answer["inventory"], leftAfter(*_played));
    if (freePlays->count() > 0) return goOn();
    spinEnd->letLeave(false);
    sumUp();
}

void ActionStartFreePlays::sumUp() {
    const auto left = others();
    tell(left.empty() ? config->getMessageByID("M_171") : left, false);
    showSummary();
}

void ActionStartFreePlays::goOn() {
    // Emptied before the call, so that finish() cannot release the same departure again. The call
    // may abort this action, hence the check of the status before the next spin.
    std::exchange(_leave, {})(true);
    if (status() == Status::running) announceSpin(); // he has not left, or a publisher's host sees to it
}

// Adds up the list that comes back: entries of 3 and 5 make 8. If the call is refused, the count
// known so far is kept and the summary is shown all the same.
void ClassicFreePlays::sumUp() {
    auto told = [this](const Value& left) {
        guard([&] {
            player->inventoryFreeGameCount = 0;
            for (auto& kind : left.items()) player->inventoryFreeGameCount += whole(kind["freespin_count"]);
            ActionStartFreePlays::sumUp();
        });
    };
    auto refused = [this](const Value&) { guard([this] { ActionStartFreePlays::sumUp(); }); };
    dispatch<AMFCallEvent>(ApplicationEvent::MAKE_AMF_CALL,
                           make<AMFCallVO>("Inventory.getInventoryDetails", make<AMFDataVO>(),
                                           AMFCallVO::Answer(this, told), AMFCallVO::Answer(this, refused)));
}

// Winnings go before the consolation: 300 won and 200 in consolation show 300, while 0 and 200
// show 200 as a consolation. With neither, a loss is only announced if the total is known;
// otherwise earlier plays may have won something, and it ends quietly.
void ActionStartFreePlays::showSummary() {
    const Callback<const std::string&> closed(this, [this](const std::string&) { guard([this] { finish(); }); });
    if (_totalWin == 0 && _consolation == 0) return _isTotalKnown ? showLoss(closed) : finish();
    auto summary = make<PopupFreeGameEndParamVO>();
    summary->win = _totalWin > 0 ? _totalWin : _consolation;
    summary->consolation = _totalWin == 0;
    summary->closed = closed;
    dispatch<PopupRequest<PopupFreeGameEnd>>(PopupCreateEvent::CREATE, summary, true);
}

/// He is consoled when none are left, if he has won with none of them.
void ActionStartFreePlays::showLoss(const Callback<const std::string&>& closed) {
    const auto left = others();
    auto plaque = PlaqueParamVO::message("No Luck This Time", left.empty() ? "More luck with the next ones!" : left);
    plaque->closed = closed;
    dispatch<PlaqueEvent>(PlaqueEvent::SHOW, plaque, true);
}

// The order matters: settle first, then unlock the controls, then complete the action, and only
// then release a departure that is still waiting.
void ActionStartFreePlays::finish() {
    settle();
    run(ActionList::of<ActionEnableInteraction>(), [this](FlowEnd) {
        actionCompleted();
        _leave(true);
    });
}

void ActionStartFreePlays::abortExecution() {
    if (_message) _message->removeFromParent();
    settle();
}

// Called from finish() and from abortExecution(), so a consolation is also paid if he goes back to
// the lobby early. It is dropped once anything was won.
void ActionStartFreePlays::settle() {
    // Some may be left. They wait for his next visit.
    freePlays->setLeft(0);
    dispatch<FreePlaysEvent>(FreePlaysEvent::UPDATE);
    if (_totalWin == 0 && _consolation > 0) {
        dispatch<UpdateCoinsEvent>(UpdateCoinsEvent::UPDATE_COINS, room->machines().mainMachineId(), _consolation);
        dispatch<CoinsEvent>(CoinsEvent::CREDIT, _consoled, _consolation);
    }
}

} // namespace zumo
