/*
 * Plays a sorted list of motions and calls as one motion. Motion::moveTo hands show() a time
 * within the run; going ahead, the steps are walked in order of start, going back, in reverse. A
 * child gets that time less its own start.
 */
#include "runtime/motion/Timeline.h"

namespace zumo {

namespace {
constexpr double instant = 1e-9;
}

Timeline::~Timeline() {
    for (auto& step : _steps)
        if (step.motion) step.motion->_parent = nullptr;
}

void Timeline::insert(Step step) {
    // Steps with equal starts keep the order in which they were added.
    auto place = std::ranges::upper_bound(_steps, step.start, {}, &Step::start);
    _steps.insert(place, std::move(step));
}

Timeline& Timeline::at(double seconds, const Ref<Motion>& motion) {
    motion->_parent = this;
    _lastStart = seconds;
    // The length is taken now, so delay and repeats have to be set before.
    _length = std::max(_length, seconds + motion->totalLength());
    insert({seconds, motion, nullptr});
    return *this;
}

Timeline& Timeline::call(std::function<void()> call) {
    insert({_length, nullptr, std::move(call)});
    return *this;
}

void Timeline::begin() {
    for (auto& step : _steps)
        if (step.motion && step.start + step.motion->_delay <= 0 && !std::exchange(step.motion->_begun, true))
            step.motion->begin();
}

void Timeline::show(double time) {
    if (time < _shown)
        backward(time);
    else
        forward(time);
    _shown = time;
}

void Timeline::forward(double time) {
    for (std::size_t i = 0; i < _steps.size() && _steps[i].start <= time + instant && !_ended; ++i) {
        auto& step = _steps[i];
        if (step.motion) {
            if (!step.motion->_ended) step.motion->moveTo(time - step.start);
        } else if (!std::exchange(step.called, true)) {
            Motion::call(step.call);
        }
    }
}

void Timeline::backward(double time) {
    // Last step first, so that the earliest has the final word on a shared property: from 2.5 back
    // to 1, a tween at 2 rewinds before the one at 0 is placed at 1.
    for (std::size_t i = _steps.size(); i-- > 0;) {
        auto& step = _steps[i];
        double own = time - step.start;
        if (!step.motion) {
            if (own <= instant) step.called = false;
        } else if (own <= instant) {
            step.motion->rewind();
        } else if (step.motion->hasBegun() && own < step.motion->totalLength()) {
            // Otherwise forward() would skip it from now on.
            step.motion->_ended = false;
            step.motion->moveTo(own);
        }
    }
}

void Timeline::rewind() {
    Motion::rewind();
    backward(0);
    _shown = 0;
}

bool Timeline::spent() const {
    bool any = false;
    for (auto& step : _steps) {
        if (!step.motion) continue;
        if (!step.motion->spent()) return false;
        any = true;
    }
    return any;
}

} // namespace zumo
