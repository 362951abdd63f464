#pragma once

#include "slots/shell/Layout.h"

namespace zumo {

/// Where contests show what they cost, who leads, and what is left.
namespace SlotViewConfigGlobalKeys {
inline constexpr LayoutRow TOURNAMENT_ROOM_PLAY_BTN{{58, 354}};
/// Cost, then prizes, a padlock apart: width, height, size of the letters, x, y.
inline constexpr LayoutRow TOURNAMENT_LOBBY_ROOM_TEXTS{{98, 34, 28, 12, 305, 92, 34, 26, 190, 305}};
inline constexpr LayoutRow TOURNAMENT_ROOM_PLATE{{7, 284}};
/// The number of contests under way: x, y, size of the letters, width, height; the width in whose middle the bar
/// stands, its y less 10, and where its two buttons are.
inline constexpr LayoutRow LOBBY_TOURNAMENT_STATS_BAR{{176, 18, 34, 64, 44, 540, 544, 250, 9, 418, 9}};
} // namespace SlotViewConfigGlobalKeys

namespace SlotViewConfigRoomKeys {
inline constexpr LayoutRow TOURNAMENT_CONSOLE{{106, 666, 106, 666}};
/// Time, win, score and credits: x, y, size of the letters, width, height.
inline constexpr LayoutRow TOURNAMENT_CONSOLE_TEXTS{
    .numbers = {160, 757, 41, 196, 40, 602, 757, 50, 284, 40, 372, 757, 45, 216, 40, 902, 757, 45, 216, 40},
    .newer = {160, 742, 48, 196, 60, 602, 742, 61, 284, 60, 372, 742, 53, 216, 60, 902, 742, 53, 216, 60}};
/// The board's x, y; the rows' x, y; from one to the next; in a row x, y and size of the picture; x, y, size of the
/// letters, width and height of rank and score; the same of his own rank; x, y and size of his own picture.
inline constexpr LayoutRow TOURNAMENT_LEADER_BOARD{
    .numbers = {4, 96, 6, 122, 68, 6, 8, 46, 58, 5, 24, 60, 26, 58, 28, 24, 108, 28, 74, 52, 42, 106, 54, 12, 50, 58},
    .newer = {4, 116, 6, 122, 68, 6, 8, 46, 58, 5, 24, 60, 26, 58, 28, 24, 108, 28, 74, 52, 42, 106, 54, 12, 50, 58}};
} // namespace SlotViewConfigRoomKeys

} // namespace zumo
