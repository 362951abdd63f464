#pragma once

#include "slots/core/GameFolders.h"
#include "slots/core/SlotsActor.h"
#include "slots/toolkit/PDParticleSystem_2.h"

namespace zumo {

/// The particle effects that come with the program: `builtin/particles/` holds their descriptions and pictures. Each is
/// read once, however many systems show it.
class PS_AssetInstances final : public SlotsActor {
public:
    /// `create("symbol_sparkles", "sparkle")`. Put it on a clock and start it. One that cannot be read is logged and
    /// sends nothing out.
    Ref<PDParticleSystem_2> create(const std::string& effect, const std::string& picture);

private:
    std::string read(const std::string& name) const;

    Inject<GameFolders> _folders;
    std::map<std::string, ParticleConfig> _effects;
    std::map<std::string, Ref<Texture>> _pictures;
};

} // namespace zumo
