#pragma once

#include "server/core/Services.h"

#include <span>

namespace zumo::server {

/// What a feature does once a second, whether anybody calls or not: each thing in an attempt of its own.
using Tick = void (*)(Services&);

void tick(Services& services, std::span<const Tick> features);

/// Does something that nobody has called for. What it writes and what it says is kept together. When it throws, nothing
/// of that has happened, the log tells why, and the others go on.
void attempt(Services& services, const std::function<void()>& step);

} // namespace zumo::server
