#pragma once

#include "slots/shell/Layout.h"

namespace zumo {

namespace SlotViewConfigRoomKeys {
inline constexpr LayoutRow FLAG_CCC_SCATTER_LASER_ENABLED{.numbers = {1}, .tablet = {1}, .onSmallPhones = false};
inline constexpr LayoutRow CCC_SCATTER_SPOT_LIGHT{{0, 0}};

/// The shooting gallery: where things stand (corners, and for texts width, height, letters, corner), how far they go.
inline constexpr LayoutRow CCC_GUN{{640, 640}};
inline constexpr LayoutRow CCC_FIRE_BUTTON{{494, 688}};
inline constexpr LayoutRow CCC_SHOTS_LEFT{{180, 74, 62, 170, 704}};
inline constexpr LayoutRow CCC_SCORE{{220, 74, 62, 910, 704}};
inline constexpr LayoutRow CCC_INFO{{560, 60, 40, 360, 24}};
/// The top of the first row, the way from each row to the next, the room between two ships, the width of what a shot
/// can hit, and how far ships fly in a second.
inline constexpr LayoutRow CCC_ROWS{{112, 168, 14, 12, 190}};
/// How large a ship's number is, for each of the three sizes: width, height, letters.
inline constexpr LayoutRow ALIEN_SHIP{{92, 50, 42, 108, 58, 48, 124, 64, 56}};
} // namespace SlotViewConfigRoomKeys

} // namespace zumo
