#pragma once

#include "slots/bonus/BonusGames.h"
#include "slots/machines/QuietingRoom.h"
#include "slots/room/RoomModel.h"
#include "slots/room/SlotRoomExtendedVersions.h"

namespace zumo {

/// Rooms in which more moves than the reels. These turn silently: the scenery has sounds of its own.
class Ext_Room_WH_20_RoomModel : public RoomModel {
public:
    Ext_Room_WH_20_RoomModel() {
        isPlayAmbientSound = true;
        playReelSpinSound = false;
    }
};

/// Its reels take their time to stop, one after the other.
class Ext_Room_WH_20_MachineModel : public SlotMainMachineModel {
public:
    MachineSpinVO getSpinVO() const override;
};

class Ext_WH_20_RoomView final : public RoomView {};

class Ext_WH_20_RoomMediator final : public QuietingRoomMediator {
public:
    Ext_WH_20_RoomMediator() : QuietingRoomMediator({.full = 0.72, .quiet = 0.2, .idleSeconds = 20}) {}
};

/// What all of these machines bring. Each adds its scenery.
MachineExtension sceneryMachine();

/// The horse, the fireflies, the big wheel.
void installScenery(SlotRoomExtendedVersions& machines, BonusGames& games);

} // namespace zumo
