#pragma once

#include "server/tournament/Tournaments.h"

namespace zumo::server {

/// Somebody's place in a contest, be he a player or a regular.
struct Standing {
    std::int64_t entry; ///< of a regular his own id with a minus
    PlayerId id;
    std::string picture;
    std::int64_t score;
    bool isCompleted;
};

/// All of them, the best first. Regulars take the places that players leave free, and play on for those who leave off:
/// the others have to beat them there. Only the player whose entry is `viewer` stands in his place himself. How
/// regulars play follows from the contest and the time alone.
std::vector<Standing> standingsOf(const Services& services, const Contest& contest, const Room& room,
                                  std::int64_t viewer);

} // namespace zumo::server
