/*
 * Checks how a mixer moves, mixes and ends its sounds, and how sound files become samples. A mixer
 * without a device is driven in two ways: turning the loop moves the sounds by the loop's clock,
 * while rendering pulls samples straight out and moves the sounds by the amount pulled. Ends are
 * counted through a callback tied to an owner, so a test can tell a natural end from a stop. The
 * file tests write a tone to disk first and load it back.
 */
#include "runtime/media/Mixer.h"
#include "runtime/core/Json.h"
#include "runtime/storage/Folder.h"
#include "tests/runtime/Pump.h"

#include <SDL_stdinc.h>
#include <sndfile.h>

namespace zumo {
namespace {

struct MixerTest : testing::Test {
    Loop loop;
    Turn turn;
    Ref<Object> owner = make<Object>();
    // Members are destroyed in reverse order, so the mixer and the owner go while the turn and the
    // loop still exist.
    Ref<Mixer> mixer = make<Mixer>(Mixer::Output::silent);
    int ended = 0;

    static Ref<Sound> sound(double seconds, int level = 16384) {
        // Two values per frame, one for each side, all at one level: 16384 of 32768 comes out as
        // 0.5.
        return make<Sound>(SoundSamples(static_cast<std::size_t>(seconds * soundRate) * 2, std::int16_t(level)));
    }
    Ref<SoundChannel> play(const Ref<Sound>& sound, Playback how = {}) {
        return mixer->play(sound, how, owner.get(), [this] { ++ended; });
    }
    /// The loudest sample of the next part.
    float peak(double seconds) {
        std::vector<float> out(static_cast<std::size_t>(seconds * soundRate) * 2);
        mixer->render(out);
        return std::ranges::max(out);
    }
};

TEST_F(MixerTest, SoundsEndWhenTheirTimeIsOverAlsoWithoutADevice) {
    auto once = play(sound(1), {.from = 250});
    // Half a second reaches the end at 1000 ms; the other 0.2 s of the first turn run on from 20
    // ms, which gives 220 and uses up one of the two repeats.
    auto thrice = play(sound(1), {.from = 500, .repeatFrom = 20, .repeats = 2});
    auto endless = play(sound(1), {.repeats = -1});
    loop.turn(0.7);
    EXPECT_EQ(ended, 0);
    EXPECT_NEAR(once->position(), 950, 1);
    EXPECT_NEAR(thrice->position(), 220, 1);
    EXPECT_EQ(thrice->repeatsLeft(), 1);
    loop.turn(0.1);
    EXPECT_EQ(ended, 1);
    EXPECT_FALSE(once->playing());
    // This turn brings the clock to 2.45 s, just short of the end at 2.46 s; the next one passes
    // it.
    loop.turn(1.65); // 0.5 + 0.98 + 0.98 seconds in all
    EXPECT_EQ(ended, 1);
    loop.turn(0.02);
    EXPECT_EQ(ended, 2);
    loop.turn(3600);
    EXPECT_TRUE(endless->playing());
    endless->stop();
    loop.turn(1);
    EXPECT_EQ(ended, 2) << "who stops a sound knows that it ended";
    EXPECT_EQ(mixer->playing(), 0u);
}

TEST_F(MixerTest, ChannelsRunOut) {
    auto shortSound = sound(0.1);
    for (std::size_t i = 0; i < Mixer::channels; ++i) EXPECT_TRUE(play(shortSound));
    // With all channels taken, play hands back an empty reference instead of pushing out a running
    // sound.
    EXPECT_FALSE(play(shortSound));
    loop.turn(0.2);
    EXPECT_EQ(ended, static_cast<int>(Mixer::channels));
    EXPECT_TRUE(play(shortSound));
    // The sound started last still plays, but its callback dies with the owner, so the count must
    // stay.
    owner = nullptr;
    loop.turn(1);
    EXPECT_EQ(ended, static_cast<int>(Mixer::channels));
}

TEST_F(MixerTest, MixesWithLiveVolumeAndWithoutClicks) {
    auto first = play(sound(10));
    EXPECT_NEAR(peak(0.1), 0.5, 0.01);
    first->setVolume(0.5);
    std::vector<float> out(200);
    mixer->render(out);
    // Neighbours on the same side are two values apart. A sudden change from 0.5 to 0.25 would
    // show as a step of 0.25, so the volume has to glide.
    for (std::size_t i = 2; i < out.size(); i += 2) EXPECT_LT(std::abs(out[i] - out[i - 2]), 0.01f);
    peak(0.1);
    EXPECT_NEAR(peak(0.1), 0.25, 0.01);

    // Twenty sounds at nearly full level add up to about 20, yet the output must stay loud and
    // within 1.
    for (int i = 0; i < 20; ++i) play(sound(10, 32767));
    EXPECT_GT(peak(0.1), 0.9f);
    EXPECT_LE(peak(0.1), 1.0f);
    mixer->stopAll();
    // Takes up the fade after the stop; the part after it must be exactly silent.
    peak(0.1);
    EXPECT_EQ(peak(0.1), 0);
    EXPECT_EQ(ended, 0);
}

TEST_F(MixerTest, ADeviceMovesTheSoundsAtItsOwnPace) {
    // The variable belongs to the whole process, so its value is kept here and written back at the
    // end for later tests.
    const char* usual = std::getenv("SDL_AUDIODRIVER");
    std::string before = usual ? usual : "";
    SDL_setenv("SDL_AUDIODRIVER", "dummy", 1);
    mixer = make<Mixer>();
    ASSERT_FALSE(mixer->silent());
    auto channel = play(sound(0.1));
    loop.turn(5);
    EXPECT_TRUE(channel->playing()) << "the loop's clock has no say";
    pumpUntil(loop, [&] { return ended == 1; });
    play(sound(100));
    mixer = nullptr;
    Turn::sweep(); // closes the device while it plays
    SDL_setenv("SDL_AUDIODRIVER", "no such driver", 1);
    mixer = make<Mixer>();
    EXPECT_TRUE(mixer->silent());
    // Without a usable driver the mixer falls back to the loop's clock, so two seconds end this
    // sound. The count goes from 1 to 2: the long sound cut off with its mixer never reported an
    // end.
    play(sound(1));
    loop.turn(2);
    EXPECT_EQ(ended, 2);
    SDL_setenv("SDL_AUDIODRIVER", before.c_str(), 1);
}

/// A tone of half the volume, as a file.
std::string tone(int format, int rate, int channels, double seconds, double silentUntil = 0) {
    // The process number keeps test processes that run side by side from writing the same file.
    auto path = testing::TempDir() + fmt::format("tone-{}", getpid());
    SF_INFO info{0, rate, channels, format, 0, 0};
    auto* file = sf_open(path.c_str(), SFM_WRITE, &info);
    if (!file) throw std::runtime_error(sf_strerror(nullptr));
    auto frames = static_cast<std::size_t>(seconds * rate), perFrame = static_cast<std::size_t>(channels);
    std::vector<float> wave(frames * perFrame);
    // The vector starts out as zeros, so beginning later leaves silence in front. Dividing by the
    // channel count gives all channels of a frame the same value, and the remainder keeps the
    // sine's argument small enough for a float.
    for (auto i = static_cast<std::size_t>(silentUntil * rate) * perFrame; i < wave.size(); ++i)
        wave[i] = 0.5f * std::sin(static_cast<float>(i / perFrame % static_cast<std::size_t>(rate)) * 2764.6f /
                                  static_cast<float>(rate));
    sf_writef_float(file, wave.data(), static_cast<sf_count_t>(frames));
    // Closing completes the file, so it must come before the bytes are read back.
    sf_close(file);
    auto bytes = readFile(path).value();
    std::remove(path.c_str());
    return bytes;
}
constexpr int ogg = SF_FORMAT_OGG | SF_FORMAT_VORBIS;

TEST(Sound, ReadsWhatFilesHold) {
    struct Case {
        const char* name;
        int format, rate, channels;
    };
    const Case cases[] = {{"a.wav", SF_FORMAT_WAV | SF_FORMAT_PCM_16, 44100, 2},
                          {"b.ogg", ogg, 22050, 1},
                          {"c.mp3", SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III, 48000, 2}};
    for (auto& c : cases) {
        SCOPED_TRACE(c.name);
        auto sound = loadSound(tone(c.format, c.rate, c.channels, 0.9), c.name);
        // Frames are counted at the mixer's rate whatever the file's own rate was, so 22050 Hz
        // must also give 0.9 s. The margin leaves room for what lossy formats add or cut at the
        // ends.
        EXPECT_NEAR(static_cast<double>(sound.frames) / soundRate, 0.9, 0.06);
        EXPECT_NEAR(std::ranges::max(sound.samples), 16384, 1500);
    }
    EXPECT_THROW(loadSound("RIFF\xFF\xFF\xFF\x7FWAVEfmt ", "broken.wav"), DataError);
    EXPECT_THROW(loadSound("", "no such file.ogg"), DataError);
}

TEST_F(MixerTest, LongSoundsAreUnpackedWhileTheyPlay) {
    auto music = make<Sound>(loadSound(tone(ogg, soundRate, 2, 30, 28), "music.ogg"));
    EXPECT_TRUE(music->data()->samples.empty());
    EXPECT_NEAR(music->seconds(), 30, 0.001);
    // Plays from 27.5 s to the end at 30 s, then once more from 10 s. As the tone begins at 28 s,
    // loudness tells which part is being heard.
    auto first = play(music, {.from = 27500, .repeatFrom = 10000, .repeats = 1});
    auto second = play(music); // at a place of its own
    EXPECT_NEAR(peak(0.4), 0, 0.01);
    // Skips from 27.9 to 28.1 s, where silence turns into tone; the later skip likewise covers the
    // jump from 30 s back to 10 s.
    peak(0.2);
    EXPECT_NEAR(peak(1.8), 0.5, 0.05);
    peak(0.2);
    EXPECT_NEAR(peak(1), 0, 0.01);
    // 0.1 s after the jump plus the last full second gives 11.1 s, while the second channel has
    // simply played all 3.6 s from the start.
    EXPECT_NEAR(first->position(), 11100, 20);
    EXPECT_NEAR(second->position(), 3600, 20);
}

} // namespace
} // namespace zumo
