#pragma once

#include <cstdint>
#include <random>

namespace zumo::server {

/// Draws from the system's random source, every number equally likely.
class Dice {
public:
    int below(std::size_t count) {
        return static_cast<int>(std::uniform_int_distribution<std::size_t>(0, count - 1)(_source));
    }

private:
    std::random_device _source{"/dev/urandom"};
};

} // namespace zumo::server
