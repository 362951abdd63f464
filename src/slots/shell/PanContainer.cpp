#include "slots/shell/PanContainer.h"

namespace zumo {

namespace {
/// The larger content covers the window; a smaller one stands at its end.
double clamped(double at, double size, double areaStart, double areaSize) {
    return at > areaStart ? areaStart : std::max(at, areaSize - size);
}
} // namespace

void PanContainer::postConstruct() {
    addChild(_content);
    addListener(TouchEvent::TOUCH, this, &PanContainer::onTouch);
}

void PanContainer::onTouch(TouchEvent& event) {
    auto* touch = event.on(*this);
    if (!touch) return;
    switch (touch->phase) {
    case TouchPhase::hover: break;
    case TouchPhase::began:
        _active = true;
        _content->setTouchable(false); // what is dragged is not pressed
        break;
    case TouchPhase::moved:
        if (_active) moveBy(touch->in(*this) - touch->previousIn(*this));
        break;
    case TouchPhase::ended:
        _active = false;
        _content->setTouchable(true);
        break;
    }
}

void PanContainer::move(double ratio, bool horizontally) {
    moveBy(horizontally ? Point{ratio * _content->width(), 0} : Point{0, ratio * _content->height()});
}

void PanContainer::moveBy(Point distance) {
    auto& area = _contentArea;
    double x = _content->x() + (horizontalLock ? 0 : distance.x), y = _content->y() + (verticalLock ? 0 : distance.y);
    _content->setPosition(clamped(x, _content->width(), area.x, area.width),
                          clamped(y, _content->height(), area.y, area.height));
}

} // namespace zumo
