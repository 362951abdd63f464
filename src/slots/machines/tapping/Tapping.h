#pragma once

#include "slots/bonus/BonusGames.h"
#include "slots/room/SlotRoomExtendedVersions.h"

namespace zumo {

/// Machines on whose reels the player taps symbols, and their bonus games.
void installTapping(SlotRoomExtendedVersions& machines, BonusGames& games, Manners& manners);

} // namespace zumo
