/*
 * Runs a thread's work in turns and keeps the date. post() queues calls under the mutex, turn()
 * takes the queue and runs it before both clocks advance, and wait() sleeps while it is empty. A
 * loop makes itself its thread's current one and puts the previous back when destroyed, so nested
 * loops have to end in reverse order.
 */
#include "runtime/core/Loop.h"

#include "runtime/core/Log.h"

#include <chrono>
#include <cmath>
#include <ctime>
#include <stdexcept>

namespace zumo {

namespace {
thread_local Loop* currentLoop = nullptr;
}

Loop::Loop(std::function<double()> slept) : _slept(std::move(slept)), _previous(std::exchange(currentLoop, this)) {
    using namespace std::chrono;
    // Sleep before the start is taken off because wallMilliseconds() adds the whole of it again:
    // 40 s must not count twice.
    _wallStart = duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count() - sleptMilliseconds();
}

Loop::~Loop() { currentLoop = _previous; }

Loop& Loop::current() {
    if (!currentLoop) throw std::logic_error("no event loop runs on this thread");
    return *currentLoop;
}

void Loop::post(std::function<void()> call) {
    {
        std::lock_guard lock(_mutex);
        _posted.push_back(std::move(call));
    }
    _arrived.notify_one();
}

void Loop::turn(double seconds) {
    std::vector<std::function<void()>> calls;
    {
        std::lock_guard lock(_mutex);
        // Swapped out so the calls run without the mutex, which post() locks; what they post waits
        // for the next turn.
        calls.swap(_posted);
    }
    for (auto& call : calls) {
        Turn turn;
        log::outermost("Loop", call);
    }
    _realClock->advanceTime(seconds);
    _frameClock->advanceTime(seconds);
}

void Loop::wait(double seconds) {
    std::unique_lock lock(_mutex);
    _arrived.wait_for(lock, std::chrono::duration<double>(seconds), [&] { return !_posted.empty(); });
}

std::int64_t Loop::wallMilliseconds() const {
    return _wallStart + static_cast<std::int64_t>(_realClock->milliseconds()) + sleptMilliseconds();
}

std::int64_t Loop::sleptMilliseconds() const { return std::llround(_slept() * 1000); }

double Loop::deviceSlept() {
    auto read = [](clockid_t clock) {
        timespec time{};
        clock_gettime(clock, &time);
        return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
    };
    double awake = read(CLOCK_MONOTONIC);
    return std::floor(read(CLOCK_BOOTTIME) - awake); // the two are read one after the other
}

} // namespace zumo
