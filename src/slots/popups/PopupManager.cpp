#include "slots/popups/PopupManager.h"

#include "slots/popups/PopupPlaques.h"

namespace zumo {

void PopupManager::postConstruct() {
    listen(PopupCreateEvent::CREATE, &PopupManager::onCreate);
    listen(PlaqueEvent::SHOW, &PopupManager::onPlaque);
    listen(PopupCloseEvent::CLOSE_POPUP, &PopupManager::onClose);
    listen(PopupEvent::BLOCK_POPUPS, &PopupManager::onBlock);
    listen(PopupEvent::UN_BLOCK_POPUPS, &PopupManager::onUnblock);
}

void PopupManager::init() { listen(GameLoopEvent::TIMER, &PopupManager::onTick); }

void PopupManager::onCreate(PopupCreateEvent& event) {
    auto popup = cast<SlotsPopup>(injector().make(event.popupClass));
    if (!popup) return logError(fmt::format("{} is no popup", event.popupClass.name()));
    popup->setParam(event.param);
    add(popup, event.showImmediate);
}

void PopupManager::onPlaque(PlaqueEvent& event) { add(make<PopupPlaquesView>(event.plaque), event.showImmediate); }

void PopupManager::add(Ref<SlotsPopup> popup, bool showImmediate) {
    if (showImmediate)
        show(popup);
    else
        _queue.push_back(std::move(popup));
}

void PopupManager::onTick() {
    if (!_active.empty()) return;
    auto next = std::ranges::find_if(_queue, [this](auto& popup) { return _blocks == 0 || !popup->isBlockable; });
    if (next == _queue.end()) return;
    auto popup = *next;
    _queue.erase(next);
    show(popup);
}

void PopupManager::show(const Ref<SlotsPopup>& popup) {
    _active.push_back(popup);
    popup->nativeDispatcher().addListener(PopupEvent::POPUP_CLOSE, this, &PopupManager::closed);
    popup->setContainerReady();
    _viewPort->setVistrelLayerEnabled(false);
    _viewPort->popupContainer->addChild(popup);
    popup->show();
}

void PopupManager::closed(PopupClosedEvent& event) {
    if (std::erase(_active, event.popup) == 0) return;
    event.popup->cleanUp();
    if (_active.empty()) _viewPort->setVistrelLayerEnabled(true);
}

void PopupManager::closePopup(std::string_view id) {
    auto hasId = [&](auto& popup) { return popup->id == id; };
    if (auto shown = std::ranges::find_if(_active, hasId); shown != _active.end()) return Ref(*shown)->close();
    if (auto waiting = std::ranges::find_if(_queue, hasId); waiting != _queue.end()) {
        (*waiting)->cleanUp();
        _queue.erase(waiting);
    }
}

void PopupManager::closeAllPopups() {
    for (auto& popup : std::exchange(_queue, {})) popup->cleanUp();
    for (auto& popup : std::vector(_active)) popup->close();
}

bool PopupManager::interruptActivePopup() {
    if (_active.empty() || !_active.back()->isInterruptable) return false;
    Ref(_active.back())->interrupt();
    return true;
}

} // namespace zumo
