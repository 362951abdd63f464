/*
 * Names the sound ids for the scatter spotlight and for the saucer shooting gallery.
 */
#pragma once

namespace zumo::sound {

inline constexpr auto SPOTLIGHT = "S_169";
inline constexpr auto SAUCERS_INTRO = "S_177";
inline constexpr auto SAUCERS_MUSIC = "S_160";
inline constexpr auto SAUCER_SHOT = "S_161";
inline constexpr auto SAUCER_HIT = "S_162";
inline constexpr auto SAUCERS_END = "S_168";

} // namespace zumo::sound
