/*
 * Lets a finger or a caller shift content behind a smaller window. Both ways end in moveBy(),
 * which applies the scroll locks and the limits, so new ways of moving should go through it too.
 */
#include "slots/shell/PanContainer.h"

namespace zumo {

namespace {
/// The larger content covers the window; a smaller one stands at its end.
double clamped(double at, double size, double areaStart, double areaSize) {
    // For a window from 0 to 100 and content 250 long, positions run from -150 to 0: 20 becomes 0
    // and -200 becomes -150.
    return at > areaStart ? areaStart : std::max(at, areaSize - size);
}
} // namespace

void PanContainer::postConstruct() {
    ScrollableViewBase::postConstruct();
    addListener(TouchEvent::TOUCH, this, &PanContainer::onTouch);
}

void PanContainer::onTouch(TouchEvent& event) {
    auto* touch = event.on(*this);
    if (!touch) return;
    switch (touch->phase) {
    case TouchPhase::hover: break;
    case TouchPhase::began:
        _active = true;
        content->setTouchable(false); // what is dragged is not pressed
        break;
    case TouchPhase::moved:
        // Moves without a touch that began here are ignored.
        if (_active) moveBy(touch->in(*this) - touch->previousIn(*this));
        break;
    case TouchPhase::ended:
    case TouchPhase::cancelled:
        _active = false;
        content->setTouchable(true);
        break;
    }
}

void PanContainer::move(double ratio, bool horizontally) {
    // With content 1000 wide, a ratio of -0.5 asks for 500 to the left.
    moveBy(horizontally ? Point{ratio * content->width(), 0} : Point{0, ratio * content->height()});
}

void PanContainer::moveBy(Point distance) {
    auto& area = scrollArea;
    double x = content->x() + (horizontalScrollLocked ? 0 : distance.x),
           y = content->y() + (verticalScrollLocked ? 0 : distance.y);
    content->setPosition(clamped(x, content->width(), area.x, area.width),
                         clamped(y, content->height(), area.y, area.height));
}

} // namespace zumo
