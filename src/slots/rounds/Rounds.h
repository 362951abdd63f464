#pragma once

namespace zumo {

class Context;

/// Rounds that all players of a room play together.
void installRounds(Context& context);

} // namespace zumo
