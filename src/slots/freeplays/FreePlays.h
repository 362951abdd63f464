#pragma once

namespace zumo {

class Context;

/// Spins that the player owns: the choice among them, and the machine that plays them by itself.
void installFreePlays(Context& context);

} // namespace zumo
