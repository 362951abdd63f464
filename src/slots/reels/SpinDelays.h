#pragma once

#include <array>
#include <optional>

namespace zumo {

/// Seconds that a developer tries in place of the rooms' own "spin_speed", in its order. They last as long as the
/// program; players have none.
inline std::array<std::optional<double>, 6> SPIN_DELAYS;

} // namespace zumo
