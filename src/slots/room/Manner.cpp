#include "slots/room/Manner.h"

#include "slots/room/Console.h"
#include "slots/room/Finds.h"
#include "slots/room/MachineCalls.h"
#include "slots/room/RoomPurse.h"
#include "slots/room/SlotRoom.h"

namespace zumo {

Manner::Manner()
    : calls(&classOf<MachineCalls>()),
      purse(&classOf<RoomPurse>()),
      console(&classOf<Console>()),
      finds(&classOf<Finds>()) {}

const Manner& Manners::of(const SlotRoom& room) const {
    for (auto& [claim, manner] : _claims)
        if (claim(room)) return manner;
    return room.runningNewCode() ? newer : classic;
}

} // namespace zumo
