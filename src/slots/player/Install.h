#pragma once

namespace zumo {

class Context;

/// The player's record, its one writer, and what his actions and a new level bring.
void installPlayer(Context& context);

} // namespace zumo
