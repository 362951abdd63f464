/*
 * Turns stones over in pairs and checks what is shown and what is paid. The constructor already
 * spins and waits for the stones, so each test starts inside the bonus game, with `before` holding
 * the coins from ahead of that spin. The stones are wished unmixed: 0 and 1 are a pair, 2 and 3
 * the next, and so on. untilOver() ends the game and compares the player's coins with the
 * server's.
 */
#include "slots/machines/stonepairs/StonePairs.h"
#include "tests/Paths.h"
#include "tests/slots/PlayedGame.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

constexpr Point startButton{640, 644}, closeButton{640, 620};

/// A player who turns stones.
class StonePlayTest : public testing::Test, protected PlayedGame {
protected:
    StonePlayTest() : PlayedGame(tests::pack) {
        logIn();
        program.setFrameRate(20);
        enter("202");
        before = player().coins(); // the flags give back the bet, and no line wins
        // The spin has to start the game and pay exactly 20, which evens out its bet; any further
        // win would upset the exact sums that the tests compare.
        const auto stops =
            stopsFor("202", [](auto& spin) { return spin.hasStarted("2") && spin.landings[0].pays() == 20; });
        next(fmt::format(R"({{"call": "Game.machineSpin", "stops": {}, "bonus": "2", "unmixed": 1}})", toJson(stops)));
        press(Console::spin);
        untilStones();
    }

    void untilStones() {
        until("stones", [&] {
            program.click(startButton);
            return inBonus() && all<BonusGame>()[0]->visible();
        });
        wait(0.5);
    }
    bool says(const char* text) {
        std::vector<TextField*> fields;
        collect(*all<BonusGame>()[0], fields);
        return std::ranges::find(fields, text, &TextField::text) != fields.end();
    }
    bool inBonus() { return !all<BonusGame>().empty(); }
    Tile& tile(std::size_t index) { return *all<Tile>().at(index); }
    void tap(std::size_t index) {
        program.click(tile(index).boundsIn(program.stage()).center());
        wait(0.3);
    }
    void untilOver() {
        until("end of the game", [&] {
            program.click(closeButton);
            return !inBonus();
        });
        finishSpin();
        EXPECT_EQ(player().coins(), whole(ask("User.get")["userinfo"]["coins"]));
    }

    /// What so many pairs pay, from this picture on.
    std::int64_t worth(std::size_t picture, std::size_t pairs = 1) const {
        const auto machine = readJsonFile(pack / "gameserver/machines/202.json");
        // worth(3) is 100 times entry 3 of the pays, and worth(0, 6) is 100 times the sum of
        // entries 0 to 5.
        std::int64_t bets = 0;
        while (pairs-- > 0) bets += whole(machine["bonus_games"]["2"]["pays"][picture++]);
        return 100 * bets;
    }

    std::int64_t before = 0;
};

TEST_F(StonePlayTest, PairsStayOpenOthersTurnBackAndTheEndPaysWhatWasFound) {
    ASSERT_EQ(all<Tile>().size(), 12u);
    tap(0), tap(2);
    EXPECT_TRUE(tile(0).shown() && tile(2).shown());
    wait(1);
    EXPECT_FALSE(tile(0).shown() || tile(2).shown());

    tap(0), tap(2), tap(3); // the next tap does not wait for them
    EXPECT_FALSE(tile(0).shown() || tile(2).shown());
    EXPECT_TRUE(tile(3).shown());
    tap(3);
    EXPECT_FALSE(tile(3).shown());

    tap(6), tap(7);
    // A stone of a found pair stays open when it is tapped again, unlike the single stone 3 above.
    tap(6);
    EXPECT_TRUE(tile(6).shown() && tile(7).shown());
    untilOver(); // with the time
    // Stones 6 and 7 carry picture 3, as 6 / 2 = 3, and no other pair was found.
    EXPECT_EQ(player().coins(), before + worth(3));
}

TEST_F(StonePlayTest, WhoTurnsAllClimbs) {
    for (std::size_t i = 0; i < 12; ++i) tap(i);
    untilOver();
    EXPECT_EQ(player().coins(), before + worth(0, 6));
    next(R"({"call": "Game.machineSpin", "bonus": "2"})");
    press(Console::spin);
    until("stones", [&] { return !all<Tile>().empty(); });
    // Six pairs were all found, so the next game has nine.
    EXPECT_EQ(all<Tile>().size(), 18u);
}

TEST_F(StonePlayTest, WhatTheFlagsHavePaidIsNotCountedForWhoComesBack) {
    EXPECT_TRUE(says("100"));
    bus().dispatch<RestartEvent>(ApplicationEvent::GAME_RESTARTED);
    logInAgain();
    bus().dispatch<LobbyScreenEvent>(LobbyScreenEvent::LOBBY_ROOM_CLICK, "202");
    untilStones();
    EXPECT_TRUE(says("0"));
}

} // namespace
} // namespace zumo
