/*
 * Plays the whole game offscreen against a server running in the same process, from login to lobby
 * to a machine. Each test first tells the server how to answer a coming call, then moves the
 * program's time on and clicks at points on the stage. What the player sees is found by walking
 * the tree of visible sprites, so the tests depend on texts and picture ids rather than on screen
 * classes. Answers needed during login must be set with next() before enterLobby() is called.
 */
#include "runtime/core/Json.h"
#include "runtime/device/LocalDevice.h"
#include "server/GameServer.h"
#include "slots/app/Slots.h"
#include "slots/core/ScreenEvents.h"
#include "slots/hud/HUDView.h"
#include "slots/hud/WinCelebration.h"
#include "slots/lobby/LobbyView.h"
#include "slots/settings/LocalSettingsFile.h"
#include "slots/toolkit/DigitalNumberSprite.h"
#include "tests/Paths.h"

#include <gmock/gmock.h>

namespace zumo {
namespace {

namespace fs = std::filesystem;

/// The game as players have it: its own server, the packed art, every screen. The test clicks what it sees.
class PlayTest : public testing::Test {
protected:
    // The folder is emptied first, so no saved state from an earlier run is picked up. The server
    // is asked for port 0 and gets a free one, which is why its address can be written into the
    // deployment only after start().
    PlayTest() {
        fs::remove_all(folder);
        server.start();
        environment->deployment = Value::record({{"api_url", fmt::format("http://127.0.0.1:{}", server.port())}});
        program.setFrameRate(20);
    }
    ~PlayTest() override {
        // The game goes while the server and the program still exist, then the sweep clears what
        // it left, and the files are removed last.
        game = nullptr;
        Turn::sweep();
        fs::remove_all(folder);
    }

    /// From the start of the program to the lobby, as a guest.
    void enterLobby() {
        // The mixer is silent, and the settings file lies in the test's own documents folder.
        SharedParts parts{environment, make<GameFolders>(folders),
                          make<LocalSettingsFile>(folders.documents, *environment), make<Mixer>(Mixer::Output::silent),
                          make<LogsHandler>(make<HttpClient>())};
        auto features = SlotsContext::features();
        // Being static, the flag needs no capture and outlives this call, as the listener does. It
        // is reset here because an earlier test in the same process leaves it true.
        static bool canLogIn;
        canLogIn = false;
        features.push_back([](Context& context) {
            context.bus().addListener(PreloaderEvent::SHOW_LOGIN_BUTTONS, &context, [](Event&) { canLogIn = true; });
        });
        game = make<Slots>(program, parts, features);
        game->start();
        ASSERT_TRUE(program.advanceUntil([] { return canLogIn; }, 600));
        program.advance(2);
        program.click({640, 620});
        // The play picture alone is not enough: the lobby counts as reached once the loading text
        // is gone too.
        ASSERT_TRUE(program.advanceUntil([this] { return picture("btn_play") && !canRead("LOADING..."); }, 600));
        program.advance(1);
    }

    /// The first T that can be seen and that passes the test.
    template<class T>
    T* seen(const std::function<bool(const T&)>& test = {}) {
        return seenBelow<T>(program.stage(), test);
    }
    // Searches depth first, in the order of the children. An invisible sprite hides its whole
    // subtree from the search, and the starting sprite itself is not tested. The result is null
    // when nothing fits.
    template<class T>
    T* seenBelow(const Sprite& sprite, const std::function<bool(const T&)>& test) {
        for (auto& child : sprite.children()) {
            if (!child->visible()) continue;
            if (auto* found = dynamic_cast<T*>(child.get()); found && (!test || test(*found))) return found;
            if (auto* below = dynamic_cast<Sprite*>(child.get()))
                if (auto* found = seenBelow<T>(*below, test)) return found;
        }
        return nullptr;
    }
    Animation* picture(std::string_view id) {
        return seen<Animation>([id](const Animation& shown) { return shown.id() == id; });
    }
    bool canRead(std::string_view text) {
        return seen<TextField>([text](const TextField& field) { return field.text() == text; }) != nullptr;
    }
    void next(std::string_view wish) { server.next(parseJson(wish)); }

    // The process id keeps test processes that run side by side out of each other's files. The
    // folder is declared before the server and the device folders because their initializers use
    // it.
    fs::path folder = fs::path(testing::TempDir()) / fmt::format("zumo-play-{}", getpid());
    server::GameServer server{
        {.port = 0, .socketPort = 0, .data = folder / "server", .content = tests::pack, .test = true}};
    Program program{{.offscreen = true}};
    Turn turn;
    Folders folders = Folders::under(folder / "device", tests::pack / "application");
    Ref<ZumoGameEnvironment> environment = make<ZumoGameEnvironment>();
    Ref<LocalDevice> device = make<LocalDevice>(folders);
    Ref<Slots> game;
};

TEST_F(PlayTest, AGuestSeesWhatTheServerKnowsOfHim) {
    // The coins do not fit into 32 bits, and the level comes as a string, so both the number's
    // width and its conversion are tried.
    next(R"({"call": "User.get", "answer": {"userinfo": {"coins": 5123456789, "level": "4", "name": "Ada"}}})");
    enterLobby();
    EXPECT_TRUE(canRead("5,123,456,789"));
    EXPECT_TRUE(canRead("4"));
    EXPECT_EQ(game->context()->injector().get<User>()->vo().name, "Ada");
    // At level 4 a machine for level 6 still shows its lock, while one for level 3 must not.
    EXPECT_TRUE(canRead("UNLOCK AT LEVEL 6"));
    EXPECT_FALSE(canRead("UNLOCK AT LEVEL 3"));
}

TEST_F(PlayTest, TheTimedBonusIsCollectedOnceAndCountsUp) {
    next(R"({"call": "Bonus.getBonus", "answer": 1000})");
    enterLobby();
    EXPECT_TRUE(canRead("25,000"));
    // The point is kept because the picture is gone after collecting, and the last click must land
    // on the same spot.
    Point collect = picture("hud_collect_bonus")->boundsIn(program.stage()).center();
    program.click(collect);
    program.click(collect);
    ASSERT_TRUE(program.advanceUntil([this] { return !canRead("25,000"); }));
    // The amount has just left 25,000 and is still counting towards 25,000 + 1,000.
    EXPECT_FALSE(canRead("26,000"));
    program.advance(1.2);
    EXPECT_TRUE(canRead("26,000"));
    EXPECT_FALSE(picture("hud_collect_bonus"));
    program.click(collect);
    program.advance(2);
    // A bonus paid twice would show 27,000 here.
    EXPECT_TRUE(canRead("26,000"));
}

TEST_F(PlayTest, TheMachinesFollowTheFingerAndStopAtTheirEnds) {
    enterLobby();
    auto row = seen<LobbyView>()->roomsContainer;
    // Moves the finger in eight steps of by / 8, 0.05 seconds apart, and lets it lie still for the
    // rest. It returns where the row stood while still held; the second after the release gives
    // the row time to settle, so row->x() read afterwards is its resting place.
    auto drag = [&](double by, double rest = 0) {
        Point at{640, 400};
        program.press(at);
        for (int i = 0; i < 8; ++i) {
            at.x += by / 8;
            program.move(at);
            program.advance(0.05);
        }
        program.advance(rest);
        double held = row->x();
        program.release(at);
        program.advance(1);
        return held;
    };
    // One and a half times as far as the finger went, less what it takes to count as a drag.
    EXPECT_NEAR(drag(-40, 0.2), -60, 16);
    // While held, the row can be pulled far beyond its end at about -64, to which it returns when
    // let go.
    EXPECT_LT(drag(-500), -500);
    const double last = row->x();
    EXPECT_NEAR(last, -64, 1);
    drag(-500);
    // A second pull past the end must settle on exactly the same place, without drifting.
    EXPECT_EQ(row->x(), last);
    EXPECT_GT(drag(500), 300);
    EXPECT_EQ(row->x(), 0);

    // A locked machine shrinks under the finger, and that is all.
    auto* locked = seen<LobbyRoomView>([](const LobbyRoomView& tile) { return tile.locked; });
    program.click(*locked);
    program.advance(0.15);
    // After 0.15 seconds the tile is in the middle of its animation; a second later the scale is
    // exactly 1 again.
    EXPECT_LT(locked->scale(), 1);
    program.advance(1);
    EXPECT_EQ(locked->scale(), 1);
    EXPECT_TRUE(seen<LobbyView>());
}

TEST_F(PlayTest, ABigWinIsCelebratedAndThenThePlayerGoesOn) {
    enterLobby();
    program.click(*picture("btn_play"));
    const Point spin{1200, 735};
    // Takes the sprite under the point and climbs its parents to the nearest button. Where there
    // is none, as when something else covers the spot, the answer is false.
    auto canSpin = [&] {
        for (auto* at = program.stage().hitTest(spin); at; at = at->parent())
            if (auto* button = dynamic_cast<Button*>(at)) return button->enabled();
        return false;
    };
    ASSERT_TRUE(program.advanceUntil(canSpin, 600));
    for (auto [size, kind] : {std::pair{"isBigWin", PlayAnimEvent::BIG_WIN}, {"isMegaWin", PlayAnimEvent::MEGA_WIN}}) {
        // Doubled braces are fmt's way to write single ones. The tested flag appears twice, first
        // false and then true, and the later one has to count.
        next(fmt::format(R"({{"call": "Game.machineSpin", "stops": [0, 0, 0, 0, 0],
                              "answer": {{"isBigWin": false, "isMegaWin": false, "{}": true, "totalWin": 4321}}}})",
                         size));
        program.advance(1);
        program.click(spin);
        ASSERT_TRUE(program.advanceUntil([this] { return seen<WinCelebration>() != nullptr; }, 60));
        EXPECT_EQ(seen<WinCelebration>()->trigger(), kind);
        EXPECT_FALSE(canSpin());
        program.advance(3);
        // The celebration is looked up anew on each call and used without a null check, so this
        // may be called only while one is showing.
        auto counter = [this] { return seenBelow<DigitalNumberSprite>(*seen<WinCelebration>(), {})->value(); };
        // Three seconds in, the number is still climbing; at five it has reached the full win, and
        // at seven the celebration has closed itself.
        EXPECT_GT(counter(), 1000);
        EXPECT_LT(counter(), 4000);
        program.advance(2);
        EXPECT_EQ(counter(), 4321);
        program.advance(2);
        EXPECT_FALSE(seen<WinCelebration>());
        // The next round clicks the same button, so it has to be enabled again first.
        EXPECT_TRUE(program.advanceUntil(canSpin, 60));
    }
}

} // namespace
} // namespace zumo
