#pragma once

#include "slots/room/SlotRoomExtendedVersions.h"

namespace zumo {

/// A machine whose symbols sing: while the reels stop, one that is going to win sounds a note higher on each of them.
void installRisingNotes(SlotRoomExtendedVersions& machines);

} // namespace zumo
