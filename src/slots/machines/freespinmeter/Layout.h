#pragma once

#include "slots/shell/SlotViewConfig.h"

namespace zumo::SlotViewConfigRoomKeys {

/// The meter's corner, then the centre, width and letters of its number, then where symbols fly to.
inline constexpr LayoutRow BONE_SYMBOL_POS{{1108, 276, 1190, 463, 104, 52, 1190, 356}};
/// Where the sign of what was earned flies from, and the corner of what is said below the meter.
inline constexpr LayoutRow BASE_GAME_LK_POS{{1190, 610, 1115, 530}};
/// The feet of whoever greets the player.
inline constexpr LayoutRow BASE_GAME_DALMATION_ANIM_POS{{92, 562}};

} // namespace zumo::SlotViewConfigRoomKeys
