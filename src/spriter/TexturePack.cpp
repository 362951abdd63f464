/*
 * Pairs a rig's files with textures of an atlas, one per file and in the same order, since callers
 * pick them by index.
 */
#include "spriter/TexturePack.h"

#include "runtime/core/Log.h"

namespace zumo::spriter {

Ref<Texture> TexturePack::find(const std::string& name) const {
    if (auto texture = atlas ? atlas->texture(name) : nullptr) return texture;
    log::error("TexturePack", "Texture {} did not exist in the provided TextureAtlas.", name);
    static const Bitmap standIn = brokenPicture();
    return Texture::of(standIn);
}

std::vector<Ref<Texture>> TexturePack::texturesOf(const ScmlData& rig) const {
    std::vector<Ref<Texture>> textures;
    for (auto& file : rig.files) {
        bool named = file.firstOfFolder && !textureName.empty();
        textures.push_back(find(named ? textureName : folderName + file.name.substr(0, file.name.rfind('.'))));
    }
    return textures;
}

std::vector<Ref<Texture>> TexturePack::texturesOf(const ScmlData& rig, std::string_view digits) const {
    auto textures = texturesOf(rig);
    // With files 1.png, 2.png and 3.png and the digits 75, the first shows 7, the second 5 and the
    // third "blank". Digits are given out in the order of the rig's list, not by the number in the
    // name.
    for (std::size_t i = 0; i < rig.files.size(); ++i) {
        bool placeholder = number(Value(rig.files[i].name.substr(0, rig.files[i].name.rfind('.'))), 0) >= 1;
        if (!placeholder) continue;
        bool digit = !digits.empty() && digits[0] >= '0' && digits[0] <= '9';
        textures[i] = find(folderName + (digit ? std::string(1, digits[0]) : "blank"));
        if (digit) digits.remove_prefix(1);
    }
    return textures;
}

} // namespace zumo::spriter
