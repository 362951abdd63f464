#pragma once

#include "server/player/Players.h"

#include <algorithm>

namespace zumo::server {

/// Free coins for coming back.
struct TimedBonus {
    static constexpr std::int64_t interval = 2 * 60 * 60;

    static std::int64_t secondsLeft(const Player& player, std::int64_t now) {
        auto left = player.bonusAt + interval - now;
        // More than the interval is left only when the clock was set back; nobody should wait for that.
        return left > interval ? 0 : std::max<std::int64_t>(left, 0);
    }
    static std::int64_t coins(const Player& player) { return 2000 + 250 * player.level; }
};

} // namespace zumo::server
