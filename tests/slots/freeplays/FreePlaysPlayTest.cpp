/*
 * Plays free games from purchase to payout against a scripted server. Constructing the fixture
 * logs in and buys a pack, so each test starts in the lobby with ten free plays; it then chooses a
 * machine and watches the plays run by themselves. Two counts matter throughout: those taken along
 * to the machine and those left in the player's inventory. Coins are compared with what the server
 * holds, which shows whether a win or a consolation was booked once, twice or not at all.
 */
#include "rules/ClassicRoom.h"
#include "runtime/vector/TextField.h"
#include "slots/bonus/BonusGame.h"
#include "slots/freeplays/FreePlaySelection.h"
#include "slots/hud/HUDFreeGame.h"
#include "slots/lobby/LobbyView.h"
#include "tests/Paths.h"
#include "tests/slots/PlayedGame.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

/// Free plays as the player comes by them, chooses and plays them.
class FreePlaysPlayTest : public testing::Test, protected PlayedGame {
protected:
    FreePlaysPlayTest() : PlayedGame(tests::pack) {
        logIn();
        wait(1);
        buyPack();
    }

    // Null while no such part is on display, which the waiting conditions below use as their test.
    vec::DisplayObject* part(std::string_view name) const {
        return ui()->viewPort().flashDisplaysContainer->find(name);
    }
    void press(std::string_view name) {
        // Waits for the part to appear, so callers can press buttons of windows that are still on
        // their way.
        until(name, [&] { return part(name) != nullptr; });
        wait(0.1);
        program.click(part(name)->boundsIn(ui()->viewPort().nativeStage()).center());
    }
    void pressPlay() {
        for (auto* button : all<Animation>())
            if (button->id() == "btn_play") return program.click(*button);
    }
    // Asks the server anew each time instead of trusting the player's own count, so the two can be
    // compared.
    std::int64_t balance() { return whole(ask("User.get")["userinfo"]["coins"]); }
    /// A pack of coins with ten of them.
    void buyPack() {
        program.click({1145, 50});
        until("store", [this] { return part("slot_2") != nullptr; });
        wait(1);
        press("slot_2");
        press("btn_1");
        press("mc_close");
        // Waits for exactly ten, so this works only for a player who has none yet.
        until("free plays", [this] { return player().inventoryFreeGameCount == 10; });
        wait(0.5);
    }
    void chooseMachine(std::int64_t count = 10) {
        program.click({1220, 150}); // and the tip that tells of them goes
        // One press takes off one play: from 10 to 3 takes seven presses. A count at or above the
        // inventory presses nothing and takes all of them.
        for (auto i = player().inventoryFreeGameCount; i > count; --i) press("minus_btn_mc");
        press("btn_1");
        until("selection", [this] { return !all<FreePlaySelection>().empty(); });
        wait(3);
        pressPlay();
        until("machine", [this] { return ui()->roomView() && ui()->roomView()->visible(); });
    }
    /// The next spin at this machine wins, or does not.
    void nextIs(bool isLucky) {
        auto& room = *get<SlotRoom>();
        // Picks stops from the room's own possible outcomes. Spins that start something further
        // are passed over, since that would interrupt the row of free plays.
        const auto stops =
            stopsFor(room.id(), [&](auto& spin) { return (spin.won > 0) == isLucky && spin.started.empty(); });
        // Classic rooms spin through another call; an answer prepared for the wrong one would
        // never be used.
        const auto* call = isClassicRoom(room.entry()) ? "Game.spin" : "Game.machineSpin";
        // Answers are prepared ahead, so several calls in a row settle several coming spins in
        // that order.
        server.next(Value::record({{"call", call}, {"stops", stops}}));
    }
};

TEST_F(FreePlaysPlayTest, TheTipWaitsUntilNothingLiesOverIt) {
    auto isTold = [this] {
        return std::ranges::any_of(
            all<Animation>(), [](auto* art) { return art->id() == "free_play_tip_afterpurchase" && art->visible(); });
    };
    EXPECT_TRUE(isTold());
    bus().dispatch<PlaqueEvent>(PlaqueEvent::SHOW, PlaqueParamVO::message("", "News"), true);
    press("btn_1");
    until("the lobby", [this] { return get<PopupManager>()->onStage() == 0; });
    // Closing the last window brings the tip back without anything else being done.
    EXPECT_TRUE(isTold());

    bus().dispatch<FreePlaysGivenEvent>(FreePlaysGivenEvent::FREE_PLAY_UPDATE, true);
    press("btn_1");
    until("selection", [this] { return !all<FreePlaySelection>().empty(); });
    EXPECT_FALSE(isTold()) << "it would point at the way back";
    // The same spot that opened the choice now leads back to the lobby.
    program.click({1220, 150});
    until("the lobby", [this] { return all<FreePlaySelection>().empty(); });
    EXPECT_TRUE(isTold());
    program.click({640, 700});
    EXPECT_FALSE(isTold());
}

/// In newer rooms and in classic ones, also where the server tells no more than it must.
class FreePlaysInRooms : public FreePlaysPlayTest, public testing::WithParamInterface<std::pair<const char*, bool>> {
protected:
    FreePlaysInRooms() {
        const auto [lobby, isStranger] = GetParam();
        // Doubled braces are literal ones for fmt, so this yields {"stranger": 1} or {"stranger":
        // 0}.
        next(fmt::format(R"({{"stranger": {}}})", int(isStranger)));
        bus().dispatch<LobbyScreenEvent>(LobbyScreenEvent::CHANGE_LOBBY, lobby);
        wait(1);
    }
};
// Lobby 7 leads to classic rooms and lobby 1 to newer ones; the flag says whether the server is
// sparing with what it tells.
INSTANTIATE_TEST_SUITE_P(All, FreePlaysInRooms,
                         testing::Values(std::pair("1", true), std::pair("7", true), std::pair("7", false)));

TEST_P(FreePlaysInRooms, AreAllPlayedAndTheCoinsAreRight) {
    std::string said;
    bus().addListener(FreePlaysMessageEvent::MESSAGE, game.get(),
                      [&](Event& event) { said = dynamic_cast<FreePlaysMessageEvent&>(event).message; });
    // The rounds build on each other: ten plays become 7 after the lucky one and 4 after the
    // other, which is where the 4 in the text below comes from.
    for (bool isLucky : {true, false}) {
        const auto before = player().inventoryFreeGameCount;
        chooseMachine(3);
        EXPECT_EQ(get<TakenFreePlays>()->count(), 3);
        EXPECT_EQ(isClassicRoom(get<SlotRoom>()->entry()), GetParam().first == std::string_view("7"));
        for (int i = 0; i < 3; ++i) nextIs(isLucky);
        // A win ends in its own window, a round without one in a plain message with btn_1.
        until("the end", [&] { return part(isLucky ? "free_game_win" : "btn_1"); });
        wait(0.2);
        // The console must stay locked while the closing window is up; it is released once that
        // has been pressed away.
        EXPECT_FALSE(console().activated());
        EXPECT_EQ(said, fmt::format("You still have {} to play.", before - 3)) << "under the reels";
        if (!isLucky) EXPECT_EQ(dynamic_cast<vec::TextField&>(*part("txt_2")).text(), "You still have 4 to play.");
        press(isLucky ? "back_btn" : "btn_1");
        until("the room", [this] { return console().activated(); });
        EXPECT_EQ(player().coins(), balance());
        EXPECT_EQ(player().inventoryFreeGameCount, before - 3);
        leave();
    }
}

TEST_P(FreePlaysInRooms, WhatTheyHadWonWhenHeWasCutOffIsNotForgotten) {
    chooseMachine(2);
    // Remembered because the restart discards the room, and the player has to return to the same
    // machine.
    const auto machine = get<SlotRoom>()->id();
    // The first play wins and the second does not, so the win has to survive from before the
    // break.
    for (bool isLucky : {true, false}) nextIs(isLucky);
    // One left of two means that the first is over and its win is at stake when the restart comes.
    until("the second", [this] { return get<TakenFreePlays>()->count() == 1; });
    bus().dispatch<RestartEvent>(ApplicationEvent::GAME_RESTARTED);
    logInAgain();
    bus().dispatch<LobbyScreenEvent>(LobbyScreenEvent::LOBBY_ROOM_CLICK, machine);
    // Three ways to end are accepted here, so that a wrong one fails in the checks below and not
    // by waiting in vain.
    until("the end", [this] {
        return part("free_game_win") || part("btn_1") ||
               (ui()->roomView() && ui()->roomView()->visible() && console().activated());
    });
    EXPECT_FALSE(part("btn_1")) << "he was lucky";
    EXPECT_EQ(part("free_game_win") != nullptr, !GetParam().second) << "if the server tells";
}

/// An operator's gift may come over any lobby.
TEST_F(FreePlaysPlayTest, TheMachineIsChosenWhereNothingHasToBePaid) {
    // First the lobby shown, then the one where the machine must be chosen: 2 and 5 lead to 1,
    // while 7 stays where it is.
    for (auto [shown, chosenIn] : {std::pair{"2", "1"}, {"5", "1"}, {"7", "7"}}) {
        bus().dispatch<LobbyScreenEvent>(LobbyScreenEvent::CHANGE_LOBBY, shown);
        wait(1);
        get<PopupManager>()->closeAllPopups(); // how contests work
        bus().dispatch<FreePlaysGivenEvent>(FreePlaysGivenEvent::FREE_PLAY_UPDATE, true);
        press("btn_1");
        until("selection", [this] { return !all<FreePlaySelection>().empty(); });
        // Checks hidden lobbies as well: the chosen one must be visible and the others must not.
        for (auto* lobby : all<LobbyView>())
            EXPECT_EQ(lobby->visible(), text(lobby->lobby["lobby_type_id"]) == chosenIn) << shown;
        // Gives up the selection so that the next round starts from a lobby again.
        all<FreePlaySelection>()[0]->dispatchNativeEvent(FreePlaySelection::GIVEN_UP);
    }
}

TEST_F(FreePlaysPlayTest, NothingIsSaidWhereNoneAreToBePlayed) {
    // Three ways for a server to say that there are none. The last even names a consolation, which
    // must be neither announced nor added to the coins.
    for (auto* none : {"[]", "0", R"({"freespin_remaining": 0, "freeplay_consolation": 500})"}) {
        next(fmt::format(R"({{"call": "Game.machineLoad", "answer": {{"inventory": {}}}}})", none));
        enter("101");
        wait(1);
        EXPECT_EQ(get<PopupManager>()->onStage(), 0u) << none;
        EXPECT_EQ(player().coins(), balance()) << none;
        leave();
    }
}

TEST_F(FreePlaysPlayTest, AServerNeedNotTellWhatStaysAsItIs) {
    chooseMachine(3);
    // A set, so that three spins with the same bet leave a single entry.
    std::set<std::int64_t> bets;
    bus().addListener(SlotMachinSpinEvent::SPIN, game.get(), [&](Event& event) {
        bets.insert(dynamic_cast<SlotMachinSpinEvent&>(event).settings->console->currentBet);
    });
    for (int i = 0; i < 3; ++i) next(R"({"call": "Game.machineSpin", "answer": {"inventory": []}})");
    // The stops are left to chance here, so either ending will do.
    until("the end", [&] { return part("free_game_win") || part("btn_1"); });
    EXPECT_EQ(bets.size(), 1u);
    EXPECT_FALSE(bets.contains(0));
}

TEST_F(FreePlaysPlayTest, ABonusGameThatWasCutOffConsolesWhoHasWonNothing) {
    enter("205");
    next(R"({"call": "Game.machineSpin", "bonus": "6"})");
    // Qualified, because the fixture's own press() hides the one that takes a console button.
    PlayedGame::press(Console::spin);
    until("bonus game", [this] { return !all<BonusGame>().empty(); });
    // Leaves in the middle of the bonus game, so its end is settled when the machine is entered
    // again.
    bus().dispatch<RoomScreenEvent>(RoomScreenEvent::LOBBY_CLICK, true);
    untilLobby();
    next(R"({"call": "BonusGame.gameEnd", "answer": {"inventory": {"freeplay_consolation": 700}}})");
    bus().dispatch<LobbyScreenEvent>(LobbyScreenEvent::LOBBY_ROOM_CLICK, "205");
    // The condition also acts: until the consolation shows, each check clicks at two heights to
    // get past whatever is waiting for the player.
    until("consolation", [this] {
        if (part("free_game_no_win")) return true;
        for (double y : {440.0, 620.0}) program.click({640, y});
        return false;
    });
    press("back_btn");
    until("the room", [this] { return console().activated(); });
    // The consolation stood only in the prepared answer, so the server's own balance lacks those
    // 700.
    EXPECT_EQ(player().coins(), balance() + 700) << "which this server knows nothing of";
}

TEST_F(FreePlaysPlayTest, WhatWasCutOffGoesOnInTheSameMachine) {
    chooseMachine();
    auto machine = get<SlotRoom>()->id();
    // Eight of ten left: two have been taken when the restart cuts in.
    until("some of them", [this] { return get<TakenFreePlays>()->count() == 8; });
    bus().dispatch<RestartEvent>(ApplicationEvent::GAME_RESTARTED);
    logInAgain();
    until("the others", [this] { return player().inventoryFreeGameCount == 8; });
    bus().dispatch<LobbyScreenEvent>(LobbyScreenEvent::LOBBY_ROOM_CLICK, machine);
    // Entering the machine is enough to go on; no selection is made a second time.
    until("the next", [this] { return get<TakenFreePlays>()->count() == 7; });
}

TEST_F(FreePlaysPlayTest, WhoHasEnoughLeavesWithTheOthers) {
    chooseMachine();
    // The count drops as a play begins, so at 9 the first one is still turning.
    until("reels that turn", [this] { return get<TakenFreePlays>()->count() == 9; });
    wait(1.5);
    leave();
    const auto left = whole(ask("Inventory.getInventoryDetails")[0]["freespin_count"]);
    // How many more began before leaving depends on timing, so up to three used plays are
    // accepted.
    EXPECT_GE(left, 7);
    EXPECT_EQ(player().inventoryFreeGameCount, left);
    EXPECT_EQ(player().coins(), balance()) << "with the win of the last one";
    // Long enough for further plays to show up in the server's count if any were still being made.
    wait(5);
    EXPECT_EQ(whole(ask("Inventory.getInventoryDetails")[0]["freespin_count"]), left)
        << "nothing is played without him";
}

TEST_F(FreePlaysPlayTest, AfterAFailureNothingLooksFree) {
    std::string said;
    bus().addListener(FreePlaysMessageEvent::MESSAGE, game.get(),
                      [&](Event& event) { said = dynamic_cast<FreePlaysMessageEvent&>(event).message; });
    chooseMachine();
    until("some of them", [this] { return get<TakenFreePlays>()->count() == 8; });
    // The failure hits the third play. It must drop the taken plays to 0 and clear the message, or
    // the next spin would look free.
    next(R"({"call": "Game.machineSpin", "err": 1})");
    finishSpin();
    EXPECT_EQ(get<TakenFreePlays>()->count(), 0);
    EXPECT_EQ(said, "");
    auto before = player().coins();
    // Fixed stops keep chance out of it: the coins must fall, which a large win would prevent.
    next(R"({"call": "Game.machineSpin", "stops": [19, 0, 15, 8, 17]})");
    spin();
    EXPECT_LT(player().coins(), before) << "this one is paid for";
    // Still eight, as neither the failed play nor the paid spin may use one up.
    EXPECT_EQ(whole(ask("Inventory.getInventoryDetails")[0]["freespin_count"]), 8);
}

} // namespace
} // namespace zumo
