/*
 * Plays classic rooms over a real connection: a server runs in the test process and a logged-in
 * client calls it. The fixture writes three small machines into a temporary folder before the
 * server starts, and server.next fixes the outcome of the call that follows it. The tests then
 * compare boards, coins and owed bonus games across several calls, since most of what they check
 * is what the server remembers in between. The last test does the same with each classic room of
 * the real pack.
 */
#include "server/GameServer.h"
#include "server/content/Content.h"
#include "tests/Paths.h"
#include "tests/server/Client.h"
#include "tests/server/SmallMachine.h"

#include <gtest/gtest.h>

namespace zumo::server {
namespace {

/// A newer machine with a column of shields, and a classic one with free spins.
struct ClassicRoomTest : testing::Test {
    // The process id keeps test runs that go on at the same time out of each other's folders.
    std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("zumo-classic-{}", getpid());
    // It has to stand after folder, which its settings are made from. It is only built here and
    // starts at the end of the constructor, when the machine files exist.
    GameServer server{{.data = folder / "data", .content = folder, .test = true}};
    // This is a pointer because the client needs the port, which is asked for after the start.
    std::unique_ptr<Client> client;

    ClassicRoomTest() {
        std::filesystem::create_directories(folder / "gameserver/machines");
        write("12", R"({"rules": {"name": "shields", "collects": "2", "values": [1], "plays": 20}, "bonus_games": {
            "20": {"game": "dice-board", "chance": 0, "rolls": 5, "spots": 12, "sights": [3, 9], "pays": [4, 6],
                   "jackpots": 6, "mysteries": [1, 7], "cards": ["coin"], "finds": [1], "says": {}},
            "22": {"game": "postcards", "pays": [5, 8, 13]}}})");
        // An "is_new_code" of "0" is what makes a room classic. Machine 12 above does not have it,
        // and the classic call for loading refuses it.
        write("81", R"({"is_new_code": "0", "description": "Fruits.",
                        "bonus_games": {"25": {"game": "free-spins", "spins": 2}}})");
        write("82", R"({"is_new_code": "0", "bonus_games": {"29": {"game": "meter-spins"}}, "rules": {
            "name": "free-spin-meter", "collects": "3", "begins": 2, "most": 3, "wilds": 1}})");
        server.start();
        client = std::make_unique<Client>(server.port());
        client->login("phone");
    }
    ~ClassicRoomTest() override {
        // The server works in this folder, so it has to stop before the folder is deleted.
        server.stop();
        std::filesystem::remove_all(folder);
    }
    void write(const char* id, const char* more) const { writeSmallMachine(folder, id, more, Value::list({1, 2})); }
    Value load(const char* bonus = "") const {
        return client->call("Game.instantiate",
                            Value::record({{"room_id", "81"}, {"bonus_game_id", bonus}, {"is_freespin", "1"}}));
    }
    // The stops count from 0, unlike those in the answer. A spin costs 3 lines * 2 = 6 coins. Any
    // text in freeOf is the id of the bonus game whose free spin is used; the empty one means a
    // paid spin.
    Value spin(const char* stops, const char* freeOf = "") {
        server.next(parseJson(fmt::format(R"({{"call": "Game.spin", "stops": {}}})", stops)));
        return client->call("Game.spin", Value::record({{"room_id", "81"},
                                                        {"lines", "3"},
                                                        {"bet_per_line", "2"},
                                                        {"is_freespin", *freeOf ? "1" : "0"},
                                                        {"bonus_game_id", freeOf}}));
    }
};

TEST_F(ClassicRoomTest, TheBoardThatHeLeftStandsThereWhenHeComesBack) {
    auto machine = load();
    EXPECT_EQ(toJson(machine["machine_state"]), "[]");
    EXPECT_EQ(text(machine["scroll_message"]), "Fruits.");
    const auto coins = whole(machine["coins"]);

    auto answer = spin("[0, 0, 0]");
    EXPECT_EQ(toJson(answer["stops"]), "[1,1,1]");
    EXPECT_EQ(toJson(answer["display"]), R"([["1","2","3"],["1","2","8"],["1","3","8"]])");
    // The bet of 6 goes off and the win of 30 comes on in the same answer.
    EXPECT_EQ(whole(answer["coins"]), coins - 6 + 30);
    EXPECT_EQ(text(answer["scroll_message"]), "");
    // The call is answered with true, but the board that it sends is not taken over: the next load
    // shows the one from the server's own spin.
    EXPECT_EQ(client->call("Game.saveMachineState", Value::record({{"room_id", "81"}, {"display", "[[9]]"}})),
              Value(true));
    EXPECT_EQ(load()["machine_state"], answer["display"]);
    EXPECT_TRUE(client->call("Game.instantiate", Value::record({{"room_id", "12"}})).has("err")) << "a newer machine";
}

TEST_F(ClassicRoomTest, FreeSpinsAreLoadedPlayedAndPaidOnce) {
    auto won = spin("[3, 5, 4]");
    EXPECT_EQ(text(won["wins"][0]["symbol_type"]), "BONUS");
    EXPECT_EQ(text(won["scroll_message"]), "You triggered the bonus!");
    EXPECT_EQ(whole(load("25")["bonus_pending_data"][0]["feature_pending_count"]), 2);

    // These stops won 30 in a paid spin, so unchanged coins mean that the win is held back and not
    // that there was none.
    EXPECT_EQ(whole(spin("[0, 0, 0]", "25")["coins"]), whole(won["coins"])) << "they are paid at the end";
    const auto last = spin("[0, 0, 1]", "25");
    EXPECT_EQ(whole(last["bonus_pending_data"][0]["feature_pending_count"]), 0);
    // The game is still owed with no spins left, because gameEnd has not been called. Loading it
    // in this state must work, or a player who left here could not collect.
    EXPECT_FALSE(load("25").has("err")) << "none are left";
    const auto earned = whole(last["bonus_pending_data"][0]["feature_earnings"]);
    // The first free spin alone brings 30, and the second may add to it.
    EXPECT_GE(earned, 30);
    client->call("BonusGame.gameEnd", Value::record({{"room_id", "81"}, {"bonus_game_id", "25"}}));
    const auto after = load("25");
    EXPECT_EQ(after["machine_state"], last["display"]);
    // The coins rise by exactly the earnings told before, so neither the free spins nor a later
    // load pays them again.
    EXPECT_EQ(whole(after["coins"]), whole(won["coins"]) + earned);
}

TEST_F(ClassicRoomTest, AFullMeterSaysSoAlsoWhenHeComesBack) {
    const auto meter = [this] {
        return toJson(client->call("Game.instantiate", Value::record({{"room_id", "82"}}))["go_wild_bonus_data"]);
    };
    EXPECT_EQ(meter(), R"({"feature_pending_count":2})");
    server.next(parseJson(R"({"call": "Game.spin", "stops": [0, 0, 1]})")); // a "3" on the first reel and on the last
    // This goes to the client directly, because the spin helper plays room 81 only.
    client->call("Game.spin", Value::record({{"room_id", "82"}, {"lines", "3"}, {"bet_per_line", "2"}}));
    // The meter begins at 2 and may hold 3. The message comes with the full count, and it is read
    // through a fresh load and not from the answer to the spin.
    EXPECT_EQ(meter(), R"({"feature_pending_count":3,"bonus_data":{"free_spins_msg":"Maximum FREE SPINS Reached"}})");
}

TEST_F(ClassicRoomTest, TheGameJustWonIsListedBeforeThoseThatAreOwed) {
    const auto first = spin("[3, 5, 4]")["bonus_pending_data"][0];
    const auto owed = spin("[3, 5, 4]")["bonus_pending_data"];
    ASSERT_EQ(owed.size(), 2u);
    // Both spins win the same kind of game, so only the pending id can tell the older one from the
    // newer.
    EXPECT_EQ(owed[1]["pending_id"], first["pending_id"]);
}

TEST_F(ClassicRoomTest, ASpinThatWinsTwoGamesCountsOneIntoTheOther) {
    Value answer;
    // Two shields and three bonus symbols each time.
    for (int i = 0; i < 3; ++i) {
        server.next(parseJson(R"({"call": "Game.machineSpin", "stops": [3, 5, 4]})"));
        answer = client->spin("12", 1, 3);
    }
    const auto& owed = answer["bonus_pending_data"];
    // The three spins leave four games owed, the last of them the dice board. The last two entries
    // come from the last spin, which is why those are the ones played below.
    ASSERT_EQ(owed.size(), 4u);
    const auto play = [&](const Value& bonus) {
        auto request = Value::record(
            {{"room_id", "12"}, {"bonus_game_id", bonus["bonus_game_id"]}, {"pending_id", bonus["pending_id"]}});
        // The body is empty because the condition does the work: each call makes one choice until
        // none is left, and only then may the game be ended.
        while (whole(client->call("BonusGame.gameStart", request)["choices_left"]) > 0) {
        }
        return client->call("BonusGame.gameEnd", request);
    };
    auto first = play(owed[2]);
    // The total is passed along: the first game starts from what the spin won, and the second from
    // the total of the first, with its jackpot on top.
    EXPECT_EQ(whole(first["totalWin"]), whole(answer["totalWin"]) + whole(first["bonusActualWins"]));
    EXPECT_EQ(whole(first["allow_to_gamble"]), 0) << "another game follows";
    auto second = play(owed[3]);
    EXPECT_EQ(text(owed[3]["bonus_game_id"]), "20");
    EXPECT_EQ(whole(second["totalWin"]),
              whole(first["totalWin"]) + whole(second["bonusActualWins"]) + whole(second["jackpotWins"]));
}

/// Whatever the rules of a machine are, its classic room tells boards that fit its reels, and pays what it says.
TEST(ClassicRoomsTest, EachOfThePackPlaysAllItsBonusGames) {
    const auto data = std::filesystem::temp_directory_path() / fmt::format("zumo-classics-{}", getpid());
    // This is a second reading of the same pack, so the test knows the rules of each room without
    // asking the server.
    const Content content(tests::pack);
    GameServer server({.data = data, .content = tests::pack, .test = true});
    server.start();
    Client client(server.port());
    client.login("phone");
    server.next(parseJson(R"({"players": {"level": 40, "coins": 100000000}})"));
    int rooms = 0;
    for (auto& room : content.rooms()) {
        if (!room.isClassic()) continue;
        ++rooms;
        SCOPED_TRACE(room.id);
        // A missing bonus makes this an ordinary call, with is_freespin at "0". The same fields go
        // out whatever the call is, so one helper serves loading, spinning and bonus games.
        const auto ask = [&](const char* call, const Value& bonus) {
            return client.call(call, Value::record({{"room_id", room.id},
                                                    {"lines", room.rules->machine().mostLines()},
                                                    {"bet_per_line", "1"},
                                                    {"is_freespin", bonus.isMissing() ? "0" : "1"},
                                                    {"bonus_game_id", bonus["bonus_game_id"]},
                                                    {"pending_id", bonus["pending_id"]}}));
        };
        const auto spin = [&](const Value& bonus = {}) {
            auto answer = ask("Game.spin", bonus);
            EXPECT_EQ(answer["display"].size(), room.rules->machine().reelCount()) << toJson(answer);
            EXPECT_TRUE(room.rules->machine().canShow(answer["display"]));
            return answer;
        };
        ask("Game.instantiate", {});
        spin();
        for (auto& [id, game] : room.settings["bonus_games"].members()) {
            SCOPED_TRACE(id);
            // The balance is read anew for each game and from here on only added to, so a wrong
            // payment shows up at the game that made it.
            auto coins = whole(ask("Game.instantiate", {})["coins"]); // a task may have brought some
            server.next(parseJson(fmt::format(R"({{"call": "Game.spin", "bonus": "{}"}})", id)));
            const auto won = spin();
            coins += whole(won["totalWin"]) - whole(won["totalBet"]);
            for (auto& bonus : won["bonus_pending_data"].items()) {
                // It begins as the entry in the pending list and is then replaced by each later
                // answer, so both loops look at the newest count.
                auto state = bonus;
                while (whole(state["choices_left"]) > 0) state = ask("BonusGame.gameStart", bonus);
                ask("Game.instantiate", bonus);
                while (whole(state["feature_pending_count"]) > 0) {
                    const auto pending = spin(bonus)["bonus_pending_data"];
                    // Other games may be owed as well, so the entry is looked up by its pending
                    // id. It has to be listed even when its count has reached 0, since that is how
                    // the loop ends.
                    state = *std::ranges::find(
                        pending.items(), bonus["pending_id"], [](auto& one) -> auto& { return one["pending_id"]; });
                }
                const auto end = ask("BonusGame.gameEnd", bonus);
                coins += whole(end["bonusActualWins"]) + whole(end["jackpotWins"]);
                // Ending a game can also finish tasks, whose coins are paid along with it and
                // would otherwise look like an error in the balance.
                for (auto& task : end["special_data"].items()) coins += whole(task["data"]["coins"]);
                EXPECT_EQ(client.coins(), coins) << toJson(end);
            }
        }
    }
    // Without this the test would pass if no room were taken for a classic one.
    EXPECT_GT(rooms, 20);
    server.stop();
    std::filesystem::remove_all(data);
}

} // namespace
} // namespace zumo::server
