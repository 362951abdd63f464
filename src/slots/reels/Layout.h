#pragma once

#include "slots/shell/Layout.h"

namespace zumo {

/// How large the machines are.
namespace SlotViewConfigRoomKeys {
inline constexpr LayoutRow TILE_DIMENSION{{164}};
inline constexpr LayoutRow MACHINE_TILE_BORDER_WIDTH_RC{{9}};
inline constexpr LayoutRow MACHINE_PAYLINE_THICKNESS{{6}};
} // namespace SlotViewConfigRoomKeys

} // namespace zumo
