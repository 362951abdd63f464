#pragma once

namespace zumo {

class Context;

/// The publisher's host, when the game runs in one: its player, his tokens, and what it is told of the play.
void installHost(Context& context);

} // namespace zumo
