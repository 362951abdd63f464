#pragma once

namespace zumo {

class Context;

/// The older manner of playing: the known machines, with a message bar, reels that stop one after another, and free
/// spins on the room's own reels.
void installClassic(Context& context);

} // namespace zumo
