#pragma once

#include "slots/shell/SlotViewConfig.h"

namespace zumo::SlotViewConfigRoomKeys {

/// Where the horses put their hooves down: one beside the reels, the other in free spins.
inline constexpr LayoutRow WH_HORSE_BASEGAME{{1122, 668}};
inline constexpr LayoutRow WH_HORSE_BONUSGAME{{156, 668}};
/// And where one that gallops past comes from.
inline constexpr LayoutRow WH_HORSE_ANIM_START{{1300, 680}};

/// The big wheel's game: pointer, arrow, hub and wheel by their middles, then the size, letters and middle of what is
/// said.
inline constexpr LayoutRow WOF_BONUS_WHEEL_SPIN_POS{{440, 136, 440, 440, 440, 440, 440, 440, 430, 84, 54, 1006, 376}};
/// How many turns follow: middle, width and letters.
inline constexpr LayoutRow WOF_SPINS_LEFT_POS{{1006, 560, 200, 84}};
/// While the reels are played the wheel hangs so far above, and during its game the room lies so far below.
inline constexpr LayoutRow WOF_WHEEL_BASE_GAME_POS{.numbers = {-800}, .tablet = {-1720}, .smallPhone = {-730}};
inline constexpr LayoutRow WOF_MACHINE_BONUS_GAME_POS{.numbers = {800}, .tablet = {1720}, .smallPhone = {730}};

} // namespace zumo::SlotViewConfigRoomKeys
