#pragma once

#include "runtime/core/Event.h"

#include <limits>

namespace zumo {

/// Something that moves on with time: a tween, a film clip, another clock.
class Animated {
public:
    virtual ~Animated() = default;
    virtual void advanceTime(double seconds) = 0;
};

/// A call that waits for its time. Kept by its clock; keep a Ref only to cancel it.
class Timer final : public Object {
public:
    void cancel() { _cancelled = true; }
    bool running() const { return !_cancelled; }

private:
    friend class Clock;
    Weak<Object> _owner;
    std::function<void()> _call;
    double _due = 0;
    double _interval = 0;
    int _timesLeft = 1;
    std::uint32_t _round = 0;
    bool _cancelled = false;
};

/// Time as a part of the game sees it. The program advances the topmost clock once a frame, tests by hand; a clock that
/// runs in another goes with it. Leaving a room purges the room's clock and nobody else's.
class Clock final : public Object, public Animated {
public:
    static constexpr int forever = std::numeric_limits<int>::max();

    /// Seconds that this clock has run.
    double now() const { return _now; }
    std::uint64_t milliseconds() const { return static_cast<std::uint64_t>(_now * 1000 + 0.5); }

    /// Runs all that is due, in the order of time, then everything animated.
    void advanceTime(double seconds) override;
    /// A paused clock ignores the time that passes.
    void pause(bool paused) { _paused = paused; }
    bool paused() const { return _paused; }

    /// Calls later, or again and again. The call ends with its owner, at the latest.
    template<class Owner, class F>
    Ref<Timer> after(double seconds, Owner* owner, F call) {
        return every(seconds, owner, std::move(call), 1);
    }
    template<class Owner, class F>
    Ref<Timer> every(double seconds, Owner* owner, F call, int times = forever) {
        if constexpr (std::is_member_function_pointer_v<F>)
            return schedule(
                seconds, *owner, [owner, call] { (owner->*call)(); }, times);
        else
            return schedule(seconds, *owner, std::move(call), times);
    }
    /// Cancels all calls of the owner.
    void cancel(const Object* owner);

    /// Moves an object with this clock until it is removed or gone. Once in, adding it again changes nothing.
    template<class T>
    void add(T* animated) {
        attach(*animated, *animated, nullptr);
    }
    /// The same, and keeps it alive.
    template<class T>
    void keep(const Ref<T>& animated) {
        attach(*animated, *animated, Ref<Object>(animated));
    }
    void remove(const Object* animated);
    bool contains(const Object* animated) const;

    /// Drops every call and everything animated.
    void purge();
    bool idle() const { return _timers.empty() && _animated.empty(); }

private:
    struct Passenger {
        Weak<Object> object;
        Ref<Object> kept;
        Animated* animated;
    };
    Ref<Timer> schedule(double seconds, Object& owner, std::function<void()> call, int times);
    void attach(Object& object, Animated& animated, Ref<Object> kept);
    void runDueTimers(double until);
    void insert(const Ref<Timer>& timer);
    static double dueTime(const Ref<Timer>& timer);

    double _now = 0;
    bool _paused = false;
    std::vector<Ref<Timer>> _timers; ///< earliest first; of equal ones, the one made first
    std::vector<Passenger> _animated;
    int _walking = 0;
    std::uint32_t _round = 0;
};

} // namespace zumo
