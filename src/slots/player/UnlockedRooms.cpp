/*
 * On a new level, collects the machines that this level opens, asks for a dialog for each and
 * counts the dialogs down as they close. The completion event goes out at the last one, or
 * straight away when no dialog would come now. The settings supply the lobbies, levels and icons.
 */
#include "slots/player/UnlockedRooms.h"

#include "slots/core/Plaque.h"
#include "slots/core/RoomEvents.h"

#include <sstream>

namespace zumo {

std::vector<std::string> UnlockedRooms::roomsOfLevel(int level) const {
    std::vector<std::string> rooms;
    for (auto& lobby : entriesOf(_settings->settings()["lobbies_new"])) {
        std::istringstream list(text(lobby["room_list"]));
        for (std::string id; std::getline(list, id, ',');) {
            // A machine may stand in several lobbies, and have a classic room besides its newer one.
            const auto icon = [&](const std::string& of) {
                auto picture = text(_settings->getRoom(of)["room_icon_id"]);
                return picture.empty() ? of : picture;
            };
            // Machines count as the same when their icons match: if 12 and 40 share a picture and
            // both open now, only the one listed first is announced.
            const bool isNew = std::ranges::find(rooms, icon(id), icon) == rooms.end();
            if (isNew && whole(_settings->getRoom(id)["unlock_level"]) == level) rooms.push_back(id);
        }
    }
    return rooms;
}

void UnlockedRooms::onLevel() {
    auto rooms = roomsOfLevel(_player->level());
    // Added up before the first dialog is asked for, so that an early close cannot reach 0 too
    // soon. Dialogs left from an earlier level stay in the count: 1 left and 2 new make 3.
    _unseen += rooms.size();
    for (auto& id : rooms) announce(id);
    // While popups are blocked the dialogs come later; the room does not wait for them.
    if (_unseen == 0 || _popups->isBlocking()) dispatch<RoomEvent>(RoomEvent::UNLOCK_ROOM_COMPLETE);
}

void UnlockedRooms::announce(const std::string& id) {
    auto plaque = make<PlaqueParamVO>("room_unlock");
    plaque->isBlockable = true;
    plaque->showClose = true;
    plaque->roomId = id;
    plaque->iconAssetId = text(_settings->getRoom(id)["room_icon_id"]);
    plaque->closed = {this, &UnlockedRooms::onSeen};
    dispatch<PlaqueEvent>(PlaqueEvent::SHOW, plaque);
}

void UnlockedRooms::onSeen() {
    // Must run once for each announced dialog: the count is unsigned and would wrap below 0.
    if (--_unseen > 0) return;
    dispatch<RoomEvent>(RoomEvent::UNLOCK_ROOM_COMPLETE);
    dispatch<SlotRoomEvent>(SlotRoomEvent::PRE_CACHE_NEXT_ROOM);
}

} // namespace zumo
