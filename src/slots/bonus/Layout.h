#pragma once

#include "slots/shell/SlotViewConfig.h"

namespace zumo::SlotViewConfigRoomKeys {

/// The console of free spins: its strip and what may lie behind a multiplier, then its three numbers and what is
/// written above the first of them.
inline constexpr LayoutRow BONUS_SPIN_MEDIATOR_BG{{0, 666, 965, 713}};
inline constexpr LayoutRow BONUS_SPIN_MEDIATOR{
    {910, 737.6, 47, 250, 52, 440, 730.4, 61, 400, 68, 155, 736, 57, 180, 60, 910, 683.8, 29, 250, 30.8}};

/// What can be picked: how large it is at least, for the finger.
inline constexpr LayoutRow BONUS_THING{{170}};
/// Where bubbles, clams, drums, canvases, frames and pages show something: its distance from their middle, and its
/// size.
inline constexpr LayoutRow BONUS_BUBBLE{{0, 0, 146, 120}};
inline constexpr LayoutRow BONUS_CLAM{{0, -12, 118, 118}};
inline constexpr LayoutRow BONUS_DRUM{{0, -28, 150, 72}};
inline constexpr LayoutRow BONUS_CANVAS{{0, 0, 150, 150}};
inline constexpr LayoutRow BONUS_FRAME{{0, 0, 136, 136}};
inline constexpr LayoutRow BONUS_PAGE{{0, -6, 247, 160}};
/// What was in the picked one, alone in its place: its middle and its size.
inline constexpr LayoutRow BONUS_PRIZE{{640, 590, 230}};

/// The middle of what says that all ways pay: above the reels, and where the player picks.
inline constexpr LayoutRow SD_243_WAYS{{1186, 236}};
inline constexpr LayoutRow SD_243_WAYS_PICK{{128, 176}};

/// Where the multiplier rests while free spins are played with it: its middle, and how wide it may be there.
inline constexpr LayoutRow BONUS_GAME_PURPLE_FISH{{1186, 236, 164}};

/// Where either rests when something else stands to the right of the reels: its middle, and how wide it is there.
inline constexpr LayoutRow BONUS_BADGE_AT_LEFT{{166, 148, 104}};

} // namespace zumo::SlotViewConfigRoomKeys
