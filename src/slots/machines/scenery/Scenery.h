#pragma once

#include "slots/bonus/BonusGames.h"
#include "slots/room/RoomModel.h"
#include "slots/room/SlotRoomExtendedVersions.h"

// WH_20: Thunder Meadow, the first of them
namespace zumo {

/// Its reels take their time before the first of them stops.
class Ext_Room_WH_20_MachineModel : public SlotMainMachineModel {
public:
    MachineSpinVO getSpinVO() const override;
};

/// What all machines bring in whose rooms more moves than the reels. Each adds its scenery.
MachineExtension sceneryMachine();

/// The horse, the fireflies, the big wheel.
void installScenery(SlotRoomExtendedVersions& machines, BonusGames& games);

} // namespace zumo
