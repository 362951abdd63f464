#pragma once

#include "runtime/core/Clock.h"

namespace zumo {

class Timeline;

/// Something that takes its time on a clock: a Tween, or a Timeline of several motions.
///
/// It belongs to an owner and ends with it, without a word. While it runs its clock keeps it, so a Ref is needed only
/// to stop it early. What a callback starts begins at the very moment the old motion ended, not a frame later.
class Motion : public Object, public Animated {
public:
    static constexpr int forever = Clock::forever;

    explicit Motion(Object* owner);
    ~Motion() override;

    /// Seconds to wait before it begins.
    void setDelay(double seconds) { _delay = seconds; }
    /// How often it runs in all, with a rest in between.
    void setRepeat(int times, double rest = 0);
    /// Every second run goes backwards.
    void setYoyo(bool yoyo) { _yoyo = yoyo; }

    void onStep(std::function<void()> call) { _onStep = std::move(call); }
    void onRepeat(std::function<void()> call) { _onRepeat = std::move(call); }
    void onEnd(std::function<void()> call) { _onEnd = std::move(call); }

    void start(Clock& clock);
    /// Ends it where it stands. Its end is not announced.
    void stop();
    void pause(bool paused = true) { _paused = paused; }
    /// From the beginning, with everything back where it was then, on the clock it ran on before.
    void restart();
    /// Also while it waits or is paused.
    bool running() const;

    /// One run, in seconds.
    virtual double length() const = 0;
    /// All of it, delay and repeats included.
    double totalLength() const;

    void advanceTime(double seconds) override;

protected:
    /// The first moment after the delay.
    virtual void begin() = 0;
    /// Puts everything in its place at this time of a run.
    virtual void show(double time) = 0;
    virtual void rewind();
    /// Whether anything is left that it could move.
    virtual bool spent() const = 0;
    /// Stops moving the target.
    virtual void letGo(const Object* target) = 0;

    void moveTo(double time);
    bool hasBegun() const { return _begun; }
    void call(const std::function<void()>& callback) const;
    const Motion& root() const;
    /// Ends the whole when nothing is left to move.
    void stopWhenSpent();

    /// Every motion that exists, running or not.
    static std::vector<Motion*>& all();

private:
    friend class Timeline;
    friend void stopMotionsOf(const Object* target);
    friend void stopMotionsFor(const Object* owner);
    void leaveClock();
    void announceEnd(double overshoot);

    Weak<Object> _owner;
    Weak<Clock> _clock;
    Motion* _parent = nullptr;
    std::function<void()> _onStep, _onRepeat, _onEnd;
    double _delay = 0;
    double _rest = 0;
    double _at = 0;   ///< own time, from the beginning of the delay
    double _seen = 0; ///< the clock's time up to which this has moved
    int _times = 1;
    int _round = 0;
    std::size_t _place; ///< in all()
    bool _yoyo = false;
    bool _paused = false;
    bool _started = false;
    bool _begun = false;
    bool _ended = false;
};

/// Ends all that moves the object, or waits to, where it stands and without a callback.
void stopMotionsOf(const Object* target);
/// Ends all that was made for the owner.
void stopMotionsFor(const Object* owner);

} // namespace zumo
