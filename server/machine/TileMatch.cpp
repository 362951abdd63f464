#include "server/machine/BonusGames.h"

namespace zumo::server {

/// Tiles are turned until three show the same symbol. Each pays for what is on it, and from the third on every tile
/// that does not end the game climbs a ladder as well. Which ones he has turned, the player says at the end.
///
///     bonus 27 tile-match
///         values 1 1 2 3    of each symbol, in whole bets
///         ladder 0 0 1 1 2  for the first tile, the second and so on; the last one serves for all beyond
void tileMatch(BonusDeal& deal) {
    constexpr int alike = 3;
    auto& record = deal.record;
    const auto values = deal.list("values"), ladder = deal.list("ladder");
    if (deal.choice.isMissing()) {
        auto tiles = Value::list();
        for (std::size_t symbol = 0; symbol < values.size(); ++symbol)
            for (int i = 0; i < alike; ++i) tiles.push(symbol);
        auto awards = Value::list();
        for (std::size_t turn = 0; turn < tiles.size(); ++turn) awards.push(ladder[std::min(turn, ladder.size() - 1)]);
        record.set("positions", deal.shuffled(tiles));
        record.set("item_value", values);
        record.set("ladder_awards", awards);
        record.set("choices_left", 1);
        record.set("settled_at_end", 1);
        return;
    }

    const auto tiles = record["positions"];
    std::vector<bool> turned(tiles.size());
    std::vector<int> seen(values.size());
    std::int64_t bets = 0;
    std::size_t turns = 0;
    bool over = false;
    auto turn = [&](std::size_t tile) {
        if (over || tile >= tiles.size() || turned[tile]) return;
        turned[tile] = true;
        const auto symbol = static_cast<std::size_t>(whole(tiles[tile]));
        bets += whole(values[symbol]);
        over = ++seen[symbol] == alike;
        if (++turns >= 3 && !over) bets += whole(record["ladder_awards"][turns - 1]);
    };
    for (auto& tile : deal.choice["picks"].items()) turn(static_cast<std::size_t>(whole(tile)));
    // Whatever is missing is turned without him.
    while (!over) turn(static_cast<std::size_t>(deal.dice.below(tiles.size())));
    record.set("bonus_wins", bets * deal.bet.lines);
    record.set("feature_earnings", bets * deal.bet.total());
    record.set("choices_left", 0);
    record.set("settled_at_end", 0);
}

} // namespace zumo::server
