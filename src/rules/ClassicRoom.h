#pragma once

#include "runtime/core/Value.h"

namespace zumo {

/// Whether a machine is played as it was earlier, by its settings: all are that do not say otherwise.
inline bool isClassicRoom(const Value& settings) { return !looselyEqual(settings["is_new_code"], 1); }

} // namespace zumo
