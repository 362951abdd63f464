#pragma once

#include "slots/core/Assets.h"
#include "slots/core/SlotsActor.h"
#include "slots/toolkit/Animation.h"

#include <deque>

namespace zumo {

/// Sprite sheets and the animations that are cut from them. Whoever holds one decides how long they live: the settings
/// have theirs, and every room has its own.
class AnimationsPool final : public SlotsActor {
public:
    /// Loads the sheets that are new, one after the other, then makes the animations that are new.
    ///
    /// `settings` is {spritesheet: {id: {asset_id}}, animations: {id: {prefix, length, ...}}}. `assets` tell the
    /// sheets' priorities. With `onlyWithPictures` an animation whose first picture is on no sheet yet is left for
    /// another time.
    ///
    /// Ends in one of the two callbacks, unless the pool is cleaned up before. With the first sheet that cannot be had
    /// it has failed: no animations are made, and trying again asks only for what is still missing.
    void init(const Value& settings, std::vector<Ref<AssetVO>> assets, bool onlyWithPictures, Callback<> done,
              Callback<> failed);
    /// Whether everything that was asked for has come, at least once.
    bool initialized() const { return _initialized; }
    /// Hears how much of the sheets has come, from 0 to 1.
    Callback<double> progress;

    /// Something to put on the screen. Nothing when there is no such animation, or no picture of it.
    Ref<Animation> getAnimation(std::string_view id, double framesPerSecond = 24) const;
    Ref<AnimationModel> getAnimationModel(std::string_view id) const;
    bool isAnimationKeyExist(std::string_view id) const { return bool(getAnimationModel(id)); }

    /// The atlas of a sheet, or nothing.
    Ref<TextureAtlas> getAtlas(std::string_view sheetId) const;
    /// The newest atlas that has textures of such names, or nothing.
    Ref<TextureAtlas> getAtlasPool(std::string_view textureNamesBeginWith) const;
    /// The texture of exactly this name, from the newest sheet that has it.
    Ref<Texture> getTexture(std::string_view name) const;

    /// Lets go of the sheets of this priority and of their animations. What is on the screen keeps its pictures.
    void cleanSpriteSheetByPriority(unsigned priority);
    void cleanUp() override;

private:
    struct Sheet {
        std::string id;
        std::string assetId;
        unsigned priority;
        Ref<TextureAtlas> atlas;
    };
    struct Job {
        Value settings;
        std::vector<Ref<AssetVO>> assets;
        bool onlyWithPictures;
        Callback<> done;
        Callback<> failed;
    };
    void begin();
    void loadNext();
    void onProgress(AssetProgressEvent& event);
    void report(double partOfSheet);
    void end(Callback<> Job::*outcome);
    void arrived(const std::string& sheetId, Ref<TextureAtlas> atlas);
    void makeAnimations(const Job& job);

    std::vector<Sheet> _sheets; ///< oldest first
    std::vector<Ref<AnimationModel>> _models;
    std::deque<Job> _jobs; ///< the first is being done
    std::deque<Sheet> _toLoad;
    std::size_t _wanted = 0; ///< sheets of this job that were not there
    bool _initialized = false;
};

} // namespace zumo
