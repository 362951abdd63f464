#pragma once

namespace zumo {

class Context;

/// How those who run the game speak to players: popups that the server chooses, and events beside the machines.
void installOperator(Context& context);

} // namespace zumo
