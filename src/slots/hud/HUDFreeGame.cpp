/*
 * Shows the player's free plays: in the lobby a button with a badge, in a room a counter of what
 * is left. The mediator asks the server for the inventory at the start, on return to the lobby,
 * after a gift or a purchase and on a press. The answer is stored with the player and then drawn
 * if he is in the lobby. If he meant to choose, it leads on to the choice, or to a tip when he has
 * none.
 */
#include "slots/hud/HUDFreeGame.h"

#include "runtime/display/Stage.h"
#include "slots/core/Formats.h"
#include "slots/hud/Layout.h"
#include "slots/toolkit/LayerdTextField.h"

namespace zumo {

namespace {
namespace G = SlotViewConfigGlobalKeys;
}

void HUDFreeGame::createComps(const ConfigManager& config, Clock&) {
    // Kept for the tips, whose pictures are fetched later; the settings must outlive this view.
    _config = &config;
    auto row = SlotViewConfig::row(G::HUD_FREE_GAME_BTN),
         badge = SlotViewConfig::row(G::HUD_FREE_GAME__NOTIFICATION_BTN);
    if (row.size() < 8 || badge.size() < 6) throw std::logic_error("the layout has no row for the free plays");
    btn = addArt(config, "hud_free_game", row[0], row[1]);
    if (btn) btn->addListener(Button::TRIGGERED, this, [this](Event&) { say(HUDEvent::FREE_GAME_CLICKED); });
    _badge =
        add<HUDBadge>(HUDBadge::Size{.disc = badge[0], .width = badge[1], .height = badge[2], .letters = badge[3]});
    _badge->setPosition(badge[4], badge[5]);

    _counter = add<VistrelSprite>();
    _counter->setPosition(row[2], row[3]);
    _counter->setTouchable(false);
    if (auto ground = config.getAnimation("hud_free_game_counter")) _counter->addChild(ground);
    _left = _counter->add<TextField>(row[5], row[6], "",
                                     TextStyle{.font = fontName(Font::FUTURA), .size = row[7], .color = 0xFFFFFF});
    _left->setY(row[4]);
    // Needs badge and counter, so it comes after both are made.
    showInLobby(false, 0);
}

void HUDFreeGame::setEnabled(bool enabled) {
    if (btn) btn->setEnabled(enabled);
    if (_help) _help->setVisible(enabled); // where he chooses a machine, it would point at the way back
}

void HUDFreeGame::showInLobby(bool isAllowed, std::int64_t count) {
    if (!isAllowed) hideHelp();
    _counter->setVisible(false);
    if (btn) btn->setVisible(isAllowed);
    // Where free plays are not allowed the badge gets 0, which hides it whatever the count.
    _badge->show(isAllowed ? count : 0);
}

void HUDFreeGame::showInRoom(std::int64_t left) {
    // Clears button, badge and tip first. It hides the counter too, so the counter is set after
    // it: 3 left shows a 3, 0 left shows nothing.
    showInLobby(false, 0);
    _counter->setVisible(left > 0);
    _left->setText(formatUint(left));
}

void HUDFreeGame::showFreePlayHelp(const char* tip, const PopupManager& popups) {
    // One tip at a time: a later one does not replace the one on show. The stage is needed because
    // the tap that ends the tip may fall outside this view.
    if (_help || !stage()) return;
    _help = _config->getAnimation(tip);
    if (!_help) return;
    _help->setTouchable(false);
    addChild(_help);
    // Whatever is tapped next is meant, and does what it does.
    stage()->addListener(TouchEvent::TOUCH, this, [this, &popups](Event& event) {
        // Who touches a popup over it has not seen it yet.
        if (static_cast<TouchEvent&>(event).touch.phase == TouchPhase::began && popups.onStage() == 0 &&
            _help->visible())
            hideHelp();
    });
}

void HUDFreeGame::hideHelp() {
    // Takes the listener away along with the tip, so taps do not reach it without one. The pointer
    // is emptied, which lets the next tip appear. Without a tip this does no harm.
    if (stage()) stage()->removeListeners(TouchEvent::TOUCH, this);
    if (auto help = std::exchange(_help, nullptr)) help->cleanUp();
}

void HUDFreeGameMediator::onRegister() {
    listenToView(HUDEvent::HUD_EVENTS, &HUDFreeGameMediator::onClick);
    listen(HUDUpdateEvent::ENABLE_FREE_GAME, &HUDFreeGameMediator::onAllowed);
    listen(FreePlaysGivenEvent::FREE_PLAY_UPDATE, &HUDFreeGameMediator::onGiven);
    listen(FreePlaysEvent::COUNT_CHANGED, &HUDFreeGameMediator::onCountChanged);
    listen(InAppPurchaseEvent::PURCHASE_TRANSACTION_SUCCESS, &HUDFreeGameMediator::onPurchase);
    listen(GameUIEvent::SHOW_LOBBY, [this](Event&) { fetch(); });
    listen(GameUIEvent::SHOW_ROOM, &HUDFreeGameMediator::onCountChanged);
    // Fetches now for a lobby that was already open before these listeners existed.
    fetch();
}

// In a room the number comes from the free plays taken there, not from the inventory.
void HUDFreeGameMediator::onCountChanged() { view().showInRoom(taken->count()); }

void HUDFreeGameMediator::onAllowed(HUDUpdateEvent& event) {
    // Kept, because inventory answers that come later are drawn by it as well.
    _isAllowed = event.newValue == 1;
    show();
}

void HUDFreeGameMediator::onGiven(FreePlaysGivenEvent& event) {
    // The server has them by now, or will before it answers.
    fetch(event.choosesNow && gameState->isInLobby());
}

void HUDFreeGameMediator::onPurchase(InAppPurchaseEvent& event) {
    // Other purchases do not change the inventory's free plays, so they cause no call.
    if (whole(event.data()["reward"]["freeplay_count"]) > 0) fetch();
}

void HUDFreeGameMediator::onClick(HUDEvent& event) {
    if (event.hudEventType == HUDEvent::FREE_GAME_CLICKED) fetch(true);
}

void HUDFreeGameMediator::fetch(bool isChoosing) {
    constexpr std::string_view holder = "free plays";
    // A player who is choosing must not tap anything else before the list is there. The answer and
    // the refusal both run `end` with the same holder, or the touches would stay locked.
    if (isChoosing) viewPort->lockTouches(holder);
    auto end = [this, isChoosing, holder] {
        if (isChoosing) viewPort->unlockTouches(holder);
    };
    auto answered = [this, isChoosing, end](const Value& list) {
        end();
        onInventory(list, isChoosing);
    };
    dispatch<AMFCallEvent>(ApplicationEvent::MAKE_AMF_CALL,
                           make<AMFCallVO>("Inventory.getInventoryDetails", make<AMFDataVO>(),
                                           AMFCallVO::Answer(this, answered),
                                           AMFCallVO::Answer(this, [end](const Value&) { end(); })));
}

void HUDFreeGameMediator::onInventory(const Value& list, bool isChoosing) {
    // A list that begins with nothing is as good as empty, whatever follows.
    std::int64_t count = 0;
    // Entries of 2 and 3 give 5, entries of 0 and 3 give 0.
    if (whole(list[0]["freespin_count"]) > 0)
        for (auto& entry : list.items()) count += whole(entry["freespin_count"]);
    player->inventoryFreeGameCount = count;
    player->inventoryFreeGameArray = list;
    // He may have entered a room since the call went out. The inventory is stored by then, but
    // drawing it would hide the room's counter.
    if (!gameState->isInLobby()) return;
    show();
    if (!isChoosing) return;
    if (count > 0)
        dispatch<FreePlaysEvent>(FreePlaysEvent::CHOOSE, list);
    else
        view().showFreePlayHelp(player->host.sellsCoins ? "free_play_tip_levels" : "free_play_tip", *popups);
}

void HUDFreeGameMediator::show() {
    auto count = player->inventoryFreeGameCount;
    view().showInLobby(_isAllowed, count);
    constexpr std::string_view told = "free_play_help_shown";
    // The tip for the first free plays is shown once and noted in the settings. With a count of 0,
    // or while they are not allowed, it is not used up and waits for a later call.
    if (!_isAllowed || count == 0 || !settings->getProperty(told).empty()) return;
    settings->setProperty(told, "1");
    view().showFreePlayHelp("free_play_tip_afterpurchase", *popups);
}

} // namespace zumo
