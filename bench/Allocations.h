#pragma once

#include <cstddef>

namespace zumo {

/// How often this program has asked for memory with new.
std::size_t allocations();

} // namespace zumo
