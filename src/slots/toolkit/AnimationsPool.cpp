/*
 * Works through queued requests for sprite sheets and animations, one job and one sheet at a time.
 * A job lists the sheets that the pool still lacks, then loadNext() and arrived() take turns until
 * that list is empty. After that the models are made and the caller is told. The front of _jobs
 * and the front of _toLoad are what is being worked on, and an answer is matched against the
 * latter. The lookups read only what has already been stored in _sheets and _models.
 */
#include "slots/toolkit/AnimationsPool.h"

namespace zumo {

void AnimationsPool::init(const Value& settings, std::vector<Ref<AssetVO>> assets, bool onlyWithPictures,
                          Callback<> done, Callback<> failed) {
    _jobs.push_back({settings, std::move(assets), onlyWithPictures, std::move(done), std::move(failed)});
    // Only a job that finds the queue empty starts here; one that has to wait is begun by end().
    if (_jobs.size() == 1) begin();
}

void AnimationsPool::begin() {
    auto& job = _jobs.front();
    for (auto& [id, entry] : job.settings["spritesheet"].members()) {
        if (std::ranges::find(_sheets, id, &Sheet::id) != _sheets.end()) continue;
        auto assetId = text(entry["asset_id"]);
        auto asset = std::ranges::find(job.assets, assetId, [](auto& known) { return known->id; });
        // A sheet whose asset is not in the list gets priority 0, and so goes with
        // cleanSpriteSheetByPriority(0).
        _toLoad.push_back({id, assetId, asset == job.assets.end() ? 0 : (*asset)->priority, nullptr});
    }
    _wanted = _toLoad.size();
    listen(AssetProgressEvent::PROGRESS, &AnimationsPool::onProgress);
    loadNext();
}

void AnimationsPool::onProgress(AssetProgressEvent& event) {
    if (!_toLoad.empty() && _toLoad.front().assetId == event.assetId) report(event.part);
}

void AnimationsPool::report(double partOfSheet) {
    // With 4 sheets wanted, 3 still listed and half of the front one here, this gives (1 + 0.5) /
    // 4 = 0.375. _wanted is not 0 at this point, since both callers have just had a sheet in
    // _toLoad.
    progress((double(_wanted - _toLoad.size()) + partOfSheet) / double(_wanted));
}

void AnimationsPool::loadNext() {
    if (_toLoad.empty()) {
        makeAnimations(_jobs.front());
        _initialized = true;
        return end(&Job::done);
    }
    auto& sheet = _toLoad.front();
    // The id is copied because arrived() takes the sheet out of _toLoad, which would leave a
    // reference to it dangling.
    auto loaded = [this, id = sheet.id](const AssetContent& content) { arrived(id, content.as<TextureAtlas>()); };
    auto failed = [this, id = sheet.id] { arrived(id, nullptr); };
    // A false return counts as a failed load, so that the job still comes to an end.
    if (!dispatch<LoadAssetEvent>(LoadAssetEvent::LOAD, sheet.assetId, AssetLoaded(this, loaded),
                                  Callback<>(this, failed)))
        failed();
}

void AnimationsPool::end(Callback<> Job::*outcome) {
    // Copied out first, because pop_front() destroys the job that holds the callback.
    auto tell = _jobs.front().*outcome;
    _jobs.pop_front();
    _toLoad.clear();
    tell();
    // The callback may itself have called init() and begun a job. Sheets in _toLoad show that one
    // is under way, and it must not be begun twice.
    if (!_jobs.empty() && _toLoad.empty()) begin();
}

void AnimationsPool::arrived(const std::string& sheetId, Ref<TextureAtlas> atlas) {
    // An answer may still come for a sheet that was given up by cleanUp().
    if (_toLoad.empty() || _toLoad.front().id != sheetId) return;
    auto sheet = std::move(_toLoad.front());
    _toLoad.pop_front();
    if (!atlas) {
        logError(fmt::format("sheet {} (asset {}) could not be loaded", sheet.id, sheet.assetId));
        return end(&Job::failed);
    }
    sheet.atlas = std::move(atlas);
    _sheets.push_back(std::move(sheet));
    // The sheet has already left _toLoad, so it counts as a whole one here.
    report(0);
    loadNext();
}

void AnimationsPool::makeAnimations(const Job& job) {
    for (auto& [id, entry] : job.settings["animations"].members()) {
        if (getAnimationModel(id)) continue;
        auto model = make<AnimationModel>(id, entry);
        // The limit keeps frame numbers within four digits. Prefix "coin" and length 2 give
        // "coin0001" and "coin0002"; length 0 gives no names.
        auto length = std::clamp<std::int64_t>(whole(entry["length"]), 0, 9999);
        for (int frame = 1; frame <= length; ++frame)
            model->textureNames.push_back(fmt::format("{}{:04}", text(entry["prefix"]), frame));
        for (auto& name : model->textureNames) {
            auto texture = getTexture(name);
            if (!texture) break;
            model->textures.push_back(std::move(texture));
        }
        // With the flag, a model without textures is not stored, so the check by id above lets a
        // later job make it.
        if (!job.onlyWithPictures || !model->textures.empty()) _models.push_back(std::move(model));
    }
}

Ref<AnimationModel> AnimationsPool::getAnimationModel(std::string_view id) const {
    auto found = std::ranges::find(_models, id, [](auto& model) { return std::string_view(model->id); });
    return found == _models.end() ? nullptr : *found;
}

Ref<Animation> AnimationsPool::getAnimation(std::string_view id, double framesPerSecond) const {
    auto model = getAnimationModel(id);
    return model && !model->textures.empty() ? make<Animation>(*model, framesPerSecond) : nullptr;
}

Ref<TextureAtlas> AnimationsPool::getAtlas(std::string_view sheetId) const {
    auto found = std::ranges::find(_sheets, sheetId, &Sheet::id);
    return found == _sheets.end() ? nullptr : found->atlas;
}

Ref<TextureAtlas> AnimationsPool::getAtlasPool(std::string_view textureNamesBeginWith) const {
    // New sheets are appended, so the search from the back meets the newest first.
    auto found = std::find_if(_sheets.rbegin(), _sheets.rend(),
                              [&](auto& sheet) { return !sheet.atlas->names(textureNamesBeginWith).empty(); });
    return found == _sheets.rend() ? nullptr : found->atlas;
}

Ref<Texture> AnimationsPool::getTexture(std::string_view name) const {
    for (auto sheet = _sheets.rbegin(); sheet != _sheets.rend(); ++sheet)
        if (auto texture = sheet->atlas->texture(name)) return texture;
    return nullptr;
}

void AnimationsPool::cleanSpriteSheetByPriority(unsigned priority) {
    std::erase_if(_sheets, [&](auto& sheet) {
        if (sheet.priority != priority) return false;
        // A model goes with the sheet that holds its first texture name; one of length 0 has no
        // name and stays. This is done inside the predicate because the atlas must still be there
        // to be asked.
        std::erase_if(_models, [&](auto& model) {
            return !model->textureNames.empty() && sheet.atlas->texture(model->textureNames.front());
        });
        return true;
    });
}

void AnimationsPool::cleanUp() {
    _sheets.clear();
    _models.clear();
    _toLoad.clear();
    _jobs.clear();
    _initialized = false;
    SlotsActor::cleanUp();
}

} // namespace zumo
