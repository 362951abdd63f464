#pragma once

#include "slots/bonus/BonusGames.h"
#include "slots/room/SlotRoomExtendedVersions.h"

namespace zumo {

/// A machine that puts a spotlight on symbols that win wherever they lie, with a shooting gallery as its bonus game.
void installSpotlight(SlotRoomExtendedVersions& machines, BonusGames& games, Manners& manners);

} // namespace zumo
