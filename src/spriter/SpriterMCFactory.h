#pragma once

#include "spriter/SpriterMC.h"

namespace zumo {

/// All rigs that are loaded, by name. Views make their clips here:
///
///     auto glow = SpriterMCFactory::createSpriterMC("glow", "rigs/glow.json", {atlas});
///     addChild(glow);
///     glow->play();
///
/// Rigs are dropped when a room is left; clips that are still shown keep what they need.
class SpriterMCFactory final {
public:
    using Loaded = std::function<void(const Value& document)>;
    /// Fetches a rig's document: a JSON record, or the text of an XML one. What is missing is told as a missing Value.
    using Loader = std::function<void(const std::string& path, Loaded done)>;
    static void setLoader(Loader loader);

    /// Loads a rig and makes its first clip. A rig of the same name is replaced.
    template<class Clip = SpriterAnimation>
    static Ref<Clip> createSpriterMC(const std::string& name, const std::string& path, spriter::TexturePack pack,
                                     double scale = 1) {
        return make<Clip>(loadRig(name, path, std::move(pack)), scale);
    }
    static Ref<SpriterRig> loadRig(const std::string& name, const std::string& path, spriter::TexturePack pack);

    /// Another clip of a rig. Throws std::logic_error when there is none of this name.
    template<class Clip = SpriterAnimation>
    static Ref<Clip> generateInstance(const std::string& name, double scale = 1) {
        return make<Clip>(rig(name), scale);
    }
    /// The same rig under another name, with other pictures.
    static void duplicateSpriterData(const std::string& name, const std::string& newName, spriter::TexturePack pack);

    static Ref<SpriterRig> rig(const std::string& name);
    static bool has(const std::string& name);
    static std::vector<std::string> getScmlDataNames();
    static void dispose(const std::string& name);
    static void cleanUp();
};

} // namespace zumo
