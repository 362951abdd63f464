#pragma once

#include "runtime/core/Fields.h"

#include <algorithm>

namespace zumo::server {

/// How fast a player spins. Nobody is faster than a spin in 1.2 seconds; a program is. What it spins beyond that stakes
/// and wins coins as ever, but brings no experience and no heart, and counts for no task and no round.
class Pace {
public:
    void onSpin(std::int64_t milliseconds) {
        constexpr std::int64_t shortest = 1000;
        constexpr std::int64_t reserve = 5 * shortest;            // for spins that a slow line brings together
        if (_next > milliseconds + reserve + shortest) _next = 0; // the clock was set back
        _counts = _next < milliseconds + reserve;
        if (_counts) _next = std::max(_next, milliseconds) + shortest;
    }
    /// Whether the last spin brings more than coins.
    bool counts() const { return _counts; }

    void fields(Fields& f) { f("next_spin_at", _next); }
    bool operator==(const Pace&) const = default;

private:
    std::int64_t _next = 0; ///< when a person would spin again, in milliseconds since 1970
    bool _counts = true;
};

} // namespace zumo::server
