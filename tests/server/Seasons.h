#pragma once

#include <cstdint>
#include <ctime>

namespace zumo::server {

/// From now until a turn of this season has just begun, when two of them take turns. For {"advance": ...}.
inline std::int64_t secondsToSeason(int turn) {
    constexpr std::int64_t season = 14 * 86400;
    const std::int64_t now = std::time(nullptr);
    auto next = now / season + 1;
    if (next % 2 != turn - 1) ++next;
    return next * season - now + 60;
}

} // namespace zumo::server
