#pragma once

#include "slots/promotions/SpecialEvents.h"
#include "slots/settings/ConfigManager.h"
#include "slots/toolkit/Animation.h"
#include "spriter/SpriterMC.h"

namespace zumo {

/// The pictures and rigs of a seasonal bar, by the names that the event's own parameter gives them.
class EventArt {
public:
    EventArt(const ConfigManager& config, const SpecialEvent& event);

    /// Throws when it is missing.
    Ref<Animation> picture(const char* name) const;
    /// Shows nothing when it is missing.
    Ref<SpriterAnimation> rig(const char* name) const;
    /// A single picture out of the atlas of its rigs.
    Ref<Texture> texture(const std::string& name) const;

private:
    const ConfigManager* _config;
    Value _names;
    std::string _prefix; ///< with which the names of its textures begin
};

} // namespace zumo
