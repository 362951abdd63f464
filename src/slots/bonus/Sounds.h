#pragma once

/// Bonus games on whose sounds several screens agree.
namespace zumo::sound {

// Rock Pool Rumba
inline constexpr auto REEF_MUSIC = "S_170";
inline constexpr auto REEF_BUBBLES = "S_164";
inline constexpr auto REEF_BUBBLE_BURSTS = "S_165";
inline constexpr auto REEF_CLAM_OPENS = "S_166";
inline constexpr auto REEF_END = "S_163";

// Owl Street Café
inline constexpr auto CAFE_MUSIC = "S_276";
inline constexpr auto CAFE_PICK = "S_278";
inline constexpr auto CAFE_END = "S_279";

// Good Dog Park
inline constexpr auto PARK_INTRO = "S_330";
inline constexpr auto PARK_MUSIC = "S_329";
inline constexpr auto PARK_END = "S_331";

// Teahouse Cats
inline constexpr auto TEAHOUSE_INTRO = "S_483";
inline constexpr auto TEAHOUSE_MUSIC = "S_492";
inline constexpr auto TEAHOUSE_END = "S_484";

// Mirror Manor
inline constexpr auto MIDNIGHT_INTRO = "S_447";
inline constexpr auto MIDNIGHT_MUSIC = "S_373";
inline constexpr auto MIDNIGHT_END = "S_374";

// Snail's Kitchen Garden
inline constexpr auto HARVEST_INTRO = "S_502";
inline constexpr auto HARVEST_MUSIC = "S_563";
inline constexpr auto HARVEST_END = "S_503";

// The Long Train Home
inline constexpr auto EXPRESS_INTRO = "S_353";
inline constexpr auto EXPRESS_MUSIC = "S_350";
inline constexpr auto EXPRESS_END = "S_354";

// Thunder Meadow
inline constexpr auto MEADOW_INTRO = "S_566";
inline constexpr auto MEADOW_MUSIC = "S_565";
inline constexpr auto MEADOW_END = "S_567";

// Firefly Court
inline constexpr auto BALL_INTRO = "S_643";
inline constexpr auto BALL_MUSIC = "S_642";
inline constexpr auto BALL_END = "S_644";

// Wardrobe Monsters
inline constexpr auto WARDROBE_KNOCK = "S_457";
inline constexpr auto SLIME_MUSIC = "S_456";
inline constexpr auto WARDROBE_END = "S_458";

// Market Day Monkeys
inline constexpr auto MARKET_MUSIC = "S_570";
inline constexpr auto MARKET_END = "S_620";

} // namespace zumo::sound
