/*
 * Maps the four settings services as singletons in the context's injector, so that whoever asks
 * this injector for one of them shares the same object.
 */
#include "slots/settings/Install.h"

#include "runtime/mvc/Context.h"
#include "slots/assets/AssetCatalogue.h"
#include "slots/settings/ConfigManager.h"
#include "slots/settings/DeviceManager.h"
#include "slots/settings/InternetMonitor.h"

namespace zumo {

void installSettings(Context& context) {
    auto& injector = context.injector();
    injector.mapSingleton<AssetCatalogue>();
    injector.mapSingleton<ConfigManager>();
    injector.mapSingleton<DeviceManager>();
    injector.mapSingleton<SlotsInternetMonitor>();
}

} // namespace zumo
