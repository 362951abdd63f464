#pragma once

namespace zumo {

class Context;

/// Everything that is loaded: art, sounds, data.
void installAssets(Context& context);

} // namespace zumo
