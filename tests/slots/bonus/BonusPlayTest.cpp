/*
 * Plays bonus games through the client against a running server and checks that their wins are
 * paid exactly once, also when a call is refused, the player leaves or the server is restarted in
 * the midst. A test scripts coming answers with next(), spins, and taps fixed points until
 * something appears or goes. Then it compares the client's balance with the one that the server
 * reports. The fixture also records the machine's and the bonus game's calls, so that tests can
 * count them. A script has to be set before the action that causes its call.
 */
#include "rules/ClassicRoom.h"
#include "runtime/vector/TextField.h"
#include "server/machine/Rules.h"
#include "slots/bonus/BonusConsole.h"
#include "slots/bonus/BonusGame.h"
#include "slots/bonus/MultiplierGame.h"
#include "slots/core/Formats.h"
#include "slots/machines/freespinmeter/FreeSpinMeter.h"
#include "slots/room/RoomModel.h"
#include "slots/room/RoomView.h"
#include "tests/Paths.h"
#include "tests/slots/PlayedGame.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

/// A player who wins bonus games.
class BonusPlayTest : public testing::Test, protected PlayedGame {
protected:
    // The listener is added after logIn(), so calls made while logging in are not recorded.
    BonusPlayTest() : PlayedGame(tests::pack) {
        logIn();
        program.setFrameRate(20);
        listenToCalls();
    }
    // A call is recorded when the client asks for it, so one that the server refuses counts too.
    // The prefixes leave out User.get, which the balance check itself asks, and Game.spin of the
    // classic rooms.
    void listenToCalls() {
        bus().addListener(ApplicationEvent::MAKE_AMF_CALL, game.get(), [this](Event& event) {
            auto& api = dynamic_cast<AMFCallEvent&>(event).call->api;
            if (api.starts_with("Game.machine") || api.starts_with("BonusGame.")) calls.push_back(api);
        });
    }
    // Compares whole names, so a recorded Game.machineLoad does not count as a spin. The count
    // goes on growing until a test clears the calls.
    std::size_t called(std::string_view api) { return static_cast<std::size_t>(std::ranges::count(calls, api)); }
    // True from the moment a game exists, even before it is shown. Tests that touch something
    // inside it also ask for visible().
    bool inBonus() { return !all<BonusGame>().empty(); }
    /// Presses the buttons of intro and summary until the room is the player's again.
    void playBonus() {
        // Without this first wait the second would end at once, since a game that has not come yet
        // looks like one that is over.
        until("bonus game", [&] { return inBonus(); });
        until("end of the bonus game", [&] {
            // Both heights are tapped at each check, because intro and summary come at different
            // times and have their buttons at different places.
            for (double y : {644.0, 620.0}) program.click({640, y});
            return !inBonus();
        });
    }
    /// Touches one of the things, wherever this game has them.
    void touch() {
        // Taps all four points whichever game is on, so that one call serves games with different
        // layouts.
        for (Point thing : {Point{905, 470}, {560, 455}, {640, 590}, {345, 410}}) program.click(thing);
    }
    /// Wins the bonus game and picks something, if there is anything to pick.
    void pick(std::string_view bonus, std::string_view has = R"("spins": 3)") {
        // The second argument is pasted in as raw JSON members, so it needs names and values but
        // no braces around them. Bonus 6 with the default gives {"call": "Game.machineSpin",
        // "bonus": "6", "spins": 3}.
        next(fmt::format(R"({{"call": "Game.machineSpin", "bonus": "{}", {}}})", bonus, has));
        press(Console::spin);
        until("things to pick", [&] { return inBonus() && all<BonusGame>()[0]->visible(); });
        // The things are touched just once here, unlike the buttons in playBonus(), so the pause
        // must be long enough for them to take the tap.
        wait(1.5);
        touch();
    }
    // The whole text of a field has to be equal; a part of it does not count.
    bool says(std::string_view text) {
        return std::ranges::any_of(all<TextField>(), [&](auto* field) { return field->text() == text; });
    }
    vec::Sprite& popups() { return *ui()->viewPort().flashDisplaysContainer; }
    // A missing field gives the same empty string as an empty one, so a test can wait for a text
    // before its popup is there.
    std::string said(std::string_view field) {
        auto* words = popups().find<vec::TextField>(field);
        return words ? words->text() : "";
    }
    // The button is looked up again after the pause, so it must stay for that half second. The tap
    // goes to the centre of its bounds on the native stage, wherever the popup stands.
    void pressButton(std::string_view name) {
        until(name, [&] { return popups().find(name) != nullptr; });
        wait(0.5);
        program.click(popups().find(name)->boundsIn(ui()->viewPort().nativeStage()).center());
    }
    // Shows that client and server agree, not that anything was won. Tests that need a win also
    // compare with an earlier balance.
    void expectTheServersCoins() { EXPECT_EQ(player().coins(), whole(ask("User.get")["userinfo"]["coins"])); }

    std::vector<std::string> calls;
    int closed = 0, messages = 0;
};

TEST_F(BonusPlayTest, FreeSpinsAreOnASecondMachineAndPaidOnce) {
    enter("211");
    calls.clear();
    next(R"({"call": "Game.machineSpin", "bonus": "19", "spins": 5})");
    press(Console::spin);
    // The tap starts the game from its intro, and is repeated because the intro takes a while to
    // come.
    until("console of free spins", [&] {
        program.click({640, 644});
        return !all<BonusFreeSpinConsole>().empty();
    });
    // The room's own machine comes first in the list and is hidden while the second one plays the
    // free spins. Afterwards only the first may be left, visible again.
    auto machines = all<SlotMachineView>();
    ASSERT_EQ(machines.size(), 2u);
    EXPECT_FALSE(machines[0]->visible());
    EXPECT_EQ(all<BonusFreeSpinConsole>()[0]->text(BonusFreeSpinConsole::pendingFreeSpinCount).text(), "5");
    playBonus();
    finishSpin();

    // The spin that wins the game and its five free spins make 1 + 5 = 6.
    EXPECT_EQ(called("Game.machineSpin"), 6u);
    EXPECT_EQ(called("BonusGame.gameEnd"), 1u);
    EXPECT_EQ(all<SlotMachineView>().size(), 1u);
    EXPECT_TRUE(all<SlotMachineView>()[0]->visible());
    EXPECT_TRUE(all<BonusFreeSpinConsole>().empty());
    expectTheServersCoins();
}

TEST_F(BonusPlayTest, ACutOffBonusGoesOnAtTheNextVisit) {
    enter("211");
    next(R"({"call": "Game.machineSpin", "bonus": "19", "spins": 2})");
    // Set before the spin, because the end is called from within playBonus(). The refused call is
    // still counted below, but the game stays pending on the server.
    next(R"({"call": "BonusGame.gameEnd", "err": 7})");
    press(Console::spin);
    playBonus();
    finishSpin();
    EXPECT_EQ(called("BonusGame.gameEnd"), 1u);
    auto before = player().coins();

    leave();
    calls.clear();
    // The room is opened from the lobby and goes straight on with the waiting game, for which
    // playBonus() waits.
    bus().dispatch<LobbyScreenEvent>(LobbyScreenEvent::LOBBY_ROOM_CLICK, "211");
    playBonus();
    finishSpin();
    // Both free spins were played before the refusal, so the second visit has only the end to call
    // again.
    EXPECT_EQ(called("Game.machineSpin"), 0u);
    EXPECT_EQ(called("BonusGame.gameEnd"), 1u);
    // Equal is allowed, since two free spins may win nothing.
    EXPECT_GE(player().coins(), before);
    expectTheServersCoins();
}

TEST_F(BonusPlayTest, ATaskThatIsDoneIsPaidWhateverTheEndOfTheBonusGameTells) {
    // Special data as an answer carries it: one entry brings 5000 coins, the other 700.
    constexpr auto task = R"([{"type": "challenge", "data": {"coins": 5000, "challenge_id": 1}}])",
                   clovers = R"([{"type": "stpatricks_data", "data": {"coins": 700, "clovers": 3}}])";
    const struct {
        // The lists that go into the answers of the spin and of the game's end, where [] brings
        // nothing. If both bring something the coins add up: 5000 + 700 = 5700.
        const char *spin, *end;
        std::int64_t coins;
    } games[] = {{task, "[]", 5000}, {"[]", clovers, 700}, {task, clovers, 5700}};
    enter("205");
    for (auto& game : games) {
        // The answer to the end is scripted first, because pick() already spins and touches, and
        // the end may follow from that.
        next(fmt::format(R"({{"call": "BonusGame.gameEnd", "answer": {{"special_data": {}}}}})", game.end));
        pick("6", fmt::format(R"("answer": {{"special_data": {}}})", game.spin));
        playBonus();
        finishSpin();
        // The extra coins exist only in the scripted answers, so the client has to be ahead of the
        // server by just that much. The lead does not pile up over the rounds: the second expects
        // 700, not 5700.
        EXPECT_EQ(player().coins(), whole(ask("User.get")["userinfo"]["coins"]) + game.coins) << "which has none";
    }
}

/// Another server's.
TEST_F(BonusPlayTest, TheLastFreeSpinCountsThoughItsGameIsNotListedAnyMore) {
    std::vector<std::int64_t> shown;
    // Starts at -1, so that a close event that never came cannot pass for a win of 0.
    std::int64_t won = -1;
    bus().addListener(BonusFreeSpinWinEvent::UPDATE, game.get(),
                      [&](Event& event) { shown.push_back(dynamic_cast<BonusFreeSpinWinEvent&>(event).bonusWin); });
    bus().addListener(BonusGameCloseEvent::CLOSE, game.get(), [&](Event& event) {
        won = whole((*dynamic_cast<BonusGameCloseEvent&>(event).answer)["bonusActualWins"]);
    });
    enter("211");
    // Looks for stops that win something and start no game of their own. Each of the two free
    // spins then raises the win, and no further bonus gets in between.
    const auto stops = toJson(stopsFor("211", [](auto& spin) { return spin.won > 0 && spin.started.empty(); }));
    next(R"({"call": "Game.machineSpin", "bonus": "19", "spins": 2})");
    press(Console::spin);
    // The first script belongs to the spin that wins the game; this one and the next are for its
    // two free spins.
    next(fmt::format(R"({{"call": "Game.machineSpin", "stops": {}}})", stops));
    // The last free spin wins too, but its answer lists no pending game any more. The client still
    // has to add this win.
    next(fmt::format(R"({{"call": "Game.machineSpin", "stops": {}, "answer": {{"bonus_pending_data": []}}}})", stops));
    playBonus();
    finishSpin();
    ASSERT_EQ(shown.size(), 2u);
    EXPECT_GT(shown[0], 0);
    // The last sum shown during the free spins has to be the sum that the end of the game reports
    // as won.
    EXPECT_EQ(shown[1], won);
}

/// Fails when everything has been paid.
struct BrokenGame final : BonusGame {};
// Makes the end call right after the intro and throws when the answer comes. So the server has
// paid the game, and the client fails just before it could show a summary.
class BrokenGameMediator final : public BonusGameMediator {
    void onIntroComplete() override { makeGameEndCall(Value::record({{"play_out", 1}})); }
    void gameEndCallListener(const Value&) override { throw std::runtime_error("no summary"); }
};

TEST_F(BonusPlayTest, AGameThatCannotBeShownIsPaidAndTold) {
    const struct {
        const char *room, *spin, *load;
        bool isBroken; ///< and not only unknown
    } visits[] = {{"205", "Game.machineSpin", "Game.machineLoad", false},
                  {"8205", "Game.spin", "Game.instantiate", false},
                  {"205", "Game.machineSpin", "Game.machineLoad", true}};
    // Nothing here takes the added broken game back, so the visit that needs it stands last.
    for (auto& [room, spin, load, isBroken] : visits) {
        SCOPED_TRACE(fmt::format("{} {}", room, isBroken));
        if (isBroken) get<BonusGames>()->add<BrokenGame, BrokenGameMediator>("");
        enter(room);
        next(fmt::format(R"({{"call": "{}", "bonus": "9", "pick": 10, "spins": 30}})", spin));
        press(Console::spin);
        until("bonus game", [&] { return inBonus(); });
        // Leaves while the game is still on, so that it is pending at the next visit.
        bus().dispatch<RoomScreenEvent>(RoomScreenEvent::LOBBY_CLICK, true);
        untilLobby();
        const auto before = player().coins();
        // The content has become newer than the client.
        next(fmt::format(R"({{"call": "{}", "answer": {{
            "bonus_pending_data": [{{"bonus_game_id": "999", "pending_id": "1", "current_win": 0}}]}}}})",
                         load));
        // Opening the room makes the load call whose scripted answer names game 999 as pending.
        bus().dispatch<LobbyScreenEvent>(LobbyScreenEvent::LOBBY_ROOM_CLICK, room);
        // Searches anew at each call, because the popup does not exist yet when the waiting
        // begins.
        auto words = [this] { return ui()->viewPort().flashDisplaysContainer->find<vec::TextField>("txt_2"); };
        until("what it has paid", [&] { return words() != nullptr; });
        const std::string beginning = isBroken ? "This bonus game has to stop here." : "This one played by itself.";
        EXPECT_TRUE(words()->text().starts_with(beginning + " It paid you ")) << words()->text();
        get<PopupManager>()->closeAllPopups();
        finishSpin();
        // Strictly more, since the message has told of a payment; a balance that merely agrees
        // with the server's would not show one.
        EXPECT_GT(player().coins(), before);
        expectTheServersCoins();
        leave();
    }
}

TEST_F(BonusPlayTest, FreeSpinsThatAreCutOffEndOnceAndGoOnAtTheNextVisit) {
    count(BonusGameCloseEvent::CLOSE, closed);
    count(ApplicationEvent::HANDLE_ERROR, messages);
    // The first round has a free spin refused by the server, the second leaves for the lobby by
    // itself. Both have to close the game once and let it go on later.
    for (bool isRefused : {true, false}) {
        enter("211");
        next(R"({"call": "Game.machineSpin", "bonus": "19", "spins": 4})");
        press(Console::spin);
        until("console of free spins", [&] {
            program.click({640, 644});
            return !all<BonusFreeSpinConsole>().empty();
        });
        // Reset only when the free spins have begun, so that the counts cover nothing but the cut.
        closed = messages = 0;
        if (isRefused) {
            next(R"({"call": "Game.machineSpin", "err": 7})");
            until("end of the game", [&] { return !inBonus(); });
            finishSpin();
            leave();
        } else {
            bus().dispatch<RoomScreenEvent>(RoomScreenEvent::LOBBY_CLICK, true);
            untilLobby();
        }
        EXPECT_EQ(closed, 1);
        // The bool compares as a number: one message after a refusal, none after leaving.
        EXPECT_EQ(messages, isRefused) << "who leaves need not be told";
        expectTheServersCoins();
        bus().dispatch<LobbyScreenEvent>(LobbyScreenEvent::LOBBY_ROOM_CLICK, "211");
        playBonus();
        finishSpin();
        expectTheServersCoins();
        // An ordinary spin afterwards shows that nothing of the resumed game is left over to be
        // paid again.
        spin();
        expectTheServersCoins();
        leave();
    }
}

/// The server that it has started dies with it.
TEST_F(BonusPlayTest, AGameThatIsKilledInTheMidstGoesOnAtTheNextVisit) {
    // The first entry names std::pair so that the type can be deduced for the whole list. Room
    // 8211 is a classic one, which spins with another call.
    for (auto [machine, bonus] :
         {std::pair{"211", "19"}, {"8211", "19"}, {"210", "31"}, {"210", "30"}, {"205", "8"}, {"102", "42"}}) {
        SCOPED_TRACE(fmt::format("{} at {}", bonus, machine));
        // Taps the buttons of intro and summary, one more point at the bottom and the things to
        // pick, so that the same step moves every game in the list along.
        auto playOn = [&] {
            for (Point at : {Point{640, 620}, {640, 644}, {640, 720}}) program.click(at);
            touch();
        };
        enter(machine);
        next(fmt::format(R"({{"call": "{}", "bonus": "{}", "spins": 4}})",
                         isClassicRoom(get<SlotRoom>()->entry()) ? "Game.spin" : "Game.machineSpin", bonus));
        press(Console::spin);
        until("bonus game", [&] {
            playOn(); // a new level comes first
            return inBonus();
        });
        // Twenty rounds of half a second play for about ten seconds. The game must still be on
        // after that, or the restart would not hit it in the midst.
        for (int i = 0; i < 20; ++i) wait(0.5), playOn();
        EXPECT_TRUE(inBonus());
        // The client restarts while no server answers, and the server has to be up again before
        // logInAgain(). What is pending must therefore have outlived the server's process.
        server.stop();
        bus().dispatch<RestartEvent>(ApplicationEvent::GAME_RESTARTED);
        server.start();
        logInAgain();
        // Read after the new login, so it is the balance that the restarted server knows.
        const auto before = player().coins();
        bus().dispatch<LobbyScreenEvent>(LobbyScreenEvent::LOBBY_ROOM_CLICK, machine);
        until("bonus game", [&] { return inBonus(); });
        until("end of the bonus game", [&] {
            playOn();
            return !inBonus();
        });
        finishSpin();
        EXPECT_GE(player().coins(), before);
        expectTheServersCoins();
        spin();
        expectTheServersCoins();
        leave();
    }
}

TEST_F(BonusPlayTest, PicksBringCoinsOrFreeSpinsOfTheirOwnKind) {
    enter("205");
    const struct {
        const char* bonus;
        // Free spins that the game should bring: game 6 pays coins at once, while 7 and 9 get the
        // three of pick()'s default.
        std::size_t spins;
    } games[] = {{"6", 0}, {"7", 3}, {"9", 3}};
    for (auto& game : games) {
        calls.clear();
        pick(game.bonus);
        playBonus();
        finishSpin();
        // One more than the free spins, for the spin that won the game: 3 + 1 = 4 for games 7 and
        // 9.
        EXPECT_EQ(called("Game.machineSpin"), game.spins + 1) << game.bonus;
        EXPECT_EQ(called("BonusGame.gameEnd"), 1u) << game.bonus;
        expectTheServersCoins();
    }
    pick("8");
    until("free spins", [&] { return !all<BonusFreeSpinConsole>().empty(); });
    // The free spins of game 8 pay all ways. The room's model has to say so while they run and no
    // longer afterwards.
    EXPECT_TRUE(get<SlotRoom>()->model().paysAllWays());
    playBonus();
    EXPECT_FALSE(get<SlotRoom>()->model().paysAllWays());
}

TEST_F(BonusPlayTest, APickLetsAutoSpinGoOnByItself) {
    enter("205");
    const struct {
        const char *bonus, *brings;
        std::size_t freeSpins;
    } games[] = {{"6", R"("pick": 8)", 0}, {"7", R"("spins": 1)", 1}};
    for (auto& game : games) {
        SCOPED_TRACE(game.bonus);
        calls.clear();
        next(fmt::format(R"({{"call": "Game.machineSpin", "bonus": "{}", {}}})", game.bonus, game.brings));
        // The spin button is held down until the game is there, which turns on auto spin; press()
        // would only make one spin.
        const auto button = console().button(Console::spin)->boundsIn(program.stage()).center();
        program.press(button);
        until("bonus game", [&] { return inBonus() && all<BonusGame>()[0]->visible(); });
        program.release(button);
        wait(1.5);
        touch();
        // The winning spin, its free spins and the next automatic spin: 0 + 2 for game 6, 1 + 2 =
        // 3 for game 7.
        until("next spin", [&] { return called("Game.machineSpin") == game.freeSpins + 2; });
        EXPECT_FALSE(inBonus());
        // Stops auto spin, as otherwise new spins would follow and the balance would not come to
        // rest.
        press(Console::autoSpin);
        finishSpin();
        expectTheServersCoins();
    }
}

TEST_F(BonusPlayTest, AChosenWildHasTheScreenForItselfBeforeItsFreeSpins) {
    enter("205");
    int backgrounds = 0;
    count(RoomBackgroundEvent::CHANGE, backgrounds);
    pick("7", R"("pick": "crab", "spins": 2)");
    until("the wild", [&] { return says("Crab is your extra wild symbol!"); });
    // The things to pick have to be gone while the message stands, and after the pause the message
    // must still be there.
    EXPECT_TRUE(all<BonusThing>().empty());
    wait(2.5);
    EXPECT_TRUE(says("Crab is your extra wild symbol!"));
    until("free spins", [&] { return !all<BonusFreeSpinConsole>().empty(); });
    EXPECT_EQ(backgrounds, 0) << "they are played in the same room";
    // The picture of the chosen wild has to be on at least one reel strip, which proves that the
    // free spins really play with it.
    const auto face = get<SlotRoom>()->art()->texture("symbol_crab_wild_0001");
    ASSERT_TRUE(face);
    EXPECT_TRUE(std::ranges::any_of(all<ReelView>(), [&](auto* reel) {
        return std::ranges::any_of(reel->vo().strip, [&](auto& symbol) { return symbol->shown().image == face; });
    }));
    playBonus();
}

TEST_F(BonusPlayTest, AResumedPickPromisesTheFreeSpinsThatAreLeft) {
    enter("205");
    pick("8", R"("pick": 5)");
    // Five were won, so a count of 3 left means that two have begun.
    until("two free spins", [&] {
        auto consoles = all<BonusFreeSpinConsole>();
        return !consoles.empty() && consoles[0]->text(BonusFreeSpinConsole::pendingFreeSpinCount).text() == "3";
    });
    next(R"({"call": "Game.machineSpin", "err": 7})");
    until("end of the game", [&] { return !inBonus(); });
    finishSpin();
    leave();
    bus().dispatch<LobbyScreenEvent>(LobbyScreenEvent::LOBBY_ROOM_CLICK, "205");
    // The refusal may hit the third spin, which leaves 3, or that one may already be out, and then
    // the fourth is refused and 2 are left.
    until("the promise", [&] {
        touch();
        return says("YOU WON 3 FREE SPINS") || says("YOU WON 2 FREE SPINS");
    });
    playBonus();
    finishSpin();
    expectTheServersCoins();
}

TEST_F(BonusPlayTest, AMultiplierIsCountedUpToWhatWasDrawnAndNoFurther) {
    enter("205");
    next(R"({"call": "Game.machineSpin", "bonus": "9", "pick": 4, "spins": 1})");
    press(Console::spin);
    // Takes a value only if it is above zero and differs from the last one, so a number that
    // stands for several checks is listed once. A drawn 4 gives 1, 2, 3, 4.
    std::vector<std::int64_t> seen;
    until("free spins", [&] {
        for (auto& game : all<BonusGamePurpleFish>())
            if (const auto now = game->multiplier(); now > 0 && (seen.empty() || seen.back() != now))
                seen.push_back(now);
        return !all<BonusFreeSpinConsole>().empty();
    });
    EXPECT_EQ(seen, (std::vector<std::int64_t>{1, 2, 3, 4}));
    EXPECT_EQ(all<BonusFreeSpinConsole>()[0]->text(BonusFreeSpinConsole::aside).text(), "x4");
    playBonus();
}

TEST_F(BonusPlayTest, AGameIsBoughtOnceMore) {
    enter("205");
    calls.clear();
    const auto before = player().coins();
    pick("6");
    // The first attempt to hand in the purchase fails, so that the test can go through the repeat
    // without a second payment.
    next(R"({"call": "GooglePlay.processCreditBuy", "err": 1})");
    until("summary", [&] { return popups().find("bonus_retry_mc") != nullptr; });
    wait(10); // it stays as long as he thinks
    // The win is not in the balance while the summary stands. Pressing the retry button books it,
    // hence the strict comparison after that.
    const auto shown = player().coins();
    pressButton("bonus_retry_mc");
    EXPECT_GT(player().coins(), shown);
    pressButton("btn_1"); // too soon: it may have been meant for the summary
    EXPECT_TRUE(device->asked("startPayment").empty());
    pressButton("btn_1"); // yes, for 99 cents
    // The popup of the failure has one button and the offer before it two, so a missing btn_2
    // tells them apart.
    until("a pity", [&] { return popups().find("btn_1") && !popups().find("btn_2"); });
    pressButton("btn_1");
    wait(0.5);
    pressButton("btn_1"); // once more: he has paid already
    until("thanks", [&] { return said("txt_1") == "Purchase Success!"; });
    pressButton("btn_1");
    until("the next game",
          [&] { return !popups().find("bonus_retry_mc") && inBonus() && all<BonusGame>()[0]->visible(); });
    wait(1.5);
    touch();
    playBonus();
    finishSpin();
    // The first game and the bought one each have their end, but only the first came from a spin.
    EXPECT_EQ(called("BonusGame.gameEnd"), 2u);
    EXPECT_EQ(called("Game.machineSpin"), 1u);
    EXPECT_EQ(device->asked("finishTransaction").size(), 1u);
    expectTheServersCoins();
    wait(2); // the win counts up
    // The earlier balance dates from before the spin, so the bet has to be added back. With a bet
    // of 100, a balance that has grown by 400 means a win of 500.
    EXPECT_EQ(console().text(Console::win).text(),
              formatUint(player().coins() - before + get<SlotRoom>()->model().roomSpinVO->console->totalBet));
}

TEST_F(BonusPlayTest, WhoIsLedToTheLobbyWhileAGameEndsHasItsCoins) {
    enter("205");
    // The answer to the end comes late, which leaves time to go to the lobby between the call and
    // its answer.
    next(R"({"call": "BonusGame.gameEnd", "delay": 2000})");
    calls.clear();
    pick("6", R"("pays": [30])");
    until("the end", [&] { return called("BonusGame.gameEnd") > 0; });
    bus().dispatch<RoomScreenEvent>(RoomScreenEvent::LOBBY_CLICK, true);
    untilLobby();
    ask("User.get"); // behind the end
    expectTheServersCoins();
}

TEST_F(BonusPlayTest, WhoGetsCoinsForTheNextGameIsNotSentToTheMachine) {
    enter("205");
    pick("6");
    // The server grants the purchase as coins instead of a game, so the thanks must name the coins
    // and nothing may wait for a next game.
    next(R"({"call": "GooglePlay.processCreditBuy",
             "answer": [{"status": 1, "purchase_state": 0, "reward": {"coins": 2000}}]})");
    pressButton("bonus_retry_mc");
    until("the price", [&] { return popups().find("btn_1") != nullptr; });
    wait(2); // so that it is no mistake
    pressButton("btn_1");
    until("thanks", [&] { return said("txt_1") == "Purchase Success!"; });
    EXPECT_EQ(said("txt_2"), "You get 2,000 coins instead of the game.");
}

TEST_F(BonusPlayTest, AGameThatWaitsAndTheNextOfItsKindAreBothPaid) {
    enter("205");
    // Refuses the end of the first game only, so that it is still waiting when the second of its
    // kind is won.
    next(R"({"call": "BonusGame.gameEnd", "err": 7})");
    pick("6", R"("pays": [1])");
    playBonus();
    finishSpin();
    const auto before = player().coins(), bet = get<SlotRoom>()->model().roomSpinVO->console->totalBet;
    pick("6", R"("pays": [30])");
    playBonus();
    finishSpin();
    expectTheServersCoins();
    // Which of them comes first depends on the server.
    leave();
    bus().dispatch<LobbyScreenEvent>(LobbyScreenEvent::LOBBY_ROOM_CLICK, "205");
    until("the other", [&] { return inBonus(); });
    until("its end", [&] {
        touch();
        for (double y : {644.0, 620.0}) program.click({640, y});
        return !inBonus();
    });
    finishSpin();
    // The second spin costs one bet, its game pays 30 and the waiting one pays 1: -1 + 30 + 1 = 30
    // bets. Lines may add to that.
    EXPECT_GE(player().coins(), before + 30 * bet);
    expectTheServersCoins();
}

/// Reels on which symbols fall so often in one spin, and the boards that the server counts, the symbols of each reel
/// from the top.
struct Falls {
    // Plays spins by the server's own rules until one has exactly the wanted number of falls. That
    // makes one board more than falls, since the first board has not fallen. The loop ends only
    // when such a spin turns up.
    Falls(const std::string& machine, std::size_t wanted) {
        auto rules =
            server::readRules(readJsonFile(tests::pack / "gameserver/machines" / (machine + ".json")), machine);
        // The fixed seed finds the same spin in each run, as long as the rules stay the same.
        server::Dice dice(7);
        while (boards.size() != wanted + 1) {
            server::Seat seat;
            server::Spin spin{seat, dice, {5, 20}};
            rules->play(spin);
            // The stops of the first landing are all that a test hands to the server, which has to
            // arrive at the same later boards by itself.
            stops = rules->machine().listOf(spin.landings[0].stops);
            // Drops what a spin with another number of falls has left behind.
            boards.clear();
            wins.clear();
            for (auto& landing : spin.landings) {
                wins.push_back(landing.pays() * spin.bet.perLine);
                auto& board = boards.emplace_back();
                // Goes reel by reel and takes the top three rows, the order in which the test
                // reads the boards from the screen.
                for (std::size_t reel = 0; reel < rules->machine().reelCount(); ++reel)
                    for (std::size_t row = 0; row < 3; ++row)
                        board.push_back(rules->machine().symbol(landing.board[reel][row]).id);
            }
        }
    }
    Value stops;
    std::vector<std::vector<std::string>> boards;
    std::vector<std::int64_t> wins;
};

TEST_F(BonusPlayTest, SymbolsFallAsTheServerCountsThemAndTheirFreeSpinsArePaidOnce) {
    for (auto& [machine, bonus] : {std::pair<std::string, std::string>{"214", "25"}, {"218", "32"}}) {
        enter(machine);
        const Falls falls(machine, 4);
        std::vector<std::vector<std::string>> boards;
        std::vector<std::int64_t> coins, counted;
        // Owns the listener below; letting go of it ends the listening before the local lists go
        // away.
        auto listener = make<Object>();
        // Comes after the lines of each winning board, so four falls give four boards and four
        // balances. The fifth board wins no further fall and is added by hand below.
        bus().addListener(WinEvent::STOP_LINE_WIN, listener.get(), [&](Event&) {
            boards.push_back(seen());
            coins.push_back(player().coins());
        });
        next(toJson(
            Value::record({{"call", "Game.machineSpin"}, {"stops", falls.stops}, {"bonus", bonus}, {"spins", 3}})));
        calls.clear();
        // The bet of 100 is taken off before anything is won.
        auto balance = player().coins() - 100;
        press(Console::spin);
        until("bonus game", [&] { return inBonus(); });
        listener = nullptr;
        boards.push_back(seen());
        EXPECT_EQ(boards, falls.boards) << machine;
        // Each entry is the running sum, not the single win: from 900, wins of 20 and 50 give 920
        // and 970.
        for (std::size_t fall = 0; fall < 4; ++fall) counted.push_back(balance += falls.wins[fall]);
        EXPECT_EQ(coins, counted) << machine;

        playBonus();
        finishSpin();
        EXPECT_EQ(called("Game.machineSpin"), 4u) << machine;
        EXPECT_EQ(called("BonusGame.gameEnd"), 1u) << machine;
        EXPECT_EQ(all<SlotMachineView>().size(), 1u) << machine;
        expectTheServersCoins();
        leave();
    }
}

TEST_F(BonusPlayTest, ATapOnTheReelsShortensTheLinesOfAFall) {
    enter("218");
    const Falls falls("218", 3);
    auto& clock = program.loop().frameClock();
    // Measures from the first line shown to the end of the spin, so the turning of the reels
    // beforehand does not count.
    const auto seconds = [&](bool taps) {
        next(toJson(Value::record({{"call", "Game.machineSpin"}, {"stops", falls.stops}})));
        int lines = 0;
        double began = 0;
        auto listener = make<Object>();
        bus().addListener(WinEvent::PLAY_LINE_WIN, listener.get(), [&](Event&) {
            if (lines++ == 0) began = clock.now();
        });
        press(Console::spin);
        // An active console is not enough, as it could still be so from before the spin; lines
        // must have been shown as well.
        until("last board", [&] {
            if (taps && lines > 0) program.click({640, 380});
            return lines > 0 && console().activated();
        });
        finishSpin();
        return clock.now() - began;
    };
    // Both runs use the same stops and so have the same falls to show. The tapped one must be more
    // than three seconds shorter.
    const auto patient = seconds(false);
    EXPECT_LT(seconds(true), patient - 3);
}

} // namespace
} // namespace zumo
