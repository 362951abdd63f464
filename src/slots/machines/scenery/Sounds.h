/*
 * Keeps the sound ids that the horse, firefly and wheel code pass on when playing sounds.
 */
#pragma once

namespace zumo::sound {

inline constexpr auto MORE_MEADOW_SPINS = "S_623";
inline constexpr auto BALL_CURTAIN = "S_645";

// The Big Wheel
inline constexpr auto BIG_WHEEL_INTRO = "S_734";
inline constexpr auto BIG_WHEEL_COMES = "S_733";
inline constexpr auto BIG_WHEEL_END = "S_736";

} // namespace zumo::sound
