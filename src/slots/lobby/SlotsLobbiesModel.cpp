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
    bool hasTournaments = whole(lobby["lobby_type_id"]) == static_cast<int>(LobbyType::TOURNAMENT);
    auto rooms = hasTournaments ? tournamentsOf(lobby) : machinesOf(lobby);
    sortBy("room_display_order", rooms);
    return rooms;
}

std::vector<Value> SlotsLobbiesModel::machinesOf(const Value& lobby) const {
    std::vector<Value> machines;
    auto list = text(lobby["room_list"]);
    for (std::size_t begin = 0; begin < list.size();) {
        auto end = std::min(list.find(',', begin), list.size());
        if (auto& room = settings->getRoom(std::string_view(list).substr(begin, end - begin)); room.isRecord())
            machines.push_back(room);
        begin = end + 1;
    }
    return machines;
}

/// Tournaments are no rooms of the settings, so each gets an entry such as machines have, closed to players of any
/// level.
std::vector<Value> SlotsLobbiesModel::tournamentsOf(const Value& lobby) const {
    std::vector<Value> entries;
    int id = 10001;
    for (auto& tournament : entriesOf(lobby["data"]))
        entries.push_back(Value::record({{"id", std::to_string(++id)},
                                         {"unlock_level", "-1"},
                                         {"room_display_order", tournament["display_order"]},
                                         {"lobby_image_id", settings->getParam(text(tournament["image_key"]))},
                                         {"tournamentData", tournament}}));
    return entries;
}

} // namespace zumo
