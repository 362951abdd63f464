#pragma once

#include "server/core/Services.h"

namespace zumo::server {

/// The parameters with which the client starts. `request` is the form that it sends.
Value startupParameters(const Services& services, const Value& request);

/// Those that may change while it runs; it asks for them again after the login.
Value startupFlags(const Services& services);

/// What the game's settings lead to: the support's page or the one on privacy. "" for any other path.
std::string_view pageOfTheMaker(std::string_view path);

} // namespace zumo::server
