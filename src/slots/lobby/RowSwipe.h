#pragma once

#include "runtime/input/Gesture.h"
#include "runtime/motion/Tween.h"
#include "slots/toolkit/Vistrel.h"

namespace zumo {

/// Lets a row of tiles follow the finger, glide on, and come to rest with one of its ends at the screen's.
class RowSwipe final : public EventDispatcher {
public:
    static constexpr EventType BEGAN{"RowSwipe.began"};
    static constexpr EventType RELEASED{"RowSwipe.released"};
    static constexpr EventType RESTED{"RowSwipe.rested"};

    struct Measures {
        double margin; ///< before the first tile and after the last
        double tile;
        double step;            ///< from one tile to the next
        double dragFactor = 1;  ///< how much quicker than the finger it is
        double throwFactor = 0; ///< how far it glides for each unit a millisecond of speed
        int farthestGlide = 3;  ///< in tiles
    };
    /// Held by `touched`, in which `row` lies.
    RowSwipe(DisplayObject& touched, Ref<VistrelSprite> row, Clock& clock, const Measures& measures);

    /// How many tiles there are now.
    void setCount(std::size_t count) { _count = count; }
    /// From the first move that counts until it rests.
    bool moving() const { return _moving; }
    /// Of the finger that let go, in units a millisecond.
    double velocity() const { return _pan->velocity().x; }
    /// Where it is.
    void stop();
    /// At once to where this tile stands in the middle, as far as the row goes.
    void reset(std::size_t tile = 0);

private:
    void onPan(Event& event);
    void drag();
    void glide();
    void rest();

    /// Where the row may stand.
    struct Bounds {
        double restLeft, restRight, dragLeft, dragRight;
    };
    Bounds bounds() const;

    const Ref<PanGesture> _pan;
    const Ref<VistrelSprite> _row;
    Ref<Clock> _clock;
    const Measures _measures;
    std::size_t _count = 0;
    bool _moving = false;
    Ref<Motion> _glide;
};

} // namespace zumo
