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

/// How a contest stands. Regulars take the places that players leave free, and play on for those who leave off: the
/// others have to beat them there. How they play follows from the contest and the time alone.
class Standings {
public:
    Standings(const Services& services, const Contest& contest, const Room& room);

    /// All of them, the best first. The player who looks stands in his place himself.
    std::vector<Standing> seenBy(const Entry& viewer) const;

private:
    struct Place {
        Standing own;
        std::optional<Standing> regular; ///< who plays on for him
    };
    std::vector<Place> _places;
};

} // namespace zumo::server
