#pragma once

#include "slots/shell/SlotViewConfig.h"

namespace zumo::SlotViewConfigRoomKeys {

/// The three counters under a map: their width, height and letters, then the corner of each.
inline constexpr LayoutRow GT_BONUS_SPINS_TF{{190, 48, 42}};
inline constexpr LayoutRow GT_TURN_TXT_POS{{295, 742}};
inline constexpr LayoutRow GT_BONUS_TXT_POS{{545, 742}};
inline constexpr LayoutRow GT_SPINS_TXT_POS{{795, 742}};
/// What is said at a place: width, height, letters, and how near to the screen's edge it may come.
inline constexpr LayoutRow WIN_VALUE_TXT_PTS{{230, 88, 35, 8}};
/// How long the stars live that fly out of a place, and those at a counter: their size.
inline constexpr LayoutRow BONUS_GAME_GT_MEDIATOR{{1, 0.6}};

} // namespace zumo::SlotViewConfigRoomKeys
