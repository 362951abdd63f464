#pragma once

namespace zumo {

class Context;

/// Tools for developers, in a game that was started with --debug. Others have nothing of them.
void installDebug(Context& context);

} // namespace zumo
