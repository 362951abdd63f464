/*
 * Names the sounds for a gamble's loss, win and collect.
 */
#pragma once

namespace zumo::sound {

inline constexpr auto GAMBLE_LOST = "S_207";
inline constexpr auto GAMBLE_WON = "S_208";
inline constexpr auto GAMBLE_TAKEN = "S_209";

} // namespace zumo::sound
