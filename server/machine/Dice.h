#pragma once

#include <cstdint>
#include <optional>
#include <random>

namespace zumo::server {

/// Draws from the system's random source, every number equally likely; or from a seed, for the same draws every time.
class Dice {
public:
    Dice() = default;
    explicit Dice(std::uint64_t seed) : _seeded(seed) {}

    int below(std::size_t count) {
        std::uniform_int_distribution<std::size_t> among(0, count - 1);
        return static_cast<int>(_seeded ? among(*_seeded) : among(_source));
    }

private:
    std::random_device _source{"/dev/urandom"};
    std::optional<std::mt19937_64> _seeded;
};

} // namespace zumo::server
