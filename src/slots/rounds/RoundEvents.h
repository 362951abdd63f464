#pragma once

#include "slots/core/SocialBonusEvent.h"

namespace zumo {

// What games tell their views. The types are SocialBonusEvent's.

/// The panels come, in the colours of the player's team where there are teams.
class RoundComesEvent final : public GameEvent {
public:
    explicit RoundComesEvent(EventType type, std::string team = {}) : GameEvent(type), team(std::move(team)) {}
    const std::string team;
};

/// One of the best in a round.
struct TopPlayer {
    std::string name{}, picture{};
    std::int64_t score = -1; ///< below 0: none is shown
    std::int64_t rank = 0;   ///< 0: none is shown
};

class TopPlayersEvent final : public GameEvent {
public:
    TopPlayersEvent(EventType type, std::vector<TopPlayer> players) : GameEvent(type), players(std::move(players)) {}
    const std::vector<TopPlayer> players;
};

} // namespace zumo
