#pragma once

#include "slots/friends/PlayerTile.h"
#include "slots/toolkit/AnimationsPool.h"

namespace zumo {

/// The pictures of a room's rounds, by the names that the room's settings give them.
struct RoundArt {
    const AnimationsPool& animations;
    Value names;              ///< the ids of the animations
    Ref<Texture> defaultFace; ///< of players without a picture
    BuddyLoadAsset& faces;    ///< of all others

    /// Something to put on the screen; empty when the room has no such picture.
    Ref<VistrelSprite> operator()(std::string_view name) const;
};

} // namespace zumo
