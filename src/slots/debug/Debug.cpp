/*
 * When the debug flag is set, maps the debug tools, starts them and registers their mediator and
 * room action.
 */
#include "slots/debug/Debug.h"

#include "runtime/mvc/Context.h"
#include "slots/debug/DebugTool.h"
#include "slots/debug/DebugTools.h"
#include "slots/debug/SpinSpeedDebugTool.h"
#include "slots/room/Manner.h"

namespace zumo {

void installDebug(Context& context) {
    auto& injector = context.injector();
    if (!injector.get<ZumoGameEnvironment>()->debug) return;
    injector.mapSingleton<InputRouter>();
    injector.mapSingleton<DebugTools>();
    injector.mapSingleton<SpinSpeedDebugTool>();
    // Comes after the three mappings, so that either init() can already have the others injected.
    injector.get<DebugTools>()->init();
    injector.get<SpinSpeedDebugTool>()->init();

    auto& mediators = context.mediators();
    mediators.map<DebugTool, DebugToolMediator>();
    injector.get<Manners>()->opened.add<ActionAddDebugTool>();
}

} // namespace zumo
