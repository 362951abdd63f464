#pragma once

namespace zumo {

class Context;

/// The numbers behind the game: what it does goes to its makers' collectors and to the services of other firms.
void installReports(Context& context);

} // namespace zumo
