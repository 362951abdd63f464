#include "slots/bonus/Bonus.h"

#include "runtime/mvc/Context.h"
#include "slots/bonus/BonusConsole.h"
#include "slots/bonus/BonusMachine.h"
#include "slots/bonus/FreeSpinGames.h"
#include "slots/bonus/PickGame.h"

namespace zumo {

void installBonus(Context& context) {
    auto& injector = context.injector();
    injector.mapSingleton<BonusGames>();
    injector.mapClass<FreeSpins, BonusMachine>();

    context.commands().map<BonusGameCreateCommand, BonusGameCreateEvent>(BonusGameCreateEvent::CREATE);

    auto& mediators = context.mediators();
    mediators.map<PopupBonusGameIntro, PopupBonusGameIntroMediator>();
    mediators.map<PopupBonusGameSummary, PopupBonusGameSummaryMediator>();
    mediators.map<BonusFreeSpinConsole, ConsoleMediator>();

    installFreeSpinGames(*injector.get<BonusGames>());
    installPickGames(*injector.get<BonusGames>());
}

} // namespace zumo
