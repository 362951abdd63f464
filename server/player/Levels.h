#pragma once

#include "runtime/core/Value.h"

namespace zumo::server {

/// What levels take and give. Each begins at no experience, so that the bar is seen to fill.
struct Level {
    std::int64_t number;

    std::int64_t highestBet() const;                                ///< per line
    std::int64_t highestStake() const { return 20 * highestBet(); } ///< on the lines of most machines
    std::int64_t xp() const;                                        ///< that it takes
    std::int64_t xpOf(std::int64_t stake) const;
    /// Coins for reaching it, by what he has staked on the way: less than the machines have kept of that, even from who
    /// knows what lies under the tiles of a bonus game.
    std::int64_t bonus(std::int64_t staked) const { return std::max(number * 1000, staked / 100); }
};

/// The bets per line, lowest first, that this level may place on a machine. High rollers know no limit.
Value allowedBets(const Value& machine, std::int64_t level);
/// The bet per line of a free play there: as high as the level allows, but on many lines not more in all than on those
/// of most machines.
std::int64_t freePlayBet(const Value& machine, std::int64_t lines, std::int64_t level);
/// Where no machine is in play.
Value allowedBets(std::int64_t level);

} // namespace zumo::server
