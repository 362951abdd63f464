/*
 * Turns what happens in play into reports for analytics and partner services. It listens from
 * construction on, starts the services when the application asks for it, and then translates new
 * players, spins, levels and purchases into events and partner calls. Spins need the most work, as
 * their record joins the server's answer with the console, the room and the player as they stand
 * at that moment.
 */
#include "slots/reports/PlayReports.h"

#include "runtime/mvc/Context.h"
#include "slots/reports/Reports.h"
#include "slots/room/RoomModel.h"

#include <fmt/ranges.h>

namespace zumo {

void PlayReports::postConstruct() {
    listen(ApplicationEvent::INIT_ANALYTICS_AND_ADS, &PlayReports::startServices);
    listen(UserModelUpdatedEvent::USER_MODEL_INITIALIZED, &PlayReports::onPlayer);
    listen(ActionGetSpinData::SPIN_RESPONSE, &PlayReports::onSpin);
    listen(LevelUpEvent::REACHED, &PlayReports::onLevel);
    listen(InAppPurchaseEvent::PURCHASE_TRANSACTION_SUCCESS, &PlayReports::onPurchase);
}

void PlayReports::startServices() {
    _analytics->initService();
    _partners->initService();
    _web->start();
}

void PlayReports::onPlayer() {
    if (_player->newUser) _partners->attribute("Start Up", _device->ids().openUdid);
}

void PlayReports::onSpin(SpinAnsweredEvent& event) {
    auto& answer = event.data();
    auto& settings = *event.spin->settings;
    auto& console = *settings.console;
    std::vector<std::string> lines;
    // Wins on no line have the number 0 and are left out here, though "lines_won" below counts
    // them too.
    for (auto& win : answer["wins"].items())
        if (auto line = whole(win["payline_number"])) lines.push_back(fmt::to_string(line));
    // The consoles of free spins offer no bets, and go on by themselves.
    auto& bets = _player->userVO().bets;
    // The console's own limit comes first, then the last of the player's bets, and 0 if he has
    // none.
    const auto maxBet = !console.denominations.empty() ? console.maxBet() : bets.empty() ? 0 : bets.back();
    const bool isAuto = console.isAutoSpinActive && !settings.isFreeSpin;
    auto kind = text(answer["analytics"]["spin_type"]);
    auto xp = whole(answer["xp"]);
    Value game = nullptr; // that he plays with others
    if (auto& round = _room->model().socialRound) game = round->gameId;
    // A running tournament takes precedence over a social round; with neither, the id stays null.
    if (_contest->isTournamentActive()) game = _contest->phpVO().instanceID;
    // The gain in xp is the answer's total less what the player's model holds, so this must run
    // before the model takes over the new total: 1250 in the answer and 1200 in the model give 50.
    // A spin without a type is "NORMAL", and "NORMALAUTO" when the console spins by itself.
    dispatch<VerticaAnalyticsEvent>(
        VerticaAnalyticsEvent::ROOM_SPIN,
        Value::record({{"from_where", "ROOM" + _room->id()},
                       {"bonus_game_id", settings.bonusGameId.empty() ? Value(nullptr) : Value(settings.bonusGameId)},
                       {"social_game_id", game},
                       {"lines_bet", console.currentLines},
                       {"coins_per_line", console.currentBet},
                       {"coins_used", answer["totalBet"]},
                       {"max_bet_allowed", maxBet},
                       {"max_bet_placed", int{console.currentBet == maxBet}},
                       {"machine_id", _room->id()},
                       {"coin_balance", text(answer["coins"])},
                       {"coins_gained", whole(answer["totalWin"])},
                       {"xps_gained", xp - _player->vo().xp},
                       {"xp", xp},
                       {"lines_won", answer["wins"].size()},
                       {"line_numbers_won", fmt::format("{}", fmt::join(lines, ","))},
                       {"spin_type", (kind.empty() ? "NORMAL" : kind) + (isAuto ? "AUTO" : "")},
                       {"model_id", answer["machine_id"]}}));
    auto spinsBefore = answer["lifetime_spin_count"];
    // Without the count nothing can be said of first games or offers. A missing count must not
    // pass for 0, which would report a first game.
    if (!present(spinsBefore)) return;
    if (whole(spinsBefore) == 0) _partners->attribute("First Completed Game", _room->id());
    _partners->reachedOffer("spin_count", spinsBefore);
}

// A level goes three ways: as a bonus with the coins, as a tracking call with the level alone, and
// to the offer wall, which looks for an action of just this level.
void PlayReports::onLevel(LevelUpEvent& event) {
    dispatch<VerticaAnalyticsEvent>(VerticaAnalyticsEvent::APP_COLLECT_SPL_BONUS,
                                    Value::record({{"message_type", "Level Up"},
                                                   {"level", event.level},
                                                   {"coin_balance", _player->coins()},
                                                   {"coins_gained", event.bonus}}));
    dispatch<AnalyticsEvent>(AnalyticsEvent::MAKE_TRACKING_CALLS, "PLAY_LEVEL_UP",
                             Value::record({{"level", event.level}}));
    _partners->reachedOffer("level", event.level);
}

void PlayReports::onPurchase(InAppPurchaseEvent& event) {
    auto count = whole(event.data()["tx_count"]);
    _partners->attribute("Buy Button", count);
    auto& revenue = event.data()["tx_total"]; // in dollars and cents
    // The event is sent even without a total, then with 0.
    _partners->attribute("Revenue", present(revenue) ? revenue : Value(0));
    _partners->reachedOffer("purchase", count);
}

// The services are mapped before PlayReports is fetched, because fetching builds it and it works
// with them.
void installReports(Context& context) {
    auto& injector = context.injector();
    injector.mapSingleton<VerticaAnalytics>();
    injector.mapSingleton<PartnerServices>();
    injector.mapSingleton<WebAnalytics>();
    injector.mapSingleton<PlayReports>();
    injector.get<PlayReports>(); // hears from the first moment on
}

} // namespace zumo
