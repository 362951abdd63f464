#pragma once

namespace zumo {

class Context;

/// The remote calls to the game server and the connection to the socket server.
void installServer(Context& context);

} // namespace zumo
