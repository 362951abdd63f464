/*
 * Beats at a fixed interval while started, moves the client and server times forward and tells
 * listeners how much time has passed.
 */
#include "slots/app/GameLoop.h"

#include "runtime/core/Loop.h"

namespace zumo {

void GameLoop::start() {
    if (!running() && !cleaned()) _timer = Loop::current().realClock().every(TIMER_DELAY, this, &GameLoop::tick);
}

void GameLoop::stop() {
    if (_timer) _timer->cancel();
}

void GameLoop::cleanUp() {
    stop();
    SlotsActor::cleanUp();
}

void GameLoop::tick() {
    auto& loop = Loop::current();
    double now = loop.realClock().now() * 1000;
    double passed = 0;
    if (_clientTime < 0) {
        _clientTime = static_cast<double>(loop.wallMilliseconds());
    } else {
        // With the last tick at 5000 ms and this one at 5100, both times move on by 100. Wall time
        // is read only on the first tick.
        passed = now - _lastTick;
        _clientTime += passed;
        if (_serverTime >= 0) _serverTime += passed;
    }
    _lastTick = now;
    dispatch<GameLoopEvent>(GameLoopEvent::TIMER, _clientTime, passed);
}

} // namespace zumo
