#pragma once

#include "slots/settings/ConfigManager.h"

namespace zumo {

/// The lobbies of the settings, in the order in which they are offered.
class SlotsLobbiesModel final : public SlotsActor {
public:
    /// Each is {lobby_type_id, display_order, room_list, is_freeplay_enabled, sfs_group_id, button_key}.
    std::vector<Value> getLobbiesData() const;
    /// The machines of a lobby: their entries of the settings, in the order in which they stand.
    std::vector<Value> roomsOf(const Value& lobby) const;

private:
    Inject<ConfigManager> settings;
};

} // namespace zumo
