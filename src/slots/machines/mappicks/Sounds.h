#pragma once

namespace zumo::sound {

// The Post Round
inline constexpr auto POST_MUSIC = "S_92";
inline constexpr auto POST_PICK = "S_93";
inline constexpr auto POST_END = "S_104";

// Star Post
inline constexpr auto PLANETS_INTRO = "S_801";
inline constexpr auto PLANETS_MUSIC = "S_802";
inline constexpr auto PLANETS_PICK = "S_803";
inline constexpr auto PLANETS_END = "S_804";

// Spy Shop Bonus
inline constexpr auto SHOP_MUSIC = "S_258";
inline constexpr auto SHOP_DOOR = "S_257";
inline constexpr auto SHOP_PICK = "S_248";
inline constexpr auto SHOP_END = "S_236";

} // namespace zumo::sound
