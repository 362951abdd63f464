#pragma once

#include "runtime/core/Value.h"
#include "runtime/storage/Folder.h"

namespace zumo {

/// What a file of the player's holds when the program starts. The one that the last start could read lies beside it, as
/// "NAME.last", and takes its place when it is damaged. The damaged one is set aside as "NAME.broken".
struct StartRecord {
    StartRecord(const Folder& folder, const std::string& name);

    Value values = Value::record();
    bool isNew = false;  ///< there is no such file yet
    bool isLost = false; ///< there was one, and nothing of it is left
};

} // namespace zumo
