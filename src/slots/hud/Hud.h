#pragma once

namespace zumo {

class Context;

/// The bar at the top of lobby and rooms.
void installHud(Context& context);

} // namespace zumo
