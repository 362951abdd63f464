#pragma once

namespace zumo::sound {

// The Post Round, in classic rooms
inline constexpr auto POST_MUSIC = "S_92";
inline constexpr auto POST_PICK = "S_93";
inline constexpr auto POST_END = "S_104";

// Spy Shop Bonus
inline constexpr auto SHOP_MUSIC = "S_258";
inline constexpr auto SHOP_DOOR = "S_257";
inline constexpr auto SHOP_PICK = "S_248";
inline constexpr auto SHOP_END = "S_236";

} // namespace zumo::sound
