#pragma once

#include "server/core/Services.h"

namespace zumo::server {

/// What a video pays to whoever watches it to the end.
constexpr std::int64_t videoReward = 2500;

/// The video service reports, in so many words, who has earned what: `reward` is a JSON text with the `id` of the
/// showing, the `user` and his `coins`, `signature` its own signature of that. False when it was not the service.
bool creditVideo(Services& services, const Value& report);

} // namespace zumo::server
