/*
 * Loads the game's settings, texts and room files, and answers questions about them.
 * loadGameSettings() comes first; rewriteGameSettingsData() then merges the server's changes,
 * moves assets and sounds into tables of their own, seals the settings and loads the common
 * sheets. The getters read from what these steps leave behind, so the catalogue and the animations
 * have nothing of the main file before. Rooms are loaded one by one, with an animation pool apart
 * from the common one.
 */
#include "slots/settings/ConfigManager.h"

#include "runtime/core/Json.h"
#include "slots/analytics/AnalyticsEvents.h"
#include "slots/assets/AssetCatalogue.h"
#include "slots/assets/SlotsAssetLoader.h"
#include "slots/core/ScreenEvents.h"
#include "slots/core/StartupParams.h"
#include "slots/core/ZumoGameEnvironment.h"
#include "slots/toolkit/AnimationsPool.h"

namespace zumo {

namespace {

bool isTable(const Value& value) { return value.isRecord() || value.isList(); }

/// Records are changed key by key and lists item by item; anything else is replaced. A null says nothing.
///
/// Servers write an empty record as a list, and a list with gaps as a record.
void merge(Value& target, const Value& source) {
    if (!isTable(source) || !isTable(target)) {
        // A null leaves 5 as it is, but takes the place of a target that is not truthy. The copy
        // keeps later merges from reaching into the source.
        if (present(source) || !truthy(target)) target = source.clone();
        return;
    }
    auto change = [&](const Value& key, const Value& value) {
        if (target.isRecord()) return merge(target.edit(text(key)), value);
        // For a list the key is read as a number: "1" changes the second item, while a key that is
        // no number becomes -1 and is passed over. An index past the end is appended, so "7" on a
        // list of three becomes its fourth item.
        auto index = number(key, -1);
        if (index >= static_cast<double>(target.size()))
            target.push(value);
        else if (index >= 0)
            merge(target.edit(static_cast<std::size_t>(index)), value);
    };
    // A source has either members or items, so one of the two loops has work. An item of a list
    // that meets a record goes under its index as text, such as "0".
    for (auto& [key, value] : source.members()) change(key, value);
    for (std::size_t i = 0; i < source.items().size(); ++i) change(i, source[i]);
}

/// Where a settings file lists its assets.
const Value& catalogue(const Value& document) {
    // Room files keep the list one level deeper than the main settings.
    return document.has("room_assets") ? document["room_assets"]["assets"] : document["assets"];
}

} // namespace

// Takes lists and records alike and gives the values in their order; the keys of a record are
// lost.
std::vector<Value> entriesOf(const Value& table) {
    std::vector<Value> entries = table.items();
    for (auto& member : table.members()) entries.push_back(member.second);
    return entries;
}

ConfigManager::ConfigManager()
    : animationsPool(injector().make<AnimationsPool>()), roomAnimationsPool(injector().make<AnimationsPool>()) {}
ConfigManager::~ConfigManager() = default;

void ConfigManager::load(const std::string& id, const std::string& url, std::string_view copy, Loaded done,
                         Callback<> failed) {
    auto file = make<AssetVO>();
    file->id = id;
    file->remoteUrl = url;
    file->type = AssetVO::TYPE_JSON;
    file->version = _parameters->text("config_version");
    // Without a version nobody could tell when a copy is out of date.
    file->cache = file->isVersionBased() && _environment->environment != ZumoGameEnvironment::Stage::development;
    // Under a name of its own, so that a file that the server renames takes the place of the one before.
    if (!copy.empty()) file->cacheName = SlotsAssetLoader::folderOf(url) + std::string(copy);

    // Asked before the load is dispatched, for the load may put the new file in the place of the
    // old copy.
    auto before = _loader->outdatedJson(*file);
    auto loaded = [this, before, done](const AssetContent& content) {
        // Both asset lists are handed over for clearing before done() runs, because done() may
        // already start loading the new files.
        if (present(before)) _loader->clearCacheFiles(catalogue(before), catalogue(content.data));
        done(content.data);
    };
    dispatch<LoadAssetEvent>(LoadAssetEvent::LOAD, file, AssetLoaded(this, loaded), std::move(failed));
}

// The settings are stored before done() is called, so that it can go straight on to rewrite them.
void ConfigManager::loadGameSettings(Callback<> done, Callback<> failed) {
    auto loaded = [this, done](const Value& settings) {
        _settings = settings;
        done();
    };
    load("gameSettings", _parameters->text("gamesettings_url"), "game_settings.json", Loaded(this, loaded),
         std::move(failed));
}

void ConfigManager::loadMessages() {
    auto loaded = [this](const Value& messages) { _messages = messages; };
    // Nobody waits for the texts: without them the game goes on, and the failure is just logged.
    auto failed = [this] { logError("there are no texts"); };
    load("msgSettings", _parameters->text("message_url"), {}, Loaded(this, loaded), Callback<>(this, failed));
}

// A room without a settings address fails at once, with no load begun. The ids and callbacks are
// copied into the closure, as it may run long after this call has returned.
void ConfigManager::loadRoom(const std::string& id, Loaded done, Callback<> failed) {
    auto url = text(getRoom(id)["config_url"]);
    if (url.empty()) return failed();
    auto load = [this, id, url, done, failed] {
        this->load("roomSettings_" + id, url, "roomSettings_" + id + ".json", done, failed);
    };
    // The sheets that rooms share are loaded with the first room; later ones find the pool ready
    // and go straight to their file.
    if (roomAnimationsPool->initialized()) return load();
    roomAnimationsPool->init(_settings["assets_lazy_load"], {}, false, Callback<>(this, load), failed);
}

// The replacements are merged in their order, so that where two change the same value the later
// wins. Only then are assets and sounds read, so that changes to them count too.
void ConfigManager::rewriteGameSettingsData(const Value& replacements, Callback<> done, Callback<> failed) {
    for (auto& entry : replacements.items()) {
        if (auto line = text(entry["log_string"]); !line.empty())
            dispatch<VerticaAnalyticsEvent>(VerticaAnalyticsEvent::APP_GENERIC_EVENT,
                                            Value::record({{"other_data", line}}));
        if (isTable(entry["data_to_replace"])) merge(_settings, entry["data_to_replace"]);
    }
    updateAssetsList(_settings["assets"], "0");
    updateSoundsList(_settings["sounds"]);
    // Both now live in the catalogue and in _sounds. They may be erased only after the two updates
    // above, and all of it must be done before the settings are sealed.
    _settings.erase("assets");
    _settings.erase("sounds");
    _settings.seal();
    dispatch<ConfigManagerEvent>(ConfigManagerEvent::MAIN_CONFIG_FILE_LOADED);
    // Needs the catalogue filled above, since sheets are looked up there. Those with the priority
    // of room sheets are left out.
    loadCommonAssets(AssetVO::PRIO_ROOM_SHEET, std::move(done), std::move(failed));
}

void ConfigManager::loadCommonAssets(unsigned excludedPriority, Callback<> done, Callback<> failed) {
    auto& section = _settings["assets_pre_load"];
    auto sheets = Value::record();
    std::vector<Ref<AssetVO>> assets;
    for (auto& [id, sheet] : section["spritesheet"].members()) {
        auto asset = getAsset(text(sheet["asset_id"]));
        if (!asset) logError(fmt::format("sheet {} is not in the catalogue", id));
        // A sheet without an asset is logged and left out; it does not make the whole load fail.
        if (!asset || asset->priority == excludedPriority) continue;
        sheets.set(id, sheet);
        assets.push_back(asset);
    }
    auto loaded = [this, done] {
        // The caller hears of it before the listeners of the event do.
        done();
        dispatch<ConfigManagerEvent>(ConfigManagerEvent::MAIN_CONFIG_LOAD_COMPLETE);
    };
    animationsPool->init(Value::record({{"spritesheet", sheets}, {"animations", section["animations"]}}),
                         std::move(assets), true, Callback<>(this, loaded), std::move(failed));
}

// The first plaque of that name wins; when there is none, the result is a missing value.
Value ConfigManager::getGlobalPlaquesDataByName(std::string_view name) const {
    for (auto& plaque : entriesOf(_settings["plaques"]))
        if (text(plaque["plaque_name"]) == name) return plaque["data"];
    return {};
}

std::string ConfigManager::getParam(std::string_view name) const {
    return text(_settings["assets_pre_load"]["device_params"][name]);
}
// The parameter is itself a JSON text. When it is empty or cannot be parsed the record stays
// missing, so callers have to allow for that.
Value ConfigManager::getRecord(std::string_view name) const {
    Value record;
    if (auto told = getParam(name); !told.empty())
        log::guarded("ConfigManager", [&] { record = parseJson(told, name); });
    return record;
}
// The name is that of a device parameter, whose value names the animation in the pool.
Ref<Animation> ConfigManager::getAnimation(std::string_view name, double framesPerSecond) const {
    return animationsPool->getAnimation(getParam(name), framesPerSecond);
}
Ref<AnimationModel> ConfigManager::getAnimationModel(std::string_view name) const {
    return animationsPool->getAnimationModel(getParam(name));
}

// Goes one step further: the parameter holds a record from lobby names to animation names, which
// is parsed anew at each call.
Ref<Animation> ConfigManager::getLobbyAnimation(std::string_view name) const {
    return animationsPool->getAnimation(text(getRecord("lobby_assets_data")[name]));
}

Ref<AssetVO> ConfigManager::getAsset(const std::string& id) const { return _catalogue->find(id); }
const std::vector<Ref<AssetVO>>& ConfigManager::getAllAssets() const { return _catalogue->all(); }

void ConfigManager::updateAssetsList(const Value& entries, const std::string& roomId) {
    for (auto& entry : entriesOf(entries)) {
        auto asset = make<AssetVO>(entry);
        asset->roomId = roomId;
        _catalogue->add(asset);
    }
}

// An unknown sound gives an empty text, not an error.
std::string ConfigManager::getSound(const std::string& soundId) const {
    auto found = _sounds.find(soundId);
    return found == _sounds.end() ? "" : found->second;
}

void ConfigManager::updateSoundsList(const Value& entries) {
    // A later entry with the same id replaces the asset of the earlier one; sounds that are not
    // named stay as they were.
    for (auto& entry : entriesOf(entries)) _sounds.insert_or_assign(text(entry["id"]), text(entry["asset_id"]));
}

} // namespace zumo
