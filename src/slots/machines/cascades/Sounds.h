#pragma once

namespace zumo::sound {

// How symbols go
inline constexpr auto FIRE = "S_453";
inline constexpr auto DUST = "S_452";
inline constexpr auto SHATTER = "S_454";
inline constexpr auto HARVEST = "S_517";

// A step up the ladder
inline constexpr auto LADDER_STEP = "S_464";
inline constexpr auto GARDEN_LADDER_STEP = "S_528";

} // namespace zumo::sound
