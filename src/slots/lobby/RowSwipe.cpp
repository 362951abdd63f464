/*
 * Turns a horizontal pan into the position of a row, which follows the finger within wide bounds,
 * then glides into narrower ones and reports its rest. A new pan and reset() first stop a running
 * glide, or both would set x. The count of tiles has to be set before, as the bounds are worked
 * out from it.
 */
#include "slots/lobby/RowSwipe.h"

#include "slots/shell/Layout.h"

namespace zumo {

RowSwipe::RowSwipe(DisplayObject& touched, Ref<VistrelSprite> row, Clock& clock, const Measures& measures)
    : _pan(make<PanGesture>(&touched)), _row(std::move(row)), _clock(&clock), _measures(measures) {
    _pan->direction = Gesture::Direction::horizontal;
    _pan->addListener(Gesture::STATE, this, &RowSwipe::onPan);
}

RowSwipe::Bounds RowSwipe::bounds() const {
    double screen = SlotViewConfig::board().x;
    auto [margin, tile, step, dragFactor, throwFactor, farthest] = _measures;
    // Ten tiles of 200 with a step of 220 are 2180 long. On a screen of 1000 with a margin of 10,
    // restLeft is -1200, and the finger can pull the row from -1750 to 550.
    double length = _count == 0 ? 0 : static_cast<double>(_count - 1) * step + tile;
    double restLeft = screen - length - 2 * margin;
    double beyond = screen - margin - 2 * step;
    return {restLeft, 0, std::min(restLeft, 0.0) - beyond, beyond};
}

void RowSwipe::onPan(Event&) {
    switch (_pan->state()) {
    case Gesture::State::began:
        stop();
        _moving = true;
        dispatch(BEGAN);
        [[fallthrough]];
    case Gesture::State::changed: return drag();
    case Gesture::State::ended: dispatch(RELEASED); return glide();
    default: return; // a tap, or ready for the next
    }
}

void RowSwipe::drag() {
    auto allowed = bounds();
    _row->setX(std::clamp(_row->x() + _pan->offset().x * _measures.dragFactor, allowed.dragLeft, allowed.dragRight));
}

void RowSwipe::glide() {
    double farthest = _measures.farthestGlide * _measures.step;
    double thrown = std::clamp(velocity() * _measures.dragFactor * _measures.throwFactor, -farthest, farthest);

    auto allowed = bounds();
    // Not std::clamp below: a short row has its restLeft above restRight, which clamp does not
    // allow.
    double target = std::ceil(_row->x() + thrown);
    // A row that is shorter than the screen rests at either side of it.
    if (target < allowed.restLeft)
        target = allowed.restLeft;
    else if (target > allowed.restRight)
        target = allowed.restRight;
    _glide = animate(*_clock, this, _row, 0.5, ease::cubicOut).x(target).onEnd(&RowSwipe::rest);
}

void RowSwipe::stop() {
    if (auto running = std::exchange(_glide, nullptr)) running->stop();
}

void RowSwipe::reset(std::size_t tile) {
    stop();
    const auto& [margin, width, step, dragFactor, throwFactor, farthest] = _measures;
    const double middle = margin + static_cast<double>(tile) * step + width / 2;
    // In the row worked out in bounds(), tile 4 has its middle at 990 and sends the row to -490.
    // Tile 0 would give 390 and is held at 0, as a short row is.
    _row->setX(std::min(std::max(SlotViewConfig::board().x / 2 - middle, bounds().restLeft), 0.0));
    rest();
}

void RowSwipe::rest() {
    _moving = false;
    dispatch(RESTED);
}

} // namespace zumo
