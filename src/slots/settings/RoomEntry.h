#pragma once

#include "runtime/core/Value.h"

namespace zumo {

/// Whether players come to the room of this entry for a contest: they play for a score there, and pay for a place.
inline bool holdsContests(const Value& room) { return present(room["entry_cost"]); }

} // namespace zumo
