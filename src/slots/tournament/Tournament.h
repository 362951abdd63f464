#pragma once

namespace zumo {

class Context;

/// Timed contests on the machines: he pays for a place, plays with credits that are worth nothing outside, and wins
/// coins when he ends high enough.
void installTournament(Context& context);

} // namespace zumo
