#pragma once

#include "runtime/core/Clock.h"
#include "runtime/display/Texture.h"
#include "runtime/vector/Sprite.h"

namespace zumo {

/// Coins that fly one after the other to where they are counted. They finish their way whatever becomes of the screen
/// that they came from.
struct FlyingCoins {
    Ref<Texture> picture;
    Point from, to;
    int count = 10;
    double interval = 0.15; ///< seconds from one to the next
    double size = 64;

    void start(vec::Sprite& layer, Clock& clock) const;
};

} // namespace zumo
