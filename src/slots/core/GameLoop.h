#pragma once

#include "runtime/core/Clock.h"
#include "slots/core/SlotsActor.h"

namespace zumo {

/// The game's clock. Announces GameLoopEvent::TIMER every 50 ms and knows the time here and at the server.
///
/// It stands still in the background and while the device sleeps; the first tick after that covers all that time.
class GameLoop final : public SlotsActor {
public:
    static constexpr double TIMER_DELAY = 0.05; ///< seconds

    /// Also goes on after a pause. Started twice, it ticks once.
    void start();
    void stop();
    bool running() const { return _timer && _timer->running(); }

    /// Milliseconds since 1970; -1 before the first tick.
    double clientTime() const { return _clientTime; }
    /// The same by the server's clock; -1 until it is known.
    double serverTime() const { return _serverTime; }
    void initServerTime(double seconds) { _serverTime = seconds * 1000; }

    void cleanUp() override;

private:
    void tick();

    Ref<Timer> _timer;
    double _clientTime = -1;
    double _serverTime = -1;
};

} // namespace zumo
