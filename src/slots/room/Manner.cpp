/*
 * Changes a copy of the newer manner for each room, so that one room's changes never reach
 * another.
 */
#include "slots/room/Manner.h"

#include "rules/ClassicRoom.h"
#include "slots/room/Console.h"
#include "slots/room/Finds.h"
#include "slots/room/MachineCalls.h"
#include "slots/room/RoomPurse.h"
#include "slots/room/SlotRoom.h"

namespace zumo {

Manner::Manner() = default;

void Manners::inClassicRooms(Change change) {
    add([](const SlotRoom& room) { return isClassicRoom(room.entry()); }, std::move(change));
}

Manner Manners::of(const SlotRoom& room) const {
    auto manner = newer;
    // Changes run in the order they were added; on the same field the last wins.
    for (auto& [claim, change] : _changes)
        if (claim(room)) change(manner);
    return manner;
}

} // namespace zumo
