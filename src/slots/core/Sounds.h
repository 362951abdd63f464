#pragma once

/// Sounds by their names. These are heard everywhere; features that have some of their own name them in a header like
/// this one.
namespace zumo::sound {

inline constexpr auto TAP = "S_16";
inline constexpr auto SELECT = "S_107";
inline constexpr auto COINS = "S_108";
inline constexpr auto LEVEL_UP = "S_228";
inline constexpr auto BIG_WIN = "S_2";
inline constexpr auto MEGA_WIN = "S_3";

} // namespace zumo::sound
