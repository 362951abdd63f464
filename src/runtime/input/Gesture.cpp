#include "runtime/input/Gesture.h"

namespace zumo {

Gesture::Gesture(DisplayObject* target) { setTarget(target); }

void Gesture::setTarget(DisplayObject* target) {
    if (auto* old = _target.get()) old->removeListeners(this);
    _target = Weak<DisplayObject>(target);
    if (target) target->addListener(TouchEvent::TOUCH, this, &Gesture::onTouch);
}

void Gesture::onTouch(TouchEvent& event) {
    auto& touch = event.touch;
    switch (touch.phase) {
    case TouchPhase::hover: break;
    case TouchPhase::began: return touchBegan(touch.at, touch.milliseconds);
    case TouchPhase::moved: return touchMoved(touch.at, touch.milliseconds);
    case TouchPhase::ended: return touchEnded(touch.at, touch.milliseconds);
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
}

void PanGesture::touchMoved(Point at, std::uint64_t) {
    if (!touching()) return;
    Point movement = at - std::exchange(_last, at);
    if (state() == State::possible && measure(at - start()) <= slop) return;
    setOffset(movement);
    changeState(state() == State::possible ? State::began : State::changed);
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
    if (passed > longest || measure(movement) < distance) return;
    setOffset(movement);
    changeState(State::recognised);
}

} // namespace zumo
