#pragma once

namespace zumo {

class Context;

/// What the game and this device know of themselves: settings, texts, device ids, the state of the network.
void installSettings(Context& context);

} // namespace zumo
