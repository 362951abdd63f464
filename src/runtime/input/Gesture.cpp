/*
 * Turns pointer input from two display trees into one course of touchBegan, touchMoved and
 * touchEnded, and works out gesture states from it. An object of the first tree reports whole
 * touches; one of the classic tree is heard for the press only, and its stage then for moves and
 * the release. The base keeps start, state and offset and dispatches STATE at a change, while the
 * pan and swipe gestures decide when a movement counts.
 */
#include "runtime/input/Gesture.h"

#include "runtime/vector/Stage.h"

namespace zumo {

namespace {
constexpr std::uint64_t speedTime = 100; ///< milliseconds in which the speed of a drag is measured
} // namespace

// Only the listeners go: a touch under way keeps its state until the next touchBegan resets it.
void Gesture::setTarget(std::nullptr_t) {
    leaveClassicStage();
    if (auto* old = _target.get()) old->removeListeners(this);
    _target = {};
}

void Gesture::setTarget(DisplayObject* target) {
    setTarget(nullptr);
    if (!target) return;
    _target = Weak<EventDispatcher>(target);
    target->addListener(TouchEvent::TOUCH, this, &Gesture::onTouch);
}

void Gesture::setTarget(vec::DisplayObject* target) {
    setTarget(nullptr);
    if (!target) return;
    _target = Weak<EventDispatcher>(target);
    target->addListener(vec::MouseEvent::PRESS, this, &Gesture::onPress);
}

// Climbs to the ancestor directly below the root and converts into its space: for a button in a
// layer in the root, that is the layer. Without a target, or with the root as target, the position
// stays as it came.
Point Gesture::inDesignUnits(const vec::MouseEvent& event) const {
    // The classic stage counts in pixels; what stands on it is scaled to the layout.
    auto* layer = static_cast<vec::DisplayObject*>(_target.get());
    while (layer && layer->parent() && layer->parent()->parent()) layer = layer->parent();
    return layer && layer->parent() ? layer->toLocal(event.at) : event.at;
}

void Gesture::onPress(vec::MouseEvent& event) {
    auto* stage = static_cast<vec::DisplayObject*>(_target.get())->stage();
    if (!stage) return;
    leaveClassicStage();
    _classicStage = Weak<EventDispatcher>(stage);
    stage->addListener(vec::MouseEvent::MOVE, this, &Gesture::onMove);
    stage->addListener(vec::MouseEvent::RELEASE, this, &Gesture::onRelease);
    touchBegan(inDesignUnits(event), event.milliseconds);
}

void Gesture::onMove(vec::MouseEvent& event) { touchMoved(inDesignUnits(event), event.milliseconds); }

void Gesture::onRelease(vec::MouseEvent& event) {
    leaveClassicStage();
    touchEnded(inDesignUnits(event), event.milliseconds);
}

void Gesture::leaveClassicStage() {
    auto* stage = _classicStage.get();
    if (!stage) return;
    stage->removeListener(vec::MouseEvent::MOVE, this, &Gesture::onMove);
    stage->removeListener(vec::MouseEvent::RELEASE, this, &Gesture::onRelease);
    _classicStage = {};
}

void Gesture::onTouch(TouchEvent& event) {
    auto& touch = event.touch;
    switch (touch.phase) {
    case TouchPhase::hover: break;
    case TouchPhase::began: return touchBegan(touch.at, touch.milliseconds);
    case TouchPhase::moved: return touchMoved(touch.at, touch.milliseconds);
    case TouchPhase::ended:
    case TouchPhase::cancelled: return touchEnded(touch.at, touch.milliseconds);
    }
}

double Gesture::measure(Point movement) const {
    switch (direction) {
    case Direction::vertical: return std::abs(movement.y);
    case Direction::horizontal: return std::abs(movement.x);
    case Direction::any: break;
    }
    return movement.length();
}

void Gesture::touchBegan(Point at, std::uint64_t milliseconds) {
    // The last release may never have come, when the target was taken away.
    if (_touching) reset();
    _touching = true;
    _start = at;
    _startMilliseconds = milliseconds;
}

void Gesture::touchMoved(Point, std::uint64_t) {}

// A gesture still possible fails, one that began ends, and a recognised one gets no further state
// but possible. After a drag listeners thus hear ended and then possible.
void Gesture::touchEnded(Point, std::uint64_t) {
    if (!_touching) return;
    _touching = false;
    if (_state == State::possible)
        changeState(State::failed);
    else if (_state != State::recognised)
        changeState(State::ended);
    reset();
}

void Gesture::changeState(State state) {
    _state = state;
    dispatch(STATE);
}

void Gesture::reset() {
    _touching = false;
    _offset = {};
    if (_state != State::possible) changeState(State::possible);
}

void PanGesture::touchBegan(Point at, std::uint64_t milliseconds) {
    Gesture::touchBegan(at, milliseconds);
    _last = at;
    _moves.clear();
}

void PanGesture::touchMoved(Point at, std::uint64_t milliseconds) {
    if (!touching()) return;
    // _last moves on even within the slop, so the first offset is one step alone: with positions
    // 0, 6 and 12 and a slop of 10 it is 6, not 12.
    Point movement = at - std::exchange(_last, at);
    if (state() == State::possible && measure(at - start()) <= slop) return;
    setOffset(movement);
    forgetMovesBefore(milliseconds);
    _moves.push_back({movement, milliseconds});
    changeState(state() == State::possible ? State::began : State::changed);
}

void PanGesture::touchEnded(Point at, std::uint64_t milliseconds) {
    // Old moves must go before the base dispatches the ended state, when a listener may ask for
    // the velocity.
    forgetMovesBefore(milliseconds);
    Gesture::touchEnded(at, milliseconds);
}

void PanGesture::forgetMovesBefore(std::uint64_t milliseconds) {
    // A move made at 1000 is kept at 1099 and dropped at 1100. Adding on the left keeps the
    // unsigned numbers from wrapping below zero early on the clock.
    std::erase_if(_moves, [&](const Move& move) { return move.milliseconds + speedTime <= milliseconds; });
}

Point PanGesture::velocity() const {
    Point distance;
    for (auto& move : _moves) distance = distance + move.distance;
    // The divisor is the whole window, however short the drag: three moves of 20 units give 0.6
    // units a millisecond.
    return distance * (1.0 / speedTime);
}

void SwipeGesture::touchBegan(Point at, std::uint64_t milliseconds) {
    Gesture::touchBegan(at, milliseconds);
    _velocity = {};
}

void SwipeGesture::touchMoved(Point at, std::uint64_t milliseconds) {
    if (!touching() || state() != State::possible) return;
    Point movement = at - start();
    auto passed = milliseconds - startMilliseconds();
    _velocity = movement * (1.0 / double(std::max<std::uint64_t>(passed, 1)));
    // Past the longest time the state stays possible, so the release makes it failed.
    if (passed > longest || measure(movement) < distance) return;
    setOffset(movement);
    changeState(State::recognised);
}

} // namespace zumo
