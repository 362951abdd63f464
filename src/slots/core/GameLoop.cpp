/*
 * Repeats a timer that measures the wall time between ticks and announces it to listeners.
 */
#include "slots/core/GameLoop.h"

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
    auto now = static_cast<double>(Loop::current().wallMilliseconds());
    // The first tick has none before it, so it reports 0.
    double passed = _clientTime < 0 ? 0 : now - _clientTime;
    _clientTime = now;
    // Moves on by the client's elapsed time once set.
    if (_serverTime >= 0) _serverTime += passed;
    dispatch<GameLoopEvent>(GameLoopEvent::TIMER, _clientTime, passed);
}

} // namespace zumo
