/*
 * Maps the asset loader and the table of versions as singletons, and has LoadResourceCommand run
 * on each LOAD_REMOTE_RESOURCE event.
 */
#include "slots/assets/Install.h"

#include "runtime/mvc/Context.h"
#include "slots/assets/ResourceRequests.h"
#include "slots/assets/SlotsAssetLoader.h"

namespace zumo {

void installAssets(Context& context) {
    auto& injector = context.injector();
    injector.mapSingleton<SlotsAssetLoader>();
    injector.mapSingleton<AssetVersions>();
    context.commands().map<LoadResourceCommand, ResourceRequestEvent>(SlotGameEvent::LOAD_REMOTE_RESOURCE);
}

} // namespace zumo
