#include "slots/bonus/Bonus.h"

#include "runtime/mvc/Context.h"
#include "slots/bonus/BonusConsole.h"
#include "slots/bonus/BonusMachine.h"
#include "slots/bonus/FreeSpinGames.h"
#include "slots/bonus/MultiplierGame.h"
#include "slots/bonus/PickGame.h"
#include "slots/room/Manner.h"

namespace zumo {

namespace {
/// Their popups show what most do.
constexpr const char* usualFillers[] = {
    ".gnomemercy.BonusGameGNMIntroPopupFormater",
    ".gotham.midtownMoney.BonusGameMidtownMoneyIntroPopupFormatter",
    ".gotham.midtownMoney.BonusGameMidtownMoneySummaryPopupFormatter",
    ".midnightexpresso.artiste.BonusGameArtisteSummaryPopupFormater",
    ".midnightexpresso.bongos.BonusGameBongosSummaryPopupFormater",
    ".midnightexpresso.poet.BonusGamePoetSummaryPopupFormater",
    ".splashdance.BonusGameRedFishSummaryPopupFormater",
    ".splashdance.yellow.BonusGameYellowFishSummaryPopupFormater",
    ".wof.BonusGameWOFWheelSpinIntroPopupFormater",
    ".wof.BonusGameWOFWheelSpinMatchSummaryPopupFormater",
    ".wom.BonusGameWOMSummaryPopupFormater",
};
} // namespace

void installBonus(Context& context) {
    auto& injector = context.injector();
    injector.mapSingleton<BonusGames>();
    auto manners = injector.get<Manners>();
    manners->newer.freeSpins = ClassOf<BonusMachine>();

    context.commands().map<BonusGameCreateCommand, BonusGameCreateEvent>(BonusGameCreateEvent::CREATE);

    auto& mediators = context.mediators();
    mediators.map<PopupBonusGameIntro, PopupBonusGameIntroMediator>();
    mediators.map<PopupBonusGameSummary, PopupBonusGameSummaryMediator>();
    mediators.map<BonusFreeSpinConsole, ConsoleMediator>();

    auto games = injector.get<BonusGames>();
    const BonusFiller usual = games->filler("");
    for (auto* name : usualFillers) games->addFiller(name, usual);
    installFreeSpinGames(*games, *manners);
    installPickGames(*games, *manners);
    installMultiplierGames(*games);
}

} // namespace zumo
