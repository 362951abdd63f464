/*
 * Computes musical notes and noises sample by sample from formulas, mixes them into a stereo wave,
 * and turns that wave into an Ogg Vorbis file in memory. An instrument is a function that takes a
 * `Note` and gives back its samples, in most cases by handing a formula to `make`; the table `all`
 * binds these functions to names. `Stage::play` picks one by its index, keeps the result for later
 * notes of the same kind, and adds it to the wave. After the last note come `reverb`, then
 * `master`, then `encode`: an echo added after `master` could push samples past the limit that it
 * sets. Noise starts from a fixed state in each call, so the same note gives the same samples
 * again.
 */
#include "content/packer/sound/Synth.h"

#include <sndfile.h>

#include <cstring>
#include <numbers>
#include <stdexcept>

namespace zumo::sound {

namespace {
constexpr double pi = std::numbers::pi, turn = 2 * pi;

/// Noise that is the same each time.
struct Hiss {
    std::uint32_t state = 0x1234567;
    double operator()() {
        // Unsigned arithmetic wraps at 2^32, which this generator relies on. Read as a signed
        // number and divided by 2^31, the state gives values from -1 up to just below 1.
        state = state * 1664525u + 1013904223u;
        return static_cast<double>(static_cast<std::int32_t>(state)) / 2147483648.0;
    }
};

/// Lets low, high or middle frequencies through.
struct Filter {
    // These three carry over from one sample to the next, so a filter serves one note and must be
    // fed its samples in order, one call for each. The caller reads whichever output it wants
    // after the call.
    double low = 0, band = 0, high = 0;
    // `width` is the damping: a smaller one makes the filter ring in a narrower band around
    // `cutoff`.
    void operator()(double in, double cutoff, double width = 1) {
        // The cutoff is held to about 6785 Hz, because this kind of filter grows unstable when `f`
        // gets large; here `f` stays below 0.93. A caller that asks for 7000 gets 6785.
        const double x = pi * std::min(cutoff, rate / 6.5) / rate, f = 2 * x * (1 - x * x / 6); // sin x, near enough
        // The order matters: `low` takes the band of the sample before, `high` takes the new
        // `low`, and `band` takes the new `high`.
        low += f * band;
        high = in - low - width * band;
        band += f * high;
    }
};

// The phase counts whole turns, not radians, so a frequency times seconds goes in without `turn`.
// The result runs from -1 to just below 1 and then jumps back.
double saw(double phase) { return 2 * (phase - std::floor(phase)) - 1; }
// The lowest of three lines wins: full level, the rise during `attack`, and the fall that reaches
// 0 at `end`. With `end` 0.62 and `release` 0.12 the fall begins at 0.5, so callers that add the
// release to the note's seconds hold it for its full length. An `attack` of 0 means no rise;
// `release` must be above 0.
double fade(double t, double attack, double end, double release) {
    return std::min({1.0, attack > 0 ? t / attack : 1.0, std::max(0.0, (end - t) / release)});
}

using Samples = std::vector<double>;
struct Note {
    // In hertz and seconds. Drums use neither, and struck or plucked instruments such as `marimba`
    // and `harp` have a length of their own.
    double frequency, seconds;
};
// Calls `sample` once for each moment in rising order, which lets the formulas keep a phase or a
// filter between calls. `seconds` must not be negative; a length under one sample gives an empty
// result.
template<class Sample>
Samples make(double seconds, Sample&& sample) {
    // The last 220 samples, about 5 ms, are then scaled down to exactly 0 at the end. If there are
    // fewer than 220, the whole sound lies on that slope and even its first sample is lowered.
    Samples out(static_cast<std::size_t>(seconds * rate));
    for (std::size_t i = 0; i < out.size(); ++i) out[i] = sample(static_cast<double>(i) / rate);
    // No note ends in a click.
    for (std::size_t i = 0, n = std::min<std::size_t>(out.size(), 220); i < n; ++i)
        out[out.size() - 1 - i] *= static_cast<double>(i) / 220;
    return out;
}

Samples marimba(Note n) {
    return make(1.1, [&](double t) {
        // Overtones die sooner than the main tone, so only the strike is bright. High notes are
        // shorter too: at 440 Hz the decay is 3.4 + 1.1 = 4.5, which leaves under 1% after 1.1
        // seconds.
        return std::sin(turn * n.frequency * t) * std::exp(-t * (3.4 + n.frequency / 400)) +
               0.28 * std::sin(turn * n.frequency * 3.93 * t) * std::exp(-t * 16) +
               0.12 * std::sin(turn * n.frequency * 9.2 * t) * std::exp(-t * 45);
    });
}
Samples bell(Note n) {
    return make(std::max(1.6, n.seconds + 1), [&](double t) {
        // This is added to the phase of the main tone, so it makes new overtones rather than
        // another audible tone. It starts 2.1 radians deep and dies away, which turns a clanging
        // strike into a nearly plain tone.
        const double swing = std::sin(turn * n.frequency * 3.51 * t) * 2.1 * std::exp(-t * 3.4);
        return (std::sin(turn * n.frequency * t + swing) * std::exp(-t * 2.4) +
                0.35 * std::sin(turn * n.frequency * 2.003 * t) * std::exp(-t * 3.6)) *
               std::min(1.0, t / 0.002) * 0.8;
    });
}
Samples celesta(Note n) {
    return make(1.3, [&](double t) {
        return std::min(1.0, t / 0.002) * (std::sin(turn * n.frequency * t) * std::exp(-t * 4) +
                                           0.4 * std::sin(turn * n.frequency * 4.02 * t) * std::exp(-t * 9) +
                                           0.15 * std::sin(turn * n.frequency * 6.8 * t) * std::exp(-t * 16));
    });
}
// The frequency must be above 0, as it sets the length of the string. The note's seconds play no
// part.
Samples harp(Note n) {
    // A string: noise that runs round and is smoothed a little each time. It holds whole samples only, and half of one
    // more by the smoothing: reading it a little faster or slower puts it in tune.
    const auto period = static_cast<std::size_t>(std::max(4.0, rate / n.frequency));
    // At 440 Hz the string has 100 samples, and with the half it would sound at 44100 / 100.5 =
    // 438.8 Hz. Reading it 1.0027 times as fast brings it to 440.
    const double pace = (static_cast<double>(period) + 0.5) * n.frequency / rate;
    std::vector<double> string(period);
    Hiss hiss;
    double soft = 0, sum = 0;
    // The noise is smoothed before it enters the string, for a softer pluck. Its mean is then
    // taken out: averaging neighbours does not lower a constant offset, so it would linger under
    // the note.
    for (auto& s : string) soft += (hiss() - soft) * 0.5, s = soft * 1.6, sum += s;
    for (auto& s : string) s -= sum / static_cast<double>(period);
    // The 0.5 makes the sum of two neighbours an average. The rest is the loss for one trip round
    // the string: after 2.6 seconds, which are 2.6 times the frequency in trips, a thousandth is
    // left.
    const double keep = 0.5 * std::pow(0.001, 1.0 / (n.frequency * 2.6));
    std::size_t at = 0;
    // `between` starts at 1 so that the first call takes two samples and fills both `last` and
    // `next`. Later calls take mostly one, and now and then two or none, depending on `pace`.
    double last = 0, next = 0, between = 1;
    return make(2.2, [&](double) {
        for (between += pace; between >= 1; --between) {
            last = std::exchange(next, string[at]);
            const auto after = (at + 1) % period;
            string[at] = (string[at] + string[after]) * keep;
            at = after;
        }
        // `between` is now in [0, 1), the place between the two samples last taken from the
        // string.
        return std::lerp(last, next, between);
    });
}
// The harp's string, darkened: the cutoff falls from 4100 Hz towards 900 within a fraction of a
// second, and a further decay shortens the tone. The samples are changed in place.
Samples oud(Note n) {
    auto low = harp(n);
    Filter filter;
    for (std::size_t i = 0; i < low.size(); ++i) {
        const double t = static_cast<double>(i) / rate;
        filter(low[i], 900 + 3200 * std::exp(-t * 16), 0.8);
        low[i] = filter.low * 1.5 * std::exp(-t * 2.2);
    }
    return low;
}
Samples flute(Note n) {
    Hiss hiss;
    Filter breath;
    double phase = 0;
    const double end = n.seconds + 0.12;
    return make(end, [&](double t) {
        const double vibrato = 1 + 0.0055 * std::sin(turn * 5.1 * t) * std::min(1.0, t / 0.4);
        // The phase is summed up step by step because the vibrato changes the frequency.
        // Multiplying the changing frequency by `t` would make the pitch swing wider the longer
        // the note lasts.
        phase += n.frequency * vibrato / rate;
        breath(hiss(), n.frequency * 2, 0.4);
        return fade(t, 0.05, end, 0.12) * (0.72 * std::sin(turn * phase) + 0.18 * std::sin(2 * turn * phase) +
                                           0.07 * std::sin(3 * turn * phase) + 0.05 * breath.band);
    });
}
Samples pad(Note n) {
    Filter filter;
    const double end = n.seconds + 0.9;
    return make(end, [&](double t) {
        double sum = 0;
        // Four saws slightly out of tune drift against each other and sound like many. `detune *
        // 100` sets them apart from the start, so that their jumps do not fall together at 0.
        for (double detune : {-0.0042, -0.0013, 0.0017, 0.0045})
            sum += saw(n.frequency * (1 + detune) * t + detune * 100);
        // The cutoff wanders slowly between 140 and 900 Hz. The frequency serves as a phase here,
        // so that the notes of a chord do not open and close together.
        filter(sum * 0.25, 520 + 380 * std::sin(turn * 0.13 * t + n.frequency), 1.1);
        return filter.low * fade(t, 0.55, end, 0.9);
    });
}
Samples strings(Note n) {
    Filter filter;
    const double end = n.seconds + 0.35;
    return make(end, [&](double t) {
        double sum = 0;
        // This is a shift in time, in seconds, not a factor for the frequency, so no running phase
        // is needed. Its slope is 0.0022 * `turn`, which bends the pitch by about 1.4% each way.
        const double vibrato = 0.0022 * std::sin(turn * 5.4 * t) / (turn * 5.4) * turn;
        for (double detune : {-0.003, 0.0, 0.0034}) sum += saw(n.frequency * ((1 + detune) * t + vibrato));
        filter(sum * 0.33, 2300, 1);
        return filter.low * fade(t, 0.14, end, 0.35);
    });
}
Samples brass(Note n) {
    Filter filter;
    const double end = n.seconds + 0.08;
    return make(end, [&](double t) {
        const double push = fade(t, 0.045, end, 0.08);
        const double sum =
            saw(n.frequency * t) + 0.7 * saw(n.frequency * 1.004 * t) + 0.5 * saw(n.frequency * 0.997 * t);
        // `push` drives the cutoff as well as the volume: the tone gets brighter as it swells, up
        // to near 4100 Hz, and falls back to 500 as it ends.
        filter(sum * 0.42, 500 + 3600 * push * (0.55 + 0.45 * std::exp(-t * 5)), 0.9);
        return filter.low * push;
    });
}
Samples bass(Note n) {
    Filter filter;
    // Even the shortest note gets 0.18 seconds before its release, or a low tone would have too
    // few cycles to be heard as a pitch.
    const double end = std::max(0.18, n.seconds) + 0.06;
    return make(end, [&](double t) {
        filter(saw(n.frequency * t) * 0.5 + std::sin(turn * n.frequency * t), 240 + 900 * std::exp(-t * 11), 0.9);
        return filter.low * fade(t, 0.006, end, 0.06) * std::exp(-t * 1.4);
    });
}
Samples pluck(Note n) { // a warm electric one
    Filter filter;
    return make(0.9, [&](double t) {
        const double sum = saw(n.frequency * t) + saw(n.frequency * 1.006 * t);
        filter(sum * 0.4, 380 + 4200 * std::exp(-t * 15), 0.8);
        return filter.low * std::exp(-t * 5.5) * std::min(1.0, t / 0.002);
    });
}
Samples voice(Note n) { // a far choir
    Filter first, second;
    const double end = n.seconds + 0.6;
    return make(end, [&](double t) {
        double sum = 0;
        for (double detune : {-0.004, 0.0012, 0.0048})
            sum += saw(n.frequency * (1 + detune) * t +
                       0.0016 * std::sin(turn * 4.7 * t + detune * 900) * n.frequency / 60);
        // Two narrow bands at fixed frequencies stand for the resonances of a mouth. They must not
        // follow the note, or the vowel would change with the pitch.
        first(sum * 0.3, 640, 0.28), second(sum * 0.3, 1150, 0.25);
        return (first.band * 0.55 + second.band * 0.3) * fade(t, 0.3, end, 0.6);
    });
}
Samples kick(Note) {
    return make(0.34, [](double t) {
        // The frequency is the slope of the phase: 48 + 9.5 * 26 = 295 Hz at the first moment,
        // falling quickly to 48. `tom`, `tabla` and `thud` drop in the same way, with other
        // numbers.
        return std::sin(turn * (48 * t + 9.5 * (1 - std::exp(-t * 26)))) * std::exp(-t * 11) * 1.15;
    });
}
Samples tom(Note) {
    return make(0.4,
                [](double t) { return std::sin(turn * (105 * t + 4 * (1 - std::exp(-t * 22)))) * std::exp(-t * 10); });
}
Samples tabla(Note) {
    return make(0.3, [](double t) {
        return (std::sin(turn * (196 * t + 2.2 * (1 - std::exp(-t * 30)))) * std::exp(-t * 15) +
                0.3 * std::sin(turn * 520 * t) * std::exp(-t * 38));
    });
}
// Cutoff and decay are template arguments so that each variant is a plain function that fits into
// the table `all`. The length follows from the decay: 60 gives 0.075 seconds and 4 gives 1.125,
// and either way about 1% is left at the end.
template<int cutoff, int decay>
Samples shaken(Note) {
    Hiss hiss;
    Filter filter;
    return make(4.5 / decay, [&](double t) {
        filter(hiss(), cutoff, 1.2);
        return filter.high * std::exp(-t * decay) * std::min(1.0, t / 0.003) * 0.6;
    });
}
Samples clap(Note) {
    Hiss hiss;
    Filter filter;
    return make(0.26, [&](double t) {
        filter(hiss(), 1500, 0.5);
        // `fmod` starts the decay afresh at 0, 10 and 20 ms, which sounds like several hands not
        // quite together; from 30 ms on one slower tail follows.
        const double hands = t < 0.03 ? std::exp(-std::fmod(t, 0.01) * 260) : std::exp(-(t - 0.03) * 24);
        return filter.band * hands * 1.5;
    });
}
Samples rim(Note) {
    return make(0.09, [](double t) {
        return (std::sin(turn * 1720 * t) + std::sin(turn * 880 * t)) * std::exp(-t * 85) * 0.6;
    });
}
Samples thud(Note n) { // a reel that comes to rest
    Hiss hiss;
    Filter filter;
    return make(0.3, [&](double t) {
        filter(hiss(), 1400, 0.8);
        return std::sin(turn * (62 * t + 3.2 * (1 - std::exp(-t * 44)))) * std::exp(-t * 17) +
               filter.low * std::exp(-t * 62) * 0.9 + 0.2 * std::sin(turn * n.frequency * t) * std::exp(-t * 20);
    });
}
Samples tick(Note n) {
    return make(0.07, [&](double t) {
        return (std::sin(turn * n.frequency * t) + 0.5 * std::sin(turn * n.frequency * 2.41 * t)) * std::exp(-t * 90) *
               std::min(1.0, t / 0.0008);
    });
}
Samples coins(Note n) { // one coin on another
    return make(0.55, [&](double t) {
        double sum = 0;
        for (double partial : {1.0, 1.34, 1.83, 2.47, 3.31})
            sum += std::sin(turn * n.frequency * partial * t) * std::exp(-t * (9 + partial * 6));
        return sum * 0.3 * std::min(1.0, t / 0.0006);
    });
}
Samples whoosh(Note n) {
    Hiss hiss;
    Filter filter;
    const double end = n.seconds + 0.05;
    return make(end, [&](double t) {
        const double u = t / end;
        // The cutoff peaks at about 65% of the way, the volume at half, so the sound still
        // brightens a little while it already fades.
        filter(hiss(), 300 + n.frequency * 5 * std::sin(u * pi) * u, 0.45);
        return filter.band * std::pow(std::sin(u * pi), 2) * 0.8;
    });
}
Samples whirr(Note n) { // a reel that turns: wheels and a soft wind, whole cycles only, so that loops close
    Hiss hiss;
    Filter filter;
    return make(n.seconds, [&](double t) {
        filter(hiss(), 620, 0.9);
        // One beat for every 8 cycles of the note: at 80 Hz there are 10 a second. The fifth power
        // narrows the wave to short pulses with quiet between them.
        const double beat = std::pow(0.5 + 0.5 * std::cos(turn * n.frequency / 8 * t), 5);
        return filter.low * (0.14 + 0.2 * beat) + 0.05 * std::sin(turn * n.frequency * t) * beat;
    });
}
Samples riser(Note n) {
    double phase = 0;
    Filter filter;
    return make(n.seconds, [&](double t) {
        const double u = t / n.seconds;
        // The pitch climbs one octave, from `frequency` to twice that, and the phase is summed up
        // as in `flute`.
        phase += n.frequency * std::pow(2, u) / rate;
        filter(saw(phase) + saw(phase * 1.5 + 0.3), 400 + 2600 * u, 0.7);
        // The trembling speeds up from 6 to 22 a second: the phase is (6 + 8u) * t with `u`
        // growing too, so its slope is 6 + 16u.
        return filter.low * 0.3 * (0.25 + 0.75 * u) * (0.6 + 0.4 * std::sin(turn * (6 + 8 * u) * t));
    });
}
Samples buzz(Note n) {
    Filter filter;
    return make(n.seconds, [&](double t) {
        filter(saw(n.frequency * t) + saw(n.frequency * 1.03 * t), 1100, 0.9);
        return filter.low * 0.5 * fade(t, 0.008, n.seconds, 0.05);
    });
}

// The position in this table is the instrument's number: `instruments` lists the names in this
// order, and `Stage::play` takes the index.
constexpr struct {
    const char* name;
    Samples (*make)(Note);
} all[] = {{"marimba", marimba},
           {"bell", bell},
           {"celesta", celesta},
           {"harp", harp},
           {"oud", oud},
           {"flute", flute},
           {"pad", pad},
           {"strings", strings},
           {"brass", brass},
           {"bass", bass},
           {"pluck", pluck},
           {"voice", voice},
           {"kick", kick},
           {"tom", tom},
           {"tabla", tabla},
           {"hat", shaken<7000, 60>},
           {"shaker", shaken<5200, 32>},
           {"cymbal", shaken<4200, 4>},
           {"clap", clap},
           {"rim", rim},
           {"thud", thud},
           {"tick", tick},
           {"coins", coins},
           {"whoosh", whoosh},
           {"whirr", whirr},
           {"riser", riser},
           {"buzz", buzz}};
} // namespace

const std::vector<std::string>& instruments() {
    static const auto names = [] {
        std::vector<std::string> list;
        for (auto& one : all) list.emplace_back(one.name);
        return list;
    }();
    return names;
}

// `instrument` must be an index into `instruments()`; it is not checked. Start, volume and pan are
// left out of the key because they only matter while mixing, so one set of samples serves a note
// wherever it is played.
void Stage::play(std::size_t instrument, double start, double frequency, double seconds, double volume, double pan) {
    auto& samples = _notes[{instrument, frequency, seconds}];
    if (samples.empty()) samples = all[instrument].make({frequency, seconds});
    // Cosine and sine keep the power equal across the pan: in the middle both sides get 0.85 of
    // the volume, at -1 the left gets 1.2 and the right nothing.
    const double left = volume * std::cos((pan + 1) * pi / 4) * 1.2,
                 right = volume * std::sin((pan + 1) * pi / 4) * 1.2;
    auto at = static_cast<std::size_t>(std::lround(start * rate));
    for (double sample : samples) {
        if (at >= wave.size()) {
            // The test for an empty wave also guards the remainder below from dividing by 0. A
            // note longer than the loop comes round more than once and adds to itself.
            if (!loop || wave.size() == 0) return;
            at %= wave.size();
        }
        wave.left[at] += static_cast<float>(sample * left);
        wave.right[at] += static_cast<float>(sample * right);
        ++at;
    }
}

void reverb(Wave& wave, double amount, double size, bool loop) {
    // Eight echoes that feed each other through smoothing, then blurred; a loop is heard twice and kept the second
    // time.
    constexpr int lines = 8;
    // Lengths in samples for a `size` of 0.4, about 25 to 67 ms. They differ so that the echoes do
    // not fall together into one audible beat.
    const int lengths[lines] = {1117, 1361, 1613, 1867, 2141, 2399, 2671, 2953};
    std::vector<double> echo[lines];
    double soft[lines] = {};
    for (int i = 0; i < lines; ++i) echo[i].resize(static_cast<std::size_t>(lengths[i] * (0.6 + size)));
    std::size_t at[lines] = {};
    // From 0.62 at size 0 to 0.88 at size 1. It has to stay below 1, or the echoes would feed on
    // themselves without dying.
    const double feed = 0.62 + 0.26 * size;
    Wave wet;
    wet.left.resize(wave.size()), wet.right.resize(wave.size());
    // The echo lines keep their contents between the passes, so the second one starts with the
    // tail of the first. The echo is gathered in `wet` and mixed in only afterwards, or the second
    // pass would hear the first one's result.
    for (int pass = loop ? 0 : 1; pass < 2; ++pass)
        for (std::size_t n = 0; n < wave.size(); ++n) {
            double out[lines], sum = 0;
            for (int i = 0; i < lines; ++i) {
                // A little of the treble is lost on each trip, so the echo gets duller as it
                // fades.
                soft[i] += (echo[i][at[i]] - soft[i]) * 0.55;
                sum += out[i] = soft[i];
            }
            const double in = (wave.left[n] + wave.right[n]) * 0.3;
            for (int i = 0; i < lines; ++i) {
                // Subtracting a quarter of the sum mixes the lines without adding energy: a lone 1
                // becomes 0.75 in its own line and -0.25 in the seven others, whose squares add up
                // to 1 again. The slot was read above, so what is written now comes out one full
                // length later.
                echo[i][at[i]] = in + (out[i] - sum * 2 / lines) * feed;
                at[i] = (at[i] + 1) % echo[i].size();
            }
            // Both sides went into the lines as one sum; even lines for the left and odd ones for
            // the right make the echo wide.
            wet.left[n] = static_cast<float>(out[0] - out[2] + out[4] - out[6]);
            wet.right[n] = static_cast<float>(out[1] - out[3] + out[5] - out[7]);
        }
    for (std::size_t n = 0; n < wave.size(); ++n) {
        wave.left[n] += static_cast<float>(wet.left[n] * amount);
        wave.right[n] += static_cast<float>(wet.right[n] * amount);
    }
}

double peakOf(const Wave& wave) {
    float peak = 0;
    for (std::size_t i = 0; i < wave.size(); ++i)
        peak = std::max({peak, std::abs(wave.left[i]), std::abs(wave.right[i])});
    return peak;
}

void master(Wave& wave, double loudness) {
    const double peak = peakOf(wave);
    // Silence, or an empty wave, stays as it is; there would be a division by 0 below.
    if (peak == 0) return;
    // The curve of `tanh` presses peaks down, and 1.25 makes up for part of that. With a loudness
    // of 0.8 the peak enters at 1.0 and leaves at about 0.75; nothing gets beyond 0.98.
    const double gain = loudness * 1.25 / peak;
    for (auto side : {&wave.left, &wave.right})
        for (auto& sample : *side) sample = static_cast<float>(std::tanh(sample * gain / 0.98) * 0.98);
}

double frequencyOf(std::string_view note) {
    if (note.size() < 2 || note[0] < 'A' || note[0] > 'G') return 0;
    // Semitones above C for the letters A to G, since an octave begins at C.
    constexpr int steps[] = {9, 11, 0, 2, 4, 5, 7};
    int key = steps[note[0] - 'A'];
    std::size_t at = 1;
    if (note[at] == '#')
        ++key, ++at;
    else if (note[at] == 'b')
        --key, ++at;
    // Just one digit may follow, and it must be the last character. The length is tested first, so
    // that "C#" gives 0 without a read past its end.
    if (at + 1 != note.size() || note[at] < '0' || note[at] > '9') return 0;
    // A4 has key 9 and gives 440. "Bb3" has key 10: 440 * 2^(1/12 - 1) = 233.1. A key of -1, from
    // "Cb4", lands rightly on the B below.
    return 440 * std::pow(2, (key - 9) / 12.0 + (note[at] - '4'));
}

namespace {
/// Each stream bears a number, which the encoder draws anew every time; then the same sound would be another file. It
/// stands in every page, and the page's checksum counts it.
void settleNumber(std::vector<std::uint8_t>& file) {
    // Places within the header of an Ogg page. The byte at `segments` says how many lengths follow
    // the header, and their sum is the size of the page's body.
    constexpr std::size_t number = 14, checksum = 22, segments = 26, header = 27;
    for (std::size_t page = 0, end; page + header <= file.size(); page = end) {
        end = page + header + file[page + segments];
        for (std::size_t i = page + header; i < page + header + file[page + segments]; ++i) end += file[i];
        std::fill_n(file.begin() + static_cast<std::ptrdiff_t>(page + number), 4, 0);
        // The checksum is defined over the page with its own field at 0, so this must come before
        // the sum.
        std::fill_n(file.begin() + static_cast<std::ptrdiff_t>(page + checksum), 4, 0);
        std::uint32_t sum = 0;
        for (std::size_t i = page; i < end; ++i) {
            sum ^= static_cast<std::uint32_t>(file[i]) << 24;
            for (int bit = 0; bit < 8; ++bit) sum = sum << 1 ^ (sum >> 31 ? 0x04C11DB7u : 0);
        }
        // Stored with the lowest byte first.
        for (std::size_t i = 0; i < 4; ++i) file[page + checksum + i] = static_cast<std::uint8_t>(sum >> 8 * i);
    }
}
} // namespace

std::vector<std::uint8_t> encode(const Wave& wave, bool loop, double quality) {
    // 882 samples, which are the 20 ms that the client skips.
    constexpr std::size_t runIn = rate / 50;
    std::vector<float> samples((wave.size() + runIn) * 2);
    // The buffer starts as zeros, so silence stays in front when there is no loop, or when the
    // loop is not longer than the run-in itself.
    for (std::size_t i = 0; i < runIn && loop && wave.size() > runIn; ++i) {
        samples[2 * i] = wave.left[wave.size() - runIn + i];
        samples[2 * i + 1] = wave.right[wave.size() - runIn + i];
    }
    for (std::size_t i = 0; i < wave.size(); ++i)
        samples[2 * (runIn + i)] = wave.left[i], samples[2 * (runIn + i) + 1] = wave.right[i];

    // Takes the place of a file for the library; the functions below get it back as a bare
    // pointer, so it has to live until `sf_close`.
    struct Buffer {
        std::vector<std::uint8_t> bytes;
        sf_count_t at = 0;
    } buffer;
    SF_VIRTUAL_IO file{[](void* to) { return static_cast<sf_count_t>(static_cast<Buffer*>(to)->bytes.size()); },
                       [](sf_count_t offset, int from, void* to) {
                           auto& b = *static_cast<Buffer*>(to);
                           return b.at = offset + (from == SEEK_CUR   ? b.at
                                                   : from == SEEK_END ? static_cast<sf_count_t>(b.bytes.size())
                                                                      : 0);
                       },
                       [](void*, sf_count_t, void*) { return sf_count_t(0); },
                       [](const void* data, sf_count_t size, void* to) {
                           auto& b = *static_cast<Buffer*>(to);
                           // Grows only when the write reaches past the end; after a seek
                           // backwards, bytes are replaced and the length stays.
                           b.bytes.resize(std::max(b.bytes.size(), static_cast<std::size_t>(b.at + size)));
                           std::memcpy(b.bytes.data() + b.at, data, static_cast<std::size_t>(size));
                           b.at += size;
                           return size;
                       },
                       [](void* to) { return static_cast<Buffer*>(to)->at; }};
    SF_INFO info{};
    info.samplerate = rate, info.channels = 2, info.format = SF_FORMAT_OGG | SF_FORMAT_VORBIS;
    auto sound = sf_open_virtual(&file, SFM_WRITE, &info, &buffer);
    if (!sound) throw std::runtime_error(sf_strerror(nullptr));
    // The quality has to be set before the first samples are written. The pieces that follow hold
    // an even number of floats, so no pair of left and right is torn apart.
    sf_command(sound, SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof(quality));
    // In pieces: the encoder keeps what it is given on the stack.
    for (std::size_t at = 0; at < samples.size(); at += 8192)
        sf_write_float(sound, samples.data() + at,
                       static_cast<sf_count_t>(std::min<std::size_t>(8192, samples.size() - at)));
    sf_close(sound);
    // Only after `sf_close`, which writes out the last pages.
    settleNumber(buffer.bytes);
    return std::move(buffer.bytes);
}

} // namespace zumo::sound
