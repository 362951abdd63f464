#pragma once

#include "slots/shell/SlotViewConfig.h"

namespace zumo::SlotViewConfigRoomKeys {

/// The corner of the column's panel; the centre, width and letters of the jackpot above it; the centre of the topmost
/// shield and the way to the next one; then the middle of a shield's number, in its cell.
inline constexpr LayoutRow BASE_GAME_RT_POS{{1102, 104, 1190, 168, 154, 54, 1190, 243, 89, 82, 116}};

/// Postcards: where a value stands, from the card's middle, and how wide it may be.
inline constexpr LayoutRow BONUS_POSTCARD_GAME_RT_POS{{0, 50, 196}};
/// The same on a pocket, and how far a watch rises out of it; then the pockets' middles.
inline constexpr LayoutRow BONUS_GOTHAM_WATCH_POS{{0, 36, 200, 112}};
inline constexpr LayoutRow WATCH_POCKETS{{310, 386, 640, 386, 970, 386, 310, 670, 640, 670, 970, 670}};
/// On a frame: the middle of the place, its width and height; then the middle of all pockets, and the room they want.
inline constexpr LayoutRow WATCH_PLACE_IN_FRAME{{643, 387, 870, 479, 640, 500, 900, 580}};
/// Where the rig of a pocket with its watch begins, from the pocket's middle, and its size.
inline constexpr LayoutRow WATCH_RIG{{-137, -200, 0.84}};
/// What the cards have won: its middle, width, height and letters.
inline constexpr LayoutRow PAIRS_WON{{640, 430, 900, 300, 110}};

} // namespace zumo::SlotViewConfigRoomKeys
