/*
 * Binds readable names to the identifier strings of sounds at compile time. Inline makes each
 * constant one object for all files that include it, and no two share an identifier.
 */
#pragma once

/// What plays under the classic rooms.
namespace zumo::sound {

inline constexpr auto CIRCUS = "S_649";
inline constexpr auto MOUNTAIN = "S_650";
inline constexpr auto SAUCERS = "S_653";
inline constexpr auto REEF = "S_648";
inline constexpr auto CAFE = "S_680";
inline constexpr auto GULCH = "S_651";
inline constexpr auto SOAPBOX = "S_652";
inline constexpr auto DOG_PARK = "S_647";
inline constexpr auto FOXES = "S_679";
inline constexpr auto WARDROBE = "S_654";
inline constexpr auto TEAHOUSE = "S_660";
inline constexpr auto GARDEN = "S_511";

} // namespace zumo::sound
