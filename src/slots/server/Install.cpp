#include "slots/server/Install.h"

#include "runtime/mvc/Context.h"
#include "slots/server/ServerConnection.h"

namespace zumo {

void installServer(Context& context) { context.injector().mapSingleton<ServerConnection>(); }

} // namespace zumo
