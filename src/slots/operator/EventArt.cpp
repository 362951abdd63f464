/*
 * Finds the art of a seasonal bar. The event names a parameter, its record names the pictures,
 * rigs and atlas, and those names lead into the configuration and its pools. The constructor
 * insists on that record because the lookups rest on it.
 */
#include "slots/operator/EventArt.h"

#include "slots/shell/Layout.h"
#include "slots/toolkit/AnimationsPool.h"
#include "spriter/SpriterMCFactory.h"

namespace zumo {

EventArt::EventArt(const ConfigManager& config, const SpecialEvent& event)
    : _config(&config),
      _names(config.getRecord(event.asset_data)["room_asset_data"]),
      _prefix(text(_names["atlasref"])) {
    if (!_names.isRecord())
        throw std::runtime_error(fmt::format("there is no art for the event \"{}\"", event.asset_data));
}

Ref<Animation> EventArt::picture(const char* name) const {
    auto& param = _names[name];
    // A name that the record does not have is tried as the name of the animation itself.
    auto picture = _config->getAnimation(param.isMissing() ? name : text(param));
    if (!picture) throw std::runtime_error(fmt::format("there is no \"{}\" for a seasonal bar", name));
    return picture;
}

Ref<SpriterAnimation> EventArt::rig(const char* name) const {
    auto param = text(_names[name]);
    auto file = _config->getAsset(_config->getParam(param));
    // Without a file the address is empty, and the rig is still made.
    return SpriterMCFactory::createSpriterMC(param, file ? file->remoteUrl : "",
                                             {_config->animationsPool->getAtlasPool(_prefix)},
                                             SlotViewConfig::value(SlotViewConfigGlobalKeys::SPRITER_SCALE));
}

Ref<Texture> EventArt::texture(const std::string& name) const {
    return _config->animationsPool->getTexture(_prefix + name);
}

} // namespace zumo
