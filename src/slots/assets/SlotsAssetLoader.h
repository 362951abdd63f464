#pragma once

#include "runtime/core/Worker.h"
#include "runtime/net/HttpClient.h"
#include "slots/assets/AssetCatalogue.h"
#include "slots/assets/AssetFiles.h"
#include "slots/core/GameFolders.h"
#include "slots/core/InternetEvent.h"
#include "slots/core/LocalSettingsStore.h"
#include "slots/core/SlotsActor.h"
#include "slots/core/StartupParams.h"
#include "slots/core/ZumoGameEnvironment.h"

namespace zumo {

/// Brings every art, sound and data file of the game: from the copies that came with the program, from those that this
/// device keeps, or from the content server and its twin. Anybody asks with a LoadAssetEvent.
///
/// Every request is answered once, in a later turn; those for the same file share one load. A copy is kept only when
/// the whole file has arrived, and fetched anew when it cannot be read. An outdated one is used when a newer one cannot
/// be had. While there is no internet, downloads wait.
class SlotsAssetLoader final : public SlotsService {
public:
    static constexpr int ATTEMPTS = 6; ///< at the two servers in turn

    /// The copy that this device keeps of an older version of a data file, or a missing Value.
    Value outdatedJson(const AssetVO& asset) const;
    /// The folder of an address's copy, with its "/".
    static std::string folderOf(std::string_view url);
    /// Drops the copies of assets that have moved to another address. Both are catalogues: lists, or records
    /// whose keys say nothing.
    void clearCacheFiles(const Value& oldAssets, const Value& newAssets);

private:
    /// A file, or a pair of them, on its way to those who asked for it.
    struct Load final : Object {
        struct Waiter {
            AssetLoaded success;
            Callback<> failure;
        };
        Ref<AssetVO> asset;
        bool justLoad = false;
        std::vector<Waiter> waiters;
        int attempts = 0;
        std::vector<std::string> files; ///< as far as they have arrived

        std::string name() const { return fmt::format("{} ({})", asset->id, asset->remoteUrl); }
        std::span<const std::string_view> endings() const { return assetEndings(asset->type); }
    };

    void onInit() override;
    void onLoad(LoadAssetEvent& event);
    void onInternet(InternetEvent& event) { _http->pause(!event.isAvailable); }
    void start(const Ref<Load>& load);
    bool readCopy(const Ref<Load>& load, const Folder& folder, const std::string& name);
    void download(const Ref<Load>& load);
    void fetchFiles(const Ref<Load>& load, const std::string& address);
    void received(const Ref<Load>& load);
    // What follows when something is wrong: with the copy here, with what came from a server, with both
    using Next = void (SlotsAssetLoader::*)(const Ref<Load>& load, std::string_view why);
    void spoilt(const Ref<Load>& load, std::string_view why);
    void missed(const Ref<Load>& load, std::string_view why);
    void fail(const Ref<Load>& load, std::string_view why);
    /// Some files show only here that they are broken.
    void finish(const Ref<Load>& load, DecodedAsset decoded, Next ifBroken);

    std::string packedName(const AssetVO& asset) const;
    bool isCurrent(const AssetVO& asset) const;

    Inject<AssetCatalogue> _catalogue;
    Inject<StartupParams> _parameters;
    Inject<GameFolders> _folders;
    Inject<LocalSettingsStore> _store;
    Inject<ZumoGameEnvironment> _environment;

    const Ref<Worker> _worker = make<Worker>();
    const Ref<HttpClient> _http = make<HttpClient>();
    std::vector<Ref<Load>> _loads;
};

} // namespace zumo
