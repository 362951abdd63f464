/*
 * Brings assets to those who ask for them, from the files packed with the program, from the cache
 * or from the server. Equal requests share one Load, which passes through start(), then readCopy()
 * or download(), and ends in finish() or fail(), where all its waiters are called. Reading,
 * decoding and writing run on a worker, while the list of loads and the finished objects belong to
 * the loop's thread. Broken copies lead to a download, and failed downloads are repeated until
 * ATTEMPTS is reached.
 */
#include "slots/assets/SlotsAssetLoader.h"

#include "runtime/core/Json.h"
#include "runtime/vector/Art.h"
#include "slots/core/ApplicationEvent.h"

namespace zumo {

namespace {

/// Under which the version of a copy is remembered: the address without its scheme.
std::string localName(std::string_view url) {
    if (auto scheme = url.find("://"); scheme != url.npos) url.remove_prefix(scheme + 3);
    while (url.starts_with('/')) url.remove_prefix(1);
    return std::string(url);
}

// A name given by the asset goes before the one derived from its address. Reading, writing and
// deleting must all use this function, or they would miss each other's files.
std::string copyName(const AssetVO& asset) {
    return asset.cacheName.empty() ? localName(asset.remoteUrl) : asset.cacheName;
}

} // namespace

void SlotsAssetLoader::onInit() {
    listen(LoadAssetEvent::LOAD, &SlotsAssetLoader::onLoad);
    listen(InternetEvent::CHANGED, &SlotsAssetLoader::onInternet);
}

void SlotsAssetLoader::onLoad(LoadAssetEvent& event) {
    auto asset = event.asset ? event.asset : _catalogue->find(event.assetId);
    if (!asset) {
        log::warn("SlotsAssetLoader", "there is no asset {}", event.assetId);
        return Loop::current().later(this, event.failure);
    }
    // justLoad is part of the comparison because such a load decodes nothing, and a waiter who
    // wants the content could not be served by it.
    auto same = std::ranges::find_if(_loads, [&](auto& load) {
        return load->asset->remoteUrl == asset->remoteUrl && load->asset->type == asset->type &&
               load->justLoad == event.justLoad;
    });
    auto load = same == _loads.end() ? make<Load>() : *same;
    load->waiters.push_back({event.success, event.failure});
    // The load that was found is already planned or running; the new waiter only joins it.
    if (same != _loads.end()) return;
    load->asset = asset;
    load->justLoad = event.justLoad;
    _loads.push_back(load);
    // Started later, so that no waiter is called while its own request is still being dispatched,
    // and requests made until then can join.
    Loop::current().later(this, [this, load] { start(load); });
}

void SlotsAssetLoader::start(const Ref<Load>& load) {
    auto& asset = *load->asset;
    if (load->endings().empty() || asset.remoteUrl.empty()) return fail(load, "nobody knows how to load it");
    // Packed files come first, then the cache, if the asset is cached and its version is current.
    // True means that the copy exists and has been taken on, not that it is sound.
    bool isHere = (asset.isPacked && readCopy(load, _folders->application, packedName(asset))) ||
                  (asset.cache && isCurrent(asset) && readCopy(load, _folders->cache, copyName(asset)));
    dispatch<AssetLoaderEvent>(
        AssetLoaderEvent::LOAD_STATUS,
        Value::record({{"status", int{isHere ? AssetLoaderEvent::FROM_DEVICE : AssetLoaderEvent::FROM_REMOTE}}}));
    if (!isHere) download(load);
}

std::string SlotsAssetLoader::packedName(const AssetVO& asset) const {
    return fmt::format("com/varnock/slots/root/builds/Android/build_{}/{}", _environment->versionMajor,
                       copyName(asset));
}

// Returns false only when one of the files is missing; half a sprite sheet is no copy. After true
// the result comes through finish() or spoilt().
bool SlotsAssetLoader::readCopy(const Ref<Load>& load, const Folder& folder, const std::string& name) {
    std::vector<std::string> names;
    for (auto ending : load->endings()) names.push_back(name + std::string(ending));
    if (!std::ranges::all_of(names, [&](auto& file) { return folder.has(file); })) return false;
    // Nothing is to be decoded, so it is enough that the files are there.
    if (load->justLoad) return finish(load, {}, &SlotsAssetLoader::spoilt), true;

    // Captures copies of what it needs, because it runs on the worker and the load belongs to the
    // loop's thread.
    auto read = [folder, names, type = load->asset->type] {
        std::vector<std::string> files;
        // A file that cannot be read counts as empty, and the decoder decides whether that will
        // do.
        for (auto& file : names) files.push_back(folder.read(file).value_or(""));
        return decodeAsset(type, files, names.back());
    };
    _worker->run(this, read, [this, load](Outcome<DecodedAsset>& copy) {
        if (!copy) return spoilt(load, copy.error);
        finish(load, std::move(copy.value), &SlotsAssetLoader::spoilt);
    });
    return true;
}

// A broken copy costs no attempt by itself. The limit matters when missed() has turned to the copy
// as its last resort: without this test a bad copy and a dead server would send the load round in
// circles.
void SlotsAssetLoader::spoilt(const Ref<Load>& load, std::string_view why) {
    if (load->attempts >= ATTEMPTS) return fail(load, why);
    log::warn("SlotsAssetLoader", "{} is loaded again: {}", load->name(), why);
    download(load);
}

void SlotsAssetLoader::download(const Ref<Load>& load) {
    auto address = load->asset->remoteUrl;
    // Only relative addresses change servers: attempts 0 and 2 use base_url, attempt 1 uses
    // base_url_backup. A full address is asked again as it stands.
    if (address.find("://") == address.npos)
        address = _parameters->text(load->attempts % 2 == 0 ? "base_url" : "base_url_backup") + address;
    // A repeated download begins with the first file again, so both files of a pair come from the
    // same attempt.
    load->files.clear();
    fetchFiles(load, address);
}

// Fetches one file and calls itself for the next; the number of files received is the index of the
// ending. For a sprite sheet, 0 asks for .xml, 1 for .png, and 2 goes on to received().
void SlotsAssetLoader::fetchFiles(const Ref<Load>& load, const std::string& address) {
    if (load->files.size() == load->endings().size()) return received(load);
    auto request = HttpRequest::get(address + std::string(load->endings()[load->files.size()]));
    request.timeout = 60;
    auto arrived = [this, load, address](HttpResponse& response) {
        // Status 0 means that no response came at all, which is news about the connection and not
        // only about this file.
        if (response.status == 0) dispatch<InternetEvent>(InternetEvent::NO_ANSWER);
        if (!response.ok())
            return missed(load, response.error.empty() ? fmt::format("status {}", response.status) : response.error);
        load->files.push_back(std::move(response.body));
        fetchFiles(load, address);
    };
    // Of a pair, the picture comes last and takes the time.
    bool isLast = load->files.size() + 1 == load->endings().size();
    auto progress = [this, load, isLast](double part) {
        if (isLast) dispatch<AssetProgressEvent>(AssetProgressEvent::PROGRESS, load->asset->id, part);
    };
    _http->send(std::move(request), this, arrived, progress);
}

void SlotsAssetLoader::received(const Ref<Load>& load) {
    struct Received {
        DecodedAsset decoded;
        bool written = false;
    };
    // Everything the worker needs is copied or moved into the task. The files leave the load here,
    // and a later attempt fetches them anew.
    auto keep = [folder = _folders->cache, name = copyName(*load->asset), endings = load->endings(),
                 type = load->asset->type, files = std::move(load->files), justLoad = load->justLoad,
                 stored = load->asset->cache]() mutable {
        Received received;
        if (type == AssetVO::TYPE_SCML || type == AssetVO::TYPE_JSON) files[0] = restoredRig(std::move(files[0]), name);
        // Decoding comes before writing: broken files throw here and do not reach the cache. With
        // justLoad they are written without this test.
        if (!justLoad) received.decoded = decodeAsset(type, files, name);
        // Starts as the wish to store and ends as the success of it; the first failed write stops
        // the loop. The asset is delivered even if it could not be written.
        received.written = stored;
        for (std::size_t i = 0; received.written && i < files.size(); ++i)
            received.written = folder.write(name + std::string(endings[i]), files[i]);
        return received;
    };
    _worker->run(this, std::move(keep), [this, load](Outcome<Received>& received) {
        if (!received) return missed(load, received.error);
        auto& asset = *load->asset;
        // The version is remembered only when every file was written, so an incomplete copy is not
        // entered as current.
        if (received.value.written && asset.isVersionBased())
            _store->setProperty(localName(asset.remoteUrl), asset.version);
        finish(load, std::move(received.value.decoded), &SlotsAssetLoader::missed);
    });
}

// Counts the failure and tries again while attempts remain. The first failure leads to the other
// server with no pause, the second to a pause of 2 before the first server's turn. After the last
// one, a cached copy is used even if its version is out of date.
void SlotsAssetLoader::missed(const Ref<Load>& load, std::string_view why) {
    log::warn("SlotsAssetLoader", "{}: {}", load->name(), why);
    if (++load->attempts < ATTEMPTS) {
        // The other server at once, both again after a pause: one that starts anew needs some seconds.
        double pause = load->attempts % 2 == 0 ? load->attempts : 0;
        Loop::current().realClock().after(pause, this, [this, load] { download(load); });
    } else if (!load->asset->cache || !readCopy(load, _folders->cache, copyName(*load->asset))) {
        fail(load, why);
    }
}

// Makes the object on the loop's thread. If that fails, ifBroken decides how it goes on: spoilt()
// for a copy, missed() for a download.
void SlotsAssetLoader::finish(const Ref<Load>& load, DecodedAsset decoded, Next ifBroken) {
    AssetContent content;
    try {
        if (!load->justLoad) content = assetContent(load->asset->type, std::move(decoded), load->name());
    } catch (const std::exception& error) {
        return (this->*ifBroken)(load, error.what());
    }
    // Taken off the list before the calls, so that a waiter who asks for the same asset again
    // begins a new load and does not join a finished one.
    std::erase(_loads, load);
    for (auto& waiter : load->waiters)
        log::guarded("SlotsAssetLoader", [&] {
            // Each waiter gets a content of its own, and each call is guarded, so that one that
            // throws does not keep the rest from theirs.
            auto own = content;
            if (auto art = content.as<vec::Art>()) {
                own.art = art;
                own.object = art->create(); // clips are never shared
            }
            waiter.success(own);
        });
}

// Each waiter with a failure callback handles the matter itself. If at least one wanted the
// content but gave no such callback, a single general error is dispatched for all of them.
void SlotsAssetLoader::fail(const Ref<Load>& load, std::string_view why) {
    log::error("SlotsAssetLoader", "{} cannot be loaded: {}", load->name(), why);
    std::erase(_loads, load);
    bool isUnheard = false;
    for (auto& waiter : load->waiters) {
        isUnheard = isUnheard || (waiter.success && !waiter.failure);
        log::guarded("SlotsAssetLoader", [&] { waiter.failure(); });
    }
    if (isUnheard) dispatch<ErrorEvent>(ApplicationEvent::HANDLE_ERROR, ErrorCode::resourceLoadFailed);
}

// An asset without a version is current whatever is stored. Otherwise the remembered version must
// be equal, so a copy with none on record is loaded anew.
bool SlotsAssetLoader::isCurrent(const AssetVO& asset) const {
    return !asset.isVersionBased() || _store->getProperty(localName(asset.remoteUrl)) == asset.version;
}

std::string SlotsAssetLoader::folderOf(std::string_view url) {
    auto name = localName(url);
    // The last slash is kept: "host/a/b.png" gives "host/a/". Without a slash, npos + 1 wraps to 0
    // and the result is empty.
    return name.substr(0, name.rfind('/') + 1);
}

// Gives the old content only while the copy is out of date. A current, missing or unreadable copy
// gives an empty value, so the caller cannot tell these apart.
Value SlotsAssetLoader::outdatedJson(const AssetVO& asset) const {
    if (isCurrent(asset)) return {};
    auto content = _folders->cache.read(copyName(asset));
    try {
        return content ? parseJson(*content, asset.id) : Value();
    } catch (const DataError&) {
        return {};
    }
}

// Deletes copies whose id is in both catalogues but under a new address. If "a" moves from
// "x/1.png" to "x/2.png", the copy of "x/1.png" goes; ids that the new catalogue lacks are left
// alone. Of entries with the same id, the first one counts.
void SlotsAssetLoader::clearCacheFiles(const Value& oldAssets, const Value& newAssets) {
    auto byId = [](const Value& catalogue) {
        std::map<std::string, Value> assets;
        for (auto& [key, entry] : membersOf(catalogue)) assets.emplace(text(entry["id"]), entry);
        return assets;
    };
    const auto known = byId(newAssets);
    for (auto& [id, entry] : byId(oldAssets)) {
        auto now = known.find(id);
        if (now == known.end() || looselyEqual(now->second["remote_url"], entry["remote_url"])) continue;
        AssetVO moved(entry);
        for (auto ending : assetEndings(moved.type)) _folders->cache.remove(copyName(moved) + std::string(ending));
        // The remembered version goes with the files, so that it does not vouch for a copy that is
        // no longer there.
        _store->unsetProperty(localName(moved.remoteUrl));
    }
}

} // namespace zumo
