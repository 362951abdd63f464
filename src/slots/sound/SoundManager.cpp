/*
 * Plays sounds by id, loading them on first use, and carries out the events that change them.
 * onPlay() enters a Playing in _playing before its sound is there, so that it can be stopped while
 * it loads; begin() then gives it a channel. It leaves the list through stop(), which is silent
 * about it, or through end(), which also calls finished(). Changes are looked up in a table that
 * says whom they concern and what to do.
 */
#include "slots/sound/SoundManager.h"

#include "runtime/core/Loop.h"
#include "runtime/motion/Tween.h"
#include "slots/core/ApplicationEvent.h"

namespace zumo {

using E = SoundChangeEvent;

/// What each SoundChangeEvent does, and to which of the sounds.
struct SoundManager::Change {
    /// Of several under one key, the newest is stopped and the oldest gets another volume.
    enum Whom { newest, oldest, interruptible, background };

    EventType type;
    Whom whom;
    void (*make)(SoundManager& manager, const Ref<Playing>& playing, const E& event);

    static void stop(SoundManager& manager, const Ref<Playing>& playing, const E&) { manager.stop(playing); }
    static void pause(SoundManager& manager, const Ref<Playing>& playing, const E&) { manager.pause(*playing); }
    static void resume(SoundManager& manager, const Ref<Playing>& playing, const E&) { manager.resume(playing); }
    static void stopFading(SoundManager&, const Ref<Playing>& playing, const E&) { stopMotionsOf(playing.get()); }
    static void setVolume(SoundManager&, const Ref<Playing>& playing, const E& event) {
        // A fade still under way would overwrite the new volume.
        stopMotionsOf(playing.get());
        playing->setVolume(event.volume);
    }
    static void fade(SoundManager& manager, const Ref<Playing>& playing, const E& event) {
        stopMotionsOf(playing.get());
        manager.fade(playing, event.volume, event.duration);
    }
};

const SoundManager::Change SoundManager::changes[] = {
    {E::STOP_SOUND, Change::newest, Change::stop},
    {E::PAUSE_SOUND, Change::newest, Change::pause},
    {E::RESUME_SOUND, Change::newest, Change::resume},
    {E::STOP_ALL_SOUND, Change::interruptible, Change::stop},
    {E::PAUSE_ALL_SOUND, Change::interruptible, Change::pause},
    {E::RESUME_ALL_SOUND, Change::interruptible, Change::resume},
    {E::STOP_BG_LOOP, Change::background, Change::stop},
    {E::CHANGE_VOLUME, Change::oldest, Change::setVolume},
    {E::SMOOTH_CHANGE_VOLUME, Change::oldest, Change::fade},
    {E::REMOVE_SMOOTH_CHANGE_VOLUME, Change::oldest, Change::stopFading},
};

void SoundManager::Playing::setVolume(double newVolume) {
    volume = newVolume;
    // Without a channel, while loading or paused, the volume is only kept; begin() starts with it.
    if (channel) channel->setVolume(volume);
}

void SoundManager::onInit() {
    listen(SoundPlayEvent::PLAY, &SoundManager::onPlay);
    // Listens for exactly the types of the table, so onChange() always finds its row.
    for (auto& change : changes) listen(change.type, &SoundManager::onChange);
    listen(SoundClearChannelsEvent::CLEAR_SOUND_CHANNELS, &SoundManager::onClear);
    listen(E::MUTE, &SoundManager::mute);
    listen(E::UNMUTE, &SoundManager::unmute);
    listen(ApplicationEvent::DEACTIVATED, &SoundManager::onDeactivated);
    listen(ApplicationEvent::ACTIVATED, &SoundManager::onActivated);
    listen(ApplicationEvent::GAME_RESTARTED, &SoundManager::cleanUp);
    onActivated(); // the mixer outlives restarts
}

void SoundManager::cleanUp() {
    // Goes through a copy, since stop() takes entries out of _playing.
    for (auto& playing : std::vector(_playing)) stop(playing);
    _sounds.clear();
    SlotsService::cleanUp();
}

void SoundManager::onPlay(SoundPlayEvent& event) {
    if (event.soundId.empty()) return;
    auto playing = make<Playing>(event.soundId, event.options);
    // Only one background sound at a time: the others are stopped before the new one is entered,
    // and their finished() is not called.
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
    // If the content is no Sound, nothing is added, and begin() ends the playing because it finds
    // none.
    auto loaded = [this, playing](const AssetContent& content) {
        if (auto sound = content.as<Sound>()) addSound(playing->soundId, sound);
        begin(playing, start, playing->options.loops);
    };
    auto failed = [this, playing] { end(playing); };
    auto asset = _settings->getSound(playing->soundId);
    // insert() is true only the first time, so each unknown id is logged once.
    if (asset.empty() && _unknown.insert(playing->soundId).second)
        logError(fmt::format("there is no sound {}", playing->soundId));
    if (asset.empty() ||
        !dispatch<LoadAssetEvent>(LoadAssetEvent::LOAD, asset, AssetLoaded(this, loaded), Callback<>(this, failed)))
        failed();
}

void SoundManager::begin(const Ref<Playing>& playing, int from, int repeats) {
    // Being in _playing is the sign that it is still wanted.
    if (std::ranges::find(_playing, playing) == _playing.end()) return; // stopped before it was loaded
    auto sound = _sounds.find(playing->soundId);
    // Without mustPlay the sound is only loaded: it ends here, and finished() tells that it is
    // there.
    if (sound == _sounds.end() || !playing->options.mustPlay) return end(playing);
    // After a pause, from lies in the middle, but repeats go back to the start of the sound.
    playing->channel =
        _mixer->play(sound->second, {.from = from, .repeatFrom = start, .repeats = repeats, .volume = playing->volume},
                     this, [this, ended = Weak<Playing>(playing)] {
                         // Held weakly, so the callback does not keep a stopped playing alive.
                         if (auto playing = ended.lock()) end(playing);
                     });
    if (!playing->channel) end(playing);
}

void SoundManager::end(const Ref<Playing>& playing) {
    stop(playing);
    playing->options.finished();
}

void SoundManager::stop(const Ref<Playing>& playing) {
    // The channel is taken out first, so that a second stop finds none.
    if (auto channel = std::exchange(playing->channel, nullptr)) channel->stop();
    std::erase(_playing, playing);
}

void SoundManager::pause(Playing& playing) {
    // While loading, or when already paused, there is no channel; an earlier position is not
    // overwritten. A paused playing stays in _playing, where resume events find it.
    if (!playing.channel) return;
    playing.pausedAt = playing.channel->position();
    playing.repeatsLeft = playing.channel->repeatsLeft();
    std::exchange(playing.channel, nullptr)->stop();
}

void SoundManager::resume(const Ref<Playing>& playing) {
    // A position above 0 tells a paused sound from one that is still loading. It is reset on the
    // way, so it serves for one resume only.
    if (!playing->channel && playing->pausedAt > 0)
        begin(playing, std::exchange(playing->pausedAt, 0), playing->repeatsLeft);
}

void SoundManager::fade(const Ref<Playing>& playing, double volume, double seconds) {
    // Goes through setVolume(), so volume and channel change together at each step.
    animate(Loop::current().realClock(), this, playing, seconds, ease::linear)
        .property([](Playing& sound) { return sound.volume; }, &Playing::setVolume, volume);
}

void SoundManager::onChange(SoundChangeEvent& event) {
    auto& change = *std::ranges::find(changes, event.type(), &Change::type);
    auto isMeant = [&](auto& playing) {
        auto& options = playing->options;
        // isForce also reaches those that are not interruptible.
        if (change.whom == Change::interruptible) return options.interruptible || event.isForce;
        return change.whom == Change::background ? options.isBackground : options.key == event.key;
    };
    // Collected apart from _playing, which stop() changes.
    std::vector<Ref<Playing>> meant;
    std::ranges::copy_if(_playing, std::back_inserter(meant), isMeant);
    // _playing is in the order of the play events. If A and then B began under one key, STOP_SOUND
    // meets B and CHANGE_VOLUME meets A.
    if (change.whom == Change::newest && !meant.empty()) meant = {meant.back()};
    if (change.whom == Change::oldest && !meant.empty()) meant.resize(1);
    for (auto& playing : meant) change.make(*this, playing, event);
}

void SoundManager::onClear(SoundClearChannelsEvent& event) {
    // The next play event loads it again. One that is paused ends on resume, as begin() no longer
    // finds its sound.
    for (auto& id : event.soundIds) _sounds.erase(id);
}

void SoundManager::hush(bool& reason, bool isGiven) {
    reason = isGiven;
    // Either reason is enough: if _isMuted is set, clearing _isInBackground leaves the mixer
    // silent.
    _mixer->setMuted(_isMuted || _isInBackground);
}

} // namespace zumo
