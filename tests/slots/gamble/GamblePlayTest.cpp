/*
 * Plays the card gamble that follows a win, from the stake to the return to the room, and compares
 * the win shown, the player's balance and the server's. The fixture forces a win in room 101 and
 * keeps two numbers: win, and before, which is the balance with that win already in it. The stake
 * leaves the balance when the gamble starts, so an expected balance is before minus win plus
 * whatever comes back. Cards and failures are arranged with the server ahead of the click that
 * needs them.
 */
#include "slots/bonus/BonusGame.h"
#include "slots/gamble/CardGamble.h"
#include "slots/room/GambleEvents.h"
#include "tests/Paths.h"
#include "tests/slots/PlayedGame.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

/// A player who has won, and may gamble it.
class GamblePlayTest : public testing::Test, protected PlayedGame {
protected:
    GamblePlayTest() : PlayedGame(tests::pack) {
        logIn();
        program.setFrameRate(20);
        enter("101");
        count(GambleEndEvent::GAME_END, ends);
        next(R"({"players": {"level": 20}})"); // no new one by chance
        winCoins();
    }
    void winCoins() {
        nextWins("101");
        spin();
        // Reading the win waits until the display has counted up, so the balance taken next
        // already contains it.
        win = whole(parsed(Console::win));
        before = player().coins();
    }
    /// Numbers are shown with commas.
    std::string parsed(Console::Text text) {
        wait(2); // it counts up
        auto shown = console().text(text).text();
        std::erase(shown, ',');
        return shown;
    }
    void gamble() {
        press(Console::gamble);
        untilChoice();
    }
    void nextCard(int card) { next(fmt::format(R"({{"call": "Gamble.flip", "card": {}}})", card)); }
    // The screen may exist before it takes clicks, so both are asked for. The test for emptiness
    // comes first because the list is then indexed.
    void untilChoice() {
        until("choice", [&] { return !all<CardGamble>().empty() && all<CardGamble>()[0]->touchable(); });
    }
    void click(const char* piece) { program.click(*all<CardGamble>().at(0)->childNamed(piece)); }
    // Expects exactly one ended gamble since ends was last zero, so a test that comes here a
    // second time has to reset it.
    void untilRoom() {
        until("room", [&] { return all<CardGamble>().empty() && console().activated(); });
        EXPECT_EQ(ends, 1);
        EXPECT_FALSE(console().button(Console::gamble)->enabled());
    }

    int ends = 0;
    std::int64_t win = 0, before = 0;
};

TEST_F(GamblePlayTest, RightGuessesMultiplyTheWinAndAWrongOneTakesIt) {
    gamble();
    EXPECT_EQ(player().coins(), before - win) << "the stake lies on the table";
    EXPECT_FALSE(console().activated());
    nextCard(2);
    click("option_btn1"); // red
    untilChoice();
    EXPECT_EQ(whole(parsed(Console::win)), 2 * win);
    nextCard(4);
    click("option_btn6"); // club
    untilChoice();
    // A right colour doubles and a right suit multiplies by four, so the win grows from 1 to 2 to
    // 8 times. Collecting then gives before - win + 8 * win, which is before + 7 * win.
    EXPECT_EQ(whole(parsed(Console::win)), 8 * win);
    click("collect_btn1");
    untilRoom();
    EXPECT_EQ(player().coins(), before + 7 * win);
    EXPECT_EQ(whole(ask("User.get")["userinfo"]["coins"]), player().coins());

    ends = 0;
    winCoins();
    gamble();
    nextCard(2);
    click("option_btn2"); // black
    untilRoom();
    EXPECT_EQ(player().coins(), before - win);
    EXPECT_EQ(whole(ask("User.get")["userinfo"]["coins"]), player().coins());
}

TEST_F(GamblePlayTest, ACardThatIsAnnouncedTurnsAtOnce) {
    next(R"({"call": "Gamble.initiate", "answer": {"card_to_flip": 3}})");
    gamble();
    next(R"({"call": "Gamble.flip", "card": 3, "delay": 1000, "answer": {"card_to_flip": 2}})");
    // Counts the visible pictures beneath the gamble, so that a turned card shows as one more than
    // before the click.
    auto cards = [&] {
        std::vector<Image*> pictures;
        collect(*all<CardGamble>().at(0), pictures);
        return std::ranges::count_if(pictures, [](auto* picture) { return picture->visible(); });
    };
    const auto faceDown = cards();
    click("option_btn1");
    wait(0.1);
    EXPECT_EQ(cards(), faceDown + 1) << "before the server has answered";
    untilChoice();
    EXPECT_EQ(whole(parsed(Console::win)), 2 * win);
}

TEST_F(GamblePlayTest, ACutOffGambleGivesTheStakeBack) {
    gamble();
    // The error on the flip closes the gamble. The stake may return later than the room does, so
    // the balance is waited for.
    next(R"({"call": "Gamble.flip", "err": 7})");
    click("option_btn1");
    until("room", [&] { return all<CardGamble>().empty(); });
    finishSpin();
    untilRoom();
    until("coins", [&] { return player().coins() == before; });

    // Somebody is led to the lobby while he thinks.
    winCoins();
    gamble();
    bus().dispatch<RoomScreenEvent>(RoomScreenEvent::LOBBY_CLICK);
    untilLobby();
    until("coins", [&] { return player().coins() == before; });
    // One end for the failed flip and one for the way to the lobby. untilRoom is not called for
    // the second, as it accepts just one.
    EXPECT_EQ(ends, 2);
}

TEST_F(GamblePlayTest, WhoLosesHisConnectionKeepsWhatLayOnTheTable) {
    gamble();
    nextCard(2);
    click("option_btn1");
    untilChoice();
    // The doubled win lies on the table when the second flip finds no server. After the new login
    // it has been paid out: before - win + 2 * win, which is before + win.
    server.stop();
    click("option_btn1");
    until("the end of the gamble", [&] { return all<CardGamble>().empty(); });
    server.start();
    wait(2);
    program.click({640, 530}); // reload
    logInAgain();
    EXPECT_EQ(player().coins(), before + win);
    enter("101");
    EXPECT_FALSE(console().button(Console::gamble)->enabled());
}

TEST_F(GamblePlayTest, WhatABonusGameWonCanBeGambledToo) {
    leave();
    enter("205");
    next(R"({"call": "Game.machineSpin", "bonus": "6"})"); // coins at once
    press(Console::spin);
    until("bonus game", [&] { return !all<BonusGame>().empty(); });
    until("end of the bonus game", [&] {
        for (double y : {500.0, 620.0}) program.click({640, y});
        return all<BonusGame>().empty();
    });
    finishSpin();
    // Both numbers are taken anew, since those of the fixture belong to the win in the other room.
    before = player().coins();
    win = whole(parsed(Console::win));
    gamble();
    // With a win of zero the next check would hold even if nothing had been staked.
    EXPECT_GT(win, 0);
    EXPECT_EQ(player().coins(), before - win);
}

} // namespace
} // namespace zumo
