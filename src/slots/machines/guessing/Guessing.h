#pragma once

#include "slots/bonus/BonusGames.h"
#include "slots/room/SlotRoomExtendedVersions.h"

namespace zumo {

/// A machine that plays like any other, but for its bonus games: in one the player guesses numbers, in the other where
/// the money is.
void installGuessing(SlotRoomExtendedVersions& machines, BonusGames& games);

} // namespace zumo
