/*
 * Gives names to the sound keys of the tapping machines, grouped by game, so that calls such as
 * playLoop and playSound need no bare strings. Being inline constexpr, they can be included by
 * several sources.
 */
#pragma once

namespace zumo::sound {

// Who Is Hiding?
inline constexpr auto WARDROBE_MUSIC = "S_455";
inline constexpr auto WARDROBE_DOOR = "S_460";
inline constexpr auto WARDROBE_MATCH = "S_459";

// Under the Baskets
inline constexpr auto MARKET_BASKET = "S_579";
inline constexpr auto MARKET_MATCH = "S_578";

// Confetti Cannons
inline constexpr auto CANNONS_MUSIC = "S_106";
inline constexpr auto CANNON_FIRES = "S_97";

// The Great Wheel
inline constexpr auto GREAT_WHEEL_INTRO = "S_260";
inline constexpr auto GREAT_WHEEL_MUSIC = "S_94";
inline constexpr auto GREAT_WHEEL_TICKS = "S_105";
inline constexpr auto GREAT_WHEEL_WIN = "S_95";
inline constexpr auto GREAT_WHEEL_BUST = "S_96";
inline constexpr auto GREAT_WHEEL_END = "S_102";

} // namespace zumo::sound
