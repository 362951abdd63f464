#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <tuple>
#include <utility>
#include <vector>

namespace zumo::sound {

constexpr int rate = 44100;

/// Two channels of samples between -1 and 1.
struct Wave {
    std::vector<float> left, right;

    Wave() = default;
    explicit Wave(double seconds) : left(static_cast<std::size_t>(seconds * rate)), right(left.size()) {}
    std::size_t size() const { return left.size(); }
    double seconds() const { return static_cast<double>(size()) / rate; }
};

/// What can be played. The pitched ones take any note, drums none.
const std::vector<std::string>& instruments();

/// Where notes come together. What reaches past the end is cut, or, in a loop, comes in at its start.
class Stage {
public:
    Stage(double seconds, bool isLoop) : wave(seconds), loop(isLoop) {}
    /// `pan` from -1 to 1.
    void play(std::size_t instrument, double start, double frequency, double seconds, double volume, double pan = 0);

    Wave wave;
    const bool loop;

private:
    std::map<std::tuple<std::size_t, double, double>, std::vector<double>> _notes; ///< a tune plays most notes often
};

/// A room around the sound. A loop's echo runs on from its end into its start.
void reverb(Wave& wave, double amount, double size, bool loop);
/// As loud as `peak` allows, with soft knees instead of clipping.
void master(Wave& wave, double loudness);
/// The loudest sample, for those who measure.
double peakOf(const Wave& wave);

/// "C4", "F#5", "Bb3" in hertz; 0 when it is no note.
double frequencyOf(std::string_view note);

/// Ogg Vorbis. The client begins every play 20 ms into the file: a loop gets its own last moments put in front, so that
/// it closes without a seam, other sounds get silence.
std::vector<std::uint8_t> encode(const Wave& wave, bool loop, double quality = 0.45);

} // namespace zumo::sound
