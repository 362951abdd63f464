#pragma once

#include <algorithm>
#include <cstdint>

namespace zumo::server {

/// Whether a wait that ends at `end`, and takes `longest` at most, is over. One that seems to take longer began while
/// the clock was ahead, and nobody shall wait for that. A clock that is only put right by seconds ends no wait.
constexpr bool isOver(std::int64_t end, std::int64_t longest, std::int64_t now) {
    const auto slack = std::min<std::int64_t>(longest, 60);
    return now >= end || end - now > longest + slack;
}

} // namespace zumo::server
