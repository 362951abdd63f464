/*
 * Checks classic rooms in which symbols fall, wheels mark cells, wilds appear or hidden symbols
 * turn over. Wishes placed with the server fix stops, bonus games or parts of an answer; the test
 * then spins and compares the symbols seen on the reels, the counted events and the coins with
 * what the server said. Bonus games share one helper that plays them to the end and adds a plain
 * spin, so that coins booked late show up as well.
 */
#include "slots/bonus/BonusConsole.h"
#include "slots/bonus/BonusGame.h"
#include "slots/machines/cascades/Cascades.h"
#include "slots/machines/changingreels/ColumnWilds.h"
#include "tests/Paths.h"
#include "tests/slots/PlayedGame.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

/// Classic rooms whose reels do more than turn.
class ClassicReelsTest : public testing::Test, protected PlayedGame {
protected:
    ClassicReelsTest() : PlayedGame(tests::pack) {
        logIn();
        program.setFrameRate(20);
        next(R"({"players": {"coins": 1000000}})");
    }
    // Puts a board into one list, reel after reel and row after row, so that it can be compared
    // with the symbols seen.
    static std::vector<std::string> symbolsOf(const Value& board) {
        std::vector<std::string> ids;
        for (auto& reel : board.items())
            for (auto& symbol : reel.items()) ids.push_back(text(symbol));
        return ids;
    }
    void expectTheServersCoins() { EXPECT_EQ(player().coins(), whole(ask("User.get")["userinfo"]["coins"])); }
    void playBonus(const char* wish) {
        next(wish);
        press(Console::spin);
        until("bonus game", [&] { return !all<BonusGame>().empty(); });
        // Clicks at both heights with each poll until no bonus game is left on the stage.
        until("end of the bonus game", [&] {
            for (double y : {644.0, 620.0}) program.click({640, y});
            return all<BonusGame>().empty();
        });
        finishSpin();
        expectTheServersCoins();
        spin();
        expectTheServersCoins();
    }
};

TEST_F(ClassicReelsTest, EachFallIsPaidAndClimbsTheLadder) {
    struct Case {
        const char *room, *bonus, *winningStops;
    };
    for (auto [room, bonus, stops] : {Case{"8214", "25", "8, 23, 14, 18, 3"}, {"8218", "32", "3, 15, 24, 28, 15"}}) {
        SCOPED_TRACE(room);
        enter(room);
        int falls = 0;
        count(AccumulatorEvent::PLAY_ACCUMULATOR, falls);
        next(fmt::format(R"({{"call": "Game.spin", "stops": [{}]}})", stops));
        spin();
        EXPECT_GT(falls, 0);
        expectTheServersCoins();
        // The text made by format lives until the call has returned, so the pointer stays valid
        // while the bonus game is played.
        playBonus(fmt::format(R"({{"call": "Game.spin", "bonus": "{}", "spins": 2}})", bonus).c_str());
        leave();
    }
}

TEST_F(ClassicReelsTest, FreeSpinsThatAreAddedCountUp) {
    enter("8214");
    FreeSpinsVO spins("25", parseJson(R"({"feature_pending_count": 10})"));
    spins.countsAhead = spins.gainsCountUp = true;
    bus().dispatch<ConsoleChangeEvent>(ConsoleEvent::CHANGE, make<BonusFreeSpinConsole>(spins));
    auto& left = all<BonusFreeSpinConsole>().at(0)->text(BonusFreeSpinConsole::pendingFreeSpinCount);
    const auto tell = [&](int count) {
        bus().dispatch<BonusFreeSpinWinEvent>(BonusFreeSpinWinEvent::UPDATE, count, 0);
    };
    EXPECT_EQ(left.text(), "10");
    // Raises 10 to 20, but the number climbs step by step: after a second it has come to 15.
    tell(20);
    wait(1);
    EXPECT_EQ(left.text(), "15");
    // The next spin begins.
    bus().dispatch<SlotMachineEvent>(SlotMachineEvent::START_SPIN, get<SlotRoom>()->machines().mainMachineId());
    EXPECT_EQ(left.text(), "15");
    EXPECT_GT(left.scaleX(), 1);
    // The spin that began takes one away without breaking off the climb, so it ends at 19 and not
    // at 20. The text is enlarged on the way and has its own size again at the end.
    wait(3.1);
    EXPECT_EQ(left.text(), "19");
    EXPECT_EQ(left.scaleX(), 1);
    // A lower number is shown at once, with no climb.
    tell(18);
    EXPECT_EQ(left.text(), "18");
}

TEST_F(ClassicReelsTest, AReelWheelIsSeenOnceAndOwedUntilTheServerHearsSo) {
    enter("8209");
    int wheels = 0, games = 0, errors = 0;
    count(BonusGameRGReelWheelMediator::START_REEL_WHEEL, wheels);
    count(BonusGameCreateEvent::CREATE, games);
    const auto turnWheel = [&] {
        next(R"({"call": "Game.spin", "bonus": "18"})");
        spin();
        expectTheServersCoins();
    };
    const auto comeBack = [&] {
        leave();
        enter("8209");
    };
    turnWheel();
    comeBack();
    // The server has heard of the first wheel, so coming back opens no bonus game.
    EXPECT_EQ(games, 0);

    // The server's answer to the end of the game fails once, so the second wheel is still owed.
    next(R"({"call": "BonusGame.gameEnd", "err": 1})");
    turnWheel();
    // Counting starts after the failure that was asked for, so errors stays 0 unless another one
    // follows.
    count(ApplicationEvent::HANDLE_ERROR, errors);
    spin();
    EXPECT_EQ(wheels, 2) << "it turns in its own spin only";
    // The owed wheel returns as a bonus game on the next visit. The visit after that must not
    // bring it again, and the number of wheels turned beside the reels stays at 2.
    comeBack();
    EXPECT_EQ(games, 1);
    comeBack();
    EXPECT_EQ(games, 1);
    EXPECT_EQ(errors, 0);
    spin();
    EXPECT_EQ(wheels, 2);
    expectTheServersCoins();
}

TEST_F(ClassicReelsTest, AReelWheelIsSeenInEveryCellThatItMarks) {
    // The same message marks one cell in the first room and two in the second; in both, row 0 of
    // reel 2 is among them.
    for (auto [id, cells] : {std::pair{"209", 1}, {"8209", 2}}) {
        SCOPED_TRACE(id);
        enter(id);
        auto& machine = *get<SlotRoom>()->machines().main();
        bus().dispatch<SlotMachineEvent>(
            BonusGameRGReelWheelMediator::START_REEL_WHEEL, machine.id(),
            parseJson(R"({"highLightReelWheel": [[1], {"7": 1}, {"2": 0}], "multiplier": "3x"})"));
        wait(3);
        int marked = 0;
        for (auto& reel : machine.getVO()->reels)
            for (int row = 0; row < reel->rows; ++row) marked += reel->shownIn(row).shown().id == "reelWheel";
        EXPECT_EQ(marked, cells);
        EXPECT_EQ(machine.getVO()->reels[2]->shownIn(0).shown().id, "reelWheel");
        leave();
    }
}

TEST_F(ClassicReelsTest, ReelsStopOnWhatTheServerSaysToLieThere) {
    next(R"({"players": {"xp": -100000}})");
    const auto reel = Value::list({"10103", "10105", "10107"});
    const auto board = Value::list({reel, reel, reel, reel, reel});
    const auto told = symbolsOf(board);
    enter("8101");
    // Just the board is replaced in the answer, and for one spin; the spin after it must show
    // something else.
    server.next(Value::record({{"call", "Game.spin"}, {"answer", Value::record({{"display", board}})}}));
    spin();
    EXPECT_EQ(seen(), told);
    spin();
    EXPECT_NE(seen(), told);
    leave();

    // Wilds that a free spin has made.
    enter("8211");
    Value shown;
    bool areSame = true;
    int spins = 0;
    // The board is stored when the answer arrives and compared when the reels have stopped, so
    // each spin is held against its own answer.
    bus().addListener(ActionGetSpinData::SPIN_RESPONSE, game.get(),
                      [&](Event& event) { shown = dynamic_cast<GameEvent&>(event).data()["board"]; });
    bus().addListener(SlotMachineEvent::SPIN_ANIMATION_COMPLETE, game.get(), [&](Event&) {
        ++spins;
        areSame = areSame && seen() == symbolsOf(shown);
    });
    playBonus(R"({"call": "Game.spin", "bonus": "19", "spins": 5})");
    // One paid spin, five free ones and the plain spin at the end; the count also proves that
    // boards were compared at all.
    EXPECT_GT(spins, 5);
    EXPECT_TRUE(areSame);
}

TEST_F(ClassicReelsTest, WhatFallsIsWhatTheServerTells) {
    enter("8214");
    // Three landings mean that symbols fall twice, and no bonus game may begin, as it would come
    // in between.
    const auto stops = stopsFor("8214", [](auto& spin) { return spin.landings.size() == 3 && spin.started.empty(); });
    server.next(Value::record({{"call", "Game.spin"}, {"stops", stops}}));
    std::vector<std::string> told, last;
    bus().addListener(ActionGetSpinData::SPIN_RESPONSE, game.get(), [&](Event& event) {
        // Index 2 is the third and last landing. Just the first answer is kept, because the held
        // button makes further spins follow.
        if (told.empty()) told = symbolsOf(dynamic_cast<GameEvent&>(event).data()["winning_objects"][2]["board"]);
    });
    bus().addListener(
        SpinEvent::TRIGGER_AUTO_SPIN, game.get(), [&](Event&) { last = seen(); }, 1);
    // While spins follow by themselves, too.
    const auto at = console().button(Console::spin)->boundsIn(program.stage()).center();
    program.press(at);
    until("spin", [&] { return !told.empty(); });
    program.release(at);
    until("end of spin", [&] { return !last.empty(); });
    EXPECT_EQ(last, told);
}

// The wish makes the server hide symbols in a plain spin. The bonus game then goes through three
// free spins in the same room, with the coins compared after both.
TEST_F(ClassicReelsTest, HiddenSymbolsTurnOverAlsoInFreeSpins) {
    enter("8213");
    next(R"({"call": "Game.spin", "hides": "express"})");
    spin();
    expectTheServersCoins();
    playBonus(R"({"call": "Game.spin", "bonus": "21", "spins": 3})");
}

} // namespace
} // namespace zumo
