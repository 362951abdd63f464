#pragma once

#include "slots/shell/Layout.h"

namespace zumo {

/// Where the panels of a race stand that all players of a room run together, and what is in them.
namespace SlotViewConfigRoomKeys {
/// How far a racer climbs, and from where; the x of blue, green and red; the clock's width, height, size of the
/// letters, x and y; the same of the pot, but that its width and height come first; the panel's y. Then its x: how far
/// it waits beyond the edge, where it stands, and the two that it leaves by.
inline constexpr LayoutRow SOCIAL_ROUND_LEFT_UI_VIEW{
    {265, 387, 78, 46, 12, 100, 40, 25, 8, 22, 100, 45, 20, 8, 86, 200, 10, -4, -4, 20}};
/// The screen's size; a row's width, height, size of the letters and of the picture, x and y, and how far it is to the
/// next; how far the panel stands off the screen's right edge; its y; how far beyond the edge it waits, and leaves.
inline constexpr LayoutRow SOCIAL_ROUND_RIGHT_UI_VIEW{{1280, 800, 58, 19, 13, 42, 27, 96, 69, 5, 200, 1, 1}};
/// How far name and score stand off the picture, and how far the score moves up; the rank's height and letters beyond
/// those of the others, how far it stands off the picture, and moves up.
inline constexpr LayoutRow SOCIAL_TOP_PLAYER{{2, 2, 3, 8, 8, 24, 8, 0}};
/// The team's emblem and its ground, both in the right panel.
inline constexpr LayoutRow SOCIAL_ROUND_TOT_VIEW_MEDIATOR{{60, 20, 24, 86}};
} // namespace SlotViewConfigRoomKeys

} // namespace zumo
