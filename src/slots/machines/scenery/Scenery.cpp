/*
 * Holds what the scenery machines have in common and registers them: the horse and firefly
 * installers build on sceneryMachine(), and installScenery() also adds the wheel's bonus game.
 */
#include "slots/machines/scenery/Scenery.h"

#include "slots/machines/scenery/BigWheel.h"
#include "slots/machines/scenery/Fireflies.h"
#include "slots/machines/scenery/Horses.h"
#include "slots/machines/scenery/WheelGame.h"

namespace zumo {

MachineSpinVO Ext_Room_WH_20_MachineModel::getSpinVO() const {
    auto spin = SlotMainMachineModel::getSpinVO();
    // Added to the base model's delay, not put in its place: 0.3 would become 0.5.
    spin.delayBeforeStop += 0.2;
    return spin;
}

MachineExtension sceneryMachine() {
    return MachineExtension()
        .machineModel<Ext_Room_WH_20_MachineModel>()
        .stopGaps({.normal = 0.6, .forced = 0.4})
        .music({.volume = 0.72, .quiet = 0.2, .idleSeconds = 20});
}

void installScenery(SlotRoomExtendedVersions& machines, BonusGames& games) {
    installHorses(machines);
    installFireflies(machines);
    installBigWheel(machines);
    games.add<BonusGameWOFWheelSpin, BonusGameWOFWheelSpinMediator>(".wof.BonusGameWOFWheelSpin");
}

} // namespace zumo
