#include "slots/hud/Hud.h"

#include "runtime/mvc/Context.h"
#include "slots/hud/HUDView.h"

namespace zumo {

void installHud(Context& context) {
    context.injector().mapClass<TopBar, HUDView>();
    context.mediators().map<HUDView, HUDMediator>();
    context.mediators().map<HUDCollectBonus, HUDCollectBonusMediator>();
}

} // namespace zumo
