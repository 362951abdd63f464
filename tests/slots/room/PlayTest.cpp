/*
 * Plays the whole game against a test server, from login through the machines and back to the
 * lobby, and compares the screen and the player's coins with what the server holds. next() lays
 * out an answer of the server and so comes before the call it is meant for. Presses and bus events
 * act for the player, until() and wait() let the program run, and ask("User.get") fetches the
 * truth. The fixture logs in and counts clicks, standing reels and spin requests, which some tests
 * set back to 0 between their steps.
 */
#include "slots/core/Formats.h"
#include "slots/core/RoomEvents.h"
#include "slots/core/SoundEvents.h"
#include "slots/hud/HUDView.h"
#include "slots/reels/ReelView.h"
#include "slots/room/LeaveRoom.h"
#include "slots/room/MachineSide.h"
#include "slots/room/RoomModel.h"
#include "slots/room/RoomMusic.h"
#include "slots/room/SpinEvents.h"
#include "slots/server/SmartFoxConnector.h"
#include "slots/spin/SpinActions.h"
#include "spriter/SpriterMCFactory.h"
#include "tests/Memory.h"
#include "tests/Paths.h"
#include "tests/slots/PlayedGame.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

/// A player at the machines.
class PlayTest : public testing::Test, protected PlayedGame {
protected:
    PlayTest() : PlayedGame(tests::pack) {
        logIn();
        program.setFrameRate(20); // enough to play, and less to wait for
        count(SpinEvent::CLICK, clicks);
        count(SlotMachineEvent::SPIN_ANIMATION_COMPLETE, stands);
        // Adds one for a spin request and nothing for other calls, the comparison being worth 1 or
        // 0.
        bus().addListener(ApplicationEvent::MAKE_AMF_CALL, game.get(), [this](Event& event) {
            requests += dynamic_cast<AMFCallEvent&>(event).call->api == "Game.machineSpin";
        });
    }

    /// The symbols that stand at stop positions of machine 101, in the same order.
    std::vector<std::string> standingAt(const Value& stops) const {
        std::vector<std::string> ids;
        // Takes one stop per strip and three symbols from there on, wrapping at the end: stop 9 of
        // a strip of ten gives places 9, 0 and 1.
        for (std::size_t reel = 0; auto& strip : strips.items()) {
            auto stop = static_cast<std::size_t>(whole(stops[reel++]));
            for (std::size_t row = 0; row < 3; ++row) ids.push_back(text(strip[(stop + row) % strip.size()]));
        }
        return ids;
    }

    // Read from the same pack the game is started with, so the expected symbols follow the
    // machine's data when that changes.
    const Value strips = readJsonFile(tests::pack / "gameserver/machines/101.json")["reels"];
    int clicks = 0, stands = 0, requests = 0;
};

TEST_F(PlayTest, SymbolsAndNumbersAreThoseOfTheServer) {
    next(R"({"players": {"xp": 500}})"); // soon a new level
    enter("101");
    for (std::size_t i = 0; i < 20; ++i) {
        auto stops = Value::list();
        // Again and again at the end of the strip, which goes on with its beginning.
        for (auto& strip : strips.items())
            stops.push(i % 3 ? (i * 7 + stops.size() * 5) % strip.size() : strip.size() - 1);
        next(toJson(Value::record({{"call", "Game.machineSpin"}, {"stops", stops}})));
        auto before = player().coins();
        auto level = player().level();
        spin();
        wait(1.1);
        EXPECT_EQ(seen(), standingAt(stops));
        auto truth = ask("User.get")["userinfo"];
        EXPECT_EQ(player().coins(), whole(truth["coins"]));
        EXPECT_EQ(player().vo().xp, whole(truth["xp"]));
        // A new level pays 1000 times its number, so reaching level 2 adds 2000 coins. They are no
        // part of the win and have to come off before it is compared.
        auto bonus = player().level() > level ? 1000 * player().level() : 0;
        // The balance has lost the stake of 100, which is added again to get the win: a spin that
        // wins nothing changes it by -100 and must show 0.
        EXPECT_EQ(console().text(Console::win).text(), formatUint(player().coins() - before - bonus + 100));
    }
    EXPECT_GT(player().level(), 1);
}

TEST_F(PlayTest, ASpinThroughTheSocketIsPlayedOnceThoughTheLineBreaks) {
    enter("102");
    until("machine's room", [&] { return get<SmartFoxConnector>()->hasJoined(); });
    auto roads = [&] {
        // The log has one JSON entry a line and grows during the test, so it is opened and read
        // from the start at each call.
        std::ifstream log(folder / "log");
        std::vector<std::string> roads;
        for (std::string line; std::getline(log, line);)
            if (auto entry = parseJson(line); text(entry["name"]) == "Game.machineSpin")
                roads.push_back(text(entry["via"]));
        return roads;
    };
    spin();
    // Holds the second spin's answer back long enough for the line to break after the server has
    // the request and before the player has the result.
    next(R"({"call": "Game.machineSpin", "delay": 60000})");
    press(Console::spin);
    until("spin at the server", [&] { return roads().size() == 2; });
    next(R"({"hangUp": true})");
    finishSpin();
    until("machine's room again", [&] { return get<SmartFoxConnector>()->hasJoined(); });
    spin();
    // Three spins leave four entries: the second went out over the socket, and once more over AMF
    // when the line was gone. That it was still played once shows in the coins and experience,
    // which agree with the server's.
    EXPECT_EQ(roads(), (std::vector<std::string>{"socket", "socket", "amf", "socket"}));
    auto truth = ask("User.get")["userinfo"];
    EXPECT_EQ(player().coins(), whole(truth["coins"]));
    EXPECT_EQ(player().vo().xp, whole(truth["xp"]));
}

TEST_F(PlayTest, WhoSitsStillInATournamentIsToldOfALostLineAtOnce) {
    enter("102");
    auto socket = get<SmartFoxConnector>();
    until("machine's room", [&] { return socket->hasJoined(); });
    socket->isSFSRequired = true;
    std::vector<int> errors;
    bus().addListener(ApplicationEvent::HANDLE_ERROR, socket.get(),
                      [&](Event& event) { errors.push_back(dynamic_cast<ErrorEvent&>(event).code); });
    // No spin is under way, so the loss of the line itself has to raise the error. The long wait
    // after it shows that the error is not raised again.
    next(R"({"hangUp": true})");
    until("message", [&] { return !errors.empty(); });
    wait(20);
    EXPECT_EQ(errors, std::vector<int>{300});
    EXPECT_FALSE(socket->isSFSRequired) << "the way out goes over HTTP";
}

TEST_F(PlayTest, AutoSpinGoesOnUntilItIsTold) {
    enter("101");
    auto at = console().button(Console::spin)->boundsIn(program.stage()).center();
    // Holding the button down starts the auto spin, so it is released only after the third spin
    // has begun. Pressing autoSpin during that spin lets it finish and prevents a fourth.
    program.press(at);
    until("third spin", [&] { return clicks == 3; });
    program.release(at);
    press(Console::autoSpin);
    EXPECT_FALSE(get<GameState>()->isAutoSpin());
    finishSpin();
    wait(15);
    EXPECT_EQ(clicks, 3);
}

TEST_F(PlayTest, WhoRunsOutOfCoinsInAutoSpinGetsSomeInTheTopBar) {
    next(R"({"players": {"coins": 150}})");
    enter("101");
    // The stops must win nothing and start no feature: 150 coins less the stake of 100 leave 50,
    // too few for the next spin, and that is what ends the auto spin.
    const auto stops = stopsFor("101", [](auto& spin) { return spin.won == 0 && spin.started.empty(); });
    next(toJson(Value::record({{"call", "Game.machineSpin"}, {"stops", stops}})));
    bus().dispatch<ConsoleEvent>(ConsoleEvent::GO_ON);
    until("message", [&] { return dialogs > 0; });
    EXPECT_EQ(player().coins(), 50);
    EXPECT_FALSE(get<GameState>()->isAutoSpin()) << "in which its buttons are dead";
}

TEST_F(PlayTest, TheReelsStopAtOnceWhenThePlayerWillNotWait) {
    enter("101");
    // From the server's answer on: how long that took is not the reels' doing.
    double began = 0;
    auto& clock = program.loop().frameClock();
    bus().addListener(SlotMachineEvent::STOP_SPIN, game.get(), [&](Event&) { began = clock.now(); });
    auto seconds = [&](bool pressed) {
        // Both runs share this counter and the same stops, so it starts at 0 each time and the two
        // durations can be compared.
        stands = 0;
        next(R"({"call": "Game.machineSpin", "stops": [0, 0, 0, 0, 0]})");
        press(Console::spin);
        wait(0.05);
        if (pressed) press(Console::spinStop);
        until("reels stand", [&] { return stands > 0; });
        auto took = clock.now() - began;
        finishSpin();
        return took;
    };
    auto patient = seconds(false);
    EXPECT_LT(seconds(true), patient - 0.5);
}

TEST_F(PlayTest, AfterAFailedSpinTheRoomCanBePlayed) {
    enter("101");
    until("music", [&] { return get<Mixer>()->playing() > 0; });
    next(R"({"call": "Game.machineSpin", "err": 1})");
    spin();
    EXPECT_EQ(player().coins(), 25000);
    wait(5);
    // Just one sound is left, which means the reels' own has ended and the music has not been
    // stopped with it.
    EXPECT_EQ(get<Mixer>()->playing(), 1u) << "the music goes on";
    next(R"({"call": "Game.machineSpin", "drop": true})");
    spin();
    spin();
    // One spin is refused, one dropped and one played, and each makes a single request.
    EXPECT_EQ(requests, 3);
    EXPECT_EQ(player().coins(), whole(ask("User.get")["userinfo"]["coins"]));
}

TEST_F(PlayTest, ARefusedSpinLeavesNothingToTheNext) {
    enter("101");
    // The answer is late: the reels turn at full speed when they are told to stop.
    next(R"({"call": "Game.machineSpin", "err": 1, "delay": 100})");
    bus().dispatch<ConsoleEvent>(ConsoleEvent::GO_ON);
    until("message", [&] { return dialogs > 0; });
    EXPECT_FALSE(get<GameState>()->isAutoSpin()) << "the top bar works again";
    wait(0.4);
    program.click({640, 530});
    until("room", [&] { return get<PopupManager>()->onStage() == 0; });
    EXPECT_EQ(stands, 0) << "the reels still run out";
    dialogs = 0;
    // This spin begins while the refused one may still have reels to settle, so its stops differ
    // from any earlier ones and must be what is seen in the end.
    next(R"({"call": "Game.machineSpin", "stops": [3, 7, 11, 2, 5], "delay": 200})");
    spin();
    wait(1.1);
    EXPECT_EQ(seen(), standingAt(parseJson("[3, 7, 11, 2, 5]")));
}

TEST_F(PlayTest, CoinsThatComeWhileTheReelsTurnStay) {
    enter("101");
    press(Console::spin);
    std::vector<std::int64_t> balances;
    // Listening begins after the press, and from then on the balance may only rise. An answer that
    // put the coins back to a number without the bonus would break the order.
    bus().addListener(UserModelUpdatedEvent::COINS_UPDATED, game.get(),
                      [&](Event&) { balances.push_back(player().coins()); });
    bus().dispatch<UserModelEvent>(UserModelEvent::COLLECT_BONUS);
    until("bonus", [&] { return !balances.empty(); });
    EXPECT_EQ(stands, 0);
    finishSpin();
    EXPECT_TRUE(std::ranges::is_sorted(balances));
    EXPECT_EQ(player().coins(), whole(ask("User.get")["userinfo"]["coins"]));
}

TEST_F(PlayTest, LeavesInTheMiddleOfASpinAndPlaysTheNextMachine) {
    enter("101");
    // The answer is there well before the player leaves at 0.5, but the reels have not shown it
    // yet.
    next(R"({"call": "Game.machineSpin", "delay": 100, "stops": [1, 18, 6, 18, 14]})");
    press(Console::spin);
    wait(0.5);
    bus().dispatch<RoomScreenEvent>(RoomScreenEvent::LOBBY_CLICK);
    untilLobby();
    EXPECT_EQ(player().coins(), whole(ask("User.get")["userinfo"]["coins"])) << "the win came along";
    enter("102");
    spin();
    EXPECT_EQ(player().coins(), whole(ask("User.get")["userinfo"]["coins"]));

    // The answer finds him in the lobby, and nobody waits for it there.
    next(R"({"call": "Game.machineSpin", "delay": 2000})");
    press(Console::spin);
    wait(0.5);
    bus().dispatch<RoomScreenEvent>(RoomScreenEvent::LOBBY_CLICK);
    untilLobby();
    // Fetched into a variable first, so that the player's coins are read after the server has
    // answered. As two arguments of one EXPECT_EQ they could be evaluated in either order.
    const auto truth = whole(ask("User.get")["userinfo"]["coins"]);
    EXPECT_EQ(player().coins(), truth);
}

TEST_F(PlayTest, WhoWantsToLeaveStakesNothingMore) {
    // Each attempt to leave is held and at once answered with no, so the player is back at the
    // console without a dialog.
    bus().addListener(LeavingEvent::LEAVING, game.get(),
                      [](Event& event) { dynamic_cast<LeavingEvent&>(event).hold()(false); }); // and stays after all
    int ends = 0;
    count(WinEvent::STOP_LINE_WIN, ends);
    enter("101");
    // The next spin would begin a second after the lines: before he is asked whether he leaves, and after that.
    for (double pause : {0.7, 0.2}) {
        next(R"({"call": "Game.machineSpin", "stops": [1, 18, 6, 18, 14]})");
        bus().dispatch<ConsoleEvent>(ConsoleEvent::GO_ON);
        until("win", [&] { return console().activated(); });
        // Cleared once the win is there, so that only the end of this win's lines is waited for.
        ends = 0;
        until("end of its lines", [&] { return ends > 0; });
        wait(pause);
        clicks = 0;
        program.click(*all<HUDView>().at(0)->backToLobby);
        wait(0.4);
        // A press of the player's own must not start a spin here either; clicks would count it.
        press(Console::spin);
        wait(2);
        EXPECT_EQ(clicks, 0) << pause;
        EXPECT_FALSE(console().isAutoSpinActive()) << pause;
        EXPECT_TRUE(console().activated() && all<HUDView>().at(0)->backToLobbyEnabled()) << pause;
    }
}

TEST_F(PlayTest, AWinIsThePlayersAlsoWhenHeDoesNotWaitForIt) {
    int answers = 0;
    count(ActionGetSpinData::SPIN_RESPONSE, answers);
    constexpr auto win = R"({"call": "Game.machineSpin", "stops": [1, 18, 6, 18, 14]})";
    enter("101");
    next(win);
    press(Console::spin);
    until("answer", [&] { return answers == 1; });
    bus().dispatch<RoomScreenEvent>(RoomScreenEvent::LOBBY_CLICK);
    untilLobby();
    EXPECT_EQ(player().coins(), whole(ask("User.get")["userinfo"]["coins"]));

    // The way home takes a moment, in which no spin can begin.
    enter("101");
    program.click(*all<HUDView>().at(0)->backToLobby);
    press(Console::spin);
    untilLobby();
    // Still the one answer from the first visit: a spin begun on the way out would have brought a
    // second.
    EXPECT_EQ(answers, 1);
}

TEST_F(PlayTest, TheBackKeyAndTheOperatorsLeadHome) {
    enter("101");
    bus().dispatch<ApplicationEvent>(ApplicationEvent::BACK_KEY_CLICK);
    untilLobby();
    enter("102");
    // Nothing the player does asks for this message; it reaches him at the machine, and closing it
    // carries out its action.
    next(R"({"administrator": {"message": "We close.", "action": "lobby"}})");
    until("message", [&] { return dialogs > 0; });
    wait(1);
    program.click({640, 560});
    untilLobby();
}

TEST_F(PlayTest, BarsBesideAMachineShowWhenNobodyNeedsTheirSpace) {
    enter("101");
    auto side = get<MachineSide>();
    side->open(ClassOf<VistrelSprite>());
    auto brought = get<ViewPort>()->hudContainer->children().front();
    auto hearts = make<VistrelSprite>(), clovers = make<VistrelSprite>();
    // The names are the occasions on which a bar gives way. It shows again only when none of them
    // is left, so ending the race below does not bring it back during a bonus game. The second bar
    // names none, ignores the race and still yields to the bonus game.
    side->addBar(hearts, {"bonus game", "race"});
    side->hideBars("race");
    side->addBar(clovers);
    // A hidden bar keeps its place, so the next one already stands below it.
    EXPECT_LT(hearts->y(), clovers->y());
    EXPECT_TRUE(!hearts->visible() && clovers->visible());
    bus().dispatch<RoomEvent>(RoomEvent::BEFORE_BONUS_START);
    side->showBars("race");
    EXPECT_TRUE(!hearts->visible() && !clovers->visible()) << "the bonus game still runs";
    // Left hidden on purpose, to see that the occasion does not outlive the room.
    side->hideBars("race");
    leave();
    EXPECT_TRUE(!brought->parent() && !hearts->parent()) << "all has gone with the room";
    side->addBar(hearts, {"bonus game", "race"});
    EXPECT_TRUE(hearts->visible()) << "whoever hid it has gone with the room";
}

TEST_F(PlayTest, TheGameRestartsInTheMiddleOfASpin) {
    enter("101");
    press(Console::spin);
    wait(0.5);
    bus().dispatch<RestartEvent>(ApplicationEvent::GAME_RESTARTED);
    wait(0.05);
    logIn();
    enter("101");
    // The rigs are held statically, so what a restart did to them would show in the second
    // session.
    EXPECT_FALSE(SpriterMCFactory::getScmlDataNames().empty()) << "symbols celebrate as before";
    spin();
    EXPECT_EQ(player().coins(), whole(ask("User.get")["userinfo"]["coins"]));
}

TEST_F(PlayTest, ReelsKeepABoardThatNoStripHasUntilTheNextStop) {
    enter("101");
    auto& wild = get<SlotRoom>()->symbols().wild;
    for (auto& reel : get<SlotRoom>()->machines().main()->getVO()->reels)
        for (int row = 0; row < reel->rows; ++row) reel->put(row, wild);
    // The symbols were put into the model alone, so each row of the views has to be told to show
    // them.
    for (auto* reel : all<ReelView>())
        for (int row = 0; row < reel->vo().rows; ++row) reel->refresh(row);
    // Five reels of three rows.
    const std::vector board(15, wild->id);
    EXPECT_EQ(seen(), board);
    next(R"({"call": "Game.machineSpin", "err": 1})");
    // After a refusal the reels must return to this board. Rebuilding it from stop positions would
    // lose it, since no strip has such a run of symbols.
    spin();
    wait(5);
    EXPECT_EQ(seen(), board) << "a refused spin ends where it began";
    next(R"({"call": "Game.machineSpin", "stops": [3, 7, 11, 2, 5]})");
    spin();
    wait(1.1);
    EXPECT_EQ(seen(), standingAt(parseJson("[3, 7, 11, 2, 5]")));
}

TEST_F(PlayTest, AfterAWinTheMusicIsAsQuietAsBefore) {
    // Starts at a value that neither check expects, so a change that never comes cannot pass.
    double volume = 1;
    bus().addListener(SoundChangeEvent::CHANGE_VOLUME, game.get(), [&](Event& event) {
        auto& change = dynamic_cast<SoundChangeEvent&>(event);
        if (change.key == AmbientLoop::CHANNEL) volume = change.volume;
    });
    enter("206");
    nextWins("206");
    spin();
    get<RoomMusic>()->pause(false);
    EXPECT_EQ(volume, 0);
    // Resuming has to bring back the 0.2 from before the pause, not full volume.
    get<RoomMusic>()->resume();
    EXPECT_EQ(volume, 0.2);
}

TEST_F(PlayTest, EveryMachineHasItsMusic) {
    std::set<std::string> music;
    bus().addListener(SoundPlayEvent::PLAY, game.get(), [&](Event& event) {
        auto& sound = dynamic_cast<SoundPlayEvent&>(event);
        // Only sounds that loop without end on the ambient channel count as music. A set keeps
        // each id once, so four entries mean four different pieces.
        if (sound.options.key == AmbientLoop::CHANNEL && sound.options.loops < 0) music.insert(sound.soundId);
    });
    for (auto id : {"101", "102", "103", "104"}) {
        enter(id);
        leave();
    }
    EXPECT_EQ(music.size(), 4u);
}

TEST_F(PlayTest, AMachineThatWasLeftGivesItsMemoryBack) {
    auto visit = [&](const char* machine) {
        enter(machine);
        wait(1); // the music is there
        leave();
        return tests::allocated();
    };
    // Measured after a first visit, so that whatever is loaded once for all machines is already in
    // it.
    auto afterOne = visit("101");
    for (auto* machine : {"102", "103"}) visit(machine);
    // The sounds of one machine take more than two.
    EXPECT_LT(visit("104"), afterOne + (5 << 20));
    enter("101");
    until("music", [&] { return get<Mixer>()->playing() > 0; });
}

TEST_F(PlayTest, TwentyVisitsToFiveMachinesAreAllAlike) {
    std::map<std::string, std::vector<std::uint32_t>> pictures;
    std::size_t memory = 0;
    for (int visit = 0; visit < 20; ++visit) {
        std::string id = std::array{"101", "103", "205", "217", "225"}[static_cast<std::size_t>(visit % 5)];
        // Load and spin get the same answers on every visit, so a difference between two pictures
        // of a machine can only come from the game.
        next(R"({"call": "Game.machineLoad", "answer": {"machine_state_stops": [1, 2, 3, 4, 5],
                                                        "go_wild_bonus_data": {"feature_pending_count": 5}}})");
        next(R"({"call": "Game.machineSpin", "stops": [1, 2, 3, 4, 5]})"); // no bonus game keeps him here
        enter(id);
        // What lies between the top bar and the console.
        auto picture = program.picture().pixels;
        // Pixels lie row by row, 1280 to a row, so this keeps rows 100 to 659.
        picture = {picture.begin() + 1280 * 100, picture.begin() + 1280 * 660};
        // try_emplace stores the picture on the first visit to a machine and otherwise returns the
        // one stored then, so later visits are compared with the first.
        EXPECT_TRUE(pictures.try_emplace(id, picture).first->second == picture) << visit;
        spin();
        EXPECT_EQ(requests, visit + 1);
        leave();
        // After ten visits each of the five machines has been seen twice and lasting caches are
        // filled. Ten more may add less than two percent.
        if (visit == 9) memory = tests::allocated();
    }
    EXPECT_EQ(pictures.size(), 5u);
    EXPECT_LT(tests::allocated(), memory * 1.02);
}

} // namespace
} // namespace zumo
