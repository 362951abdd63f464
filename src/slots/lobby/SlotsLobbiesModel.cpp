#include "slots/lobby/SlotsLobbiesModel.h"

namespace zumo {

namespace {
/// By a number that may be written as a text; equal ones stay as the settings have them.
void sortBy(std::string_view key, std::vector<Value>& entries) {
    std::ranges::stable_sort(entries, {}, [&](const Value& entry) { return number(entry[key], 0); });
}
} // namespace

std::vector<Value> SlotsLobbiesModel::getLobbiesData() const {
    auto lobbies = entriesOf(settings->settings()["lobbies_new"]);
    sortBy("display_order", lobbies);
    return lobbies;
}

std::vector<Value> SlotsLobbiesModel::roomsOf(const Value& lobby) const {
    std::vector<Value> rooms;
    auto list = text(lobby["room_list"]);
    for (std::size_t begin = 0; begin < list.size();) {
        auto end = std::min(list.find(',', begin), list.size());
        if (auto& room = settings->getRoom(std::string_view(list).substr(begin, end - begin)); room.isRecord())
            rooms.push_back(room);
        begin = end + 1;
    }
    sortBy("room_display_order", rooms);
    return rooms;
}

} // namespace zumo
