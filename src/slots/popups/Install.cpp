#include "slots/popups/Install.h"

#include "runtime/mvc/Context.h"
#include "slots/popups/PopupManager.h"
#include "slots/popups/PopupOptions.h"
#include "slots/popups/PopupPlaques.h"

namespace zumo {

void installPopups(Context& context) {
    context.injector().mapSingleton<GamePlaquesData>();
    context.mediators().map<PopupPlaquesView, PopupPlaquesMediator>();
    context.mediators().map<PopupOptions, PopupOptionsMediator>();
    context.injector().mapSingleton<PopupManager>();
    context.injector().get<PopupManager>(); // popups may be asked for before any can be shown
}

} // namespace zumo
