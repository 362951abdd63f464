#pragma once

#include "runtime/core/Value.h"
#include "runtime/storage/Folder.h"

namespace zumo {

/// What holds until a server says otherwise: addresses, ids and pages, as they came with the program. Addresses that
/// begin with "/" lie on the game's server. The backup server is asked when that one does not answer a start; "" for
/// none.
Value deploymentOf(const Folder& application, const std::string& server, const std::string& backupServer = {});

} // namespace zumo
