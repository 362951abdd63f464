#pragma once

#include <cstdint>

namespace zumo::server {

/// Whether a wait that ends at `end`, and takes `longest` at most, is over. One that seems to take longer began while
/// the clock was ahead, and nobody shall wait for that.
constexpr bool isOver(std::int64_t end, std::int64_t longest, std::int64_t now) {
    return now >= end || end - now > longest;
}

} // namespace zumo::server
