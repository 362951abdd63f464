#pragma once

#include "runtime/display/Batch.h"

namespace zumo {

/// What the pointer does, in pixels of the window.
struct PointerEvent {
    enum class Action { press, move, release, leave };
    Action action;
    Point at;
    std::uint64_t milliseconds;
};

/// A display tree of another kind that the program shows above the stage. Both hear the pointer, each for itself.
class Overlay {
public:
    virtual ~Overlay() = default;
    /// One frame has passed. Called as often as frames are shown.
    virtual void advance(double seconds) = 0;
    virtual void draw(Batch& batch) = 0;
    virtual void pointer(const PointerEvent& event) = 0;
    virtual bool wantsHandCursor() const { return false; }
    /// Whether what was pressed last has left the tree since.
    virtual bool isPressedGone() const { return false; }
};

} // namespace zumo
