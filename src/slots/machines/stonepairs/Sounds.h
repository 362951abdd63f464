/*
 * Names the sound ids that the stone pairs game's mediator plays.
 */
#pragma once

namespace zumo::sound {

inline constexpr auto STONES_MUSIC = "S_98";
inline constexpr auto STONE_TURNS = "S_99";
inline constexpr auto STONES_MATCH = "S_100";
inline constexpr auto STONES_END = "S_103";

} // namespace zumo::sound
