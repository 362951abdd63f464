#pragma once

#include "runtime/core/Clock.h"
#include "runtime/core/Value.h"
#include "runtime/motion/Timeline.h"
#include "runtime/vector/Clip.h"
#include "runtime/vector/Stage.h"

namespace zumo {

/// The wheel of eight prizes. A swipe or a tap asks for a turn; it turns until it is told where to stop.
class StPatrickWheel final : public Object {
public:
    static constexpr int slices = 8;

    /// `art` has the wheel and the arrow that shows the swipe, `config` what each slice is worth. Throws when there is
    /// no wheel.
    StPatrickWheel(vec::Clip& art, const Value& config, Clock& clock);
    void postConstruct() override;

    std::function<void()> swiped, ticked, stopped;

    /// Shows the arrow and takes swipes, or neither.
    void setArrowState(bool shown);
    void startSpin();
    /// Nothing means that there is no prize: the wheel comes to rest between two slices.
    void setStopPosition(std::optional<int> slice) { _stop = slice.value_or(noPrize); }
    /// Moves a little and falls back.
    void showNotEnoughClover();
    void glowSlice(int slice, std::function<void()> done);

private:
    static constexpr int noPrize = -1;
    void write(const Value& config);
    void onPress(vec::MouseEvent& event);
    void onMove(vec::MouseEvent& event);
    void onRelease(vec::MouseEvent& event);
    void ask();
    void forgetTouch();
    int angleOf(Point at) const;
    void runStage();
    void runOut();
    void turn(double degrees, double seconds, Ease ease, std::function<void()> done);
    void tick();

    Clock* _clock;
    vec::Sprite* _wheel;
    vec::Sprite* _arrow;
    Ref<Motion> _hint;
    std::optional<int> _touched; ///< the angle at which a swipe began
    std::optional<Point> _pressedAt;
    std::optional<int> _stop;
    int _lastTick = 0;
    double _lastTickAt = 0;
};

} // namespace zumo
