#include "server/machine/BonusGames.h"

#include <set>

namespace zumo::server {

namespace {
/// The pictures under all stones, line by line; 0 where none lies. Each line has a place more than the one above.
Value mountain(const BonusDeal& deal, std::size_t level) {
    const auto lines = deal.list("lines"), widest = deal.list("widest");
    const auto wide = whole(widest[level]), count = whole(lines[level]);
    std::int64_t stones = 0;
    for (auto line = wide - count + 1; line <= wide; ++line) stones += line;
    auto pictures = Value::list();
    for (std::int64_t stone = 0; stone < stones; ++stone) pictures.push(stone / 2 + 1);
    if (stones % 2 || stones / 2 > std::ssize(deal.list("pays").items()) || stones < 2)
        deal.machine.fail("level {} cannot be laid out in pairs", level + 1);
    const auto mixed = deal.settings.has("unmixed") ? pictures : deal.shuffled(pictures);

    auto positions = Value::list();
    std::size_t next = 0;
    for (auto line = wide - count + 1; line <= wide; ++line) {
        auto& places = positions.push(Value::list());
        for (std::int64_t place = 0; place < wide; ++place) places.push(place < line ? mixed[next++] : Value(0));
    }
    return positions;
}

/// What the pairs pay that a player says he has found, in whole bets; each stone counts once, and only beside its like.
std::int64_t worthOf(const Value& matches, const Value& positions, const Value& pays, std::size_t& pairs) {
    std::set<std::pair<std::int64_t, std::int64_t>> used;
    const auto take = [&](const Value& stone) -> std::int64_t {
        const auto x = whole(stone[0]), y = whole(stone[1]);
        if (x < 0 || y < 0 || !used.insert({x, y}).second) return 0;
        return whole(positions[static_cast<std::size_t>(x)][static_cast<std::size_t>(y)]);
    };
    std::int64_t bets = 0;
    for (std::size_t i = 0; i + 1 < matches.size(); i += 2) {
        const auto one = take(matches[i]), other = take(matches[i + 1]);
        if (one == 0 || one != other) continue;
        bets += whole(pays[static_cast<std::size_t>(one - 1)]);
        ++pairs;
    }
    return bets;
}
} // namespace

/// Stones on a mountain, two of each kind. The player turns them against the clock, and tells at the end which pairs he
/// has found. Who finds all climbs to the next level; after the last one he begins anew. What is measured is a player
/// who misses none.
///
///     bonus 2 stone-pairs
///         lines 3 4 5          of stones, a number for each level
///         widest 5 6 6         how many lie in the lowest of them
///         pays 1 1 2 2 3 4     for each picture, in whole bets
///         unmixed 1            only for tests: pairs lie side by side
void stonePairs(BonusDeal& deal) {
    auto& record = deal.record;
    const auto pays = deal.list("pays");
    const auto levels = std::ssize(deal.list("lines").items());
    if (!deal.choice.isMissing()) {
        std::size_t found = 0;
        const auto bets = worthOf(deal.choice["matches"], record["positions"], pays, found);
        if (static_cast<std::int64_t>(found) < whole(record["pairs"])) deal.meters.set("level", record["level"]);
        record.set("feature_earnings", bets * deal.bet.total());
        record.set("settled_at_end", 0);
        return;
    }
    const auto level = std::clamp<std::int64_t>(whole(deal.meters["level"]), 1, levels);
    deal.meters.set("level", level % levels + 1);
    const auto positions = mountain(deal, static_cast<std::size_t>(level - 1));
    std::int64_t all = 0, stones = 0;
    for (auto& line : positions.items())
        for (auto& stone : line.items())
            if (whole(stone) > 0) all += whole(pays[static_cast<std::size_t>(whole(stone) - 1)]), ++stones;
    record.set("level", std::to_string(level));
    record.set("positions", positions);
    record.set("pairs", stones / 2);
    record.set("winnings_multiplier", deal.bet.total());
    record.set("feature_earnings", all / 2 * deal.bet.total());
    record.set("settled_at_end", 1);
}

} // namespace zumo::server
