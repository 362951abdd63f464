#pragma once

#include "runtime/core/Value.h"

namespace zumo::server {

/// What a game can have to say at once. Every road asks this before any feature sees the request, so that nobody keeps
/// the others waiting or fills the database. Throws a DataError.
void checkBounds(const Value& request);

} // namespace zumo::server
