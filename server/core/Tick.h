#pragma once

#include "server/core/Services.h"

#include <span>

namespace zumo::server {

/// What a feature does once a second, whether anybody calls or not. What it writes and what it says is kept together;
/// when it throws, nothing of that has happened.
using Tick = void (*)(Services&);

void tick(Services& services, std::span<const Tick> features);

} // namespace zumo::server
