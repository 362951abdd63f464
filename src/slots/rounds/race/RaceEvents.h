/*
 * Carries the numbers of a race from Race to the mediator of its panels, in events whose values
 * cannot change once made.
 */
#pragma once

#include "slots/rounds/RoundEvents.h"

namespace zumo {

/// How much time and treasure there is.
class RaceTimeEvent final : public GameEvent {
public:
    RaceTimeEvent(EventType type, std::int64_t seconds, std::int64_t pot)
        : GameEvent(type), seconds(seconds), pot(pot) {}
    const std::int64_t seconds, pot;
};

// Zeros to begin with, so a team left out of the message counts as having none.
struct RaceScores {
    std::int64_t red = 0, green = 0, blue = 0;
};

class RaceScoresEvent final : public GameEvent {
public:
    RaceScoresEvent(EventType type, RaceScores scores) : GameEvent(type), scores(scores) {}
    const RaceScores scores;
};

} // namespace zumo
