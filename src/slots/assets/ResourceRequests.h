#pragma once

#include "runtime/storage/Database.h"
#include "slots/core/Assets.h"
#include "slots/core/GameFolders.h"
#include "slots/core/SlotsCommand.h"

namespace zumo {

/// Asks for one file that no settings list. With SlotGameEvent::LOAD_REMOTE_RESOURCE:
///
///     dispatch<ResourceRequestEvent>(SlotGameEvent::LOAD_REMOTE_RESOURCE, asset, loaded, failed);
///
/// A file of a version is kept on the device, if the asset says so, until another version of it is wanted.
class ResourceRequestEvent final : public SlotGameEvent {
public:
    ResourceRequestEvent(EventType type, Ref<AssetVO> asset, AssetLoaded success, Callback<> failure = {},
                         bool justLoad = false)
        : SlotGameEvent(type),
          asset(std::move(asset)),
          success(std::move(success)),
          failure(std::move(failure)),
          justLoad(justLoad) {}
    const Ref<AssetVO> asset;
    const AssetLoaded success;
    const Callback<> failure;
    const bool justLoad; ///< fetch and keep it, decode nothing
};

/// Knows which version of a file this device keeps: table `assets_cache` of "slots1.db", made when the first is asked
/// for.
class AssetVersions final : public SlotsActor {
public:
    /// Calls back with null when none is known.
    void find(const AssetVO& asset, Callback<const Value&> found);
    void record(const AssetVO& asset);

private:
    Database& database();
    Ref<Database> _database;
    Inject<GameFolders> folders;
};

/// Answers it through the asset loader.
class LoadResourceCommand final : public SlotsCommand {
    void execute() override;
    void onVersion(const Value& version);
    void load();
    void onLoaded(const AssetContent& content);
    void onFailed() { event<ResourceRequestEvent>().failure(); }

    Ref<AssetVO> _asset; ///< as the loader is to see it
    Inject<AssetVersions> versions;
    Inject<GameFolders> folders;
};

} // namespace zumo
