#pragma once

#include "runtime/core/Value.h"

namespace zumo::server {

/// What levels take and give. A coin staked is a point of experience, so that higher bets climb faster.
struct Level {
    std::int64_t number;

    std::int64_t leastXp() const; ///< total experience at which it begins
    std::int64_t mostXp() const { return Level{number + 1}.leastXp(); }
    std::int64_t bonus() const { return std::min<std::int64_t>(number * 1000, 250000); } ///< coins for reaching it
    std::int64_t highestBet() const;                                                     ///< per line
};

/// The bets per line, lowest first, that this level may place on a machine. High rollers know no limit.
Value allowedBets(const Value& machine, std::int64_t level);
/// Where no machine is in play.
Value allowedBets(std::int64_t level);

} // namespace zumo::server
