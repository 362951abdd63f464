#pragma once

#include <cstddef>

namespace zumo::tests {

/// Bytes that the program holds.
std::size_t allocated();

} // namespace zumo::tests
