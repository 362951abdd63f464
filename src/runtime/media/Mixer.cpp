/*
 * Adds all playing sounds into one stereo buffer when the audio device asks for it, or only moves
 * them along with the clock when there is no device. A channel is the game's handle on a sound;
 * its Voice is what the device's thread works on, steered through atomics, while _mutex guards the
 * list of voices. start() lists a voice, render() or advanceTime() moves it on, and advanceTime()
 * takes out those that are over and makes the callbacks, so these never run on the device's
 * thread.
 */
#include "runtime/media/Mixer.h"

#include "runtime/core/Log.h"
#include "runtime/core/Loop.h"

#include <SDL.h>

#include <numeric>

namespace zumo {

namespace {
/// Volume changes take 3 ms, as a jump would be heard as a click.
constexpr float gainStep = 1000.0f / (3 * soundRate);

// Widened before the multiplication, so a long time does not overflow an int; a negative one
// counts as 0.
std::size_t frameAt(int milliseconds) { return static_cast<std::size_t>(std::max(milliseconds, 0)) * soundRate / 1000; }

/// Many sounds at once may add up to more than there is room for; the peaks are bent rather than cut.
float limited(float sample) {
    // The curve leaves the straight part with the same slope, so there is no kink at 0.75. A sum
    // of 1 becomes about 0.94, and even large sums stay within 1.
    constexpr float straight = 0.75f, rest = 1 - straight;
    auto size = std::abs(sample);
    return size <= straight ? sample : std::copysign(straight + rest * std::tanh((size - straight) / rest), sample);
}
} // namespace

// Held by the channel and by the mixer's list, so either may let go first. What is not atomic is
// set before the voice is listed or used by mix() under the lock.
struct SoundChannel::Voice {
    explicit Voice(std::shared_ptr<const SoundData> data) : sound(std::move(data)) {
        if (!sound->packed.empty()) stream.emplace(sound);
    }
    const std::shared_ptr<const SoundData> sound;
    std::optional<SoundStream> stream; ///< of a long sound
    std::size_t repeatFrom = 0;
    std::atomic<std::size_t> frame = 0;
    std::atomic<int> repeats = 0;
    std::atomic<float> volume = 1;
    std::atomic<bool> stopping = false;
    std::atomic<bool> over = false;
    // What is heard now, as against the volume that is wanted. It starts at 0, so a sound fades
    // in.
    float gain = 0;

    /// Goes on by so many frames; `play` hears which parts of the sound they are, and where in the output.
    template<class Play>
    void go(std::size_t frames, Play play) {
        // Splits the output where the sound ends. With a length of 1000, at frame 900, with a
        // repeat from 200, 300 frames become 900 to 1000 and then 200 to 400.
        const auto length = sound->frames;
        for (std::size_t done = 0; done < frames && !over;) {
            auto count = std::min(frames - done, length - frame.load());
            play(done, frame.load(), count);
            frame += count;
            done += count;
            if (frame < length) continue;
            if (repeats == 0) {
                over = true;
            } else {
                // A negative count is left alone and so never runs out.
                if (repeats > 0) --repeats;
                frame = repeatFrom;
            }
        }
    }
    void mix(std::span<float> out, bool muted) {
        const float aim = stopping || muted ? 0 : volume.load();
        const auto add = [&](float* to, const auto* samples, std::size_t count, float loudest) {
            for (std::size_t i = 0; i < count * 2; i += 2) {
                // The last step is just what remains, so the gain lands exactly on its aim; the
                // test for 0 after a stop relies on that.
                gain += std::clamp(aim - gain, -gainStep, gainStep);
                to[i] += gain * static_cast<float>(samples[i]) / loudest;
                to[i + 1] += gain * static_cast<float>(samples[i + 1]) / loudest;
            }
        };
        go(out.size() / 2, [&](std::size_t at, std::size_t from, std::size_t count) {
            if (stream)
                add(&out[at * 2], stream->read(from, count), count, 1);
            else
                add(&out[at * 2], sound->samples.data() + from * 2, count, 32768);
        });
        if (stopping && gain == 0) over = true;
    }
};

int SoundChannel::position() const { return _voice ? static_cast<int>(_voice->frame * 1000 / soundRate) : 0; }
int SoundChannel::repeatsLeft() const { return _voice ? _voice->repeats.load() : 0; }
double SoundChannel::volume() const { return _voice ? static_cast<double>(_voice->volume) : 0; }
void SoundChannel::setVolume(double volume) {
    if (_voice) _voice->volume = static_cast<float>(std::clamp(volume, 0.0, 1.0));
}
void SoundChannel::stop() {
    if (_mixer) _mixer->stop(*this);
}

Mixer::Mixer(Output output) {
    if (output == Output::device) openDevice();
    Loop::current().realClock().add(this);
}
// The device must close first: its callback uses this mixer. Channels that outlive the mixer then
// forget it, so stop() on them does nothing.
Mixer::~Mixer() {
    closeDevice();
    for (auto& channel : _playing) channel->_mixer = nullptr;
}

void Mixer::openDevice() {
    SDL_AudioSpec wanted{};
    wanted.freq = soundRate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = 1024;
    wanted.userdata = this;
    wanted.callback = [](void* mixer, std::uint8_t* out, int size) {
        // The size comes in bytes: 1024 stereo frames are 8192 bytes, or 2048 floats.
        static_cast<Mixer*>(mixer)->render({reinterpret_cast<float*>(out), static_cast<std::size_t>(size) / 4});
    };
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) {
        _device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
        if (_device) return SDL_PauseAudioDevice(_device, 0);
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }
    log::warn("Mixer", "no sound: {}", SDL_GetError());
}
void Mixer::closeDevice() {
    if (!_device) return;
    SDL_CloseAudioDevice(std::exchange(_device, 0));
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

Ref<SoundChannel> Mixer::start(const Sound& sound, Playback how, Weak<Object> owner, std::function<void()> ended) {
    if (_playing.size() >= channels) return {};
    const auto frames = sound.data()->frames;
    auto voice = std::make_shared<SoundChannel::Voice>(sound.data());
    voice->frame = std::min(frameAt(how.from), frames);
    // A sound shorter than the place where it repeats from would stand still.
    voice->repeatFrom = frameAt(how.repeatFrom) < frames ? frameAt(how.repeatFrom) : 0;
    // An empty sound must not repeat, or go() would loop forever without getting any further.
    voice->repeats = frames > 0 ? how.repeats : 0;
    auto channel = make<SoundChannel>();
    channel->_mixer = this;
    channel->_voice = voice;
    channel->_owner = std::move(owner);
    channel->_ended = std::move(ended);
    channel->setVolume(how.volume);
    _playing.push_back(channel);
    std::lock_guard lock(_mutex);
    _voices.push_back(std::move(voice));
    return channel;
}

void Mixer::stop(SoundChannel& channel) {
    channel._mixer = nullptr;
    // The voice stays listed and fades out in mix(), while the channel is free for another sound
    // at once.
    channel._voice->stopping = true;
    // This may drop the last Ref, so the channel must not be touched afterwards.
    std::erase(_playing, Ref<SoundChannel>(&channel));
}
void Mixer::stopAll() {
    while (!_playing.empty()) stop(*Ref<SoundChannel>(_playing.back()));
}

void Mixer::render(std::span<float> out) {
    std::ranges::fill(out, 0.0f);
    std::lock_guard lock(_mutex);
    for (auto& voice : _voices)
        if (!voice->over) voice->mix(out, _muted);
    for (auto& sample : out) sample = limited(sample);
}

void Mixer::advanceTime(double seconds) {
    if (_device && SDL_GetAudioDeviceStatus(_device) == SDL_AUDIO_STOPPED) {
        log::warn("Mixer", "the audio device has gone");
        closeDevice();
    }
    std::vector<std::shared_ptr<SoundChannel::Voice>> over; // freed after the lock, which the device waits for
    {
        std::lock_guard lock(_mutex);
        if (!_device) {
            // If a tick comes to 735.4 frames, the sounds move by 735 and 0.4 waits for the next
            // tick.
            _leftOver += seconds * soundRate;
            auto frames = static_cast<std::size_t>(_leftOver);
            _leftOver -= static_cast<double>(frames);
            for (auto& voice : _voices) {
                // Nothing is rendered here that could bring the gain down to 0, so a stopped voice
                // is over at once.
                if (voice->stopping) voice->over = true;
                voice->go(frames, [](auto...) {});
            }
        }
        auto ended = std::partition(_voices.begin(), _voices.end(), [](auto& voice) { return !voice->over; });
        std::move(ended, _voices.end(), std::back_inserter(over));
        _voices.erase(ended, _voices.end());
    }
    // Goes through a copy, as callbacks may start or stop sounds. One stopped by an earlier
    // callback no longer counts as playing and is passed over.
    for (auto& channel : std::vector(_playing)) {
        if (!channel->playing() || !channel->_voice->over) continue;
        // Taken out before the callback, which can then start another sound in the freed channel.
        channel->_mixer = nullptr;
        std::erase(_playing, channel);
        if (channel->_owner && channel->_ended) log::guarded("Mixer", std::exchange(channel->_ended, {}));
    }
}

} // namespace zumo
