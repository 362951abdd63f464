#pragma once

namespace zumo {

class Context;

/// The machines that come with the game: plain ones, but with music.
void installHouseMachines(Context& context);

} // namespace zumo
