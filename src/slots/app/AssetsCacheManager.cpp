/*
 * Waits for three moments of loading and uses each to ask for assets ahead of time. Common and
 * room assets are picked by priority and room id, loading pictures by the player's level. Both
 * kinds of list go through prefetch(), which also hands finished sounds to the sound manager.
 */
#include "slots/app/AssetsCacheManager.h"

#include "runtime/core/Loop.h"
#include "slots/core/RoomEvents.h"

namespace zumo {

void AssetsCacheManager::onInit() {
    listen(ConfigManagerEvent::MAIN_CONFIG_LOAD_COMPLETE, &AssetsCacheManager::onCommonArt);
    listen(ConfigManagerEvent::ROOM_CONFIG_FILE_LOAD, &AssetsCacheManager::onRoomSettings);
    listen(PreloaderEvent::COMPLETE, &AssetsCacheManager::onLobby);
}

void AssetsCacheManager::onCommonArt() {
    // Unlike the room settings, the common art is fetched once.
    unlisten(ConfigManagerEvent::MAIN_CONFIG_LOAD_COMPLETE, &AssetsCacheManager::onCommonArt);
    prefetchUrgent("0");
}
void AssetsCacheManager::onRoomSettings(ConfigManagerEvent& event) { prefetchUrgent(text(event.data())); }

void AssetsCacheManager::prefetchUrgent(const std::string& roomId) {
    std::vector<Ref<AssetVO>> urgent;
    for (auto& asset : _settings->getAllAssets())
        if (asset->priority == AssetVO::PRIO_LOAD_FIRE_AND_FORGET && asset->roomId == roomId) urgent.push_back(asset);
    prefetch(urgent);
}

void AssetsCacheManager::onLobby() {
    // The lobby's own pictures come first.
    Loop::current().realClock().after(2, this, [this] {
        std::vector<Ref<AssetVO>> pictures;
        // A machine whose unlock_level equals the player's level counts as open: at level 5 the
        // pictures for 5 and below are fetched, for 6 not. A machine without a picture asset is
        // passed over.
        for (auto& [id, room] : _settings->settings()["rooms"].members())
            if (whole(room["unlock_level"]) <= _player->level())
                if (auto picture = _settings->getAsset(text(room["loader_icon_id"]))) pictures.push_back(picture);
        prefetch(pictures);
    });
}

void AssetsCacheManager::prefetch(const std::vector<Ref<AssetVO>>& assets) {
    dispatch<RoomLoadEvent>(RoomLoadEvent::ROOM_LOADING_STAGE, RoomLoadEvent::prefetching);
    std::unordered_map<std::string, std::string> soundIds;
    // The settings lead from sound to asset, and here the way back is needed. If two sounds share
    // an asset, emplace keeps the first one met.
    for (auto& [soundId, assetId] : _settings->getAllSounds()) soundIds.emplace(assetId, soundId);
    for (auto& asset : assets) {
        if (asset->type == AssetVO::TYPE_SPRITESHEET) continue; // the pools of animations load those
        bool isSound = asset->type == AssetVO::TYPE_MP3;
        // For an asset that belongs to no sound the lookup gives an empty id, and the callback
        // then leaves the content alone.
        auto loaded = [this, soundId = soundIds[asset->id]](const AssetContent& content) {
            if (auto sound = content.as<Sound>(); sound && !soundId.empty()) _sounds->addSound(soundId, sound);
        };
        dispatch<LoadAssetEvent>(LoadAssetEvent::LOAD, asset, AssetLoaded(this, loaded), Callback<>(this, [] {}),
                                 !isSound);
    }
}

} // namespace zumo
