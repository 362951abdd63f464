#include "slots/operator/EventArt.h"

#include "runtime/core/Json.h"
#include "slots/shell/Layout.h"
#include "slots/toolkit/AnimationsPool.h"
#include "spriter/SpriterMCFactory.h"

namespace zumo {

EventArt::EventArt(const ConfigManager& config, const SpecialEvent& event)
    : _config(&config),
      _names(parseJson(config.getParam(event.asset_data), event.asset_data)["room_asset_data"]),
      _folder(text(_names["atlasref"])) {}

Ref<Animation> EventArt::picture(const char* name) const {
    auto& param = _names[name];
    auto picture = _config->getAnimation(param.isMissing() ? name : text(param));
    if (!picture) throw std::runtime_error(fmt::format("there is no \"{}\" for a seasonal bar", name));
    return picture;
}

Ref<SpriterAnimation> EventArt::rig(const char* name) const {
    auto param = text(_names[name]);
    auto file = _config->getAsset(_config->getParam(param));
    return SpriterMCFactory::createSpriterMC(param, file ? file->remoteUrl : "",
                                             {_config->animationsPool->getAtlasPool(_folder), _folder},
                                             SlotViewConfig::value(SlotViewConfigGlobalKeys::SPRITER_SCALE));
}

Ref<Texture> EventArt::texture(const std::string& name) const {
    return _config->animationsPool->getTexture(_folder + name);
}

} // namespace zumo
