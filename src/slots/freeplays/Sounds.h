/*
 * Ids of the sounds for counting and paging up or down.
 */
#pragma once

namespace zumo::sound {

inline constexpr auto MORE = "S_614";
inline constexpr auto FEWER = "S_615";

} // namespace zumo::sound
