#pragma once

namespace zumo::sound {

inline constexpr auto MYSTERY_TURNS = "S_413";
/// Of trains that have won: each is a little different.
inline constexpr const char* TRAIN_WINS[] = {"S_366", "S_367", "S_368", "S_369", "S_370"};
inline constexpr auto WIN_MULTIPLIED = "S_327";
inline constexpr auto WILDS_GROW = "S_328";

// Down Muddy Hill
inline constexpr auto RACE_MUSIC = "S_326";
inline constexpr auto RACE_COUNT = "S_280";
inline constexpr auto RACE_WHISTLE = "S_299";
inline constexpr auto RACE_BAG = "S_291";
inline constexpr auto RACE_END = "S_297";

} // namespace zumo::sound
