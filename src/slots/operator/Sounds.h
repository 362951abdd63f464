/*
 * Gives names to the ids of sounds, for popups, for a challenge and its rewards, and for clovers,
 * so that other code need not repeat the raw strings.
 */
#pragma once

namespace zumo::sound {

inline constexpr auto POPUP_REFUSES = "S_661";
inline constexpr auto POPUP_PRESSED = "S_614";
inline constexpr auto HEARTS_WON = "S_758";

inline constexpr auto CHALLENGE_CHOSEN = "S_792";
inline constexpr auto REWARD = "S_793";
inline constexpr auto CHALLENGE_OPENS = "S_794";
inline constexpr auto CHALLENGE_METER = "S_818";

inline constexpr auto CLOVERS_WON = "S_760";
inline constexpr auto CLOVER_WHEEL_TICKS = "S_761";
inline constexpr auto CLOVER_WHEEL_REFUSES = "S_762";
inline constexpr auto CLOVER_TASK = "S_763";

} // namespace zumo::sound
