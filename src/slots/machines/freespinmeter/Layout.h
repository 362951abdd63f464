#pragma once

#include "slots/shell/SlotViewConfig.h"

namespace zumo::SlotViewConfigRoomKeys {

/// The meter's corner, then the centre, width and letters of its number, then where symbols fly to.
inline constexpr LayoutRow BONE_SYMBOL_POS{{1086, 300, 1180, 452, 130, 58, 1180, 380}};

} // namespace zumo::SlotViewConfigRoomKeys
