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

std::int64_t Level::xp() const {
    // The first machines open quickly, each after some ten spins at the bet that he finds there.
    constexpr std::int64_t quick = 3;
    if (number <= quick) return (number + 5) * highestStake();
    // For who bets as high as he may: then five minutes, two more with each level, soon one, and half an hour at last.
    constexpr std::int64_t spinsAMinute = 8;
    const auto minutes = std::min({2 * number - 3, number + 4, std::int64_t{30}});
    return minutes * spinsAMinute * highestStake();
}

std::int64_t Level::xpOf(std::int64_t stake) const {
    // A quarter of the bet brings half the experience, or who plays with little would never see the last machines. What
    // high rollers stake beyond their level brings no more.
    const auto most = highestStake();
    return std::llround(std::sqrt(static_cast<double>(std::min(stake, most)) * static_cast<double>(most)));
}

std::int64_t Level::highestBet() const {
    auto steps = firstBets + (number - 1) / levelsPerBet;
    return whole(bets[std::min(static_cast<std::size_t>(steps), bets.size()) - 1]);
}

Value allowedBets(const Value& machine, std::int64_t level) {
    if (whole(machine["is_high_roller"]) == 1) return machine["denominations"];
    return betsUpTo(Level{level}.highestBet(), machine["denominations"].items());
}

std::int64_t freePlayBet(const Value& machine, std::int64_t lines, std::int64_t level) {
    const auto allowed = allowedBets(machine, level);
    auto bet = allowed.size() - 1;
    while (bet > 0 && whole(allowed[bet]) * lines > Level{level}.highestStake()) --bet;
    return whole(allowed[bet]);
}

Value allowedBets(std::int64_t level) { return betsUpTo(Level{level}.highestBet(), bets); }

} // namespace zumo::server
