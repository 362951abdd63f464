#pragma once

#include "slots/shell/Layout.h"

namespace zumo::SlotViewConfigGlobalKeys {

/// The card gamble. First the table's place, from which the buttons count theirs.
///
/// From there: x of what a colour pays, x of what a suit pays, y of both; their width, letters and height. Then the
/// second collect button, and how far the first is moved. The card's middle. The last cards: their place, the gap
/// between two, what is seen of them (four numbers), where the card flies to join them, and how far they move on for
/// it.
inline constexpr LayoutRow GAMBLE_DATA{
    .numbers = {0,   62,  70,  850, 108, 360, 54, 66,  900, 604, -390, 130,
                640, 362, 492, 106, 8,   0,   0,  296, 64,  518, 138,  60},
    .newer = {0, 96, 70, 850, 92, 360, 54, 66, 0, 0, 0, 0, 640, 350, 492, 122, 8, 0, 0, 296, 64, 518, 154, 60}};
/// What is said about the last card: the middle of its line, its width and height, the letters.
inline constexpr LayoutRow GAMBLE_MESSAGE{.numbers = {640, 648, 480, 80, 34}, .newer = {640, 632, 1100, 48, 36}};

} // namespace zumo::SlotViewConfigGlobalKeys
