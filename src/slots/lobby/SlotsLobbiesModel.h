#pragma once

#include "slots/settings/ConfigManager.h"

namespace zumo {

/// What a lobby offers, as its `lobby_type_id` has it.
enum class LobbyType {
    MAIN_LOBBY = 1,
    TOURNAMENT,
    TOURNAMENT_HILO,
    TOURNAMENT_SHOOTOUT,
    HIGH_ROLLER,
    TOURNAMENT_TOP10,
    MAIN_LOBBY_V2,
};

/// The lobbies of the settings, in the order in which they are offered.
class SlotsLobbiesModel final : public SlotsActor {
public:
    /// Each is {lobby_type_id, display_order, room_list, is_freeplay_enabled, sfs_group_id, button_key}.
    std::vector<Value> getLobbiesData() const;
    /// What stands in a lobby, in its order: its machines, by their entries of the settings, or its tournaments.
    std::vector<Value> roomsOf(const Value& lobby) const;

private:
    std::vector<Value> machinesOf(const Value& lobby) const;
    std::vector<Value> tournamentsOf(const Value& lobby) const;

    Inject<ConfigManager> settings;
};

} // namespace zumo
