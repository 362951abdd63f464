#pragma once

#include "runtime/core/Object.h"

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string_view>
#include <vector>

namespace zumo {

/// Left and right, left and right: what the mixer plays.
using SoundSamples = std::vector<std::int16_t>;

/// Frames (a left and a right sample) a second, of every sound and of the mixer.
inline constexpr int soundRate = 44100;

/// WAV, Ogg, FLAC and MP3, for a Worker. `name` is for the DataError that says why a sound cannot be read.
SoundSamples decodeSound(std::string_view bytes, std::string_view name);
SoundSamples readSound(const std::filesystem::path& file);

/// A sound in memory, played by any number of channels at once.
class Sound final : public Object {
public:
    explicit Sound(SoundSamples samples) : _samples(std::make_shared<const SoundSamples>(std::move(samples))) {}

    double seconds() const { return static_cast<double>(_samples->size()) / 2 / soundRate; }
    const std::shared_ptr<const SoundSamples>& samples() const { return _samples; }

private:
    std::shared_ptr<const SoundSamples> _samples;
};

} // namespace zumo
