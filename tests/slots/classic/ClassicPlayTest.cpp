#include "slots/bonus/BonusConsole.h"
#include "slots/bonus/BonusGame.h"
#include "slots/gamble/CardGamble.h"
#include "slots/room/GambleEvents.h"
#include "slots/spin/BonusActions.h"
#include "tests/Paths.h"
#include "tests/slots/PlayedGame.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

class ClassicPlayTest : public testing::Test, protected PlayedGame {
protected:
    ClassicPlayTest() : PlayedGame(tests::pack) {
        logIn();
        program.setFrameRate(20);
    }
    std::int64_t coinsAtServer() { return whole(ask("User.get")["userinfo"]["coins"]); }
    /// Plays a bonus game by pressing wherever its screens have a button.
    void play(const std::function<bool()>& done) {
        until("the game's course", [&] {
            for (double y : {644.0, 620.0}) program.click({640, y});
            return done();
        });
    }
};

TEST_F(ClassicPlayTest, AWinIsPaidAndGambledAndTheBoardStaysForTheNextVisit) {
    enter("8101");
    while (!console().button(Console::gamble)->enabled()) spin();
    EXPECT_EQ(player().coins(), coinsAtServer());
    press(Console::gamble);
    until("choice", [&] { return !all<CardGamble>().empty() && all<CardGamble>()[0]->touchable(); });
    next(R"({"call": "Gamble.flip", "card": 2})");
    program.click(*all<CardGamble>()[0]->childNamed("option_btn2")); // black
    until("room", [&] { return all<CardGamble>().empty() && console().activated(); });
    EXPECT_EQ(player().coins(), coinsAtServer());

    const auto board = seen();
    EXPECT_EQ(board.size(), 15u);
    leave();
    enter("8101");
    EXPECT_EQ(seen(), board);
    spin();
    EXPECT_NE(seen(), board);
    EXPECT_EQ(player().coins(), coinsAtServer());
}

TEST_F(ClassicPlayTest, FreeSpinsTurnTheRoomsOwnReels) {
    enter("8211");
    int spins = 0;
    count(SlotMachinSpinEvent::SPIN, spins);
    next(R"({"call": "Game.spin", "bonus": "19", "spins": 3})");
    press(Console::spin);
    until("bonus game", [&] { return !all<BonusGame>().empty(); });
    play([&] { return !all<BonusFreeSpinConsole>().empty(); });
    EXPECT_EQ(all<SlotMachineView>().size(), 1u);
    play([&] { return all<BonusGame>().empty(); });
    const auto last = seen();
    finishSpin();
    EXPECT_EQ(spins, 4);
    EXPECT_EQ(seen(), last) << "the last board stays";
    wait(0.5);
    EXPECT_EQ(console().y(), 0) << "the console is back";
    EXPECT_EQ(player().coins(), coinsAtServer());
    spin();
    EXPECT_EQ(spins, 5);
    EXPECT_EQ(player().coins(), coinsAtServer());
}

} // namespace
} // namespace zumo
