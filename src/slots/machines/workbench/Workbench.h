#pragma once

#include "slots/room/SlotRoomExtendedVersions.h"

namespace zumo {

/// A machine that no player meets: three reels with two rows, which may come to rest half a row low.
void installWorkbench(SlotRoomExtendedVersions& machines);

} // namespace zumo
