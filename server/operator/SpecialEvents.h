#pragma once

#include "server/core/Call.h"

namespace zumo::server {

/// A paid spin, as far as challenges look at it.
struct CountedSpin {
    std::int64_t won = 0;
    bool isBig = false; ///< a big or mega win
    bool isFiveInARow = false;
};

/// Counts the spin for the player's challenge and his hearts. What it completes he gets, and `answer` tells him.
void countForEvents(Call& call, const CountedSpin& spin, Value& answer);
/// What a machine shows of the events when it is entered: a list of {type, data, asset_data}.
Value eventsOf(const Call& call);

/// The call for how far the present challenge is.
Value eventMeterText(Call& call);

} // namespace zumo::server
