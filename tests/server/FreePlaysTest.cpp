/*
 * Checks free plays from the gift to the last one: how they are brought into a room, used without
 * a stake, continued after a restart and paid out when they cannot be used. The usual path is
 * takeGift, then choose for the number, load with brings to begin a run, and play for each spin.
 * The server keeps the stock and the run, so enter may put a new client in the place of the old
 * one at any restart. Room "0" in the inventory stands for plays that are good on either machine.
 */
#include "server/GameServer.h"
#include "tests/server/Client.h"
#include "tests/server/SmallMachine.h"

#include <gtest/gtest.h>

#include <fstream>

namespace zumo::server {
namespace {

/// Two machines, the second of which opens at level 2; and an operator who gives free plays away.
struct FreePlaysTest : testing::Test {
    std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("zumo-freeplays-{}", getpid());
    GameServer server{{.data = folder / "data", .content = folder, .test = true}};
    std::unique_ptr<Client> client;

    FreePlaysTest() {
        std::filesystem::create_directories(folder / "gameserver/machines");
        std::ofstream(folder / "gameserver/popups.json")
            << R"([{"id": "house", "displayon": "BACK_TO_LOBBY", "free_plays": 3, "times": 1, "content": {}}])";
        for (int level : {1, 2}) {
            auto machine = smallMachine();
            machine.set("id", std::to_string(level));
            machine.set("unlock_level", level);
            machine.set("denominations", Value::list({1, 2, 1000}));
            // Index 1 means 2 coins a line, so each free play is worth 2 x 3 lines = 6 coins. The
            // sums in the tests rest on this.
            machine.set("default_bet_per_line_index", 1);
            machine.set("bonus_games", parseJson(R"({"6": {"game": "coin-pick", "pays": [5, 8]}})"));
            std::ofstream(folder / fmt::format("gameserver/machines/{}.json", level)) << toJson(machine);
        }
        enter();
    }
    ~FreePlaysTest() override {
        server.stop();
        std::filesystem::remove_all(folder);
    }
    // Needs a stopped server. The new client knows nothing but the device's name, which leads it
    // back to the same player; the port is asked for after the start.
    void enter() {
        server.start();
        client = std::make_unique<Client>(server.port());
        client->login("phone");
    }

    std::string inventory() const { return toJson(client->call("Inventory.getInventoryDetails")); }
    // With brings the chosen number of plays goes into the room; without it the answer only shows
    // a run that is already there. anywhere tells the general plays from those of one room. The
    // result is missing when there is nothing to play.
    Value load(const char* room, bool brings = false, bool anywhere = true) const {
        return client->call("Game.machineLoad",
                            Value::record({{"room_id", room},
                                           {"inventory_required", brings ? 1 : 0},
                                           {"is_general_inventory", anywhere ? 1 : 0}}))["inventory"];
    }
    void choose(int count) const {
        client->call("Inventory.setFreespinCount", Value::record({{"freeplay_selected", count}}));
    }
    Value play(const char* room, bool wins = false) {
        // The wish has to be left before the call that it is for. Stops 0 0 0 pay 15 times the bet
        // per line, which is 30 at 2 a line.
        server.next(parseJson(wins ? R"({"call": "Game.machineSpin", "stops": [0, 0, 0]})"
                                   : R"({"call": "Game.machineSpin", "stops": [0, 3, 5]})"));
        return client->call("Game.machineSpin", Value::record({{"room_id", room}, {"inventory_free_spin", 1}}));
    }
    /// The operator's three.
    void takeGift() const {
        // The response claims 1000 plays, yet the inventory shows 3 afterwards: the number comes
        // from the operator's popup, not from the client.
        auto popup = [&](const char* call, Value more) {
            more.set("popup_id", "house");
            return client->call(call, more);
        };
        popup("Promotions.getPopupContent", Value::record());
        for (int i = 0; i < 2; ++i) // the second time he has got them
            popup("Promotions.popupResponse",
                  Value::record({{"misc_data", Value::record({{"award", Value::record({{"count", 1000}})}})}}));
    }
};

TEST_F(FreePlaysTest, ARunGoesOnWhereItWasCutOff) {
    EXPECT_EQ(inventory(), "[]");
    takeGift();
    EXPECT_EQ(inventory(), R"([{"room_id":"0","freespin_count":3}])");
    EXPECT_EQ(whole(play("1")["err"]), 403) << "he has not brought any";
    choose(2);
    EXPECT_EQ(whole(load("1", true)["freespin_remaining"]), 2);
    const auto coins = client->coins();
    auto won = play("1", true);
    EXPECT_GT(whole(won["totalWin"]), 0);
    EXPECT_EQ(whole(won["coins"]), coins + whole(won["totalWin"])) << "without a stake";
    // One play has been used, so the run goes from 2 to 1 and the stock from 3 to 2. The winnings
    // of 30 are those of this one spin.
    EXPECT_EQ(toJson(won["inventory"]),
              R"({"freespin_remaining":1,"bet_per_line":2,"inventory_freespin_count":2,"freeplay_winnings":30,)"
              R"("freeplay_consolation":0})");

    server.stop();
    enter();
    EXPECT_EQ(inventory(), R"([{"room_id":"0","freespin_count":2}])");
    // Loaded without bringing any: the run that was cut off is continued with its one remaining
    // play, not begun anew.
    EXPECT_EQ(whole(load("1")["freespin_remaining"]), 1);
    EXPECT_EQ(whole(play("1")["inventory"]["freeplay_consolation"]), 0) << "the first one has won";
    EXPECT_EQ(whole(play("1")["err"]), 403);
    EXPECT_FALSE(present(load("1")));
}

TEST_F(FreePlaysTest, WhoWinsNothingIsConsoledWhenNoneAreLeft) {
    takeGift();
    choose(2);
    load("1", true);
    play("1");
    EXPECT_EQ(whole(play("1")["inventory"]["freeplay_consolation"]), 0) << "one is left for another time";
    // The third play is brought as a run of its own. The consolation still counts all three losing
    // ones: 3 x 2 coins x 3 lines are 18, and half of that is 9.
    choose(1);
    load("1", true);
    const auto coins = client->coins();
    auto last = play("1");
    auto consolation = whole(last["inventory"]["freeplay_consolation"]);
    EXPECT_EQ(consolation, 3 * 2 * 3 / 2) << "half of three bets of two coins on three lines";
    EXPECT_EQ(whole(last["coins"]), coins) << "the client adds it";
    EXPECT_EQ(client->coins(), coins + consolation);
    EXPECT_EQ(inventory(), "[]");
}

TEST_F(FreePlaysTest, ALastBonusGameThatIsCutOffStillCounts) {
    takeGift();
    choose(1);
    load("1", true);
    server.next(parseJson(R"({"call": "Game.machineSpin", "bonus": "6"})"));
    // Calls directly, because play would leave a second wish for the same spin with stops of its
    // own.
    client->call("Game.machineSpin", Value::record({{"room_id", "1"}, {"inventory_free_spin", 1}}));
    EXPECT_FALSE(present(load("1"))) << "nothing is left to play";
    auto end = client->call("BonusGame.gameEnd", Value::record({{"room_id", "1"}, {"bonus_game_id", "6"}}));
    EXPECT_GT(whole(end["totalWin"]), 0);
    // The run was already used up, but the end of the bonus game still reports its winnings, with
    // the bonus included.
    EXPECT_EQ(end["inventory"]["freeplay_winnings"], end["totalWin"]);
}

TEST_F(FreePlaysTest, ANewMachineBringsItsOwn) {
    // Enough experience for level 2, which opens the second machine; that brings five plays for
    // room 2 only, beside the gift of three for any room.
    server.next(parseJson(R"({"players": {"xp": 100000}})"));
    client->call("UserLevel.levelUp");
    takeGift();
    EXPECT_EQ(inventory(), R"([{"room_id":"0","freespin_count":3},{"room_id":"2","freespin_count":5}])");
    choose(8); // more than any machine lets him play
    server.next(parseJson(R"({"players": {"level": 50}})"));
    auto run = load("2", true, false);
    EXPECT_EQ(whole(run["freespin_remaining"]), 5);
    // By now level 50 would allow a higher bet, but the plays keep the 2 coins a line from when
    // they were given.
    EXPECT_EQ(whole(run["bet_per_line"]), 2) << "they are worth what they were when he got them";
    choose(8);
    EXPECT_FALSE(present(load("1", true, false))) << "those of the other machine are good there only";

    choose(5);
    load("2", true, false);
    const auto machine = folder / "gameserver/machines/2.json", away = folder / "away.json";
    const auto coins = client->coins();
    // The first round takes the machine's file away, the second puts it back. Both expect the same
    // stock and the same balance: the five plays are paid once with 5 x 2 x 3 = 30 coins, and a
    // machine that returns neither restores them nor pays again.
    for (bool isGone : {true, false}) {
        server.stop();
        std::filesystem::rename(isGone ? machine : away, isGone ? away : machine);
        enter();
        server.next(parseJson(R"({"advance": 90000})"));
        EXPECT_EQ(inventory(), R"([{"room_id":"0","freespin_count":3}])") << "nobody can play them without a machine";
        EXPECT_EQ(client->coins(), coins + 5 * 2 * 3) << "so he has their worth";
    }
    EXPECT_EQ(whole(play("2")["err"]), 403) << "they are paid, also for who had them along";
}

TEST_F(FreePlaysTest, ATaskIsPaidWithTheFreePlayThatCompletesIt) {
    server.stop();
    // This replaces the whole popup file, so the house entry is repeated for takeGift. The
    // challenge asks for two spins, and two free plays are enough to fulfil it.
    std::ofstream(folder / "gameserver/popups.json") << R"([
        {"id": "house", "displayon": "BACK_TO_LOBBY", "free_plays": 3, "times": 1, "content": {}},
        {"id": "weekly", "displayon": "STARTUP", "lasts": 604800, "content": {},
         "challenges": [{"title": "A", "text": "Spin", "asks": "spins", "count": 2, "reward": 1000}]}])";
    enter();
    takeGift();
    choose(3);
    load("1", true);
    play("1", true);
    auto second = play("1", true);
    EXPECT_EQ(whole(second["special_data"][0]["data"]["coins"]), 1000);
    EXPECT_EQ(client->coins(), whole(second["coins"]) + 1000) << "the client adds it";
}

} // namespace
} // namespace zumo::server
