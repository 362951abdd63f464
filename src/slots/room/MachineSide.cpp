/*
 * Manages the view and the bars beside the machine. _holders has the names of those who need the
 * space; hideBars and showBars add and remove them, and a bar is hidden while one of its own names
 * is among them. Cleaning the room empties it all for the next one.
 */
#include "slots/room/MachineSide.h"

#include "runtime/motion/Tween.h"
#include "slots/core/RoomEvents.h"
#include "slots/room/Layout.h"
#include "slots/room/Manner.h"

namespace zumo {

void MachineSide::postConstruct() {
    listen(RoomEvent::BEFORE_BONUS_START, [this](Event&) { hideBars(BONUS_GAME); });
    listen(RoomEvent::AFTER_BONUS_END, [this](Event&) { showBars(BONUS_GAME); });
    listen(SlotRoomEvent::CLEAN_ROOM_COMPLETED, &MachineSide::clear);
}

void MachineSide::open(const std::optional<ClassOf<VistrelSprite>>& view) {
    // The last view goes even when the new room brings none.
    if (auto last = std::exchange(_view, nullptr)) last->cleanUp();
    if (!view) return;
    _view = cast<VistrelSprite>((*view)->create());
    _viewPort->hudContainer->addChildAt(_view, 0);
}

void MachineSide::addBar(Ref<VistrelSprite> bar, Names makesWayFor) {
    auto places = SlotViewConfig::row(SlotViewConfigRoomKeys::SPECIAL_EVENT_UI_VALUES);
    if (places.empty()) return;
    if (_bars.size() == places.size()) throw std::logic_error("no place is left beside the machine");
    // The number of bars is the index of the next place: with places 128 and 244 the second bar
    // stands at 244, and a third throws above.
    bar->setY(places[_bars.size()]);
    makesWayFor.emplace(SOCIAL_BAR);
    _bars.push_back({bar, std::move(makesWayFor)});
    bar->setVisible(!isHidden(_bars.back()));
    _viewPort->hudContainer->addChildAt(bar, _view ? 1 : 0);
}

bool MachineSide::isHidden(const Bar& bar) const {
    return std::ranges::any_of(_holders, [&](auto& holder) { return bar.makesWayFor.contains(holder); });
}

void MachineSide::hideBars(std::string_view holder) {
    // A name is held once however often it is given, so a single showBars frees it.
    _holders.emplace(holder);
    for (auto& bar : _bars)
        if (isHidden(bar)) bar.view->setVisible(false);
}

void MachineSide::showBars(std::string_view holder) {
    if (auto found = _holders.find(holder); found != _holders.end()) _holders.erase(found);
    for (auto& bar : _bars) {
        // Bars already in sight are skipped, or they would fade in again.
        if (bar.view->visible() || isHidden(bar)) continue;
        bar.view->setVisible(true);
        bar.view->setAlpha(0);
        animate(*_clock, this, bar.view, 1).alpha(1);
    }
}

bool MachineSide::isFree(Place place) const {
    return place == left ? !_room->manner().sideStays : !_holders.contains(ROUND);
}

void MachineSide::clear() {
    _holders.clear();
    if (auto view = std::exchange(_view, nullptr)) view->cleanUp();
    for (auto& bar : std::exchange(_bars, {})) bar.view->cleanUp();
}

} // namespace zumo
