#pragma once

#include "slots/core/ScreenEvents.h"
#include "slots/core/SlotsPlayer.h"
#include "slots/settings/ConfigManager.h"
#include "slots/sound/SoundManager.h"

namespace zumo {

/// Fetches what will be wanted soon before anybody asks: the urgent assets of the game and of each room, and the
/// loading pictures of the machines that the player may enter. Nothing waits for it, and nothing fails with it.
class AssetsCacheManager final : public SlotsService {
    void onInit() override;
    void onCommonArt();
    void onRoomSettings(ConfigManagerEvent& event);
    void onLobby();
    void prefetchUrgent(const std::string& roomId);
    void prefetch(const std::vector<Ref<AssetVO>>& assets);

    Inject<ConfigManager> _settings;
    Inject<SoundManager> _sounds;
    Inject<SlotsPlayer> _player;
};

} // namespace zumo
