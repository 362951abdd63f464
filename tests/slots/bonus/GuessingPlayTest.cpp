/*
 * Plays the two guessing games of room 206 and checks their texts, their sums and the coins paid.
 * The fixture enters the room, and its helpers script the number to be drawn, tap, and wait for
 * the next question or the end. Texts are looked for on the game's own screen, so the room behind
 * it cannot answer for it.
 */
#include "slots/machines/guessing/HiLo.h"
#include "slots/machines/guessing/PickAWin.h"
#include "tests/Paths.h"
#include "tests/slots/PlayedGame.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

// The start point also leads on from the result of a guess to the next question.
constexpr Point start{640, 644}, lower{475, 737}, higher{783, 737}, collectCoins{1115, 737}, closeSummary{640, 620};

/// A player who guesses.
class GuessingPlayTest : public testing::Test, protected PlayedGame {
protected:
    GuessingPlayTest() : PlayedGame(tests::pack) {
        logIn();
        program.setFrameRate(20);
        enter("206");
    }

    bool inBonus() { return !all<BonusGame>().empty(); }
    /// Whether the game's screen has this text on it.
    bool says(std::string_view text) {
        std::vector<TextField*> texts;
        if (inBonus()) collect(*all<BonusGame>()[0], texts);
        return std::ranges::any_of(texts, [&](auto* field) { return field->text() == text; });
    }
    // Relies on the guesses left being the first number on the game's screen, and needs a game to
    // be on.
    std::string guessesLeft() {
        std::vector<DigitalNumberSprite*> numbers;
        collect(*all<BonusGame>()[0], numbers);
        return numbers.at(0)->text();
    }
    void untilQuestion(Point click) {
        until("the next guess", [&] {
            // Taps only while the question is missing, so no tap falls on it once it is there. The
            // text alone is not enough, since the game may not yet take touches.
            if (!says("Higher or lower?")) program.click(click);
            return says("Higher or lower?") && all<BonusGame>()[0]->touchable() && all<BonusGame>()[0]->visible();
        });
    }
    // The number has to be scripted before the tap, which makes the call.
    void guess(Point button, int drawn) {
        next(fmt::format(R"({{"call": "BonusGame.gameStart", "pick": {}}})", drawn));
        program.click(button);
    }
    void untilOver() {
        until("end of the game", [&] {
            program.click(closeSummary);
            return !inBonus();
        });
        finishSpin();
    }
    std::int64_t serversCoins() { return whole(ask("User.get")["userinfo"]["coins"]); }
};

TEST_F(GuessingPlayTest, HiLoClimbsWithRightGuessesAndGoesOnAfterACut) {
    const auto before = player().coins(); // the bells give back the bet, and lines may win
    next(R"({"call": "Game.machineSpin", "bonus": "10", "pick": 6})");
    press(Console::spin);
    untilQuestion(start);
    EXPECT_TRUE(says("6"));
    EXPECT_EQ(guessesLeft(), "6");

    // From 6 to 9 is higher, so the guess is right and brings 300.
    guess(higher, 9);
    until("praise", [&] { return says("Right! On to the next."); });
    EXPECT_TRUE(says("300")) << "three bets of 100";
    untilQuestion(start);
    EXPECT_TRUE(says("9")) << "the new number stands on the left";

    // From 9 to 2 is lower, so the guess is wrong: it costs a guess but leaves the 300 alone.
    guess(higher, 2);
    until("comfort", [&] { return says("Oh no! It went the other way."); });
    EXPECT_TRUE(says("300"));
    untilQuestion(start);

    next(R"({"call": "BonusGame.gameStart", "err": 7})");
    program.click(lower);
    until("end of a game that cannot go on", [&] { return !inBonus(); });
    finishSpin();
    leave();
    bus().dispatch<LobbyScreenEvent>(LobbyScreenEvent::LOBBY_ROOM_CLICK, "206");
    untilQuestion(start);
    EXPECT_TRUE(says("2"));
    EXPECT_TRUE(says("300"));
    // Two of the six guesses are used up. The refused one does not count, so 6 - 2 = 4.
    EXPECT_EQ(guessesLeft(), "4");

    wait(0.3); // what nobody sees yet feels no touch
    program.click(collectCoins);
    untilOver();
    EXPECT_GE(player().coins(), before + 300);
    EXPECT_EQ(player().coins(), serversCoins());
}

TEST_F(GuessingPlayTest, AHouseShowsWhatWasWonAndPaysIt) {
    const auto before = player().coins(); // the bells give back the bet, and lines may win
    next(R"({"call": "Game.machineSpin", "bonus": "11", "pick": 20})");
    press(Console::spin);
    until("houses", [&] { return inBonus() && all<BonusGame>()[0]->visible(); });
    program.click({1048, 560});
    std::vector<DigitalNumberSprite*> amounts;
    collect(*all<BonusGame>()[0], amounts);
    ASSERT_EQ(amounts.size(), 3u);
    // The pick of 20 is worth 20 bets of 100. The tapped house is the third, and the other two
    // must show something else.
    EXPECT_EQ(amounts[2]->text(), "2,000");
    EXPECT_NE(amounts[0]->text(), "2,000");
    EXPECT_NE(amounts[1]->text(), "2,000");
    until("end of the game", [&] { return !inBonus(); });
    finishSpin();
    EXPECT_GE(player().coins(), before + 2000);
    EXPECT_EQ(player().coins(), serversCoins());
}

} // namespace
} // namespace zumo
