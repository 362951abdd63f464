#pragma once

#include "runtime/core/Callback.h"
#include "slots/core/GameEvent.h"

namespace zumo {

/// How a sound is to be played.
struct SoundOptions {
    std::string key{};         ///< the name for stopping, pausing and volume later
    int loops = 0;             ///< plays after the first; negative: without end
    double volume = 1;         ///< of the effects' or the background's volume
    Callback<> finished{};     ///< also called when the sound cannot be played
    bool interruptible = true; ///< whether "stop all" stops it
    bool mustPlay = true;      ///< false: only load it
    bool isBackground = false; ///< the one background loop
};

/// Plays a sound: "S_12", one of the room's sound names, or an id from the settings.
class SoundPlayEvent final : public SlotGameEvent {
public:
    static constexpr EventType PLAY{"SoundPlayEvent.play"};

    explicit SoundPlayEvent(EventType type, std::string soundId, SoundOptions options = {})
        : SlotGameEvent(type), soundId(std::move(soundId)), options(std::move(options)) {}
    const std::string soundId;
    const SoundOptions options;
};

/// Changes what is playing.
class SoundChangeEvent final : public SlotGameEvent {
public:
    static constexpr EventType STOP_SOUND{"SoundChangeEvent.stopSound"};
    static constexpr EventType PAUSE_SOUND{"SoundChangeEvent.pauseSound"};
    static constexpr EventType RESUME_SOUND{"SoundChangeEvent.resumeSound"};
    static constexpr EventType STOP_ALL_SOUND{"SoundChangeEvent.stopAllSound"};
    static constexpr EventType STOP_BG_LOOP{"SoundChangeEvent.stopBgLoop"};
    static constexpr EventType PAUSE_ALL_SOUND{"SoundChangeEvent.pauseAllSound"};
    static constexpr EventType RESUME_ALL_SOUND{"SoundChangeEvent.resumeAllSound"};
    static constexpr EventType CHANGE_VOLUME{"SoundChangeEvent.changeVolume"};
    static constexpr EventType SMOOTH_CHANGE_VOLUME{"SoundChangeEvent.smoothChangeVolume"};
    static constexpr EventType REMOVE_SMOOTH_CHANGE_VOLUME{"SoundChangeEvent.removeSmoothChangeVolume"};
    static constexpr EventType MUTE{"SoundChangeEvent.MUTE"};
    static constexpr EventType UNMUTE{"SoundChangeEvent.UNMUTE"};

    explicit SoundChangeEvent(EventType type, std::string key = {}, bool isForce = false, double volume = 1,
                              double duration = 1)
        : SlotGameEvent(type), key(std::move(key)), isForce(isForce), volume(volume), duration(duration) {}
    const std::string key; ///< the name it was started under
    const bool isForce;    ///< stop those too that are not interruptible
    const double volume;
    const double duration; ///< of a smooth change, in seconds
};

/// Forgets the channels of sounds that will not be heard again, as when their room is left.
class SoundClearChannelsEvent final : public SlotGameEvent {
public:
    static constexpr EventType CLEAR_SOUND_CHANNELS{"SoundClearChannelsEvent.cleanSoundChannels"};

    SoundClearChannelsEvent(EventType type, std::vector<std::string> soundIds)
        : SlotGameEvent(type), soundIds(std::move(soundIds)) {}
    const std::vector<std::string> soundIds;
};

} // namespace zumo
