/*
 * Plays the map bonus of two rooms through the program. A wish queued with next() settles what the
 * server draws, clicks pick the places, and the texts on screen are compared with the drawn
 * prizes. A test enters a room, comes to the map with open(), picks, and leaves the game with
 * untilOver(). At the end the player's coins are compared with those the server holds, so both
 * sides must have counted alike.
 */
#include "slots/bonus/BonusConsole.h"
#include "slots/machines/mappicks/MapGame.h"
#include "tests/Paths.h"
#include "tests/slots/PlayedGame.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

constexpr Point startButton{640, 644}, closeButton{640, 620};

/// A player who looks under places on a map.
class MapPlayTest : public testing::Test, protected PlayedGame {
protected:
    MapPlayTest() : PlayedGame(tests::pack) {
        logIn();
        program.setFrameRate(20);
    }

    bool inBonus() { return !all<BonusGame>().empty(); }
    std::vector<PlaceButton*> places() {
        auto found = all<PlaceButton>();
        std::erase_if(found, [](auto* place) { return !place->visible(); });
        return found;
    }
    /// What the three counters say.
    std::vector<std::string> counts() {
        // Takes just the direct children of the game, in display order: picks left, coins won and
        // free spins won, such as 3, 300 and 0. at(0) throws if no bonus game is on screen.
        std::vector<TextField*> texts;
        for (auto& child : all<BonusGame>().at(0)->children())
            if (auto* field = dynamic_cast<TextField*>(child.get())) texts.push_back(field);
        std::vector<std::string> said;
        for (auto* field : texts) said.push_back(field->text());
        return said;
    }
    /// Wins the game and comes to its map.
    void open(std::string_view wish) {
        // The wish has to be queued before the button is pressed, since it shapes the answer to
        // that spin.
        next(wish);
        press(Console::spin);
        until("map", [&] {
            program.click(startButton);
            return inBonus() && all<BonusGame>()[0]->visible() && !places().empty();
        });
        wait(2.5); // a door may have to open
    }
    void untilOver() {
        until("end of the game", [&] {
            program.click(closeButton);
            return !inBonus();
        });
        finishSpin();
    }
    std::int64_t serversCoins() { return whole(ask("User.get")["userinfo"]["coins"]); }
};

using Said = std::vector<std::string>;

TEST_F(MapPlayTest, PrizesComeAsTheyWereDrawnAndTheirFreeSpinsSurviveACut) {
    enter("203");
    // One more pick with 100 coins, 200, 4 free spins, 100 and 300.
    open(R"({"call": "Game.machineSpin", "bonus": "3", "order": [7, 2, 9, 0, 4, 1]})");
    EXPECT_EQ(counts(), (Said{"4", "0", "0"}));
    // The first pick costs one and gives one, so 4 stays 4; then 100 + 200 = 300, the 4 free
    // spins, 300 + 100 = 400 and 400 + 300 = 700.
    const Said expected[] = {
        {"4", "100", "0"}, {"3", "300", "0"}, {"2", "300", "4"}, {"1", "400", "4"}, {"0", "700", "4"}};
    for (auto& said : expected) {
        const auto before = places().size();
        program.click(*places()[before / 2]);
        wait(0.3);
        EXPECT_EQ(counts(), said);
        EXPECT_EQ(places().size(), before - 1);
    }
    // The call that follows the map fails, so the four free spins are still owed when the player
    // comes back.
    next(R"({"call": "Game.machineSpin", "err": 7})");
    until("end of a game that cannot go on", [&] {
        program.click(closeButton);
        return !inBonus();
    });
    finishSpin();

    leave();
    bus().dispatch<LobbyScreenEvent>(LobbyScreenEvent::LOBBY_ROOM_CLICK, "203");
    until("free spins without another map", [&] { return !all<BonusFreeSpinConsole>().empty(); });
    EXPECT_EQ(all<BonusFreeSpinConsole>()[0]->text(BonusFreeSpinConsole::pendingFreeSpinCount).text(), "4");
    EXPECT_TRUE(places().empty());
    untilOver();
    EXPECT_EQ(player().coins(), serversCoins());
}

TEST_F(MapPlayTest, BehindDoorsAMapWithoutFreeSpinsPaysWhatItShowed) {
    enter("228");
    const auto before = player().coins(); // the umbrellas give back the bet, and lines may win
    open(R"({"call": "Game.machineSpin", "bonus": "12", "picks": 2, "order": [9, 8]})");
    for (int i = 0; i < 2; ++i) program.click(*places().back());
    EXPECT_EQ(counts(), (Said{"0", "1,300", "0"}));
    program.click(*places().back());
    EXPECT_EQ(places().size(), 15u) << "nothing is left to pick";
    untilOver();
    EXPECT_GE(player().coins(), before + 1300);
    EXPECT_EQ(player().coins(), serversCoins());
}

} // namespace
} // namespace zumo
