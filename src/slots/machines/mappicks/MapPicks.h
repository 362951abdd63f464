#pragma once

#include "slots/bonus/BonusGames.h"
#include "slots/room/SlotRoomExtendedVersions.h"

namespace zumo {

/// A machine that plays like any other, but for its bonus game, a map full of prizes, and for its music, which makes
/// room for every win.
void installMapPicks(SlotRoomExtendedVersions& machines, BonusGames& games, Manners& manners);

} // namespace zumo
