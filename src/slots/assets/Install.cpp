#include "slots/assets/Install.h"

#include "runtime/mvc/Context.h"
#include "slots/assets/SlotsAssetLoader.h"

namespace zumo {

void installAssets(Context& context) {
    auto& injector = context.injector();
    injector.mapSingleton<SlotsAssetLoader>();
}

} // namespace zumo
