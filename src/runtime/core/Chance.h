#pragma once

#include <random>

namespace zumo {

/// From 0 up to, not including, 1. For looks and sounds only: what pays is drawn by the server.
inline double chance() {
    static thread_local std::minstd_rand random{std::random_device{}()};
    return std::uniform_real_distribution<double>(0, 1)(random);
}

/// Any of them, and there must be one.
template<class Items>
auto& anyOf(Items& items) {
    return items[static_cast<std::size_t>(chance() * static_cast<double>(items.size()))];
}

} // namespace zumo
