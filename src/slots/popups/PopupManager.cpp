/*
 * Holds popups in a queue and moves them to the stage, where the last of the active ones is on
 * top. Each timer tick shows at most one, and only when none is open; immediate ones skip the
 * queue unless blocking holds them back. However a popup ends, its close event leads to the same
 * handler, which takes it off the lists and frees the touches after the last one. Beside this, the
 * time and place of each press decide whether the player can have meant what he hit.
 */
#include "slots/popups/PopupManager.h"

#include "slots/core/ScreenEvents.h"
#include "slots/popups/PopupPlaques.h"

namespace zumo {

namespace {
constexpr double readingTime = 0.8; // seconds
} // namespace

void PopupManager::postConstruct() {
    listen(PopupCreateEvent::CREATE, &PopupManager::onCreate);
    listen(PlaqueEvent::SHOW, &PopupManager::onPlaque);
    listen(PopupCloseEvent::CLOSE_POPUP, &PopupManager::onClose);
    listen(PopupEvent::BLOCK_POPUPS, &PopupManager::onBlock);
    listen(PopupEvent::UN_BLOCK_POPUPS, &PopupManager::onUnblock);
    // A new screen drops all holds on popups, whoever set them, so that what was held in the queue
    // can be shown again.
    for (auto screen : {GameUIEvent::SHOW_LOBBY, GameUIEvent::SHOW_ROOM}) listen(screen, &PopupManager::onNewScreen);
}

void PopupManager::init() {
    listen(GameLoopEvent::TIMER, &PopupManager::onTick);
    _viewPort->nativeStage().addListener(vec::MouseEvent::PRESS, this, &PopupManager::onPress);
}

void PopupManager::onCreate(PopupCreateEvent& event) {
    Ref<SlotsPopup> popup;
    log::guarded(className(*this), [&] { popup = cast<SlotsPopup>(injector().make(event.popupClass)); });
    if (!popup) {
        logError(fmt::format("{} is no popup", event.popupClass.name()));
        // Whoever waits for the end hears of it at once, as he would otherwise wait for a popup
        // that never comes.
        if (event.param) event.param->closed("");
        return;
    }
    popup->setParam(event.param);
    add(popup, event.showImmediate);
}

void PopupManager::onPlaque(PlaqueEvent& event) { add(make<PopupPlaquesView>(event.plaque), event.showImmediate); }

void PopupManager::add(Ref<SlotsPopup> popup, bool showImmediate) {
    // Attached before the popup is queued, so that one closed while still waiting is also cleaned
    // up and leaves the queue.
    popup->nativeDispatcher().addListener(PopupEvent::POPUP_CLOSE, this, &PopupManager::closed);
    // Counts from when the popup appears, not from when it was asked for: one that appears at 10.0
    // s makes presses blind until 10.8 s.
    popup->nativeDispatcher().addListener(SlotsPopup::APPEAR, this, [this, popup = popup.get()](Event&) {
        _uncoveredUntil = 0;
        // A question that is asked once more has been read.
        if (!popup->param() || popup->param() != _lastRead) _newUntil = _clock->now() + readingTime;
    });
    if (!showImmediate || !mayShow(*popup)) return _queue.push_back(std::move(popup));
    // Bonus games and cards lie above the shade of popups. Their own popups wait for their turn, and belong to them.
    const auto isOpen = [](auto& games) { return !games->children().empty(); };
    popup->isOverAnother = isOpen(_viewPort->bonusGamesContainer) || isOpen(_viewPort->gambleGamesContainer);
    show(popup);
}

// Skips what is held back instead of stopping at it. While popups are blocked, a later one that is
// not blockable overtakes an earlier one that is.
std::vector<Ref<SlotsPopup>>::iterator PopupManager::next() {
    return std::ranges::find_if(_queue, [this](auto& popup) { return mayShow(*popup); });
}

void PopupManager::onTick() {
    if (!_active.empty()) return;
    if (auto first = next(); first != _queue.end()) {
        // Copied and taken off the queue before it is shown, because showing may run code that
        // changes the queue and would make the iterator invalid.
        auto popup = *first;
        _queue.erase(first);
        return show(popup);
    }
    // The list is swapped out first, since calls may add new ones. If one of them asks for a
    // popup, the rest go back to waiting.
    for (auto& call : std::exchange(_waiting, {})) whenNoneIsOpen(call);
}

void PopupManager::whenNoneIsOpen(Callback<> call) {
    if (_active.empty() && next() == _queue.end())
        log::guarded(className(*this), [&] { call(); });
    else
        _waiting.push_back(std::move(call));
}

void PopupManager::show(const Ref<SlotsPopup>& popup) {
    if (!_active.empty()) popup->isOverAnother = true;
    // Listed before anything of the popup runs, so that code called from show() already finds it
    // open.
    _active.push_back(popup);
    popup->setContainerReady();
    _viewPort->lockTouches("popups");
    _viewPort->popupContainer->addChild(popup);
    popup->show();
}

void PopupManager::closed(PopupClosedEvent& event) {
    std::erase(_queue, event.popup);
    bool wasShown = std::erase(_active, event.popup) > 0;
    event.popup->cleanUp();
    // One that only waited had locked no touches and covered nothing, so the steps below do not
    // concern it.
    if (!wasShown) return;
    _lastRead = event.popup->param();
    if (_active.empty())
        _viewPort->unlockTouches("popups");
    else
        _uncoveredUntil = _clock->now() + readingTime;
}

void PopupManager::onNewOffer() {
    _newUntil = _clock->now() + readingTime;
    // The press under way was judged when it began, before the offer changed, so that verdict is
    // overwritten here.
    _wasPressBlind = true;
}

void PopupManager::onPress(vec::MouseEvent& press) {
    constexpr double finger = 60;
    const auto at = _viewPort->nativeStage().toLocal(press.at), before = std::exchange(_pressedAt, at);
    const auto now = _clock->now();
    // New content makes a press blind wherever it lands; uncovered content does so only near the
    // press before. If a popup closes at 5.0 s and uncovers another, a tap at 5.3 s is blind
    // within 60 units of the last one, but counts farther off.
    _wasPressBlind = now < _newUntil || (now < _uncoveredUntil && (at - before).length() < finger);
}

// Looks among the open ones first and closes only the first match. The extra Ref keeps the popup
// alive while close() takes it off the list.
void PopupManager::closePopup(std::string_view id) {
    for (auto* popups : {&_active, &_queue})
        if (auto found = std::ranges::find(*popups, id, &SlotsPopup::id); found != popups->end())
            return Ref(*found)->close();
}

void PopupManager::closeAllPopups() {
    // Those that are asked for meanwhile, by who hears of an end, stay.
    auto all = _active;
    // The loop runs over a copy, because each close erases from _active. Emptying the queue
    // beforehand leaves room for the new requests only.
    all.insert(all.end(), _queue.begin(), _queue.end());
    _queue.clear();
    for (auto& popup : all) popup->close();
}

bool PopupManager::interruptActivePopup() {
    // Only the top popup is asked: if it refuses, the result is false and those beneath stay
    // untouched.
    if (_active.empty() || !_active.back()->isInterruptable) return false;
    Ref(_active.back())->interrupt();
    return true;
}

} // namespace zumo
