#pragma once

#include "runtime/display/Texture.h"
#include "spriter/Rig.h"

namespace zumo::spriter {

/// Where a rig finds its pictures: which atlas, and how its files are called there.
///
/// A file "body/arm.png" is the texture "hero/body/arm" of a pack with the folder name "hero/".
struct TexturePack {
    Ref<TextureAtlas> atlas = {};
    std::string folderName = {};
    std::string textureName = {}; ///< when there is one: the texture of the first file of every folder

    /// A texture for each of the rig's files. One that the atlas lacks is logged and replaced by a plain stand-in.
    std::vector<Ref<Texture>> texturesOf(const ScmlData& rig) const;
    /// The same with the digits of a text in place of the files that are called 1, 2, 3 and so on. Where the text has
    /// no digit for one, it stays blank.
    std::vector<Ref<Texture>> texturesOf(const ScmlData& rig, std::string_view digits) const;

private:
    Ref<Texture> find(const std::string& name) const;
};

} // namespace zumo::spriter
