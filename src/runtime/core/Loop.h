#pragma once

#include "runtime/core/Clock.h"

#include <condition_variable>
#include <mutex>

namespace zumo {

/// The one thread that the game runs on. Work done elsewhere (transfers, decoding, SQL) comes back through post().
class Loop final : public Object {
public:
    /// `slept` tells how many seconds the device has slept since it was switched on.
    explicit Loop(std::function<double()> slept = deviceSlept);
    ~Loop() override;

    /// From any thread: runs the call in the next turn.
    void post(std::function<void()> call);
    /// The same for an owner on this thread: nothing happens when it is gone by then.
    template<class Owner>
    void later(Owner* owner, std::function<void()> call) {
        post([weak = Weak<Object>(owner), call = std::move(call)] {
            if (weak) call();
        });
    }

    /// One turn: what was posted, then the clocks. Dropped objects are destroyed at its end.
    void turn(double seconds);
    /// Sleeps until something is posted or the time is over.
    void wait(double seconds);

    /// Time that never pauses: time-outs of the outside world.
    Clock& realClock() { return *_realClock; }
    /// Time of everything on the screen; stands still in the background.
    Clock& frameClock() { return *_frameClock; }

    /// The date, in milliseconds since 1970. Moves with the loop's clock, so a test can make it tomorrow, and also
    /// while the device sleeps and all clocks stand still.
    std::int64_t wallMilliseconds() const;

    /// The loop of this thread; there is one while the program runs.
    static Loop& current();

private:
    static double deviceSlept();
    std::int64_t sleptMilliseconds() const;

    Ref<Clock> _realClock = make<Clock>();
    Ref<Clock> _frameClock = make<Clock>();
    std::function<double()> _slept;
    std::int64_t _wallStart; ///< without what had been slept by then
    std::mutex _mutex;
    std::condition_variable _arrived;
    std::vector<std::function<void()>> _posted;
    Loop* _previous;
};

} // namespace zumo
