/*
 * Starts, pauses and restarts the game shell around one small made-up screen instead of the real
 * features. The screen is put on the stage when the game starts; its mediator takes the splash
 * away and keeps a tween, a timer and a looping rig running, so that anything surviving a restart
 * shows up as extra ticks or memory. The Screen actor counts back keys, passes restarts on to the
 * stage and answers asset loads itself, so no server is needed. The tests drive time by hand
 * through the program.
 */
#include "slots/app/Slots.h"
#include "runtime/core/Json.h"
#include "runtime/device/LocalDevice.h"
#include "runtime/motion/Tween.h"
#include "slots/core/Assets.h"
#include "slots/core/SlotsActor.h"
#include "tests/Memory.h"
#include "tests/slots/MemorySettings.h"

#include <gtest/gtest.h>

#include <fmt/ranges.h>

#include <filesystem>

namespace zumo {
namespace {

/// A game of one screen: something turns, something ticks, a rig plays for ever.
struct ScreenView final : VistrelSprite {
    // The rectangle must be the first child, since the mediator turns children()[0].
    void postConstruct() override { add<Quad>(300, 200, 0x3355AA); }
};
struct ScreenMediator final : SlotsMediator<ScreenView> {
    void onRegister() override {
        // Without this the splash would stay on the stage beside the screen, and the tests count
        // one child.
        dispatch<ApplicationEvent>(ApplicationEvent::REMOVE_SPLASH_SCREEN);
        auto& screen = view();
        animate(*clock, this, screen.children()[0], 1).rotation(6).repeat(Motion::forever);
        // One event each 0.05 seconds makes about 20 ticks a second, which the restart test relies
        // on.
        clock->every(0.05, this, [this] { dispatch<GameLoopEvent>(GameLoopEvent::TIMER); });
        auto atlas = make<TextureAtlas>(Texture::filled(0xFFFFFF, 8, 8));
        atlas->addPart("a", {0, 0, 8, 8});
        auto rig = SpriterMCFactory::createSpriterMC("glow", "glow.json", {atlas});
        rig->setLoop(true);
        rig->play();
        screen.addChild(rig);
        registerToTimer();
    }
    void timerListener(GameLoopEvent&) override { ++ticks; }
    // Static, so the tests can read it without finding the mediator. It runs on across restarts
    // and tests, so only differences mean something.
    static int ticks;
    Inject<Clock> clock;
};
int ScreenMediator::ticks = 0;

struct Screen final : SlotsActor {
    void postConstruct() override {
        listen(ApplicationEvent::GAME_STARTED, &Screen::onStart);
        listen(ApplicationEvent::GAME_RESTARTED, &Screen::onRestart);
        listen(ApplicationEvent::BACK_KEY_CLICK, &Screen::onBack);
        listen(LoadAssetEvent::LOAD, &Screen::onLoad);
    }
    void onStart() { stage->add<ScreenView>(); }
    void onBack() { ++backs; }
    // The request arrives on the context's bus and is sent on from the stage, with the data meant
    // for the next context.
    void onRestart(GameEvent& event) { stage->dispatch<RestartEvent>(ApplicationEvent::GAME_RESTARTED, event.data()); }
    void onLoad(LoadAssetEvent& load) {
        // Whatever is asked for, the answer is the same rig: one picture that moves from x 1 to x
        // 90 in 500 milliseconds.
        AssetContent content;
        content.data = parseJson(R"({"folder": [{"file": [{"name": "a.png"}]}], "entity": [{"animation": [{
            "name": "a", "length": 500, "timeline": [{"id": 0, "key": [{"id": 0, "object": {"x": 1}},
                                                                     {"id": 1, "time": 500, "object": {"x": 90}}]}],
            "mainline": {"key": [{"id": 0, "object_ref": [{"id": 0, "timeline": 0, "key": 0}]}]}}]}]})");
        load.success(content);
    }
    int backs = 0;
    Inject<VistrelSprite> stage{"vistrelStage"};
};
void installScreen(Context& context) {
    context.injector().mapSingleton<Screen>();
    context.mediators().map<ScreenView, ScreenMediator>();
    // Mapping alone creates nothing. Fetching the actor here builds it, so that it listens before
    // GAME_STARTED is sent.
    context.injector().get<Screen>();
}

class SlotsTest : public testing::Test {
protected:
    SlotsTest() {
        // The splash has to be on disk before a test calls start(). An unpainted picture is
        // enough, as only its size is checked; it is written as PNG data under a .jpg name.
        std::filesystem::create_directories(data / "app/builtin");
        Bitmap picture(16, 10);
        picture.paint([](cairo_t*) {});
        writePng(picture, (data / "app/builtin/splash.jpg").string());
    }
    ~SlotsTest() override { std::filesystem::remove_all(data); }

    std::filesystem::path data = std::filesystem::temp_directory_path() / fmt::format("zumo-slots-{}", getpid());
    // The argument is expected to turn up as the environment's appFeedURL.
    Program program{{.offscreen = true, .arguments = {"offer.php?x=1"}}};
    Turn turn;
    Folders folders = Folders::under(data / "data", data / "app");
    Ref<LocalDevice> device = make<LocalDevice>(folders);
    SharedParts parts{make<ZumoGameEnvironment>(), make<GameFolders>(folders), make<MemorySettings>(),
                      make<Mixer>(Mixer::Output::silent), make<LogsHandler>(make<HttpClient>())};
    Ref<Slots> slots = make<Slots>(program, parts, std::vector<SlotsContext::Install>{installScreen});
};

TEST_F(SlotsTest, ComesUpBehindItsSplash) {
    slots->start();
    program.advance(0.5);
    // Half a second in there is only the splash, stretched from 16 to 1280 wide; the context
    // exists by 1.1 seconds.
    EXPECT_FALSE(slots->context());
    ASSERT_EQ(program.stage().children().size(), 1u);
    EXPECT_EQ(program.stage().children()[0]->width(), 1280);
    program.advance(0.6);
    ASSERT_TRUE(slots->context());
    EXPECT_EQ(program.stage().children().size(), 1u) << "the first screen has taken the picture away";
    EXPECT_EQ(program.frameRate(), 40);
    EXPECT_EQ(parts.environment->appFeedURL, "offer.php?x=1");
}

TEST_F(SlotsTest, LosesNoKeyWhenTheWindowGoes) {
    slots->start();
    program.advance(1.1);
    auto screen = slots->context()->injector().get<Screen>();
    program.key(KeyEvent::BACK);
    // This key goes down without coming up, so the back key that follows must not count.
    program.dispatch<KeyEvent>(Program::KEY_DOWN, 'a');
    program.key(KeyEvent::BACK);
    EXPECT_EQ(screen->backs, 1) << "another key is held";
    // A key released while the window is away sends nothing here, so leaving has to forget the
    // held 'a'. Otherwise the back key after the return would still be ignored.
    program.activate(false);
    int ticks = ScreenMediator::ticks;
    program.advance(1);
    EXPECT_EQ(ScreenMediator::ticks, ticks) << "time stands still in the background";
    program.activate(true);
    program.key(KeyEvent::BACK);
    EXPECT_EQ(screen->backs, 2);
}

TEST_F(SlotsTest, RestartsWithoutLeavingAnythingBehind) {
    slots->start();
    program.advance(1.1);
    std::vector<std::size_t> sizes;
    for (int i = 0; i < 10; ++i) {
        // The weak reference does not keep the context alive, so it shows after the sweep whether
        // something else still does.
        Weak<Context> old(slots->context());
        slots->context()->bus().dispatch<RestartEvent>(ApplicationEvent::GAME_RESTARTED, RestartEvent::noInternet());
        program.advance(1);
        Turn::sweep();
        EXPECT_FALSE(old);
        ASSERT_TRUE(slots->context());
        EXPECT_TRUE(truthy(slots->context()->injector().named("appRestartData")["no_internet"]));
        EXPECT_EQ(program.stage().children().size(), 1u);
        int ticks = ScreenMediator::ticks;
        program.advance(1);
        // A screen left over from before would double this to about 40.
        EXPECT_NEAR(ScreenMediator::ticks - ticks, 20, 1) << "only one screen ticks";
        Turn::sweep();
        sizes.push_back(tests::allocated());
    }
    // The tenth round is compared with the third, as the first ones may still fill caches. Over
    // seven restarts, 4096 bytes of growth are allowed.
    EXPECT_LT(sizes[9], sizes[2] + 4096) << fmt::format("{}", fmt::join(sizes, " "));
}

} // namespace
} // namespace zumo
