#pragma once

#include "runtime/media/Mixer.h"
#include "slots/core/SlotsActor.h"
#include "slots/core/SoundEvents.h"
#include "slots/settings/ConfigManager.h"

#include <set>

namespace zumo {

/// Plays every sound of the game. Nobody calls it for that: whoever wants a sound dispatches a SoundPlayEvent, and a
/// SoundChangeEvent with the same key to change it.
///
/// A sound is loaded once and then kept, until its room is left. While muted, and while the game is in the background,
/// everything goes on unheard.
class SoundManager final : public SlotsService {
public:
    void mute() { hush(_isMuted, true); }
    void unmute() { hush(_isMuted, false); }

    /// Keeps a sound that was loaded before anybody wanted to hear it.
    void addSound(const std::string& soundId, Ref<Sound> sound) { _sounds.try_emplace(soundId, std::move(sound)); }

    void cleanUp() override;

private:
    /// Every sound begins this far in, in milliseconds: what comes before is its run-in.
    static constexpr int start = 20;

    /// One that was asked for: loading, playing or paused.
    struct Playing final : Object {
        Playing(std::string soundId, const SoundOptions& options)
            : soundId(std::move(soundId)), options(options), volume(options.volume) {}
        void setVolume(double newVolume);

        const std::string soundId;
        const SoundOptions options;
        double volume;
        Ref<SoundChannel> channel;
        int pausedAt = 0;
        int repeatsLeft = 0;
    };
    struct Change;
    static const Change changes[];

    void onInit() override;
    void onPlay(SoundPlayEvent& event);
    void onChange(SoundChangeEvent& event);
    void onClear(SoundClearChannelsEvent& event);
    void onDeactivated() { hush(_isInBackground, true); }
    void onActivated() { hush(_isInBackground, false); }

    void load(const Ref<Playing>& playing);
    void begin(const Ref<Playing>& playing, int from, int repeats);
    void end(const Ref<Playing>& playing);
    void stop(const Ref<Playing>& playing);
    static void pause(Playing& playing);
    void resume(const Ref<Playing>& playing);
    void fade(const Ref<Playing>& playing, double volume, double seconds);
    /// Nothing is heard while there is a reason for silence.
    void hush(bool& reason, bool isGiven);

    Inject<Mixer> _mixer;
    Inject<ConfigManager> _settings;
    std::map<std::string, Ref<Sound>> _sounds;
    std::vector<Ref<Playing>> _playing; ///< oldest first
    std::set<std::string> _unknown;     ///< asked for, and in no settings
    bool _isMuted = false;
    bool _isInBackground = false;
};

} // namespace zumo
