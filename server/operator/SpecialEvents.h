#pragma once

#include "server/core/Call.h"
#include "server/operator/Challenges.h"

namespace zumo::server {

/// Counts the spin for the player's tasks, and for his hearts when he has paid for it. What came of it `answer` tells
/// him; what free spins and bonus games complete, he hears when they are over.
void countForEvents(Call& call, const CountedSpin& spin, Value& answer);
/// The same for an answer that comes after free spins.
void tellEvents(Call& call, Value& answer);
/// Pays for all that he has completed and not heard of, because he was cut off in a bonus game, say.
void payForTasks(Call& call);
/// What a machine shows of the events when it is entered: a list of {type, data, asset_data}.
Value eventsOf(const Call& call);

/// The call for how far the present challenge is.
Value eventMeterText(Call& call);

} // namespace zumo::server
