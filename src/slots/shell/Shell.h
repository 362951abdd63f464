#pragma once

namespace zumo {

class Context;

/// The layers of the screen and the screens that belong to no feature: preloader, loading and waiting screens.
void installShell(Context& context);

} // namespace zumo
