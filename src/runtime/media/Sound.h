#pragma once

#include "runtime/core/Object.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace zumo {

/// Left and right, left and right: what the mixer plays.
using SoundSamples = std::vector<std::int16_t>;

/// Frames (a left and a right sample) a second, of every sound and of the mixer.
inline constexpr int soundRate = 44100;

/// A sound as it is kept in memory: ready to play, or still packed when it is long. Music takes a tenth of the memory
/// this way, and is there at once.
struct SoundData {
    SoundData() = default;
    SoundData(SoundSamples samples) : samples(std::move(samples)), frames(this->samples.size() / 2) {}
    SoundData(std::string packed, std::size_t frames) : packed(std::move(packed)), frames(frames) {}

    SoundSamples samples;
    std::string packed; ///< a file's content
    std::size_t frames = 0;
};

/// WAV, Ogg, FLAC and MP3, for a Worker. `name` is for the DataError that says why a sound cannot be read.
SoundData loadSound(std::string bytes, std::string_view name);

/// Unpacks a long sound while it plays, for one channel.
class SoundStream final {
public:
    explicit SoundStream(std::shared_ptr<const SoundData> sound);
    ~SoundStream();
    /// So many frames from this one on, until the next call. What cannot be read is silent.
    const float* read(std::size_t frame, std::size_t count);

private:
    const std::shared_ptr<const SoundData> _sound;
    const std::unique_ptr<class SoundFile> _file;
    std::size_t _next = 0; ///< where the file stands
    std::vector<float> _part;
};

/// A sound in memory, played by any number of channels at once.
class Sound final : public Object {
public:
    explicit Sound(SoundData data) : _data(std::make_shared<const SoundData>(std::move(data))) {}

    double seconds() const { return static_cast<double>(_data->frames) / soundRate; }
    const std::shared_ptr<const SoundData>& data() const { return _data; }

private:
    std::shared_ptr<const SoundData> _data;
};

} // namespace zumo
