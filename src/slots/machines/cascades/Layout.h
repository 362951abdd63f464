#pragma once

#include "slots/shell/SlotViewConfig.h"

namespace zumo::SlotViewConfigRoomKeys {

/// The ladder: the gap between its rungs, then the centre of the lowest one.
inline constexpr LayoutRow BASE_GAME_BL_POS{{4, 1190, 604}};

} // namespace zumo::SlotViewConfigRoomKeys
