/*
 * Shows and removes the notice about a slow server. Whatever the event says, the former notice
 * goes first, so there is at most one; a new one follows only while the server is unavailable and
 * the configuration has the plate.
 */
#include "slots/shell/SlowServer.h"

#include "runtime/display/TextField.h"
#include "slots/shell/SlotViewConfig.h"
#include "slots/toolkit/Animation.h"

namespace zumo {

namespace {
constexpr LayoutRow NOTICE{{640, 100}}; ///< its middle and its top
constexpr double scale = 1.4;           ///< of the loading bar that it is written on
} // namespace

void SlowServer::onSlow(InternetEvent& event) {
    if (auto last = std::exchange(_notice, nullptr)) last->cleanUp();
    auto plate = event.isAvailable ? nullptr : _config->getAnimation("room_loading_bar");
    if (!plate) return;
    _notice = _viewPort->contents().add<VistrelSprite>();
    _notice->setTouchable(false);
    plate->setScale(scale);
    _notice->addChild(plate);
    const auto width = plate->width(), height = plate->height();
    auto words =
        _notice->add<TextField>(width * 0.92, height, "This is taking longer than usual. Please wait...",
                                TextStyle{.font = "Futura", .size = height * 0.55, .color = 0xFFFFFF, .bold = true});
    // Leaves 4 percent of the plate free on either side of the words.
    words->setX(width * 0.04);
    words->setAutoFit(true);
    const auto place = SlotViewConfig::point(NOTICE);
    // The row gives the middle, but the position is the left edge.
    _notice->setPosition(place.x - width / 2, place.y);
}

} // namespace zumo
