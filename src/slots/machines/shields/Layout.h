#pragma once

#include "slots/shell/SlotViewConfig.h"

namespace zumo::SlotViewConfigRoomKeys {

/// The corner of the column's panel; the centre, width and letters of the jackpot above it; the centre of the topmost
/// shield and the way to the next one; then the middle of a shield's number, in its cell.
inline constexpr LayoutRow BASE_GAME_RT_POS{{1102, 104, 1190, 168, 154, 54, 1190, 243, 89, 82, 116}};

} // namespace zumo::SlotViewConfigRoomKeys
