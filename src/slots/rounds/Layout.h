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
inline constexpr LayoutRow SOCIAL_ROUND_RIGHT_UI_VIEW{{1280, 800, 65, 19, 13, 42, 27, 96, 69, 5, 200, 1, 1}};
/// How far name and score stand off the picture, and how far the score moves up; the rank's height and letters beyond
/// those of the others, how far it stands off the picture, and moves up.
inline constexpr LayoutRow SOCIAL_TOP_PLAYER{{2, 2, 3, 8, 8, 24, 8, 0}};
/// The team's emblem and its ground, both in the right panel.
inline constexpr LayoutRow SOCIAL_ROUND_TOT_VIEW_MEDIATOR{{60, 20, 24, 86}};

// Clams. The left bar waits, stands, and has its players: x, the first's y, and how far it is to the next.
inline constexpr LayoutRow ANIM_START_POINT{{-180, 143}};
inline constexpr LayoutRow ANIM_END_POINT{{-2, 143}};
inline constexpr LayoutRow PLAYERS_POS{{6, 10, 99}};
// In a player: width, height and letters of the texts, and where they and the picture are.
inline constexpr LayoutRow LBPLAYER_PLAYERNAME_TXT{{112, 20, 16}};
inline constexpr LayoutRow LBPLAYER_PLAYERNAME_TXT_POSITION{{4, 3}};
inline constexpr LayoutRow LBPLAYER_CLAMS_TXT{{112, 20, 16}};
inline constexpr LayoutRow LBPLAYER_CLAMS_TXT_POSITION{{4, 75}};
inline constexpr LayoutRow LBPLAYER_PIC_CONTAINER_POSITION{{34, 23}};
inline constexpr LayoutRow LBPLAYER_SET_DATA_IMG_RECT{{0, 0, 52, 52}};
// The right bar waits and stands; its clock: minutes, colon and seconds, and the room between digits; a closed clam's
// shade.
inline constexpr LayoutRow RIGHTBAR_ANI_START_POSITION{{1280, 172}};
inline constexpr LayoutRow RIGHTBAR_ANI_END_POSITION{{1141, 172}};
inline constexpr LayoutRow RIGHTBAR_TIMER_MINTXT_POSITION{{49.92, -22.88}};
inline constexpr LayoutRow RIGHTBAR_TIMER_COLONTXT_POSITION{{71.24, -33.28}};
inline constexpr LayoutRow RIGHTBAR_TIMER_SECTXT_POSITION{{106.08, -22.88}};
inline constexpr LayoutRow RIGHTBAR_TIMER_MINTXT_OFFSET{{-6.24}};
inline constexpr LayoutRow RIGHTBAR_TIMER_SECTXT_OFFSET{{-6.24}};
inline constexpr LayoutRow ACTIVE_MASK_BOUNDRY{{118.56, 138.32}};
} // namespace SlotViewConfigRoomKeys

} // namespace zumo
