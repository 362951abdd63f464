#pragma once

#include "server/core/Services.h"

namespace zumo::server {

/// The parameters with which the client starts. `request` is the form that it sends.
Value startupParameters(const Services& services, const Value& request);

/// Those that may change while it runs; it asks for them again after the login.
Value startupFlags(const Services& services);

} // namespace zumo::server
