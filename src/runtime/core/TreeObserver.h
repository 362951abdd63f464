#pragma once

#include "runtime/core/Object.h"

namespace zumo {

/// Hears what enters and leaves a display tree, during the very call that adds or removes it. Parents enter before
/// their children and leave after them.
class TreeObserver {
public:
    virtual ~TreeObserver() = default;
    virtual void entered(Object& view) = 0;
    virtual void left(Object& view) = 0;
};

} // namespace zumo
