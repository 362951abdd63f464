/*
 * Works out from a player's last collection and level when his timed bonus is due and what it
 * holds; it changes nothing.
 */
#pragma once

#include "server/core/Waits.h"
#include "server/player/Players.h"

namespace zumo::server {

/// Free coins for coming back.
struct TimedBonus {
    static constexpr std::int64_t interval = 2 * 60 * 60;

    static std::int64_t secondsLeft(const Player& player, std::int64_t now) {
        const auto end = player.bonusAt + interval;
        return isOver(end, interval, now) ? 0 : end - now;
    }
    // Level 1 gives 2250, level 10 gives 4500.
    static std::int64_t coins(const Player& player) { return 2000 + 250 * player.level; }
};

} // namespace zumo::server
