#pragma once

#include "runtime/display/Touch.h"

namespace zumo {

namespace vec {
class DisplayObject;
class MouseEvent;
} // namespace vec

/// Follows the pointer from a press on one object, or on anything in it, to the release, and tells in states what it
/// makes of that. Whoever uses it keeps it.
///
/// Subclasses that want to know more override the steps and call the base first.
class Gesture : public EventDispatcher {
public:
    enum class State {
        possible,   ///< nothing yet, or all over
        began,      ///< the first move that counts
        changed,    ///< every further one
        ended,      ///< the release
        recognised, ///< done at once, for gestures that have no course
        failed      ///< released, and it was none
    };
    /// Sent for every new state, while it holds.
    static constexpr EventType STATE{"gestureState"};

    /// What the movement must be like to count: any, up and down, or sideways.
    enum class Direction { any, vertical, horizontal };

    Gesture() = default;
    explicit Gesture(DisplayObject* target) { setTarget(target); }
    explicit Gesture(vec::DisplayObject* target) { setTarget(target); }
    /// Follows an object of either tree instead of the last one; nothing to follow none.
    void setTarget(DisplayObject* target);
    void setTarget(vec::DisplayObject* target);
    void setTarget(std::nullptr_t);

    State state() const { return _state; }
    bool touching() const { return _touching; }
    /// How far the last move went, in design units.
    Point offset() const { return _offset; }

    /// The steps of a touch, in design units.
    virtual void touchBegan(Point at, std::uint64_t milliseconds);
    virtual void touchMoved(Point at, std::uint64_t milliseconds);
    virtual void touchEnded(Point at, std::uint64_t milliseconds);

    Direction direction = Direction::any;

protected:
    /// Tells the listeners.
    virtual void changeState(State state);
    /// Ready for the next touch.
    virtual void reset();

    void setOffset(Point offset) { _offset = offset; }
    Point start() const { return _start; }
    std::uint64_t startMilliseconds() const { return _startMilliseconds; }
    /// The part of a movement that counts in this direction.
    double measure(Point movement) const;

private:
    void onTouch(TouchEvent& event);
    void onPress(vec::MouseEvent& event);
    void onMove(vec::MouseEvent& event);
    void onRelease(vec::MouseEvent& event);
    Point inDesignUnits(const vec::MouseEvent& event) const;
    void leaveClassicStage();

    Weak<EventDispatcher> _target;
    Weak<EventDispatcher> _classicStage; ///< heard from the press to the release
    State _state = State::possible;
    bool _touching = false;
    Point _offset;
    Point _start;
    std::uint64_t _startMilliseconds = 0;
};

/// Drags something along.
class PanGesture : public Gesture {
public:
    using Gesture::Gesture;
    void touchBegan(Point at, std::uint64_t milliseconds) override;
    void touchMoved(Point at, std::uint64_t milliseconds) override;
    void touchEnded(Point at, std::uint64_t milliseconds) override;

    /// How fast the finger was in the last tenth of a second, in units a millisecond: a finger that rested before it
    /// let go throws nothing.
    Point velocity() const;

    double slop = 10; ///< how far a finger may tremble before it is a drag

private:
    struct Move {
        Point distance;
        std::uint64_t milliseconds;
    };
    void forgetMovesBefore(std::uint64_t milliseconds);

    Point _last;
    std::vector<Move> _moves; ///< the latest that counted
};

/// A quick stroke: recognised as soon as it is long enough.
class SwipeGesture : public Gesture {
public:
    using Gesture::Gesture;
    void touchBegan(Point at, std::uint64_t milliseconds) override;
    void touchMoved(Point at, std::uint64_t milliseconds) override;

    /// From the press to the last move, in units a millisecond.
    Point averageVelocity() const { return _velocity; }

    double distance = 40;
    std::uint64_t longest = 500; ///< milliseconds

private:
    Point _velocity;
};

} // namespace zumo
