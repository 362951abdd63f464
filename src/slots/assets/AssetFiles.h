#pragma once

#include "runtime/display/Bitmap.h"
#include "runtime/media/Sound.h"
#include "slots/core/Assets.h"

#include <span>

namespace zumo {

/// What the files of an asset hold, read away from the loop's thread. Which member speaks depends on the type.
struct DecodedAsset {
    Bitmap picture;
    SoundData sound;
    Value data;
    std::string text;
};

/// What to add to an asset's address to get its files: a sprite sheet has two. Empty when nobody knows the type.
std::span<const std::string_view> assetEndings(std::string_view type);

/// A rig that came compacted, written out, so that the copy that is kept need not be restored at every start. Any other
/// file stays as it is.
std::string restoredRig(std::string file, std::string_view name);

/// Throws when the files, in the order of their endings, are broken. Needs nothing of the loop's thread.
DecodedAsset decodeAsset(std::string_view type, const std::vector<std::string>& files, std::string_view name);

/// What they make: a Texture, a TextureAtlas, a Sound, a vec::Art, or the data themselves. Throws when they make none.
AssetContent assetContent(std::string_view type, DecodedAsset decoded, std::string_view name);

} // namespace zumo
