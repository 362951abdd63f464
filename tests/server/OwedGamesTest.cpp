/*
 * Wins bonus games on small machines through a real server and client, leaves them waiting, and
 * checks who gets what they are worth, and how often. A win is staged for the next spin, stays
 * with the player as a debt at that machine, and is settled by ending the game or, when the
 * machine has gone for good, by the server itself. Jackpots are held apart from that debt until
 * somebody wins them. The fixture writes the machines before it starts the server, and tests that
 * replace them stop it first.
 */
#include "server/GameServer.h"
#include "server/core/Database.h"
#include "tests/server/Client.h"
#include "tests/server/SmallMachine.h"

#include <gtest/gtest.h>

namespace zumo::server {
namespace {

/// A machine with a mountain to climb, on which rounds are played, and one with a column of shields.
struct OwedGamesTest : testing::Test {
    std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("zumo-owed-{}", getpid());
    // It takes its paths from the folder above, which therefore has to be declared before it.
    GameServer server{{.data = folder / "data", .content = folder, .test = true}};
    std::unique_ptr<Client> client;

    OwedGamesTest() {
        std::filesystem::create_directories(folder / "gameserver/machines");
        write("1", R"({"rounds": {"game": "race"}, "bonus_games": {
            "2": {"game": "stone-pairs", "lines": [1, 3], "widest": [2, 3], "pays": [1, 2, 3]},
            "3": {"game": "free-spins", "spins": 10}}})");
        write("12", R"({"rules": {"name": "shields", "collects": "2", "values": [1], "plays": 20}, "bonus_games": {
            "20": {"game": "dice-board", "chance": 0, "rolls": 2, "spots": 12, "sights": [3, 9], "pays": [4, 6],
                   "jackpots": 6, "mysteries": [1, 7], "cards": ["coin"], "finds": [1], "says": {}}}})");
        server.start();
        client = std::make_unique<Client>(server.port());
        client->login("phone");
    }
    ~OwedGamesTest() override {
        // The server has to let go of its files before the folder is removed.
        server.stop();
        std::filesystem::remove_all(folder);
    }
    void write(const char* id, const char* more) const { writeSmallMachine(folder, id, more, Value::list({1})); }
    /// A spin that wins this game. The client says that it is one of a round.
    Value win(const char* room, const char* bonus, bool inRound) {
        // The wish holds for the next spin call and names the game that it is to win, so it has to
        // come right before the call.
        server.next(parseJson(fmt::format(R"({{"call": "Game.machineSpin", "bonus": "{}"}})", bonus)));
        return client->call(
            "Game.machineSpin",
            Value::record(
                {{"room_id", room}, {"bet_per_line", "1"}, {"lines", "3"}, {"social_game_id", inRound ? "5" : ""}}));
    }
    /// `said` is what the player has done in it; nothing leaves it to the server.
    Value end(const char* room, const char* bonus, const char* said = R"({"play_out": 1})") const {
        return client->call(
            "BonusGame.gameEnd",
            Value::record({{"room_id", room}, {"bonus_game_id", bonus}, {"game_end_data", parseJson(said)}}));
    }
};

TEST_F(OwedGamesTest, WhatIsMissedInARoundLeavesHisOwnMountainAlone) {
    const auto levelOf = [](const Value& spin) { return text(spin["bonus_pending_data"][0]["level"]); };
    // Two mountains are climbed in turn. His own goes from 1 to 2 when the first game is played
    // out. The round's stays at 1, because its game ends without a match, and neither result may
    // show in the other.
    EXPECT_EQ(levelOf(win("1", "2", false)), "1");
    end("1", "2");
    EXPECT_EQ(levelOf(win("1", "2", true)), "1") << "the round's machine has one of its own";
    end("1", "2", R"({"matches": []})");
    EXPECT_EQ(levelOf(win("1", "2", false)), "2");
    end("1", "2");
    EXPECT_EQ(levelOf(win("1", "2", true)), "1") << "where he has found nothing";
}

TEST_F(OwedGamesTest, AJackpotIsPlayedForOnceWhateverTheClientCallsItsSpins) {
    const auto jackpot = [&] {
        auto machine = client->call("Game.machineLoad", Value::record({{"room_id", "12"}}));
        return whole(machine["feature_data"]["jackpot_pending_data"]["jackpot_amount"]);
    };
    std::int64_t held = 0;
    for (bool inRound : {true, false, true}) {
        const auto owed = win("12", "20", inRound)["bonus_pending_data"];
        // The game just won is the last in the list, behind those that still wait, so its jackpot
        // is the one to add.
        held += whole(owed[owed.size() - 1]["total_jackpot"]);
        EXPECT_EQ(jackpot(), held);
    }
    // Each end may win a part of what is held or nothing. The sum of these wins is what must be
    // missing from the jackpot afterwards.
    for (int i = 0; i < 3; ++i) held -= whole(end("12", "20")["jackpotWins"]);
    EXPECT_EQ(jackpot(), held) << "what nobody has won is there for the next one";
}

TEST_F(OwedGamesTest, WhatWaitsAtAMachineThatIsGoneIsPaidOnce) {
    const auto load = [&](const char* room) {
        return client->call("Game.machineLoad", Value::record({{"room_id", room}}));
    };
    const auto jackpot = [&] { return whole(load("12")["feature_data"]["jackpot_pending_data"]["jackpot_amount"]); };
    const auto restart = [&] {
        server.start();
        client->connectTo(server.port());
        client->login("phone");
    };
    // Three debts of different kinds: a game of a round and ten free spins at machine 1, and a
    // game with a jackpot at machine 12.
    win("1", "2", true);
    win("1", "3", false);
    for (int i = 0; i < 4; ++i) // six are left
        client->call("Game.machineSpin", Value::record({{"room_id", "1"}, {"is_freespin", 1}, {"bonus_game_id", "3"}}));
    win("12", "20", false);
    const auto held = whole(load("12")["bonus_pending_data"][0]["total_jackpot"]), coins = client->coins();
    ASSERT_GT(held, 0);
    // The rows are read straight from the database file, so the server is stopped first and starts
    // again with the changed machines.
    server.stop();
    std::vector<Value> owed;
    // The descending order puts room 12 before room 1. So 0 is the game with the jackpot, 1 the
    // round's game and 2 the free spins, whose worth of a spin is read below.
    for (auto& row : Database(folder / "data/server.db").run("SELECT bonuses FROM machine_states ORDER BY room DESC")) {
        const auto bonuses = parseJson(text(row["bonuses"]), "bonuses");
        owed.insert(owed.end(), bonuses.items().begin(), bonuses.items().end());
    }
    const auto earned = [&](std::size_t game) { return whole(owed.at(game)["feature_earnings"]); };
    const auto spin = whole(owed.at(2)["spin_worth"]);
    ASSERT_GT(spin, 0);
    // Of the free spins, four are in what they have earned already, and the six that are left
    // count with the worth of one spin each. The jackpot is no part of the sum.
    const auto worth = whole(owed.at(0)["worth"]) + earned(1) + earned(2) + 6 * spin;

    const auto machines = folder / "gameserver/machines", away = folder / "away";
    std::filesystem::rename(machines, away);
    std::filesystem::create_directories(machines);
    write("5", "{}");
    // A file that can't be read still counts as a machine that is there. Therefore even 90000
    // seconds, more than the 86400 of a day, pay nothing.
    for (auto* id : {"1.json", "12.json"}) std::ofstream(machines / id) << "{";
    restart();
    server.next(parseJson(R"({"advance": 90000})"));
    EXPECT_EQ(client->coins(), coins) << "they are only broken";
    for (auto* id : {"1.json", "12.json"}) std::filesystem::remove(machines / id);
    // The day counts from the loss of the files: 80000 seconds are too few, and 10000 more make
    // 90000 and pay. The second start finds the debt settled, so the balance must not move again.
    for (int start = 0; start < 2; ++start) {
        server.stop();
        restart();
        server.next(parseJson(R"({"advance": 80000})"));
        EXPECT_EQ(client->coins(), start == 0 ? coins : coins + worth) << "they may come back within a day";
        server.next(parseJson(R"({"advance": 10000})"));
        EXPECT_EQ(client->coins(), coins + worth);
    }
    server.stop();
    // The machines come back after their debts were paid. Nothing may wait there any more, or it
    // would be paid a second time by playing it.
    std::filesystem::remove_all(machines);
    std::filesystem::rename(away, machines);
    restart();
    EXPECT_EQ(client->coins(), coins + worth);
    EXPECT_TRUE(load("1")["bonus_pending_data"].empty() && load("12")["bonus_pending_data"].empty());
    EXPECT_EQ(jackpot(), held) << "nobody has won it";
}

TEST_F(OwedGamesTest, WhoLetsTwentyGamesWaitPlaysOneBeforeHeSpinsAgain) {
    for (int i = 0; i < 20; ++i) ASSERT_FALSE(win("12", "20", false).has("err")) << i;
    const auto coins = client->coins();
    const auto refused = client->spin("12", 1, 3);
    // The two fields are read as one text: error 403 followed by a 1 that says why. The refusal
    // takes no stake, and it holds for this machine alone until one of the twenty games is ended.
    EXPECT_EQ(text(refused["err"]) + text(refused["bonus_games_wait"]), "4031");
    EXPECT_EQ(client->coins(), coins);
    EXPECT_FALSE(client->spin("1", 1, 3).has("err")) << "elsewhere he may";
    end("12", "20");
    EXPECT_FALSE(client->spin("12", 1, 3).has("err"));
}

} // namespace
} // namespace zumo::server
