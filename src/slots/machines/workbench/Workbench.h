#pragma once

#include "slots/room/Manner.h"
#include "slots/room/SlotRoomExtendedVersions.h"

namespace zumo {

/// A machine that no player meets: three reels with two rows, which may come to rest half a row low. Its free spins
/// turn on the same reels.
void installWorkbench(SlotRoomExtendedVersions& machines, Manners& manners);

} // namespace zumo
