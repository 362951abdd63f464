#include "slots/assets/ResourceRequests.h"

#include "slots/assets/AssetFiles.h"

namespace zumo {

namespace {
/// Without the table a file is loaded all the same.
void report(const Outcome<Value>& done) {
    if (!done) log::error("AssetVersions", "{}", done.error);
}
} // namespace

// Opens the file at the first use and orders the table at once, so that this statement is handed
// over before any query of a caller.
Database& AssetVersions::database() {
    if (_database) return *_database;
    _database = make<Database>(folders->documents.root() / "slots1.db");
    _database->run("CREATE TABLE IF NOT EXISTS assets_cache (id INTEGER PRIMARY KEY AUTOINCREMENT, key TEXT, url TEXT, "
                   "version NUMBER DEFAULT 0.0, priority NUMBER DEFAULT 0, updated DATETIME)",
                   Value::record(), this, report);
    return *_database;
}

void AssetVersions::find(const AssetVO& asset, Callback<const Value&> found) {
    database().run("SELECT version FROM assets_cache WHERE key = @KEY", Value::record({{"KEY", asset.key()}}), this,
                   [found = std::move(found)](Outcome<Value>& rows) {
                       report(rows);
                       // A failed query and an unknown key both give null, which onVersion() takes
                       // as "no version on record".
                       found(rows && !rows.value.empty() ? rows.value[0]["version"] : Value(nullptr));
                   });
}

// Deleting before inserting keeps one row for each key, since the table itself does not demand
// unique keys.
void AssetVersions::record(const AssetVO& asset) {
    const auto file = Value::record({{"KEY", asset.key()}, {"URL", asset.remoteUrl}, {"VERSION", asset.version}});
    for (auto* statement :
         {"DELETE FROM assets_cache WHERE key = @KEY", "INSERT INTO assets_cache (key, url, version, updated) "
                                                       "VALUES (@KEY, @URL, @VERSION, datetime('now', 'localtime'))"})
        database().run(statement, file, this, report);
}

void LoadResourceCommand::execute() {
    _asset = event<ResourceRequestEvent>().asset;
    expectAnswer();
    // Without a version there is nothing to compare, so the asset goes to the loader as it is.
    if (!_asset->isVersionBased()) return load();
    auto& asset = *_asset;
    _asset = make<AssetVO>(); // of no version: the loader takes whatever is there
    _asset->id = asset.id;
    _asset->remoteUrl = asset.remoteUrl;
    _asset->type = asset.type;
    _asset->cache = asset.cache;
    _asset->cacheName = "resources/" + asset.key(); // an address from outside names no file
    versions->find(asset, {this, &LoadResourceCommand::onVersion});
}

// Removes the copy only when a version is on record and differs: with 3 recorded and 4 wanted, the
// files go and the loader has to download. With none on record they stay, and the loader may use
// them. All endings are removed, since a sprite sheet is kept as two files.
void LoadResourceCommand::onVersion(const Value& version) {
    auto& asset = *event<ResourceRequestEvent>().asset;
    if (present(version) && !looselyEqual(version, asset.version))
        for (auto ending : assetEndings(asset.type)) folders->cache.remove(_asset->cacheName + std::string(ending));
    load();
}

void LoadResourceCommand::load() {
    dispatch<LoadAssetEvent>(LoadAssetEvent::LOAD, _asset, answer(&LoadResourceCommand::onLoaded),
                             answer(&LoadResourceCommand::onFailed), event<ResourceRequestEvent>().justLoad);
}

// Records the asset of the request and not _asset, which carries no version. This waits for
// success, so a failed load does not put the new version on record.
void LoadResourceCommand::onLoaded(const AssetContent& content) {
    auto& request = event<ResourceRequestEvent>();
    if (request.asset->isVersionBased() && request.asset->cache) versions->record(*request.asset);
    request.success(content);
    dispatch<AssetLoaderEvent>(AssetLoaderEvent::LOAD_COMPLETE);
}

} // namespace zumo
