#pragma once

#include "slots/core/GameEvent.h"

namespace zumo {

/// Whether the internet can be reached, as far as anybody knows.
class InternetEvent final : public GameEvent {
public:
    /// It has gone or come back.
    static constexpr EventType CHANGED{"InternetEvent.changed"};
    /// Somebody got no answer: time to look.
    static constexpr EventType NO_ANSWER{"InternetEvent.noAnswer"};
    /// The game's server lets the player wait, or has answered by now.
    static constexpr EventType SLOW{"InternetEvent.slow"};

    explicit InternetEvent(EventType type, bool isAvailable = false) : GameEvent(type), isAvailable(isAvailable) {}
    const bool isAvailable;
};

} // namespace zumo
