#include "server/machine/BonusGames.h"

namespace zumo::server {

/// A wheel that is turned up to three times. Each turn adds to the win, or takes all of it away; after each the player
/// may go.
///
///     bonus 1 risk-wheel
///         slices 5 8 4 10   in whole bets, 16 of them
///         busts 0 3 6       slices that take all, on each turn
///         consolation 2     whole bets for who has lost all
void riskWheel(BonusDeal& deal) {
    constexpr std::size_t turns = 3;
    auto& record = deal.record;
    const auto busts = deal.list("busts");
    if (deal.choice.isMissing()) {
        const auto slices = deal.list("slices");
        auto places = Value::list(), rows = Value::list();
        for (std::size_t place = 0; place < slices.size(); ++place) places.push(place);
        places = deal.shuffled(places);
        for (std::size_t turn = 0; turn < turns; ++turn) {
            auto row = Value::list();
            for (auto& bets : slices.items()) row.push(whole(bets) * deal.bet.lines);
            const auto lost =
                std::min(static_cast<std::size_t>(whole(busts[std::min(turn, busts.size() - 1)])), row.size());
            for (std::size_t i = 0; i < lost; ++i) row.edit(static_cast<std::size_t>(whole(places[i]))) = 0;
            rows.push(row);
        }
        record.set("display", rows);
        record.set("bonus_wins", 0);
        record.set("choices_left", turns);
        return;
    }

    const auto left = static_cast<std::size_t>(whole(record["choices_left"]));
    const auto row = record["display"][turns - left];
    const auto before = whole(record["bonus_wins"]), consolation = deal.number("consolation") * deal.bet.lines;
    if (!deal.choice.has("level")) { // nobody plays: then it is played as well as one can
        std::int64_t gain = 0;
        for (auto& value : row.items()) gain += whole(value) ? whole(value) : consolation - before;
        if (left < turns && gain <= 0) {
            record.set("choices_left", 0);
            return;
        }
    }
    const auto wished = static_cast<std::size_t>(whole(deal.settings["pick"]));
    const auto position = deal.settings.has("pick") ? std::min(wished, row.size() - 1) : deal.dice.below(row.size());
    const auto value = whole(row[position]);
    const auto won = value ? before + value : consolation;
    record.set("win_position", position);
    record.set("is_consolation", value ? 0 : 1);
    record.set("bonus_wins", won);
    record.set("feature_earnings", won * deal.bet.perLine);
    record.set("choices_left", value ? left - 1 : 0);
}

} // namespace zumo::server
