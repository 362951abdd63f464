#include "slots/machines/HouseMachines.h"

#include "runtime/mvc/Context.h"
#include "slots/room/RoomModel.h"

namespace zumo {

namespace {
class HouseRoomModel final : public RoomModel {
public:
    HouseRoomModel() { isPlayAmbientSound = true; }
};
} // namespace

void installHouseMachines(Context& context) {
    MachineExtension house;
    house.roomModel = &classOf<HouseRoomModel>();
    context.injector().get<SlotRoomExtendedVersions>()->add("house", house);
}

} // namespace zumo
