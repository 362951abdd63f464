#include "slots/bonus/Bonus.h"

#include "runtime/mvc/Context.h"
#include "slots/bonus/BonusConsole.h"
#include "slots/bonus/BonusMachine.h"
#include "slots/bonus/FreeSpinGames.h"
#include "slots/bonus/MultiplierGame.h"
#include "slots/bonus/PickGame.h"
#include "slots/core/Plaque.h"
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

/// Stands in for a game that is newer than this client, or that the room has no longer: the server plays it by itself,
/// and the player hears what it has paid.
class UnknownBonusGame final : public BonusGame {};

class UnknownBonusGameMediator final : public BonusGameMediator {
    void onIntroComplete() override { makeGameEndCall(Value::record({{"coins", ""}, {"play_out", 1}})); }
    void gameEndCallListener(const Value&) override {
        // outcome() can be read here because onGameEnd keeps the answer before it calls this
        // listener.
        auto message = PlaqueParamVO::message("Bonus Game", "This one played by itself. " + outcome());
        // Closing the plaque leads to the same callback as closing a summary popup; guard drops it
        // if the game has closed meanwhile.
        message->closed = {this, [this](const std::string&) { guard([this] { summaryPopupCallback(); }); }};
        dispatch<PlaqueEvent>(PlaqueEvent::SHOW, message);
    }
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
    games->add<UnknownBonusGame, UnknownBonusGameMediator>("");
    // Fetched once and put under each name of the list, so that these popups share one filler.
    const BonusFiller usual = games->filler("");
    for (auto* name : usualFillers) games->addFiller(name, usual);
    installFreeSpinGames(*games, *manners);
    installPickGames(*games, *manners);
    installMultiplierGames(*games);
}

} // namespace zumo
