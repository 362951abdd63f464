/*
 * Makes the connections to the servers known to the injector, one object of each.
 */
#include "slots/server/Install.h"

#include "runtime/mvc/Context.h"
#include "slots/server/ServerConnection.h"
#include "slots/server/SocketMessages.h"

namespace zumo {

void installServer(Context& context) {
    auto& injector = context.injector();
    injector.mapSingleton<ServerConnection>();
    injector.mapSingleton<SmartFoxConnector>();
    injector.mapSingleton<SocketMessages>();
    // Made at once, not when somebody first asks for it.
    injector.get<SocketMessages>();
}

} // namespace zumo
