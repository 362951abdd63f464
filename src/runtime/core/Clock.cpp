/*
 * Runs timed calls and animated objects on a time of its own, which advanceTime moves on step by
 * step. Timers are held in order of their due time and run first; then the animated objects get
 * the same step. Since a call may change both lists meanwhile, entries are cancelled or emptied in
 * place, and the outermost advanceTime sweeps out the empty ones.
 */
#include "runtime/core/Clock.h"

#include "runtime/core/Log.h"

#include <algorithm>

namespace zumo {

Ref<Timer> Clock::schedule(double seconds, Object& owner, std::function<void()> call, int times) {
    auto timer = make<Timer>();
    timer->_owner = Weak<Object>(&owner);
    timer->_call = std::move(call);
    timer->_interval = std::max(seconds, 0.0);
    timer->_due = _now + timer->_interval;
    timer->_timesLeft = times;
    timer->_round = _round;
    insert(timer);
    return timer;
}

double Clock::dueTime(const Ref<Timer>& timer) { return timer->_due; }

void Clock::insert(const Ref<Timer>& timer) {
    // Goes behind those due at the same moment, so equals keep the order in which they were
    // inserted.
    _timers.insert(std::ranges::upper_bound(_timers, timer->_due, {}, &Clock::dueTime), timer);
}

void Clock::cancel(const Object* owner) {
    for (auto& timer : _timers)
        if (timer->_owner.watches(owner)) timer->cancel();
}

void Clock::attach(Object& object, Animated& animated, Ref<Object> kept) {
    if (contains(&object)) return;
    _animated.push_back({Weak<Object>(&object), std::move(kept), &animated});
}

void Clock::remove(const Object* animated) {
    Turn turn; // this may be the last that keeps it
    for (auto& passenger : _animated)
        if (passenger.object.watches(animated)) passenger = {};
}

bool Clock::contains(const Object* animated) const {
    return std::ranges::any_of(_animated, [&](auto& passenger) { return passenger.object.watches(animated); });
}

void Clock::purge() {
    for (auto& timer : _timers) timer->cancel();
    for (auto& passenger : _animated) passenger = {};
    if (_walking == 0) {
        _timers.clear();
        _animated.clear();
    }
}

void Clock::runDueTimers(double until) {
    ++_round;
    until += 1e-9; // ten steps of 0.1 must reach what is due at 1
    // A call that was made in this round for at once waits for the next: setting itself anew cannot hold the frame.
    auto isDue = [&](const Ref<Timer>& timer) { return timer->_interval > 0 || timer->_round != _round; };
    for (;;) {
        auto end = std::ranges::upper_bound(_timers, until, {}, &Clock::dueTime);
        auto next = std::find_if(_timers.begin(), end, isDue);
        if (next == end) return;
        Ref<Timer> timer = *next;
        // Out of the list before its call, which may insert others and so invalidate the iterator.
        _timers.erase(next);
        if (!timer->_owner) timer->cancel();
        if (timer->_cancelled) continue;

        // Time stands at the due moment during the call: in a step from 0.9 to 1.1, a timer due at
        // 1 that schedules another 0.05 later gets it due at 1.05, still within this step.
        _now = std::max(_now, timer->_due);
        if (timer->_timesLeft != forever && --timer->_timesLeft == 0) timer->cancel();
        log::outermost("Clock", [&] { timer->_call(); });
        if (timer->_cancelled) continue;
        // Counted from the due time, not from the end of the step, so that long steps cause no
        // drift. A zero interval still moves on by 0.001, which lets the loop end.
        timer->_due += std::max(timer->_interval, 0.001);
        insert(timer);
    }
}

void Clock::advanceTime(double seconds) {
    if (_paused || !(seconds >= 0)) return;
    Turn turn;
    Ref<Clock> keep(this);
    ++_walking;
    double until = _now + seconds;
    runDueTimers(until);
    _now = std::max(_now, until);

    // Indexes, since animated objects add others; those start with the next frame.
    for (std::size_t i = 0, count = _animated.size(); i < count && i < _animated.size(); ++i) {
        Ref<Object> object = _animated[i].object.lock();
        if (object) log::outermost("Clock", [&, animated = _animated[i].animated] { animated->advanceTime(seconds); });
    }
    if (--_walking == 0) std::erase_if(_animated, [](auto& passenger) { return !passenger.object; });
}

} // namespace zumo
