#pragma once

#include "server/machine/Rules.h"

#include <set>

namespace zumo::server {

/// What a machine gives back in the long run, and how it feels.
struct Returns {
    double total = 0;            ///< part of all bets
    double byBonuses = 0;        ///< part of all bets that comes from bonus games
    double spinsPerBonus = 0;    ///< 0 where there are none
    double winning = 0;          ///< part of the spins that win anything
    double large = 0;            ///< and ten bets or more
    double largest = 0;          ///< bets
    std::set<std::string> won{}; ///< the bonus games that came at all, by their ids
};

/// Plays so many spins with all their bonuses, the same ones every time. What paid spins return without bonuses is
/// computed where the rules know how; only the rest bears the luck of the draw.
Returns measure(const Rules& rules, int spins);

/// The part of all bets that comes back in a contest, where everybody begins anew: some machines collect for what comes
/// much later.
double measureContests(const Rules& rules);

} // namespace zumo::server
