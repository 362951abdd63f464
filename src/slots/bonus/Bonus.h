#pragma once

namespace zumo {

class Context;

/// Bonus games: their frame, their popups, free spins, and the games that several machines share.
void installBonus(Context& context);

} // namespace zumo
