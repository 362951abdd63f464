/*
 * Plays social rounds in a whole game, from the announcement through countdown and play to the
 * result. The first tests push the server's messages by hand; from PlayedRound on the game server
 * leads the round and the tests only hurry its time. Steps wait for a popup or a state before
 * going on, because messages and art arrive over several frames. Most tests end by checking that
 * the round is over, that no popup blocks the room and that the balance agrees with the server's.
 */
#include "slots/analytics/AnalyticsEvents.h"
#include "slots/room/RoomModel.h"
#include "slots/rounds/RoundPopups.h"
#include "slots/rounds/SocialRound.h"
#include "slots/rounds/clams/SocialRoundSplashDance.h"
#include "slots/rounds/race/RacePanels.h"
#include "tests/slots/buddy/BuddyScreens.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

/// The test plays the server's part of a round.
struct RoundsTest : testing::Test, PlayedGame {
    RoundsTest() : PlayedGame(tests::pack) { logIn(); }

    // The data is put into the message as it stands, so it must be valid JSON itself.
    void push(const char* command, const char* data) {
        next(fmt::format(R"({{"push": "{}", "data": {}}})", command, data));
    }
    // Waits until the first popup of this type is there and its art has been loaded as a clip
    // among its children; of several clips the last is taken. The result is a reference into the
    // popup and must not be used once that has closed.
    template<class Popup>
    vec::Clip& untilArt() {
        vec::Clip* art = nullptr;
        until(className<Popup>(), [&] {
            auto popups = all<Popup>();
            if (!popups.empty())
                for (auto& child : popups[0]->flashContent()->children())
                    if (auto* clip = dynamic_cast<vec::Clip*>(child.get())) art = clip;
            return art != nullptr;
        });
        wait(0.1);
        return *art;
    }
    template<class Popup>
    static std::string className() {
        return std::string(classOf<Popup>().name());
    }
    std::string read(vec::Clip& art, const char* field) { return art.find<vec::TextField>(field)->text(); }
    using PlayedGame::press;
    // Clicks the middle of the named button, measured in the coordinates of the native stage. The
    // using declaration above is needed because this overload would otherwise hide those of
    // PlayedGame.
    void press(vec::Clip& art, const char* button) {
        program.click(art.find(button)->boundsIn(ui()->viewPort().nativeStage()).center());
        wait(0.2);
    }
    void begin() {
        push("SB_Starting", R"({"TriggeredBy": "Maximiliana Ferreira", "pic": ""})");
        wait(1);
        push("SB_Confirmation", R"({"Eligible": true})");
    }
    bool isInRound() { return get<SocialBonusModel>()->isUserInSocialRound; }
};

TEST_F(RoundsTest, ARoundGoesFromItsAnnouncementToItsResult) {
    next(R"({"players": {"level": 40, "coins": 100000}})");
    enter("202");
    push("SB_Confirmation", R"({"Eligible": true})"); // of a round that nobody has announced
    begin();                                          // he has not played here yet
    wait(1);
    EXPECT_FALSE(isInRound());

    // One spin makes the difference: the same two messages that had no effect before now take him
    // into the round.
    spin();
    begin();
    // The announcement gives a full name, of which the popup shows just the first part.
    EXPECT_EQ(read(untilArt<PopupSocialBonusTriggered>(), "tf_name_1"), "Maximiliana");
    EXPECT_TRUE(isInRound());
    push("SB_RoundBeginTimer", R"({"timeleft": 3, "teamname": "Blue"})");
    auto& countdown = untilArt<PopupSocialBonus3SecCounter>();
    EXPECT_TRUE(all<PopupSocialBonusTriggered>().empty());
    // A second message of the same kind updates the countdown that is open.
    push("SB_RoundBeginTimer", R"({"timeleft": 2, "teamname": "Blue"})");
    until("2", [&] { return read(countdown, "tf_time") == "2"; });
    push("SB_GamePlayStarts", R"({"jackpot": 10000, "timer": 90})");
    until("play", [&] { return get<PopupManager>()->onStage() == 0; });

    // Who leaves now is asked first, and may stay.
    program.click(*dynamic_cast<HUDView&>(*ui()->hudView()).backToLobby);
    // This button stays in the room; btn_1 is the one that leaves.
    press(untilArt<PopupSocialBonusLobbyWarn>(), "btn_2");
    EXPECT_TRUE(isInRound());

    push("SB_UserWinnings", R"({"Jackpot": 12000, "UserWinning": 250, "social_game_id": 1, "TeamScore": [
        {"Rank": 2, "Winning": 3000, "Name": "Red"}, {"Rank": 1, "Winning": 5000, "Name": "Blue"},
        {"Rank": 3, "Winning": 1000, "Name": "Green"}]})");
    auto& result = untilArt<PopupSocialBonusResults>();
    // The winnings of the team with rank 1, although the message lists it second.
    EXPECT_EQ(read(result, "tf_win_1_1"), "5,000");
    EXPECT_EQ(read(result, "tf_my_share_1"), "YOU WIN 250");
    press(result, "back_btn");
    EXPECT_FALSE(isInRound());
    EXPECT_FALSE(get<PopupManager>()->isBlocking());
    spin();
}

TEST_F(RoundsTest, AServerMaySayNothingUntilTheEndThatItHasAnnouncedAndALittleLonger) {
    program.setFrameRate(20);
    next(R"({"players": {"level": 40, "coins": 100000}})");
    enter("202");
    spin();
    begin();
    untilArt<PopupSocialBonusTriggered>();
    push("SB_RoundBeginTimer", R"({"timeleft": 3, "teamname": "Blue"})");
    push("SB_GamePlayStarts", R"({"jackpot": 10000, "timer": 60})");
    push("SB_TeamTopPlayers", R"({"TopPlayers": [{"Name": "Ann", "Win": 0, "pic": ""}]})");
    until("play", [&] { return get<PopupManager>()->onStage() == 0; });
    // The round was announced with 60 seconds. After 80 he must still be in it, and after another
    // 12 the game has to end it without word from the server, so the allowance lies between those
    // two.
    wait(80);
    EXPECT_TRUE(isInRound());
    EXPECT_EQ(std::ranges::count_if(all<SocialRoundTopPlayer>(), &DisplayObject::visible), 1) << "she has no picture";
    wait(12);
    EXPECT_FALSE(isInRound());
    spin();
}

/// Here the server leads the round, and only its time is moved.
struct PlayedRound : RoundsTest {
    // In the order in which a round passes through them; go() stops at the one asked for.
    enum State { triggered, countdown, play, result };

    const std::string room;
    explicit PlayedRound(std::string room = "202") : room(std::move(room)) {
        next(R"({"players": {"level": 40, "coins": 100000}})");
        comeIn();
    }
    // The spin at the end is needed for a round to take him in, as it passes over a player who has
    // not yet played in the room.
    void comeIn() {
        enter(room);
        until("round machine", [&] { return get<SocialBonusModel>()->machine->isReady(); });
        spin();
    }
    /// Three boots in a row: no spin of chance, which may win a bonus game.
    void spin() {
        // Has to come first, since it settles the stops of the next spin the server is asked for.
        winNext();
        PlayedGame::spin();
    }
    // Leaves the present part of the round no time, so that the server goes on to the next.
    void hurry() { next(fmt::format(R"({{"round": "{}", "left": 0}})", room)); }
    // Starts a new round and returns when the wanted state can be seen. It waits for each state
    // before hurrying on, so that none is skipped. An earlier round must be over on the server
    // before this is called again.
    void go(State state) {
        next(fmt::format(R"({{"round": "{}"}})", room));
        untilArt<PopupSocialBonusTriggered>();
        if (state == triggered) return;
        hurry();
        untilArt<PopupSocialBonus3SecCounter>();
        if (state == countdown) return;
        hurry();
        // Play has begun when the last popup has gone and the console takes clicks.
        until("play", [&] { return console().activated() && get<PopupManager>()->onStage() == 0; });
        if (state == play) return;
        hurry();
        untilArt<PopupSocialBonusResults>();
    }
    // Looks up where the wanted symbol lies on each strip: "20208" on the first three, "20210" on
    // the rest. stops.size() is the index of the reel in hand, as its stop is added after the
    // comparison. The strips are read from machine 202 whatever the room.
    void winNext() {
        auto stops = Value::list();
        const auto machine = readJsonFile(pack / "gameserver/machines/202.json");
        for (auto& strip : machine["reels"].items())
            stops.push(std::ranges::find(strip.items(), Value(stops.size() < 3 ? "20208" : "20210")) -
                       strip.items().begin());
        // Room 202 asks for its spins under another name than the others, and the prepared stops
        // apply to the call that is named.
        const char* call = room == "202" ? "Game.machineSpin" : "Game.spin";
        next(toJson(Value::record({{"call", call}, {"stops", stops}})));
    }
    /// Without him.
    void endRound() {
        // Three steps, as many as go() hurries through from the announcement to the result, so a
        // round is brought to its end from whichever state it was in.
        for (int step = 0; step < 3; ++step) {
            hurry();
            next(R"({"advance": 1})");
        }
    }
    /// The room is as always, and his coins are those that the server knows of.
    void expectRest() {
        EXPECT_FALSE(isInRound());
        EXPECT_FALSE(get<PopupManager>()->isBlocking());
        // Wins differ from run to run, so the server's own figure is the measure. The balance
        // shown may still be on its way there, hence the wait.
        const auto coins = whole(ask("User.getProfileData")["coins"]);
        until("balance", [&] { return player().coins() == coins; });
    }
    void leaveByError() {
        until("word of it", [&] { return dialogs > 0; });
        wait(1);
        program.click({640, 560});
        untilLobby();
        // Set back so that the next lost line is recognised by its own dialog and not by this one.
        dialogs = 0;
    }
};

TEST_F(PlayedRound, TheRoomsOwnMachineStandsAsHeLeftIt) {
    const auto machine = get<SlotRoom>()->machines().main();
    // Taken before the round, whose two spins must leave the room's own machine untouched.
    const auto before = machine->stopPositions();
    go(play);
    spin();
    spin();
    hurry();
    auto& summary = untilArt<PopupSocialBonusResults>();
    EXPECT_NE(read(summary, "tf_my_share_1"), "YOU WIN 0");
    press(summary, "back_btn");
    until("spin button", [&] { return console().activated(); });
    wait(1);
    EXPECT_FALSE(console().button(Console::gamble)->enabled()) << "WIN shows his share, which is no stake";
    EXPECT_EQ(machine->stopPositions(), before);
    expectRest();
    spin();
    expectRest();
}

TEST_F(PlayedRound, AShareWaitsForTheBonusGameThatIsOpen) {
    go(play);
    next(R"({"call": "Game.machineSpin", "bonus": "2"})");
    // Presses the button itself, because spin() would prepare winning stops of its own beside the
    // bonus asked for.
    press(Console::spin);
    until("bonus game", [&] { return get<GameState>()->isBonusGameRunning(); });
    hurry();
    // The round is over on the server by now, but its result must not cover the bonus game.
    wait(5);
    EXPECT_TRUE(all<PopupSocialBonusResults>().empty());
    // The condition clicks each time it is tried, and so plays the bonus game through to its end.
    until("end of the bonus game", [&] {
        program.click({640, 630});
        return !get<GameState>()->isBonusGameRunning();
    });
    press(untilArt<PopupSocialBonusResults>(), "back_btn");
    until("spin button", [&] { return console().activated(); });
    // -1 says that the room has no machine of a round any more.
    EXPECT_EQ(get<SlotRoom>()->model().roundMachineId, -1);
    expectRest();
    spin();
}

TEST_F(PlayedRound, ALostLineEndsItWhateverComesNext) {
    for (auto state : {triggered, countdown, play, result}) {
        SCOPED_TRACE(state);
        go(state);
        next(R"({"hangUp": true})");
        leaveByError();
        expectRest();
        // The server's round goes on without him. It has to be finished before he comes back, or
        // the next pass could not start a new one.
        endRound();
        comeIn();
    }
}

TEST_F(PlayedRound, WhoLeavesGetsHisShareInTheLobby) {
    go(play);
    spin();
    program.click(*dynamic_cast<HUDView&>(*ui()->hudView()).backToLobby);
    press(untilArt<PopupSocialBonusLobbyWarn>(), "btn_1");
    untilLobby();
    // Read in the lobby while the round still runs, so that a later rise can only be his share.
    const auto coins = player().coins();
    hurry();
    until("share", [&] { return player().coins() > coins; });
    expectRest();
}

TEST_F(PlayedRound, AGameThatIsStartedAgainIsInNoRound) {
    go(play);
    spin();
    bus().dispatch<RestartEvent>(ApplicationEvent::GAME_RESTARTED);
    wait(0.1);
    // After the restart he logs in anew while the server's round is still running, and the game
    // must not count him as part of it.
    logInAgain();
    EXPECT_FALSE(isInRound());
    endRound(); // his share is there when he plays again
    comeIn();
    expectRest();
}

// The same course of a round in room 8202, whose spins go out as "Game.spin".
struct PlayedClassicRound : PlayedRound {
    PlayedClassicRound() : PlayedRound("8202") {}
};

TEST_F(PlayedClassicRound, ItIsPlayedOnTheRoomsOwnReels) {
    // Compared again during play: the count stays the same when the round brings no machine of its
    // own.
    const auto machines = all<SlotMachineView>().size();
    std::string music;
    // Remembers the key of the latest background sound, to see at the end that the room's own
    // music is back.
    bus().addListener(SoundPlayEvent::PLAY, game.get(), [&](Event& event) {
        auto& sound = dynamic_cast<SoundPlayEvent&>(event);
        if (sound.options.isBackground) music = sound.options.key;
    });
    go(play);
    EXPECT_EQ(all<SlotMachineView>().size(), machines);
    spin();
    spin();
    hurry();
    auto& summary = untilArt<PopupSocialBonusResults>();
    // Here the round is over as soon as its result is shown, before the popup is closed.
    EXPECT_FALSE(isInRound());
    EXPECT_NE(read(summary, "tf_my_share_1"), "YOU WIN 0");
    press(summary, "back_btn");
    until("spin button", [&] { return console().activated(); });
    EXPECT_EQ(music, get<SlotRoom>()->model().music.key) << "it falls silent for great wins";
    wait(1);
    expectRest();
    spin();
    expectRest();
}

TEST_F(PlayedClassicRound, HisShareCanBeGambledUnlessItIsTooHighForTheCards) {
    next(R"({"stranger": 0})"); // others refuse it when he tries
    for (bool isAllowed : {true, false}) {
        go(play);
        // Doubled braces are plain ones to fmt; the single pair takes 1 or 0 for the permission to
        // gamble.
        next(fmt::format(R"({{"push": "SB_UserWinnings", "data": {{"UserWinning": 250, "allow_to_gamble": {}}}}})",
                         isAllowed ? 1 : 0));
        press(untilArt<PopupSocialBonusResults>(), "back_btn");
        until("spin button", [&] { return console().activated(); });
        EXPECT_EQ(console().button(Console::gamble)->enabled(), isAllowed);
        // The result was pushed by hand, so the server's own round is still in play and must end
        // before the second pass starts another.
        endRound();
        spin();
    }
}

TEST_F(PlayedClassicRound, TheTrackerHearsOnceOfEachSpin) {
    std::string machine, told;
    bus().addListener(AnalyticsEvent::MAKE_TRACKING_CALLS, game.get(), [&](Event& event) {
        auto& call = dynamic_cast<AnalyticsEvent&>(event);
        auto& data = call.data();
        // The three figures are added up, so an amount that turned up in a second field of the
        // same call would raise the number and fail the comparison.
        const auto number = whole(data["totalCoinsBet"]) + whole(data["numOfLinesBet"]) + whole(data["totalCoinsWon"]);
        told += fmt::format("{} {} ", call.name, number);
        machine = text(data["machineName"]);
    });
    struct Case {
        bool wins, isAuto, inRound;
        const char *machine, *told;
    };
    // `told` is the complete text expected, with its closing blank, so a report sent twice fails
    // as well as one that is missing. The case within a round must stay last, because that round
    // is not ended afterwards.
    const Case cases[] = {
        {false, false, false, "Three Flags Mountain", "MACHINE_BET 100 MACHINE_SPIN 20 "},
        {true, false, false, "Three Flags Mountain", "MACHINE_BET 100 MACHINE_SPIN 20 MACHINE_WIN 50 "},
        {true, true, false, "Three Flags Mountain", "MACHINE_AUTO_BET 100 MACHINE_AUTO_SPIN 20 MACHINE_AUTO_WIN 50 "},
        {true, false, true, "Three Flags Mountain_SOCIAL_1", "MACHINE_BET 100 MACHINE_SPIN 20 MACHINE_WIN 50 "},
    };
    for (auto& c : cases) {
        if (c.inRound) go(play);
        // Cleared after go(), so that reports from the way into the round do not count.
        told.clear();
        if (c.wins)
            winNext();
        else
            next(R"({"call": "Game.spin", "stops": [0, 0, 0, 0, 0]})");
        const auto button = console().button(Console::spin)->boundsIn(program.stage()).center();
        program.press(button);
        // Holding the button down is what starts automatic spins, so it is released only when they
        // are on.
        if (c.isAuto) until("auto-spin", [&] { return get<GameState>()->isAutoSpin(); });
        program.release(button);
        // Automatic spins are switched off once the expected reports are in, before further spins
        // could add theirs.
        if (c.isAuto) until("report", [&] { return told.size() >= std::string_view(c.told).size(); });
        console().setAutoSpin(false);
        finishSpin();
        EXPECT_EQ(told, c.told);
        EXPECT_EQ(machine, c.machine);
    }
}

struct PlayedClams : PlayedRound {
    PlayedClams() : PlayedRound("8205") {}
};

TEST_F(PlayedClams, WhatOneCannotHoldGoesIntoTheNextAndAFullOnePays) {
    go(play);
    auto& clams = all<SocialRoundSplashDance>()[0]->rightBar().clams();
    const auto wanted = clams[0]->progress().maxVal();
    // Three more than the first clam holds: if it takes 10, then 13 are sent, the first stands at
    // 10 and the second at 3.
    next(fmt::format(R"({{"call": "Game.spin", "marked": {}}})", wanted + 3));
    spin();
    until("the second", [&] { return clams[1]->progress().currentValue() >= 3; });
    EXPECT_EQ(clams[0]->progress().currentValue(), wanted);

    // Read before the round ends; expectRest() below waits for the server's balance, so the
    // comparison after it sees the share.
    const auto coins = player().coins();
    hurry();
    auto& summary = untilArt<PopupSocialBonusResults>();
    EXPECT_NE(read(summary, "tf_my_share_1"), "0");
    press(summary, "btn_back");
    until("spin button", [&] { return console().activated(); });
    expectRest();
    EXPECT_GT(player().coins(), coins);
}

TEST_F(PlayedClams, TheirCountdownCounts) {
    go(countdown);
    auto& art = untilArt<PopupSocialBonus3SecCounter>();
    // This kind of round gets its countdown in a message of its own, with other spelling than
    // SB_RoundBeginTimer, and it must reach the same field.
    push("SB_CountDown", R"({"TimeLeft": 1})");
    until("1", [&] { return read(art, "tf_time") == "1"; });
}

TEST_F(PlayedClams, FreeSpinsEndAsTheyBeganAndNothingCoversTheStandingsBeforeTheResultIsRead) {
    // A second bar at the side of the machine, to see that it too gives way to the result and
    // returns.
    auto challenge = make<VistrelSprite>();
    get<MachineSide>()->addBar(challenge, {std::string(MachineSide::ROUND)});
    auto isTabSeen = [&] {
        return std::ranges::any_of(all<Animation>(),
                                   [](auto* art) { return art->id() == "btn_social_bar" && art->visible(); });
    };
    EXPECT_TRUE(isTabSeen());
    go(play);
    int loaded = 0;
    // Counts from here how often a machine state is loaded. The free spins load one; a second
    // would mean that the end of the round had replaced it while they were running.
    count(SlotMachineEvent::STATE_LOADED, loaded);
    next(R"({"call": "Game.spin", "bonus": "7"})");
    press(Console::spin);
    until("free spins", [&] {
        // Clicks both places at each try until the free spins have loaded.
        for (auto& place : {Point{640, 644}, Point{165, 480}}) program.click(place);
        return loaded > 0;
    });
    hurry();
    wait(5);
    ASSERT_TRUE(get<GameState>()->isBonusGameRunning());
    EXPECT_EQ(loaded, 1) << "the extra wild is still there";
    until("result", [&] {
        // Clicks only while there is no result, so that the popup is not closed before it has been
        // looked at.
        if (all<PopupSocialBonusResults>().empty()) program.click({640, 630});
        return !all<PopupSocialBonusResults>().empty();
    });
    auto& result = untilArt<PopupSocialBonusResults>();
    wait(1);
    EXPECT_FALSE(isTabSeen() || challenge->visible());
    press(result, "btn_back");
    wait(1);
    EXPECT_TRUE(isTabSeen() && challenge->visible());
    expectRest();
}

TEST_F(PlayedClams, TheirStarsDoNotStayBehind) {
    go(play);
    next(R"({"call": "Game.spin", "marked": 3})");
    spin();
    // Kept in a variable of its own, because it is examined again after the room has been left.
    const auto stars = all<SocialRoundSplashDance>()[0]->rightBar().clams()[0]->stars;
    EXPECT_TRUE(stars->parent());
    bus().dispatch<RoomScreenEvent>(RoomScreenEvent::LOBBY_CLICK, true);
    untilLobby();
    EXPECT_FALSE(stars->parent());
}

TEST_F(PlayedClassicRound, SpinsThatFollowByThemselvesRestForIt) {
    // Automatic spins follow one another without spin(), so their stops are prepared in advance; a
    // spin left to chance might win a bonus game.
    for (int spins = 0; spins < 20; ++spins) winNext();
    const auto button = console().button(Console::spin)->boundsIn(program.stage()).center();
    program.press(button);
    until("auto-spin", [&] { return get<GameState>()->isAutoSpin(); });
    program.release(button);
    go(result);
    // The result holds the automatic spins back without the player having stopped them.
    EXPECT_FALSE(console().isAutoSpinActive());
    const auto coins = player().coins();
    press(untilArt<PopupSocialBonusResults>(), "back_btn");
    // Closing the result is enough to set them going again, and the changed balance shows that
    // coins really moved.
    until("next spin", [&] { return console().isAutoSpinActive() && player().coins() != coins; });
}

} // namespace
} // namespace zumo
