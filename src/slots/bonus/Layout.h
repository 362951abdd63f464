#pragma once

#include "slots/shell/SlotViewConfig.h"

namespace zumo::SlotViewConfigRoomKeys {

/// The console of free spins: its strip, then the centre, size and letters of each of its three numbers.
inline constexpr LayoutRow BONUS_SPIN_MEDIATOR_BG{.numbers = {0, 690}, .newer = {0, 666}};
inline constexpr LayoutRow BONUS_SPIN_MEDIATOR{
    .numbers = {1020, 757, 230, 48, 36, 640, 752, 380, 62, 48, 250, 757, 170, 56, 46},
    .newer = {1035, 748, 250, 52, 40, 640, 744, 400, 68, 54, 245, 748, 180, 60, 50}};
/// Above the third number, which is not the same in all games: centre, width and letters.
inline constexpr LayoutRow BONUS_SPIN_MEDIATOR_LABEL{.numbers = {1020, 714, 230, 22}, .newer = {1035, 690, 250, 22}};

} // namespace zumo::SlotViewConfigRoomKeys
