#pragma once

namespace zumo {

class Context;

/// The road from launch to the lobby and between lobby and machines; what ends, interrupts and restarts the game.
void installApp(Context& context);

} // namespace zumo
