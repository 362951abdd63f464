#pragma once

#include "slots/core/SlotsPlayer.h"
#include "slots/popups/PopupManager.h"
#include "slots/settings/ConfigManager.h"

namespace zumo {

/// Announces the machines that a new level opens, one dialog each. UNLOCK_ROOM_COMPLETE follows when the player has
/// seen them all, or at once when there is nothing to wait for.
class UnlockedRooms final : public SlotsActor {
public:
    void postConstruct() override { listen(UserModelUpdatedEvent::LEVEL_UPDATED, &UnlockedRooms::onLevel); }

private:
    std::vector<std::string> roomsOfLevel(int level) const;
    void onLevel();
    void announce(const std::string& id);
    void onSeen();

    Inject<SlotsPlayer> _player;
    Inject<ConfigManager> _settings;
    Inject<PopupManager> _popups;
    std::size_t _unseen = 0;
};

} // namespace zumo
