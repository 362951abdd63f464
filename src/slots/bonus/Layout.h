#pragma once

#include "slots/shell/SlotViewConfig.h"

namespace zumo::SlotViewConfigRoomKeys {

/// The console of free spins: its strip, then its three numbers and what is written above the first of them.
inline constexpr LayoutRow BONUS_SPIN_MEDIATOR_BG{{0, 666}};
inline constexpr LayoutRow BONUS_SPIN_MEDIATOR{
    {910, 737.6, 47, 250, 52, 440, 730.4, 61, 400, 68, 155, 736, 57, 180, 60, 910, 683.8, 29, 250, 30.8}};

} // namespace zumo::SlotViewConfigRoomKeys
