#pragma once

#include "slots/shell/Layout.h"

namespace zumo {

/// How large the machines are.
namespace SlotViewConfigRoomKeys {
inline constexpr LayoutRow TILE_DIMENSION{.numbers = {164}, .tablet = {280}, .smallPhone = {131}, .measuresArt = true};
inline constexpr LayoutRow MACHINE_TILE_BORDER_WIDTH_RC{{9}};
inline constexpr LayoutRow MACHINE_PAYLINE_THICKNESS{{6}};
} // namespace SlotViewConfigRoomKeys

} // namespace zumo
