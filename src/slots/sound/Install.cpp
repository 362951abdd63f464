/*
 * Maps sound manager and switches as singletons, and fetches the switches at once so they listen
 * early.
 */
#include "slots/sound/Install.h"

#include "runtime/mvc/Context.h"
#include "slots/sound/Options.h"

namespace zumo {

void installSound(Context& context) {
    auto& injector = context.injector();
    injector.mapSingleton<SoundManager>();
    injector.mapSingleton<Options>();
    injector.get<Options>();
}

} // namespace zumo
