/*
 * Sets up the top bar for a context: it pairs view classes with the mediators that drive them,
 * creates one handler straight away, and ties SlotGameEvent::PLAY_ANIM to the command that puts up
 * a win celebration.
 */
#include "slots/hud/Hud.h"

#include "runtime/mvc/Context.h"
#include "slots/hud/HUDFreeGame.h"
#include "slots/hud/HUDFriends.h"
#include "slots/hud/HUDView.h"
#include "slots/hud/WinCelebration.h"

namespace zumo {

void installHud(Context& context) {
    context.injector().mapClass<TopBar, HUDView>();
    context.mediators().map<HUDView, HUDMediator>();
    context.mediators().map<HUDProfile, HUDProfileMediator>();
    context.mediators().map<HUDEmail, HUDEmailMediator>();
    context.mediators().map<HUDCollectBonus, HUDCollectBonusMediator>();
    context.mediators().map<HUDNonPayersCollectBonus, HUDCollectBonusMediator>();
    context.mediators().map<NonPayersBonusPopup, NonPayersBonusPopupMediator>();
    context.mediators().map<NonPayerRewardPopup, NonPayerRewardPopupMediator>();
    context.injector().mapSingleton<AdColonyHandler>();
    context.injector().get<AdColonyHandler>(); // starts with the game
    context.mediators().map<HUDFreeGame, HUDFreeGameMediator>();
    context.mediators().map<HUDSales, HUDSalesMediator>();
    // Both celebrations share one mediator, whose onRegister() starts the show. A further kind
    // needs its own line here, or it would hang on the screen without starting.
    context.mediators().map<AnimBigWin, WinCelebrationMediator>();
    context.mediators().map<AnimMegaWin, WinCelebrationMediator>();
    context.commands().map<PlayAnimCommand, PlayAnimEvent>(SlotGameEvent::PLAY_ANIM);
}

} // namespace zumo
