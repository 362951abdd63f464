#include "server/machine/BonusGames.h"

namespace zumo::server {

/// Places on a map, with something under each. The player goes on until he has no picks left. Which places he taps does
/// not matter: what he finds, and in which order, was drawn here. His free spins follow in the end.
///
///     bonus 3 map-picks
///         picks 4              with which he begins
///         coins 1 1 2 3 5      in whole bets, a place each
///         more 1 2             further picks, a place each
///         more_pays 1          and what lies beside them, in whole bets
///         spins 5 8            free spins, a place each
///         order 6 0 2          only for tests: the places that he finds, counted in the order above
void mapPicks(BonusDeal& deal) {
    auto& record = deal.record;
    if (!deal.choice.isMissing()) { // he has been round the map
        record.set("choices_left", 0);
        record.set("picks_awarded", 0);
        return;
    }
    auto map = Value::list(), places = Value::list();
    const auto lay = [&](const char* type, const Value& values, std::int64_t unit, std::int64_t coins) {
        for (auto& value : values.items()) {
            places.push(map.size());
            map.push(Value::record({{"type", type}, {"value", whole(value) * unit}, {"coins", coins}}));
        }
    };
    const auto bet = deal.bet.total();
    lay("coins", deal.list("coins"), bet, 0);
    lay("picks", deal.list("more"), 1, deal.number("more_pays") * bet);
    lay("freespins", deal.list("spins"), 1, 0);
    const auto order = deal.settings.has("order") ? deal.settings["order"] : deal.shuffled(places);

    const auto picks = deal.number("picks");
    if (picks < 1) deal.machine.fail("nobody can begin on a map without \"picks\"");
    std::int64_t found = 0, coins = 0, spins = 0;
    for (auto left = picks; left > 0 && found < std::ssize(order.items()); --left, ++found) {
        auto& prize = map[static_cast<std::size_t>(whole(order[static_cast<std::size_t>(found)]))];
        const auto type = text(prize["type"]);
        if (type == "picks") left += whole(prize["value"]);
        if (type == "freespins") spins += whole(prize["value"]);
        coins += type == "coins" ? whole(prize["value"]) : whole(prize["coins"]);
    }
    record.set("picks_awarded", picks);
    record.set("map", map);
    record.set("picks", order);
    record.set("choices_left", 1);
    record.set("feature_earnings", coins);
    if (spins > 0) deal.giveFreeSpins(spins);
}

} // namespace zumo::server
