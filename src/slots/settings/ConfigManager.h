#pragma once

#include "slots/core/Assets.h"
#include "slots/core/SlotsActor.h"

namespace zumo {

class Animation;
class AnimationsPool;
class AssetCatalogue;
class SlotsAssetLoader;
class StartupParams;
class ZumoGameEnvironment;
struct AnimationModel;

/// The game's settings: machines, lobbies, texts, and the catalogue of everything that can be loaded. Also holds the
/// art that the whole game shares.
///
/// They come as files from the content server, which change together: the start-up parameters name their version.
class ConfigManager final : public SlotsService {
public:
    using Loaded = Callback<const Value&>;

    ConfigManager();
    ~ConfigManager() override;

    /// Each ends in one of its two callbacks.
    void loadGameSettings(Callback<> done, Callback<> failed);
    void loadRoom(const std::string& id, Loaded done, Callback<> failed);
    /// Nothing waits for the texts: until they are there, all of them read "".
    void loadMessages();

    /// Applies what the server wants changed for this player, then takes the catalogue in and loads the common art.
    /// `replacements` is a list of {log_string, data_to_replace}. Until this is done there are neither assets nor
    /// sounds.
    void rewriteGameSettingsData(const Value& replacements, Callback<> done, Callback<> failed);

    /// Loads the shared sheets and animations, all but the sheets of one priority. MAIN_CONFIG_LOAD_COMPLETE follows
    /// when all of them are there.
    void loadCommonAssets(unsigned excludedPriority, Callback<> done, Callback<> failed);

    /// The whole document: "rooms", "lobbies_new", "plaques", "gifts" ...
    const Value& settings() const { return _settings; }
    /// The entry of a machine, or a missing Value.
    const Value& getRoom(std::string_view id) const { return _settings["rooms"][id]; }
    /// What the standard dialog of this name is to look like.
    Value getGlobalPlaquesDataByName(std::string_view name) const;
    std::string getAppData(std::string_view name) const { return text(_settings["appdata"][name]); }
    std::string getMessageByID(std::string_view id) const { return text(_messages[id]); }

    /// One of the parameters of the common art: the id of an animation, an asset or a sound, JSON, or a plain value.
    std::string getParam(std::string_view name) const;
    /// The record that a parameter holds as JSON; a missing Value when there is none that can be read.
    Value getRecord(std::string_view name) const;
    /// The animation that a parameter names; nothing when there is none.
    Ref<Animation> getAnimation(std::string_view name, double framesPerSecond = 24) const;
    Ref<AnimationModel> getAnimationModel(std::string_view name) const;
    /// The same of a machine's tile, a friend's and all that lies below them: one parameter names them together.
    Ref<Animation> getLobbyAnimation(std::string_view name) const;

    Ref<AssetVO> getAsset(const std::string& id) const;
    const std::vector<Ref<AssetVO>>& getAllAssets() const;
    /// Adds what is new; a known id keeps its record.
    void updateAssetsList(const Value& entries, const std::string& roomId);
    /// The id of the asset behind a sound's id, or "".
    std::string getSound(const std::string& soundId) const;
    const std::map<std::string, std::string>& getAllSounds() const { return _sounds; }
    void updateSoundsList(const Value& entries);

    const Ref<AnimationsPool> animationsPool;
    const Ref<AnimationsPool> roomAnimationsPool;

private:
    void load(const std::string& id, const std::string& url, std::string_view copy, Loaded done, Callback<> failed);

    Value _settings = Value::record();
    Value _messages = Value::record();
    std::map<std::string, std::string> _sounds;

    Inject<AssetCatalogue> _catalogue;
    Inject<SlotsAssetLoader> _loader;
    Inject<StartupParams> _parameters;
    Inject<ZumoGameEnvironment> _environment;
};

/// The entries of a table, whether the settings write it as a list or under keys.
std::vector<Value> entriesOf(const Value& table);

} // namespace zumo
