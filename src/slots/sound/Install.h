#pragma once

namespace zumo {

class Context;

/// Sounds, and the switches that the player has for them and for what else the game may do.
void installSound(Context& context);

} // namespace zumo
