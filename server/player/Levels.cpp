#include "server/player/Levels.h"

#include <algorithm>
#include <cmath>

namespace zumo::server {

namespace {
constexpr std::int64_t bets[] = {1, 2, 5, 10, 25, 50, 100, 250, 500, 1000, 2500, 5000, 10000};
constexpr std::int64_t firstBets = 4, levelsPerBet = 4;
} // namespace

std::int64_t Level::leastXp() const {
    // The first levels pass within minutes, later ones take an evening.
    return static_cast<std::int64_t>(800 * std::pow(static_cast<double>(number - 1), 2.2) / 100) * 100;
}

std::int64_t Level::highestBet() const {
    auto steps = firstBets + (number - 1) / levelsPerBet;
    return bets[std::min<std::size_t>(static_cast<std::size_t>(steps), std::size(bets)) - 1];
}

Value allowedBets(const Value& machine, std::int64_t level) {
    if (whole(machine["is_high_roller"]) == 1) return machine["denominations"];
    auto highest = Level{level}.highestBet();
    auto allowed = Value::list();
    for (auto& bet : machine["denominations"].items())
        if (allowed.empty() || whole(bet) <= highest) allowed.push(bet);
    return allowed;
}

Value allowedBets(std::int64_t level) {
    return allowedBets(
        Value::record({{"denominations", Value::list(std::vector<Value>(std::begin(bets), std::end(bets)))}}), level);
}

} // namespace zumo::server
