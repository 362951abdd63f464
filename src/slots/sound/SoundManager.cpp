#include "slots/sound/SoundManager.h"

#include "runtime/core/Loop.h"
#include "runtime/motion/Tween.h"

namespace zumo {

void SoundManager::Playing::setVolume(double newVolume) {
    volume = newVolume;
    if (channel) channel->setVolume(muted ? 0 : volume);
}

void SoundManager::onInit() {
    listen(SoundPlayEvent::PLAY, &SoundManager::onPlay);
    listen(SoundClearChannelsEvent::CLEAR_SOUND_CHANNELS, &SoundManager::onClear);
    using E = SoundChangeEvent;
    for (auto type : {E::STOP_SOUND, E::PAUSE_SOUND, E::RESUME_SOUND, E::STOP_ALL_SOUND, E::STOP_BG_LOOP,
                      E::PAUSE_ALL_SOUND, E::RESUME_ALL_SOUND, E::CHANGE_VOLUME, E::SMOOTH_CHANGE_VOLUME,
                      E::REMOVE_SMOOTH_CHANGE_VOLUME, E::MUTE, E::UNMUTE})
        listen(type, &SoundManager::onChange);
}

void SoundManager::cleanUp() {
    stopAll(true);
    _sounds.clear();
    SlotsService::cleanUp();
}

void SoundManager::onPlay(SoundPlayEvent& event) {
    if (event.soundId.empty()) return;
    auto playing = make<Playing>(event.soundId, event.options);
    playing->muted = _muted;
    if (event.options.isBackground)
        for (auto& other : std::vector(_playing))
            if (other->options.isBackground) stop(other);
    _playing.push_back(playing);
    if (_sounds.contains(event.soundId))
        begin(playing, start, event.options.loops);
    else
        load(playing);
}

void SoundManager::load(const Ref<Playing>& playing) {
    auto loaded = [this, playing](const AssetContent& content) {
        if (auto sound = content.as<Sound>()) addSound(playing->soundId, sound);
        begin(playing, start, playing->options.loops);
    };
    auto failed = [this, playing] { end(playing); };
    auto asset = _settings->getSound(playing->soundId);
    if (asset.empty() ||
        !dispatch<LoadAssetEvent>(LoadAssetEvent::LOAD, asset, AssetLoaded(this, loaded), Callback<>(this, failed)))
        failed();
}

void SoundManager::begin(const Ref<Playing>& playing, int from, int repeats) {
    if (std::ranges::find(_playing, playing) == _playing.end()) return; // stopped before it was loaded
    auto sound = _sounds.find(playing->soundId);
    if (sound == _sounds.end() || !playing->options.mustPlay) return end(playing);
    playing->channel = _mixer->play(
        sound->second,
        {.from = from, .repeatFrom = start, .repeats = repeats, .volume = playing->muted ? 0 : playing->volume}, this,
        [this, ended = Weak<Playing>(playing)] {
            if (auto playing = ended.lock()) end(playing);
        });
    if (!playing->channel) end(playing);
}

void SoundManager::end(const Ref<Playing>& playing) {
    stop(playing);
    playing->options.finished();
}

void SoundManager::stop(const Ref<Playing>& playing) {
    if (auto channel = std::exchange(playing->channel, nullptr)) channel->stop();
    std::erase(_playing, playing);
}

void SoundManager::stopAll(bool force) {
    for (auto& playing : std::vector(_playing))
        if (force || playing->options.interruptible) stop(playing);
}

void SoundManager::pause(Playing& playing) {
    if (!playing.channel) return;
    playing.pausedAt = playing.channel->position();
    playing.repeatsLeft = playing.channel->repeatsLeft();
    std::exchange(playing.channel, nullptr)->stop();
}

void SoundManager::resume(const Ref<Playing>& playing) {
    if (!playing->channel && playing->pausedAt > 0)
        begin(playing, std::exchange(playing->pausedAt, 0), playing->repeatsLeft);
}

void SoundManager::fade(const Ref<Playing>& playing, double volume, double seconds) {
    auto& clock = Loop::current().realClock();
    animate(clock, this, playing, seconds, ease::linear)
        .property([](Playing& sound) { return sound.volume; }, &Playing::setVolume, volume);
}

Ref<SoundManager::Playing> SoundManager::find(std::string_view key, Search search) const {
    auto hasKey = [&](auto& playing) { return playing->options.key == key; };
    if (search == Search::oldest) {
        auto found = std::ranges::find_if(_playing, hasKey);
        return found == _playing.end() ? nullptr : *found;
    }
    auto found = std::find_if(_playing.rbegin(), _playing.rend(), hasKey);
    return found == _playing.rend() ? nullptr : *found;
}

void SoundManager::onChange(SoundChangeEvent& event) {
    using E = SoundChangeEvent;
    auto type = event.type();
    if (type == E::MUTE || type == E::UNMUTE) return setMuted(type == E::MUTE);
    if (type == E::STOP_ALL_SOUND) return stopAll(event.isForce);
    if (type == E::STOP_BG_LOOP || type == E::PAUSE_ALL_SOUND || type == E::RESUME_ALL_SOUND) {
        for (auto& playing : std::vector(_playing)) {
            if (type == E::STOP_BG_LOOP && playing->options.isBackground) stop(playing);
            if (type == E::PAUSE_ALL_SOUND && playing->options.interruptible) pause(*playing);
            if (type == E::RESUME_ALL_SOUND && playing->options.interruptible) resume(playing);
        }
        return;
    }
    // Of several under one key, the newest is stopped and the oldest gets another volume.
    bool isVolume =
        type == E::CHANGE_VOLUME || type == E::SMOOTH_CHANGE_VOLUME || type == E::REMOVE_SMOOTH_CHANGE_VOLUME;
    auto playing = find(event.key, isVolume ? Search::oldest : Search::newest);
    if (!playing) return;
    if (type == E::STOP_SOUND) stop(playing);
    if (type == E::PAUSE_SOUND) pause(*playing);
    if (type == E::RESUME_SOUND) resume(playing);
    if (isVolume) stopMotionsOf(playing.get());
    if (type == E::CHANGE_VOLUME) playing->setVolume(event.volume);
    if (type == E::SMOOTH_CHANGE_VOLUME) fade(playing, event.volume, event.duration);
}

void SoundManager::onClear(SoundClearChannelsEvent& event) {
    for (auto& id : event.soundIds) _sounds.erase(id);
}

void SoundManager::setMuted(bool muted) {
    _muted = muted;
    for (auto& playing : _playing) {
        playing->muted = muted;
        playing->setVolume(playing->volume);
    }
}

} // namespace zumo
