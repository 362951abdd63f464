/*
 * Registers the shell's shared objects with the injector and pairs its views with the mediators
 * that connect them to the game.
 */
#include "slots/shell/Shell.h"

#include "runtime/mvc/Context.h"
#include "slots/shell/GameUI.h"
#include "slots/shell/Preloader.h"
#include "slots/shell/SlowServer.h"
#include "slots/shell/Tabs.h"
#include "slots/toolkit/TimerButton.h"

namespace zumo {

void installShell(Context& context) {
    auto& injector = context.injector();
    injector.mapSingleton<ViewPort>();
    injector.mapSingleton<BuiltinArt>();
    injector.mapSingleton<GameUI>();
    injector.mapSingleton<SlowServer>();
    // Asked for here so that it exists from the start: its postConstruct is what subscribes it to
    // InternetEvent::SLOW.
    injector.get<SlowServer>();

    auto& mediators = context.mediators();
    mediators.map<PreloaderView, PreloaderMediator>();
    mediators.map<RoomLoadingScreen, RoomLoadingScreenMediator>();
    mediators.map<LobbyLoadingScreen, LobbyLoadingScreenMediator>();
    mediators.map<WaitingScreen, WaitingScreenMediator>();
    mediators.map<TimerButton, TimerButtonMediator>();
    mediators.map<TabsView, TabsViewMediator>();
}

} // namespace zumo
