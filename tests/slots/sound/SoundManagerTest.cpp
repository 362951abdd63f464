/*
 * Starts, pauses, mutes and stops sounds through events on the context's bus and checks the
 * outcome on a mixer with silent output. The tests turn the loop by hand to let seconds pass, so a
 * sound's length can be checked to a tenth of a second. A sound that ends by itself puts its key
 * into a shared list, which the tests compare along with the number of sounds the mixer still
 * plays.
 */
#include "slots/sound/SoundManager.h"
#include "runtime/core/Loop.h"
#include "runtime/mvc/Context.h"
#include "slots/core/ApplicationEvent.h"
#include "slots/sound/Install.h"

#include <gmock/gmock.h>
#include <gtest/gtest-spi.h>

namespace zumo {
namespace {

using testing::ElementsAre;

struct SoundManagerTest : testing::Test {
    SoundManagerTest() {
        context->startup();
        mixer = make<Mixer>(Mixer::Output::silent);
        // Mapped before the manager is fetched, so that the manager and the tests share one mixer.
        context->injector().mapValue(mixer);
        context->injector().mapSingleton<ConfigManager>();
        installSound(*context);
        auto manager = context->injector().get<SoundManager>();
        manager->initService();
        manager->addSound("S_1", make<Sound>(SoundSamples(soundRate * 2 * 102 / 100, 9999))); // a second and its run-in
    }
    void play(const std::string& id, SoundOptions options) {
        options.finished = {context.get(), [this, key = options.key] { ended.push_back(key); }};
        context->bus().dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, id, options);
    }
    void change(EventType type, const std::string& key = {}, double volume = 1) {
        context->bus().dispatch<SoundChangeEvent>(type, key, false, volume, 1.0);
    }

    // Members are built in this order and destroyed in reverse: the loop and the turn are there
    // before the context and outlive it.
    Loop loop;
    Turn turn;
    Ref<Context> context = make<Context>();
    Ref<Mixer> mixer;
    std::vector<std::string> ended;
};

TEST_F(SoundManagerTest, EverySoundEndsOnceUnlessItIsStopped) {
    // Two loops after the first round make three rounds of about a second: still playing at 2.9 s,
    // over at 3.1 s.
    play("S_1", {.key = "thrice", .loops = 2});
    play("S_1", {.key = "endless", .loops = -1});
    play("S_1", {.key = "only loaded", .mustPlay = false});
    // The sink in UnknownSounds.cpp turns the logged error into a test failure, which the macro
    // demands here. The next call stands outside the macro, so a second error would fail the test.
    EXPECT_NONFATAL_FAILURE(play("S_2", {.key = "unknown"}), "there is no sound S_2");
    play("S_2", {.key = "unknown as before"}); // which has been told
    EXPECT_THAT(ended, ElementsAre("only loaded", "unknown", "unknown as before"));
    loop.turn(2.9);
    EXPECT_EQ(ended.size(), 3u);
    loop.turn(0.2);
    EXPECT_THAT(ended, ElementsAre("only loaded", "unknown", "unknown as before", "thrice"));
    change(SoundChangeEvent::STOP_SOUND, "endless");
    EXPECT_EQ(mixer->playing(), 0u);
    EXPECT_EQ(ended.size(), 4u);
}

TEST_F(SoundManagerTest, GoesOnWhereItWasPaused) {
    play("S_1", {.key = "a"});
    // 0.6 s before the pause and 0.3 s after it make 0.9 s, too short for the sound to end; the
    // five seconds between do not count. With 0.2 s more it is over.
    loop.turn(0.6);
    change(SoundChangeEvent::PAUSE_SOUND, "a");
    loop.turn(5);
    change(SoundChangeEvent::RESUME_SOUND, "a");
    loop.turn(0.3);
    EXPECT_THAT(ended, ElementsAre());
    loop.turn(0.2);
    EXPECT_THAT(ended, ElementsAre("a"));
}

TEST_F(SoundManagerTest, IsHeardOnlyInFrontAndWhenThePlayerWantsIt) {
    auto& bus = context->bus();
    auto isHeard = [this] {
        std::vector<float> out(soundRate);
        mixer->render(out);
        // The test sound has the same positive value throughout, so the last sample is above zero
        // wherever in its loop the sound stands.
        return out.back() > 0;
    };
    play("S_1", {.key = "music", .loops = -1});
    EXPECT_TRUE(isHeard());
    bus.dispatch<ApplicationEvent>(ApplicationEvent::DEACTIVATED);
    EXPECT_FALSE(isHeard());
    bus.dispatch<ApplicationEvent>(ApplicationEvent::ACTIVATED);
    EXPECT_TRUE(isHeard());
    change(SoundChangeEvent::MUTE);
    // Coming back to the front must not lift the player's own mute.
    bus.dispatch<ApplicationEvent>(ApplicationEvent::DEACTIVATED);
    bus.dispatch<ApplicationEvent>(ApplicationEvent::ACTIVATED);
    EXPECT_FALSE(isHeard());
    change(SoundChangeEvent::UNMUTE);
    EXPECT_TRUE(isHeard());
    bus.dispatch<ApplicationEvent>(ApplicationEvent::GAME_RESTARTED);
    EXPECT_EQ(mixer->playing(), 0u);
}

TEST_F(SoundManagerTest, ThereIsOneBackgroundLoop) {
    play("S_1", {.key = "lobby", .loops = -1, .isBackground = true});
    // Takes the place of the first loop, so the count stays at one. As it is not interruptible, it
    // outlasts STOP_ALL_SOUND and ends with STOP_BG_LOOP.
    play("S_1", {.key = "room", .loops = -1, .interruptible = false, .isBackground = true});
    EXPECT_EQ(mixer->playing(), 1u);
    change(SoundChangeEvent::STOP_ALL_SOUND);
    EXPECT_EQ(mixer->playing(), 1u);
    change(SoundChangeEvent::STOP_BG_LOOP);
    EXPECT_EQ(mixer->playing(), 0u);
}

} // namespace
} // namespace zumo
