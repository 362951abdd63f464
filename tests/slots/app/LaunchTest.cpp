/*
 * Starts the game again and again against a server in the same process and checks what the player
 * meets on the way to the lobby. Listeners in the game's context turn its events into words in
 * news; a test waits for a word with until(), compares what came before it, and then dispatches
 * the event that a button would send. launch() replaces the game but keeps the device's folders
 * and the server, so accounts and remembered logins carry over from one launch to the next. The
 * server gets a new port when it starts again, so its address has to be set anew each time.
 */
#include "runtime/core/Json.h"
#include "runtime/device/LocalDevice.h"
#include "runtime/device/SocialNetwork.h"
#include "runtime/device/SocialToken.h"
#include "server/GameServer.h"
#include "slots/app/Slots.h"
#include "slots/core/Plaque.h"
#include "slots/core/RemoteCall.h"
#include "slots/core/ScreenEvents.h"
#include "slots/player/User.h"
#include "slots/server/SmartFoxConnector.h"
#include "slots/settings/ConfigManager.h"
#include "slots/settings/LocalSettingsFile.h"
#include "slots/settings/OptionsEvent.h"
#include "slots/shell/GameUI.h"
#include "tests/server/SmallMachine.h"

#include <gmock/gmock.h>

#include <fstream>

namespace zumo {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::Not;
namespace fs = std::filesystem;

// Builds nothing, since the pack written by the fixture holds no art for a lobby.
struct EmptyLobby final : LobbyScreen {
    void init() override {}
};

/// The whole game but its screens, on a device of its own, with the real server. The test presses what they would show.
class LaunchTest : public testing::Test {
protected:
    LaunchTest() {
        fs::remove_all(folder);
        // About the least that the game can start from: a version, messages, settings without
        // rooms or assets, and one machine. The server object exists already, but it is started
        // only after these files are written.
        write("gameserver/startup.json", R"({"config_version": "7", "message_url": "config/messages.json",
                                             "gamesettings_url": {"androidp1": "config/game_settings.json"}})");
        write("content/config/messages.json", R"({"M_1": "Welcome"})");
        write("content/config/game_settings.json", R"({"rooms": {}, "assets": {}, "sounds": [],
            "assets_pre_load": {"device_params": {}, "spritesheet": {}, "animations": {}}})");
        auto machine = server::smallMachine();
        machine.set("id", "1");
        write("gameserver/machines/1.json", toJson(machine));
        server.start();
        // Port 0 lets the system choose a free one, so the address is known only after start().
        environment->deployment = Value::record({{"api_url", fmt::format("http://127.0.0.1:{}", server.port())}});
        device->behaviour.facts["getDeviceName"] = "test";
        // The same key as the server's, so that it believes the sessions which this device signs.
        device->behaviour.socialKey = "network";
        device->onActive = [this](bool active) { program.activate(active); };
    }
    ~LaunchTest() override {
        // The game goes before the folder is removed, while the server and the program it uses
        // still exist.
        game = nullptr;
        Turn::sweep();
        fs::remove_all(folder);
    }
    void write(const std::string& name, std::string_view text) const {
        auto path = folder / "pack" / name;
        fs::create_directories(path.parent_path());
        std::ofstream(path) << text;
    }

    /// As if the device had been switched off.
    void end() {
        // Files, network session and server are left alone, which is what the next launch() finds.
        game = nullptr;
        Turn::sweep();
    }
    void launch() {
        end();
        // The settings are read anew from the same documents folder, so a launch remembers what
        // was written there and nothing that was only in memory.
        SharedParts parts{environment, make<GameFolders>(folders),
                          make<LocalSettingsFile>(folders.documents, *environment), make<Mixer>(Mixer::Output::silent),
                          make<LogsHandler>(make<HttpClient>())};
        auto features = SlotsContext::features();
        features.push_back([](Context& context) { context.injector().mapClass<LobbyScreen, EmptyLobby>(); });
        features.push_back(listenTo);
        // Has to be set before the game starts, because the listeners report to the test through
        // it.
        current = this;
        game = make<Slots>(program, parts, features);
        game->start();
    }
    // A static function that knows only the context it is given, hence the way through current.
    static void listenTo(Context& context) {
        auto hear = [&](EventType type, std::string_view word) {
            context.bus().addListener(type, &context, [word](Event& event) { current->heard(word, event); });
        };
        hear(PreloaderEvent::SHOW_LOADING_ANIMATION, "spinner");
        hear(PreloaderEvent::SHOW_LOADING_BAR, "bar");
        hear(PreloaderEvent::SHOW_LOGIN_BUTTONS, "buttons");
        hear(PreloaderEvent::SHOW_MESSAGE_BOX, "box");
        hear(PreloaderEvent::SHOW_MERGE_PROMPT, "merge?");
        hear(PreloaderEvent::LOADED, "preloader");
        hear(GameUIEvent::SHOW_LOBBY, "lobby");
        hear(PlaqueEvent::SHOW, "dialog");
    }
    void heard(std::string_view word, Event& event) {
        news.emplace_back(word);
        if (auto* box = dynamic_cast<GameEvent*>(&event); word == "box") message = box->data();
        // Keeps the way to answer, so that a test can call merge(true) or merge(false) once it has
        // heard "merge?".
        if (auto* question = dynamic_cast<MergePromptEvent*>(&event)) merge = question->answered;
    }

    /// The same player begins on another one.
    void takePhone(const char* name) {
        // Three things could lead back to the former player: the device's id, the saved state and
        // the network session. All are changed with no game running; the accounts on the server
        // stay.
        end();
        device->behaviour.facts["getOpenUDID"] = name;
        folders.documents.remove(environment->appStateJsonFileName);
        FBConnect::getFBConnect()->fbLogout();
    }
    /// Tells who he is.
    std::string enterAsGuest() {
        launch();
        until("buttons");
        press(PreloaderEvent::GUEST_LOGIN);
        until("lobby");
        return player()->id();
    }

    /// Lets time pass until this is heard, and tells what was heard before it.
    std::vector<std::string> until(std::string_view word) {
        // The limit is 20 seconds of real time, while each round passes 0.05 seconds in the game.
        // A word that is already in news ends the wait without a turn. When time runs out the
        // failure is noted and the test goes on.
        auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        while (std::ranges::find(news, word) == news.end()) {
            if (std::chrono::steady_clock::now() > end) {
                ADD_FAILURE() << "never came to \"" << word << "\"";
                break;
            }
            program.loop().wait(0.005);
            program.loop().turn(0.05);
        }
        // Holds the word itself too and whatever came in the same turn after it, such as a
        // "dialog" behind "lobby". News is left empty, so the next call hears only what is new.
        return std::exchange(news, {});
    }
    void press(EventType type) { game->context()->bus().dispatch<PreloaderEvent>(type); }
    void pressBoxButton() { game->context()->bus().dispatch<RestartEvent>(ApplicationEvent::GAME_RESTARTED); }
    void next(std::string_view wish) { server.next(parseJson(wish)); }
    Ref<User> player() const { return game->context()->injector().get<User>(); }

    static inline LaunchTest* current = nullptr;
    // Declared first because the server and the folders below are built from it. The process id
    // keeps tests that run side by side apart.
    fs::path folder = fs::path(testing::TempDir()) / fmt::format("zumo-launch-{}", getpid());
    server::GameServer server{{.port = 0,
                               .socketPort = 0,
                               .data = folder / "server",
                               .content = folder / "pack",
                               .log = folder / "log",
                               .socialKey = "network",
                               .test = true}};
    Program program{{.offscreen = true}};
    Turn turn;
    Folders folders = Folders::under(folder / "device", folder / "application");
    Ref<ZumoGameEnvironment> environment = make<ZumoGameEnvironment>();
    Ref<LocalDevice> device = make<LocalDevice>(folders);
    Ref<Slots> game;
    std::vector<std::string> news;
    Value message;
    Callback<bool> merge;
};

TEST_F(LaunchTest, AGuestComesToTheLobbyAndBackToHisAccount) {
    launch();
    // A device without an account is asked, and so is a guest who comes back: the second launch
    // shows the buttons too, but the login leads to the same id.
    EXPECT_THAT(until("buttons"), ElementsAre("preloader", "spinner", "buttons"));
    press(PreloaderEvent::GUEST_LOGIN);
    EXPECT_THAT(until("lobby"), ElementsAre("lobby"));
    auto id = player()->id();
    EXPECT_FALSE(id.empty());
    EXPECT_EQ(player()->coins(), 25000);
    EXPECT_EQ(player()->level(), 1);
    EXPECT_TRUE(player()->newUser);

    launch();
    until("buttons");
    press(PreloaderEvent::GUEST_LOGIN);
    until("lobby");
    EXPECT_EQ(player()->id(), id);
    EXPECT_FALSE(player()->newUser);
}

TEST_F(LaunchTest, ASocialPlayerComesToTheLobbyAndNextTimeWithoutAsking) {
    launch();
    until("buttons");
    press(PreloaderEvent::FACEBOOK_LOGIN);
    EXPECT_THAT(until("lobby"), ElementsAre("spinner", "bar", "lobby", "dialog"));
    auto id = player()->id();
    EXPECT_TRUE(player()->newUser);
    // The name must be the one in the token that the device signed with "network".
    EXPECT_EQ(player()->vo().name, SocialToken::verified(FBConnect::getFBConnect()->accessToken(), "network")->name);
    // 5000 more than the 25000 of a guest.
    EXPECT_EQ(player()->coins(), 30000);

    // Also when only the device remembers.
    for (bool gameRemembers : {true, false}) {
        // In the second round the saved state is gone and the network session on the device has to
        // do. Neither round shows the buttons or the welcome dialog.
        end();
        if (!gameRemembers) folders.documents.remove(environment->appStateJsonFileName);
        launch();
        EXPECT_THAT(until("lobby"), ElementsAre("preloader", "spinner", "bar", "lobby"));
        EXPECT_EQ(player()->id(), id);
        EXPECT_FALSE(player()->newUser);
    }
}

TEST_F(LaunchTest, AFriendsLinkPaysThePlayerOnce) {
    environment->appFeedURL = "http://127.0.0.1/page.html?feed=friend";
    // The first launch waits for the dialog that comes with the gift, the second only for the
    // lobby, though the link is still set.
    for (auto* last : {"dialog", "lobby"}) {
        launch();
        until("buttons");
        press(PreloaderEvent::GUEST_LOGIN);
        until(last);
    }
    // 25000 + 2000, and not 29000 after the second launch.
    EXPECT_EQ(player()->coins(), 27000);
    // Leaves a late dialog a second to show up.
    program.advance(1);
    EXPECT_THAT(news, Not(Contains("dialog")));
}

TEST_F(LaunchTest, WhoLeavesHisAccountChoosesAgain) {
    launch();
    until("buttons");
    press(PreloaderEvent::FACEBOOK_LOGIN);
    until("lobby");
    auto id = player()->id();
    auto switchAccounts = [this](Value data) {
        game->context()->bus().dispatch<OptionsEvent>(OptionsEvent::SWITCH, std::move(data));
    };
    // Without data the switch leads back to the buttons, and the guest login then gives another
    // account than the social one.
    switchAccounts({});
    until("buttons");
    press(PreloaderEvent::GUEST_LOGIN);
    until("lobby");
    EXPECT_NE(player()->id(), id);

    // The lobby's button leads to the network without another question.
    switchAccounts(Value::record({{"fbAutoConnect", true}}));
    EXPECT_THAT(until("merge?"), Not(Contains("buttons")));
    // Declining leaves the guest behind and opens the social account from before.
    merge(false);
    until("lobby");
    EXPECT_EQ(player()->id(), id);
}

TEST_F(LaunchTest, AGuestWhoConnectsDecidesOnceWhetherHisAccountComesAlong) {
    for (bool accepts : {false, true}) {
        takePhone(accepts ? "second phone" : "first phone");
        auto guest = enterAsGuest();
        // The guest now has 1000 more than the 25000 he was given, which tells his winnings from
        // his welcome coins.
        server.next(Value::record({{"players", Value::record({{"id", guest}, {"coins", 26000}})}}));

        launch();
        until("buttons");
        press(PreloaderEvent::FACEBOOK_LOGIN);
        EXPECT_THAT(until("merge?"), ElementsAre("spinner", "bar", "merge?"));
        merge(accepts);
        until("lobby");
        auto id = player()->id();
        EXPECT_NE(id, guest) << "he has had a social account since he declined";
        // The account from the first round has 30000. The second guest adds 26000 - 25000 = 1000
        // to it, which makes 31000; his welcome coins do not count twice.
        EXPECT_EQ(player()->coins(), accepts ? 31000 : 30000) << "he brings what he won, and no welcome coins";
        launch();
        // The question is not put again, whichever way it was answered.
        EXPECT_THAT(until("lobby"), ElementsAre("preloader", "spinner", "bar", "lobby"));
        EXPECT_EQ(player()->id(), id);

        FBConnect::getFBConnect()->fbLogout();
        launch();
        until("buttons");
        press(PreloaderEvent::GUEST_LOGIN);
        until("lobby");
        // Signed out of the network, a phone whose guest declined still leads to that guest, and
        // one whose guest accepted leads to the social account.
        EXPECT_EQ(player()->id(), accepts ? id : guest);
    }
}

TEST_F(LaunchTest, AGuestWhoWaitsForHisAccountCanChangeHisMind) {
    const auto connect = [this](bool accepts) {
        // Takes the way of the lobby's button, so the question comes without the login buttons. It
        // is put again at each call, also to a guest who has accepted before.
        game->context()->bus().dispatch<OptionsEvent>(OptionsEvent::SWITCH, Value::record({{"fbAutoConnect", true}}));
        until("merge?");
        merge(accepts);
        until("lobby");
        return player()->id();
    };
    std::string account;
    for (auto phone : {"first", "second"}) { // that becomes the account, and this goes into it at once
        takePhone(phone);
        enterAsGuest();
        account = connect(true);
    }
    // The account is taken by now, so the third and fourth guests have to wait for theirs to go
    // into it. One leaves it at that, the other takes his yes back in time.
    for (bool declines : {false, true}) {
        takePhone(declines ? "fourth" : "third");
        const auto guest = enterAsGuest();
        connect(true);
        launch(); // by itself, which is no answer
        until("lobby");
        if (declines) connect(false);
        // 604800 seconds are seven days, after which the waiting is over.
        next(R"({"advance": 604800})");
        launch();
        until("lobby");
        EXPECT_EQ(player()->id(), account);
        FBConnect::getFBConnect()->fbLogout();
        // Only the guest who changed his mind still has an account of his own on this phone.
        EXPECT_EQ(enterAsGuest(), declines ? guest : account);
    }
}

TEST_F(LaunchTest, WhoeverDoesNotSignInChoosesAgain) {
    launch();
    until("buttons");
    for (auto reply : {LocalDevice::Reply::cancel, LocalDevice::Reply::fail}) {
        device->behaviour.signIn = reply;
        press(PreloaderEvent::FACEBOOK_LOGIN);
        EXPECT_THAT(until("buttons"), ElementsAre("spinner", "buttons"));
        // Twenty turns of 0.05 make one second in the game, enough to hear a restart that should
        // not happen.
        for (int i = 0; i < 20; ++i) program.loop().wait(0.005), program.loop().turn(0.05);
        EXPECT_THAT(news, ElementsAre()) << "coming back is no fresh start";
    }

    // A session that the server does not believe in.
    device->behaviour.signIn = LocalDevice::Reply::yes;
    // The device now signs with a key that is not the server's, so signing in works and the login
    // after it is refused.
    device->behaviour.socialKey = "another network";
    press(PreloaderEvent::FACEBOOK_LOGIN);
    EXPECT_THAT(until("box"), ElementsAre("spinner", "bar", "box"));
    pressBoxButton();
    EXPECT_THAT(until("buttons"), ElementsAre("preloader", "spinner", "buttons"));
    // The guest login does not need the network's key, which is still the wrong one here.
    press(PreloaderEvent::GUEST_LOGIN);
    until("lobby");
}

TEST_F(LaunchTest, ServersMayKeepTheGameClosed) {
    next(R"({"startup": {"app_maintenance": 1, "app_build_min_supported": "23"}})");
    launch();
    // Both reasons to stay closed hold, and maintenance is told first.
    EXPECT_THAT(until("box"), ElementsAre("preloader", "box"));
    EXPECT_EQ(text(message["body_text"]), "App is down due to maintenance.\nPlease try again after some time.");
    EXPECT_EQ(text(message["button_text"]), "Retry");

    // Changes this one entry; the 23 from before still stands, so the next box asks for an update.
    next(R"({"startup": {"app_maintenance": "0"}})");
    pressBoxButton();
    until("box");
    EXPECT_TRUE(truthy(message["app_update"]));
    // The game counts as build 22: it is too old for 23 and good enough here.
    next(R"({"startup": {"app_build_min_supported": "22"}})");
    pressBoxButton();
    until("buttons");
}

TEST_F(LaunchTest, ComesUpWithOneClickWhenTheServersAreBack) {
    server.stop();
    launch();
    // The preloader comes twice, so the game has begun once more by itself before it shows the
    // box.
    EXPECT_THAT(until("box"), ElementsAre("preloader", "preloader", "box"));
    EXPECT_TRUE(truthy(message["no_internet"]));
    server.start();
    // The running game shares this environment, so the button already leads to the new port.
    environment->deployment.set("api_url", fmt::format("http://127.0.0.1:{}", server.port()));
    pressBoxButton();
    until("buttons");
}

TEST_F(LaunchTest, TheBackupServerStandsIn) {
    // Here server is the address and hides the fixture's member of that name.
    auto server = environment->deployment["api_url"];
    environment->deployment = Value::record({{"api_url", "http://127.0.0.1:1"}, {"api_url_backup", server}});
    launch();
    // The same words as with the first server, so the player notices nothing of the change.
    EXPECT_THAT(until("buttons"), ElementsAre("preloader", "spinner", "buttons"));
}

TEST_F(LaunchTest, ThePlayerIsPresentWhereHePlays) {
    // Spoils one call only: the first join fails on it and the second gets its answer.
    next(R"({"call": "Room.getConfigForRoom", "err": 1})");
    launch();
    until("buttons");
    press(PreloaderEvent::GUEST_LOGIN);
    until("lobby");
    auto socket = game->context()->injector().get<SmartFoxConnector>();
    // The callbacks write into news, so until() can wait for them as for the game's events.
    auto note = [&](const char* word) { return Callback<>(socket.get(), [this, word] { news.emplace_back(word); }); };
    // Nobody knows the socket server's address yet, and the first who asks for it is refused.
    socket->joinSFSRoom("6", -1, note("in 6"), note("not in 6"));
    EXPECT_THAT(until("not in 6"), ElementsAre("not in 6"));
    socket->joinSFSRoom("7", -1, note("in 7"), note("not in 7"));
    EXPECT_THAT(until("in 7"), ElementsAre("in 7"));
    auto first = player()->sfsRoomId;
    // The second request comes before the first is answered. Both are carried out, in this order,
    // and the player ends in the last room.
    socket->joinSFSRoom("8", -1, note("in 8"), note("not in 8"));
    socket->joinSFSRoom("9", -1, note("in 9"), note("not in 9"));
    EXPECT_THAT(until("in 9"), ElementsAre("in 8", "in 9"));
    EXPECT_NE(player()->sfsRoomId, first);
}

TEST_F(LaunchTest, TheSocketServerIsNotMissed) {
    // Both the address and its backup point to a port where no socket server of this test listens.
    next(
        R"({"call": "Room.getConfigForRoom", "answer": {"sfs_config": {"port": 1}, "sfs_config_backup": {"port": 1}}})");
    launch();
    until("buttons");
    press(PreloaderEvent::GUEST_LOGIN);
    until("lobby");
    // A hundred seconds in the game, in which no box and no dialog may come up.
    for (int i = 0; i < 100; ++i) program.loop().wait(0.005), program.loop().turn(1);
    EXPECT_THAT(news, ElementsAre());
}

TEST_F(LaunchTest, TheGameSaysThatTheServersAreGoneAndThatThePlayerWasAwayTooLong) {
    launch();
    until("buttons");
    press(PreloaderEvent::GUEST_LOGIN);
    until("lobby");
    auto& bus = game->context()->bus();
    bus.dispatch<NativeInterruptsEvent>(NativeInterruptsEvent::DEACTIVATE);
    // One second short of five minutes: coming back changes nothing. The 301 further down are one
    // too many and start the game from the beginning.
    program.loop().turn(299);
    bus.dispatch<NativeInterruptsEvent>(NativeInterruptsEvent::ACTIVATE);
    program.loop().turn(0.05);
    EXPECT_THAT(news, ElementsAre());

    server.stop();
    // No button is pressed; the game finds out by itself that nobody answers.
    EXPECT_THAT(until("dialog"), ElementsAre("dialog"));
    server.start();
    // The fresh start below needs the new port, or it would end in the box for a missing
    // connection.
    environment->deployment.set("api_url", fmt::format("http://127.0.0.1:{}", server.port()));
    bus.dispatch<NativeInterruptsEvent>(NativeInterruptsEvent::DEACTIVATE);
    program.loop().turn(301);
    game->context()->bus().dispatch<NativeInterruptsEvent>(NativeInterruptsEvent::ACTIVATE);
    EXPECT_THAT(until("buttons"), ElementsAre("preloader", "spinner", "buttons"));
}

TEST_F(LaunchTest, AFailedStartSaysSoAndStartsAgain) {
    for (auto wish : {R"({"call": "User.login", "err": 1})", R"({"call": "User.get", "err": 1})",
                      R"({"call": "User.login", "error": {"code": 500, "message": "Closed."}})"}) {
        // Each wish spoils one call, so the login after the restart succeeds and the next round
        // begins with a working server.
        next(wish);
        launch();
        until("buttons");
        press(PreloaderEvent::GUEST_LOGIN);
        EXPECT_THAT(until("box"), ElementsAre("box")) << wish;
        pressBoxButton();
        until("buttons");
        press(PreloaderEvent::GUEST_LOGIN);
        until("lobby");
    }
}

TEST_F(LaunchTest, BrokenSettingsAreNotObeyed) {
    launch();
    until("buttons");
    press(PreloaderEvent::GUEST_LOGIN);
    until("lobby");
    auto id = player()->id();

    // The new settings cannot be read, and neither can what this device remembers.
    end();
    // The new settings break off in the middle, and the version 8 tells the game that its settings
    // of version 7 are out of date.
    server.stop();
    write("content/config/game_settings.json", R"({"rooms": {"1": )");
    server.start();
    next(R"({"startup": {"config_version": "8"}})");
    // Written after end(), so that no running game can put its own state over it.
    folders.documents.write(environment->appStateJsonFileName, "{{{");
    launch();
    until("buttons");
    press(PreloaderEvent::GUEST_LOGIN);
    // No box comes up on the way, and the guest is still known although the saved state cannot be
    // read.
    EXPECT_THAT(until("lobby"), ElementsAre("lobby"));
    EXPECT_EQ(player()->id(), id);
}

} // namespace
} // namespace zumo
