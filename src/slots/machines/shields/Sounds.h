/*
 * Names the sound ids of two machines, one group for each. The theme table takes the landing,
 * swelling and flying sounds from both groups, so code that works from a theme can play them
 * without knowing its machine. They are plain character pointers, so == compares addresses and not
 * letters.
 */
#pragma once

namespace zumo::sound {

// Camper Van Coast
inline constexpr auto COAST_SHIELD_LANDS = "S_406";
inline constexpr auto COAST_SHIELD_SWELLS = "S_408";
inline constexpr auto COAST_SHIELD_FLIES = "S_414";
inline constexpr auto COAST_MUSIC = "S_405";
inline constexpr auto COAST_DIE = "S_411";
inline constexpr auto COAST_ARRIVAL = "S_407";
inline constexpr auto COAST_CARD = "S_410";
inline constexpr auto COAST_COINS = "S_338";
inline constexpr auto COAST_END = "S_409";

// Fox and Fob
inline constexpr auto FOG_PURSE_LANDS = "S_612";
inline constexpr auto FOG_PURSE_SWELLS = "S_613";
inline constexpr auto FOG_PURSE_FLIES = "S_527";
inline constexpr auto FOG_MUSIC = "S_523";
inline constexpr auto FOG_DIE = "S_611";
inline constexpr auto FOG_STEPS = "S_526";
inline constexpr auto FOG_CARD = "S_562";
inline constexpr auto FOG_COINS = "S_617";
inline constexpr auto FOG_DOUBLE = "S_616";
inline constexpr auto FOG_POCKET = "S_524";
inline constexpr auto FOG_END = "S_525";

} // namespace zumo::sound
