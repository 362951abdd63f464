#pragma once

#include "slots/shell/Layout.h"

namespace zumo::SlotViewConfigRoomKeys {

inline constexpr LayoutRow BONUS_3x3_SYMBOL_WIDTH{{117}};
inline constexpr LayoutRow BONUS_3x3_DISTANCE_BETWEEN_REELS{{27.6}};
inline constexpr LayoutRow BONUS_3x3_DISTANCE_BETWEEN_SYMBOLS{{130}}; ///< from one row to the next
/// The multiplier of the respins slides from here to there.
inline constexpr LayoutRow BONUS_RESPIN_3X_POSITIONS{{600, 176, 1192, 176}};

} // namespace zumo::SlotViewConfigRoomKeys
