/*
 * Sound ids as constants; the house game loops STREET_MUSIC and plays SALOON_END once the server
 * has answered its end call.
 */
#pragma once

namespace zumo::sound {

inline constexpr auto SALOON_INTRO = "S_181";
inline constexpr auto SALOON_MUSIC = "S_180";
inline constexpr auto GUESS_HIGHER = "S_179";
inline constexpr auto GUESS_LOWER = "S_178";
inline constexpr auto GUESS_RIGHT = "S_206";
inline constexpr auto GUESS_WRONG = "S_227";
inline constexpr auto SALOON_END = "S_182";
inline constexpr auto STREET_MUSIC = "S_196";

} // namespace zumo::sound
