#pragma once

#include "server/core/Call.h"

namespace zumo::server {

/// Finds the account of a guest's device or of a user of the social network, or opens one. A guest who connects may
/// take along what he has: his account becomes the social one, or goes into the one that he has there already.
Value login(Call& call);

} // namespace zumo::server
