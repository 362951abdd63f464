#pragma once

#include "slots/rounds/RoundEvents.h"

namespace zumo {

/// How much time there is, and how the clams stand.
class ClamsEvent final : public GameEvent {
public:
    ClamsEvent(EventType type, std::int64_t seconds, Value clams)
        : GameEvent(type), seconds(seconds), clams(std::move(clams)) {}
    const std::int64_t seconds;
    const Value clams; ///< the server's list
};

} // namespace zumo
