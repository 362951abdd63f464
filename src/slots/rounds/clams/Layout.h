#pragma once

#include "slots/shell/Layout.h"

namespace zumo {

/// Where the bars stand between which all players of a room fill clams, and what is in them.
namespace SlotViewConfigRoomKeys {
// The left bar waits, stands, and has its players: x, the first's y, and how far it is to the next.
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
