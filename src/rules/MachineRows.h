#pragma once

#include <string_view>

namespace zumo {

/// How many rows of its reels a machine shows, by the key that its room names it with.
constexpr int rowsOfMachine(std::string_view key) { return key == "ext_wh_20" || key == "ext_ff_23" ? 4 : 3; }

} // namespace zumo
