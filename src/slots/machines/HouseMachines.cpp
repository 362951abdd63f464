#include "slots/machines/HouseMachines.h"

#include "runtime/mvc/Context.h"
#include "slots/machines/cascades/Cascades.h"
#include "slots/machines/freespinmeter/FreeSpinMeter.h"
#include "slots/machines/guessing/Guessing.h"
#include "slots/machines/mappicks/MapPicks.h"

namespace zumo {

namespace {
class HouseRoomModel final : public RoomModel {
public:
    HouseRoomModel() { isPlayAmbientSound = true; }
};
} // namespace

void installHouseMachines(Context& context) {
    auto& machines = *context.injector().get<SlotRoomExtendedVersions>();
    for (auto* key : {"house", "ext_sd_5"}) machines.add(key, MachineExtension().roomModel<HouseRoomModel>());
    installFreeSpinMeter(machines);
    installCascades(machines);
    installGuessing(machines, *context.injector().get<BonusGames>());
    installMapPicks(machines, *context.injector().get<BonusGames>());
}

} // namespace zumo
