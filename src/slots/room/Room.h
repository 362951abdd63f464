#pragma once

namespace zumo {

class Context;

/// Rooms of the newer engine: their machines, spins and wins, from entering to leaving.
void installRoom(Context& context);

} // namespace zumo
