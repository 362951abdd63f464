/*
 * Renders a tune from its outline into a stereo wave. The chords are read first, because they set
 * the length and give pads and patterns their tones. Then every line that plays is read into a
 * Voice and adds its notes to one Stage, whose length is fixed before the first note. Echo,
 * loudness and the closing fade work on the finished mix, in that order.
 */
#include "content/packer/Tunes.h"

#include <sstream>

namespace zumo::packer {

using namespace sound;

namespace {
// The settings of one line that plays, checked and converted once. It keeps a reference to the
// line, which has to outlive it.
struct Voice {
    const Outline& line;
    std::size_t instrument;
    double volume, pan, octave, at, step;
    int firstBar, lastBar;

    explicit Voice(const Outline& from) : line(from) {
        const auto& words = from.words();
        if (words.size() < 2) from.fail("wants an instrument and a volume");
        // The position in the list of instruments is what the stage wants; an unknown name fails
        // with the nearest one as a hint.
        const auto found = std::find(instruments().begin(), instruments().end(), words[0]);
        if (found == instruments().end()) {
            const auto close = nearest(words[0], instruments());
            from.fail(fmt::format("no instrument is called \"{}\"{}", words[0],
                                  close.empty() ? "" : "; did you mean \"" + close + "\"?"));
        }
        instrument = static_cast<std::size_t>(found - instruments().begin());
        volume = from.number(1);
        pan = from.numberOf("pan", 0);
        // Kept as a factor for frequencies: -1 becomes 0.5 and 1 becomes 2.
        octave = std::pow(2, from.numberOf("octave", 0));
        at = from.numberOf("at", 0);
        step = from.numberOf("step", 1);
        // Bars count from 1 in the file and from 0 here, with both ends included: "bars 5 8"
        // becomes 4 to 7. Without them the range starts at 0 and ends beyond any usual tune.
        const auto bars = from.find("bars");
        firstBar = bars ? static_cast<int>(bars->number(0)) - 1 : 0;
        lastBar = bars ? static_cast<int>(bars->number(1)) - 1 : 10000;
    }
    bool plays(int bar) const { return bar >= firstBar && bar <= lastBar; }
};

/// The tones of a chord around middle C, from its root upwards.
std::vector<double> chord(const std::string& name, const Outline& line) {
    // Splits the name into root and kind: "F#m7" gives "F#" and "m7", and a bare "C" leaves an
    // empty kind, the major chord.
    std::size_t root = 1;
    if (name.size() > 1 && (name[1] == '#' || name[1] == 'b')) root = 2;
    const double base = frequencyOf(name.substr(0, root) + "3");
    const auto kind = name.substr(root);
    // Half tones above the root; 14 is the ninth, an octave and two half tones up.
    static const std::map<std::string, std::vector<int>> kinds{
        {"", {0, 4, 7}},         {"m", {0, 3, 7}},        {"7", {0, 4, 7, 10}}, {"m7", {0, 3, 7, 10}},
        {"maj7", {0, 4, 7, 11}}, {"sus", {0, 5, 7}},      {"dim", {0, 3, 6}},   {"6", {0, 4, 7, 9}},
        {"add9", {0, 4, 7, 14}}, {"madd9", {0, 3, 7, 14}}};
    const auto steps = kinds.find(kind);
    if (base == 0 || steps == kinds.end()) line.fail(fmt::format("\"{}\" is no chord", name));
    std::vector<double> tones;
    // Three octaves of a triad make nine tones and of a larger chord twelve, so each digit from 1
    // to 9 in a pattern finds a tone.
    for (int octave = 0; octave < 3; ++octave)
        for (int step : steps->second) tones.push_back(base * std::pow(2, octave + step / 12.0));
    return tones;
}
} // namespace

bool isLoop(const Outline& tune) { return tune.find("loop") != nullptr; }

Wave playTune(const Outline& tune) {
    // A step is a quarter of a beat, or 60 / tempo / 4 seconds. At 120 it lasts 0.125 seconds and
    // a bar of sixteen steps 2 seconds.
    const double step = 15 / tune.numberOf("tempo", 120);
    const bool loop = isLoop(tune);
    std::vector<std::vector<double>> chords;
    if (auto line = tune.find("chords"))
        for (auto& name : line->words())
            if (name != "|") chords.push_back(chord(name, *line));

    // Bar lines only help the eye.
    const auto stepsOf = [](const Outline& line) {
        // Starts at 2, behind the instrument and the volume.
        std::vector<std::string> steps;
        for (std::size_t i = 2; i < line.words().size(); ++i)
            if (line.words()[i] != "|") steps.push_back(line.words()[i]);
        return steps;
    };
    const auto tunes = tune.all("play");
    // The longer of the chords and the "play" lines decides. Four chords at a tempo of 120 last 8
    // seconds.
    double seconds = static_cast<double>(chords.size()) * 16 * step;
    for (auto line : tunes) {
        const Voice voice(*line);
        seconds = std::max(seconds, voice.at + step * voice.step * static_cast<double>(stepsOf(*line).size()));
    }
    // Leaves time for the last notes to fade away. A loop gets none, since a pause would open
    // before its start.
    if (!loop) seconds += tune.numberOf("rings", 1.2);
    // "seconds" in the file overrides the computed length, the ringing included.
    Stage stage(tune.numberOf("seconds", seconds), loop);
    auto& wave = stage.wave;

    for (auto line : tune.all("pad")) {
        const Voice voice(*line);
        for (int bar = 0; bar < static_cast<int>(chords.size()); ++bar)
            for (std::size_t i = 0; voice.plays(bar) && i < 4; ++i)
                stage.play(voice.instrument, bar * 16 * step, chords[static_cast<std::size_t>(bar)][i] * voice.octave,
                           16 * step, voice.volume * 0.5, voice.pan + (static_cast<double>(i) - 1.5) * 0.3);
    }
    // Repeats one row of steps over all bars the voice plays. Without chords there are no bars,
    // and nothing sounds.
    const auto pattern = [&](const Outline& line, bool drums) {
        const Voice voice(line);
        // This also keeps the row from being empty, which the remainder below needs.
        if (line.words().size() < 3) line.fail("wants the steps of a bar");
        std::string steps;
        for (std::size_t i = 2; i < line.words().size(); ++i) steps += line.words()[i];
        // More than sixteen steps go on in the next bar.
        for (int bar = 0; bar < static_cast<int>(chords.size()); ++bar) {
            if (!voice.plays(bar)) continue;
            for (std::size_t k = 0; k < 16; ++k) {
                // Counted from the voice's first bar, so the row begins there whatever the bar's
                // number. With 32 steps the second bar starts at step 16; with 12 steps it starts
                // at 16 % 12 = 4.
                const auto at = (static_cast<std::size_t>(bar - voice.firstBar) * 16 + k) % steps.size();
                const char c = steps[at];
                // A "-" was already counted into the length of the note before it.
                if (c == '.' || c == '-') continue;
                // "1--." holds for three steps. The count stops at the end of the row and does not
                // run on into its start.
                std::size_t held = 1;
                while (at + held < steps.size() && steps[at + held] == '-') ++held;
                const auto& tones = chords[static_cast<std::size_t>(bar)];
                if (!drums && (c < '1' || c > '9')) line.fail(fmt::format("\"{}\" is no step", c));
                const double pitch =
                    drums ? 440
                          : tones[std::min<std::size_t>(tones.size() - 1, static_cast<std::size_t>(c - '1'))] *
                                voice.octave;
                // An "o" is a soft stroke on drums. Other steps are full on the beat, at every
                // fourth step, and slightly weaker between.
                const double accent = drums && c == 'o' ? 0.45 : k % 4 == 0 ? 1 : 0.84;
                stage.play(voice.instrument, (bar * 16 + static_cast<double>(k)) * step, pitch,
                           static_cast<double>(held) * step, voice.volume * accent, voice.pan);
            }
        }
    };
    for (auto line : tune.all("pattern")) pattern(*line, false);
    for (auto line : tune.all("beat")) pattern(*line, true);

    for (auto line : tunes) {
        const Voice voice(*line);
        const auto steps = stepsOf(*line);
        for (std::size_t i = 0; i < steps.size(); ++i) {
            if (steps[i] == "." || steps[i] == "-") continue;
            std::size_t held = 1;
            while (i + held < steps.size() && steps[i + held] == "-") ++held;
            // Notes joined by "+" start together and last equally long, so "E5+G5" plays two.
            std::istringstream notes(steps[i]);
            for (std::string note; std::getline(notes, note, '+');) {
                const double pitch = frequencyOf(note);
                if (pitch == 0) line->fail(fmt::format("\"{}\" is no note", note));
                // The start in seconds is added unscaled; only the steps are stretched by the
                // voice's own step.
                stage.play(voice.instrument, voice.at + static_cast<double>(i) * step * voice.step,
                           pitch * voice.octave, static_cast<double>(held) * step * voice.step, voice.volume,
                           voice.pan);
            }
        }
    }

    // The echo comes before the loudness is set, so that it counts towards it.
    if (auto room = tune.find("room")) reverb(wave, room->number(0), room->number(1), loop);
    master(wave, tune.numberOf("loudness", 0.8));
    // Fades the end to zero over at most a twentieth of the sample rate, or over the whole wave if
    // it is shorter. A loop is left alone, as a fade would be heard at the seam.
    if (!loop)
        for (std::size_t i = 0, n = std::min<std::size_t>(wave.size(), rate / 20); i < n; ++i) {
            // Counted from the end: the very last sample is multiplied by 0, earlier ones by more
            // and more.
            const auto fall = static_cast<float>(i) / static_cast<float>(n);
            wave.left[wave.size() - 1 - i] *= fall, wave.right[wave.size() - 1 - i] *= fall;
        }
    return wave;
}

} // namespace zumo::packer
