#include "server/player/Levels.h"

#include <algorithm>
#include <cmath>

namespace zumo::server {

namespace {
const std::vector<Value> bets{1, 2, 5, 10, 25, 50, 100, 250, 500, 1000, 2500, 5000, 10000};
constexpr std::int64_t firstBets = 4, levelsPerBet = 4;

/// The lowest is for everybody.
Value betsUpTo(std::int64_t highest, const std::vector<Value>& offered) {
    auto allowed = Value::list();
    for (auto& bet : offered)
        if (allowed.empty() || whole(bet) <= highest) allowed.push(bet);
    return allowed;
}
} // namespace

std::int64_t Level::leastXp() const {
    // The first levels pass within minutes, later ones take an evening.
    return static_cast<std::int64_t>(800 * std::pow(static_cast<double>(number - 1), 2.2) / 100) * 100;
}

std::int64_t Level::highestBet() const {
    auto steps = firstBets + (number - 1) / levelsPerBet;
    return whole(bets[std::min(static_cast<std::size_t>(steps), bets.size()) - 1]);
}

Value allowedBets(const Value& machine, std::int64_t level) {
    if (whole(machine["is_high_roller"]) == 1) return machine["denominations"];
    return betsUpTo(Level{level}.highestBet(), machine["denominations"].items());
}

Value allowedBets(std::int64_t level) { return betsUpTo(Level{level}.highestBet(), bets); }

} // namespace zumo::server
