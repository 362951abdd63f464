#pragma once

#include "runtime/motion/Motion.h"

namespace zumo {

/// Motions one after another and side by side, run as one:
///
///     auto pulse = make<Timeline>(this);
///     pulse->then(tween(this, _win, 2).scale(1.3).color(0xFFFF00));
///     pulse->then(tween(this, _win, 1).scale(1).color(0xFFFFFF));
///     pulse->start(clock);
class Timeline final : public Motion {
public:
    explicit Timeline(Object* owner) : Motion(owner) {}
    ~Timeline() override;

    /// After everything so far.
    Timeline& then(const Ref<Motion>& motion) { return at(_length, motion); }
    /// Together with the motion added last.
    Timeline& with(const Ref<Motion>& motion) { return at(_lastStart, motion); }
    Timeline& at(double seconds, const Ref<Motion>& motion);
    /// A call after everything so far.
    Timeline& call(std::function<void()> call);
    Timeline& wait(double seconds) {
        _length += seconds;
        return *this;
    }

    double length() const override { return _length; }

protected:
    void begin() override;
    void show(double time) override;
    void rewind() override;
    bool spent() const override;
    void letGo(const Object*) override {}

private:
    struct Step {
        double start;
        Ref<Motion> motion; ///< or nothing, for a call
        std::function<void()> call;
        bool called = false;
    };
    void insert(Step step);
    void forward(double time);
    void backward(double time);

    std::vector<Step> _steps; ///< by start
    double _length = 0;
    double _lastStart = 0;
    double _shown = 0;
};

} // namespace zumo
