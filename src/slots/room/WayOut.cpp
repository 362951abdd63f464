/*
 * Keeps the way out shut while any named holder has it closed, and tells the top bar after each
 * change; showing a room drops all holds.
 */
#include "slots/room/WayOut.h"

#include "slots/core/ScreenEvents.h"

namespace zumo {

void WayOut::postConstruct() { listen(GameUIEvent::SHOW_ROOM, &WayOut::onRoom); }

void WayOut::close(std::string_view holder) {
    _lock.hold(holder);
    tell();
}

void WayOut::open(std::string_view holder) {
    _lock.release(holder);
    tell();
}

void WayOut::tell() {
    _isOffered = isOpen();
    dispatch<HUDUpdateEvent>(HUDUpdateEvent::ENABLE_BACK_TO_LOBBY, isOpen());
}

} // namespace zumo
