/*
 * Checks the gamble that may follow a win: it is begun with initiate, goes on card by card with
 * flip and ends with collect. A win is paid with its spin, so the gamble changes the balance only
 * by the difference between its result and the stake. One client goes through all the cases in a
 * row, and each begins with a new win, because a win can be gambled only once. Each flip is told
 * its card beforehand, so every result is known.
 */
#include "server/GameServer.h"
#include "tests/server/Client.h"
#include "tests/server/SmallMachine.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

namespace zumo::server {
namespace {

/// A server with a small machine, for high rollers and for everybody.
struct GambleTest : testing::Test {
    std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("zumo-gamble-{}", getpid());
    GameServer server{{.data = folder / "data", .content = folder / "pack", .test = true}};

    GambleTest() {
        std::filesystem::create_directories(folder / "pack/gameserver/machines");
        auto machine = smallMachine();
        machine.set("id", "1");
        machine.set("unlock_level", 1);
        machine.set("denominations", Value::list({5, 100, 1000}));
        machine.set("is_high_roller", 1);
        std::ofstream(folder / "pack/gameserver/machines/1.json") << toJson(machine);
        machine.set("id", "2");
        // The same machine is written again under another id, so what made the first one a high
        // rollers' machine has to be taken back.
        machine.set("is_high_roller", 0);
        machine.set("denominations", Value::list({5, 10}));
        std::ofstream(folder / "pack/gameserver/machines/2.json") << toJson(machine);
        server.start();
    }
    ~GambleTest() override {
        server.stop();
        std::filesystem::remove_all(folder);
    }
};

TEST_F(GambleTest, AWinIsGambledOnceAndNeverLeftOnTheTable) {
    Client client(server.port());
    client.login("phone");
    // Three lines at 5 coins pay 15 x 5 = 75. The product with allow_to_gamble is 75 only if both
    // values are right. The balance returned already holds the win.
    auto win = [&] {
        server.next(parseJson(R"({"call": "Game.machineSpin", "stops": [0, 0, 0]})"));
        auto spin = client.spin("1", 5, 3);
        EXPECT_EQ(whole(spin["totalWin"]) * whole(spin["allow_to_gamble"]), 75);
        return whole(spin["coins"]);
    };
    auto initiate = [&](int stake) {
        return client.call("Gamble.initiate", Value::record({{"current_win", std::to_string(stake)}}));
    };
    auto flip = [&](const char* type, int detail) {
        server.next(parseJson(R"({"call": "Gamble.flip", "card": 1})")); // spades only
        return client.call("Gamble.flip", Value::record({{"gamble_type", type}, {"gamble_detail", detail}}));
    };
    auto collect = [&] { return whole(client.call("Gamble.collect")["total_winnings"]); };

    auto coins = win();
    EXPECT_EQ(whole(initiate(7500)["err"]), 403) << "the server knows what was won";
    EXPECT_EQ(toJson(initiate(75)), R"({"history":[]})") << "nobody knows the card before it is drawn";
    // A suit of 5 is refused without using up the stake or a turn: the loop below still gets its
    // five cards from 75.
    EXPECT_EQ(whole(flip("suit", 5)["err"]), 400);
    // The first card quadruples and each later one doubles: 75, 300, 600, 1200, 2400, 4800. The
    // fifth is the last call.
    for (int turn = 1, stake = 75; turn <= 5; ++turn) {
        auto answer = flip(turn == 1 ? "suit" : "color", turn == 1 ? 1 : 2);
        EXPECT_EQ(whole(answer["winnings"]), stake *= turn == 1 ? 4 : 2);
        EXPECT_EQ(whole(answer["is_last_call"]), turn == 5);
        EXPECT_EQ(whole(answer["flipped_card"]), 1);
        EXPECT_FALSE(answer.has("card_to_flip")) << "nor the next one";
    }
    EXPECT_EQ(whole(flip("color", 2)["err"]), 403) << "after the last call";
    EXPECT_EQ(collect(), 75 * 64);
    EXPECT_EQ(collect(), 0);
    // 63 and not 64 times the win, since the 75 coins of the stake were in the balance already.
    EXPECT_EQ(client.coins(), coins += 75 * 63);
    EXPECT_EQ(whole(initiate(75)["err"]), 403) << "that win is used up";

    coins = win();
    EXPECT_EQ(toJson(initiate(75)["history"]), R"(["1","1","1","1","1"])");
    // Color 2 matches card 1 and color 1 does not, so the stake is lost, and the balance falls by
    // the 75 that the spin had paid.
    EXPECT_EQ(whole(flip("color", 1)["winnings"]), 0);
    EXPECT_EQ(whole(flip("color", 2)["err"]), 403) << "nothing is left to stake";
    EXPECT_EQ(collect(), 0);
    EXPECT_EQ(client.coins(), coins -= 75);

    // No card brings more than a hundred of the highest bets: 20,000 coins at his level, 300,000 in the high rollers'
    // room, wherever he stakes what he has won there.
    for (auto [room, bet, most] : {std::tuple("2", 10, 9600), {"1", 1000, 240000}, {"2", 10, 9600}}) {
        server.next(parseJson(R"({"call": "Game.machineSpin", "stops": [0, 0, 0]})"));
        EXPECT_EQ(whole(client.spin(room, bet, 3)["allow_to_gamble"]), 1);
        // Goes to room 2 before staking, so that the limit has to follow the room of the win and
        // not the room he is in.
        client.call("Game.machineLoad", Value::record({{"room_id", "2"}}));
        // At a bet of 10 the stake grows from 150 over 600 and 2400 to 9600; the next card would
        // make 38400, above 20000. At 1000 it goes from 15000 over 60000 to 240000. HasFailure
        // ends the loop below when an answer never says that it was the last call.
        initiate(15 * bet);
        while (whole(flip("suit", 1)["is_last_call"]) == 0 && !HasFailure()) continue;
        EXPECT_EQ(whole(flip("suit", 1)["err"]), 403);
        EXPECT_EQ(collect(), most) << room;
    }

    // The program is closed in the middle of it.
    coins = win();
    initiate(75);
    flip("color", 2);
    server.stop();
    server.start();
    client.connectTo(server.port());
    client.login("phone");
    // The stake of 75 had become 150 when the server stopped. It is paid without a collect, and 75
    // of it were in the balance before.
    EXPECT_EQ(client.coins(), coins + 75);
    EXPECT_EQ(collect(), 0);
}

} // namespace
} // namespace zumo::server
