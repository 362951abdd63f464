#pragma once

#include "runtime/core/Clock.h"
#include "runtime/media/Sound.h"

#include <atomic>
#include <mutex>
#include <span>

namespace zumo {

/// How a sound is played. Positions are milliseconds into the sound.
struct Playback {
    int from = 0;
    int repeatFrom = 0; ///< where each repeat begins
    int repeats = 0;    ///< after the first time; negative: without end
    double volume = 1;
};

/// One sound that plays. Lets go of itself at the end: keep a Ref only to change it.
class SoundChannel final : public Object {
public:
    int position() const;
    int repeatsLeft() const;
    double volume() const;
    void setVolume(double volume);
    /// Ends it without the callback.
    void stop();
    bool playing() const { return _mixer != nullptr; }

private:
    friend class Mixer;
    struct Voice;
    class Mixer* _mixer = nullptr;
    std::shared_ptr<Voice> _voice;
    Weak<Object> _owner;
    std::function<void()> _ended;
};

/// Mixes all sounds of the game into one. Goes by the loop's clock where there is no audio device, so that sounds end
/// when they would have ended.
class Mixer final : public Object, public Animated {
public:
    static constexpr std::size_t channels = 32;
    enum class Output { device, silent };

    /// Falls back to silence when no device opens.
    explicit Mixer(Output output = Output::device);
    ~Mixer() override;

    /// Nothing when all channels are taken. `ended` is called once, when the sound has played to its end.
    template<class Owner>
    Ref<SoundChannel> play(const Ref<Sound>& sound, Playback how, Owner* owner, std::function<void()> ended = {}) {
        return start(*sound, how, Weak<Object>(owner), std::move(ended));
    }
    /// Ends all without their callbacks.
    void stopAll();
    std::size_t playing() const { return _playing.size(); }
    /// While muted all sounds go on unheard.
    void setMuted(bool muted) { _muted = muted; }
    bool silent() const { return _device == 0; }

    /// Mixes the next part: left and right in turn, from -1 to 1. The device's thread calls it.
    void render(std::span<float> out);
    void advanceTime(double seconds) override;

private:
    friend class SoundChannel;
    Ref<SoundChannel> start(const Sound& sound, Playback how, Weak<Object> owner, std::function<void()> ended);
    void stop(SoundChannel& channel);
    void openDevice();
    void closeDevice();

    std::uint32_t _device = 0;
    std::atomic<bool> _muted = false;
    double _leftOver = 0; ///< of a frame, when the clock moves the sounds
    std::vector<Ref<SoundChannel>> _playing;

    std::mutex _mutex;
    std::vector<std::shared_ptr<SoundChannel::Voice>> _voices; ///< shared with the device's thread, which never frees
};

} // namespace zumo
