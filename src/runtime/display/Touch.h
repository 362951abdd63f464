#pragma once

#include "runtime/display/DisplayObject.h"

namespace zumo {

enum class TouchPhase {
    hover,
    began,
    moved,
    ended,
    cancelled ///< taken from the player: it ends, and means nothing
};

/// The pointer, from the press to the release. It keeps the object on which it began as its target.
struct Touch {
    TouchPhase phase = TouchPhase::hover;
    Point at; ///< in stage coordinates
    Point previous;
    Point start;                    ///< where it began
    std::uint64_t milliseconds = 0; ///< on the program's clock
    Ref<DisplayObject> target;      ///< nothing when it has died meanwhile

    Point in(const DisplayObject& space) const { return space.toLocal(at); }
    Point previousIn(const DisplayObject& space) const { return space.toLocal(previous); }
};

/// Sent to the touched object and its parents.
class TouchEvent final : public Event {
public:
    static constexpr EventType TOUCH{"touch"};

    TouchEvent(EventType type, const Touch& touch, bool left = false) : Event(type, true), touch(touch), left(left) {}
    Touch touch;
    bool left; ///< the hovering pointer is no longer on the object that hears this

    /// The touch when it is on this object or in it. Nothing when the pointer has just left the object.
    const Touch* on(const DisplayObject& object) const {
        // What was touched may be gone from the tree by now, but not for those who saw the touch begin in them.
        bool here = &object == currentTarget() ? !left : touch.target && touch.target->isWithin(object);
        return here ? &touch : nullptr;
    }
    /// The same for one phase only.
    const Touch* on(const DisplayObject& object, TouchPhase phase) const {
        return touch.phase == phase ? on(object) : nullptr;
    }
};

} // namespace zumo
