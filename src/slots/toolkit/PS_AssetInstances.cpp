/*
 * Builds particle systems by name and keeps the parsed effects and decoded pictures in maps, so
 * that later systems share them.
 */
#include "slots/toolkit/PS_AssetInstances.h"

namespace zumo {

std::string PS_AssetInstances::read(const std::string& name) const {
    // A file that cannot be had becomes an empty text, which is passed on to the parser or
    // decoder.
    return _folders->application.read("builtin/particles/" + name).value_or("");
}

Ref<PDParticleSystem_2> PS_AssetInstances::create(const std::string& effect, const std::string& picture) {
    if (!_effects.contains(effect))
        log::guarded("PS_AssetInstances", [&] {
            auto file = effect + ".xml";
            _effects[effect]; // a broken one is not read again
            _effects[effect] = ParticleConfig::parse(read(file), file);
        });
    // A reference into the map: what is decoded below stays for the next call, and while the entry
    // is null the next call tries again.
    auto& texture = _pictures[picture];
    if (!texture) {
        auto file = picture + ".png";
        auto data = read(file);
        texture = Texture::decoded(std::as_bytes(std::span(data)), file);
    }
    return make<PDParticleSystem_2>(_effects[effect], texture);
}

} // namespace zumo
