/*
 * Sends purchases to a running server and checks what each receipt brings: coins, free plays or a
 * bonus game dealt again, once per order. The fixture writes a store and three machines into a
 * temporary folder before it starts the server. check signs and sends a receipt and watched does
 * so for a video, while playBonus, chooseReplay and dealtTo follow a bonus game from its end to
 * its second deal. Tests that change the store, the machines or the database stop the server
 * first, start it again and connect their clients anew.
 */
#include "runtime/core/Digest.h"
#include "runtime/device/SocialToken.h"
#include "server/GameServer.h"
#include "server/core/Database.h"
#include "tests/server/Client.h"
#include "tests/server/SmallMachine.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <set>

namespace zumo::server {
namespace {

/// A server that sells one pack, and for five hours of each day a larger one in its place.
struct CreditTest : testing::Test {
    std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("zumo-store-{}", getpid());
    // Takes its paths from folder, so folder has to be declared before it. The files themselves
    // are written in the constructor's body, before start.
    GameServer server{{.data = folder / "data",
                       .content = folder / "pack",
                       .socialKey = "network",
                       .storeKey = "store",
                       .test = true}};

    CreditTest() {
        std::filesystem::create_directories(machineFile("1").parent_path());
        // The temporary stream closes at the end of the statement, so the whole file is written
        // before the server starts. coins_2 costs as much as coins_1 but holds 1500 coins instead
        // of 1000, and replay_4 costs twice as much as either; the tests below count on these
        // proportions.
        std::ofstream(folder / "pack/gameserver/store.json") << R"({
            "sale": {"hours": 5, "every_hours": 24},
            "coinpacks": [{"id": "1", "product_id": "coins_1", "dollar": "1.99", "coins": 1000},
                          {"id": "3", "product_id": "plays_3", "dollar": "0.99", "coins": 0, "free_plays": 4},
                          {"id": "4", "product_id": "replay_4", "dollar": "3.98", "coins": 0, "replay": "1"},
                          {"id": "2", "product_id": "coins_2", "dollar": "1.99", "coins": 1500,
                           "instead_of": "coins_1"}],
            "replay": {"product_id": "replay_4", "games": ["coin-pick"]}})";
        auto machine = smallMachine();
        machine.set("unlock_level", 1);
        machine.set("denominations", Value::list({1, 100}));
        machine.set("is_high_roller", 1);
        // bonus_games is set after the file is written, so the two games reach machines 2 and 3
        // but not machine 1.
        for (auto* id : {"1", "2", "3"}) {
            machine.set("id", id);
            std::ofstream(machineFile(id)) << toJson(machine);
            machine.set("bonus_games", parseJson(R"({"6": {"game": "coin-pick", "pays": [5]},
                                                     "13": {"game": "coin-pick", "pays": [50]}})"));
        }
        server.start();
    }
    // The server stops before its files go. The folder is named after the process, so the next
    // test in the same process would find whatever stayed behind.
    ~CreditTest() override {
        server.stop();
        std::filesystem::remove_all(folder);
    }

    std::filesystem::path machineFile(const std::string& id) const {
        return folder / "pack/gameserver/machines" / (id + ".json");
    }

    /// The video service says that this player has seen one.
    static int watched(Client& client, const std::string& player, const char* id, const char* key = "store") {
        auto reward = toJson(Value::record({{"id", id}, {"user", player}, {"coins", 700}}));
        // Escapes each byte, not just the reserved ones, so that no quote, brace or ampersand of
        // the JSON can disturb the form. The signature is made over the plain JSON, not over this
        // encoding.
        auto hex = [](std::string_view text) {
            std::string encoded;
            for (unsigned char byte : text) encoded += fmt::format("%{:02X}", byte);
            return encoded;
        };
        return client
            .send("/slots/app/api/video_reward.php",
                  "reward=" + hex(reward) + "&signature=" + signatureHex(reward, key))
            .status;
    }

    /// He plays a bonus game to its end.
    void playBonus(Client& client, const char* room, const char* bonus, int bet) {
        // Makes the coming spin win this bonus. The newest entry of the list is then the one just
        // won, and its pending_id tells it from others that may still wait there.
        server.next(parseJson(fmt::format(R"({{"call": "Game.machineSpin", "bonus": "{}"}})", bonus)));
        const auto won = client.spin(room, bet, 3)["bonus_pending_data"].items().back()["pending_id"];
        client.call("BonusGame.gameEnd",
                    Value::record({{"room_id", room}, {"bonus_game_id", bonus}, {"pending_id", won}}));
    }
    /// He wants the game that he has ended there again, and goes to pay for it.
    static void chooseReplay(Client& client, const char* room) {
        // Names the room alone: the server has to know which game ended there last, and at what
        // bet.
        client.call("BonusGame.initiateBonusGamePurchase",
                    Value::record({{"bonus_pending_data", Value::record({{"room_id", room}})}}));
    }

    /// The game that he gets for his money.
    static std::string dealtTo(Client& client, const char* order, const Value& payload) {
        // The payload can name room and game when several choices stand; with null the server has
        // to find the game itself. The result reads like "6 in 2, 100 a line": game, room, bet.
        const auto bonus = check(client, order, "replay_4", 0, "store",
                                 Value::record({{"payload", payload}}))["bonus_pending_data"][0];
        return fmt::format("{} in {}, {} a line", text(bonus["bonus_game_id"]), text(bonus["room_id"]),
                           text(bonus["bet_per_line"]));
    }

    /// `data` is what the client says of the purchase besides.
    static Value check(Client& client, const std::string& order, const char* product, int state = 0,
                       const char* key = "store", const Value& data = {}) {
        // The signature covers the exact text of the receipt, so the JSON is made once and the
        // same string is both signed and sent.
        auto receipt = toJson(
            Value::record({{"orderId", order}, {"productId", product}, {"purchaseState", state}, {"quantity", 1}}));
        auto answer = client.call(
            "GooglePlay.processCreditBuy",
            Value::record({{"receipt", receipt}, {"signature", signatureHex(receipt, key)}, {"data", data}}));
        // A list is reduced to its first entry. Any other answer, such as a record with err, is
        // passed on as it is, so callers read both kinds the same way.
        return answer.isList() ? answer[0] : answer;
    }
};

TEST_F(CreditTest, WhatWasPaidForIsCreditedOnce) {
    Client client(server.port()), other(server.port());
    client.login("phone");
    other.login("tablet");
    const auto start = client.coins();
    auto first = check(client, "a", "coins_1");
    EXPECT_EQ(toJson(first["reward"]), R"({"coins":1000,"freeplay_count":0})");
    EXPECT_EQ(whole(first["tx_count"]), 1);
    EXPECT_EQ(client.coins(), start + 1000);

    // The answer was lost: the store of the device reports it again, even to another server process.
    server.stop();
    server.start();
    client.connectTo(server.port());
    other.connectTo(server.port());
    // The owner's second report of order a is confirmed with status 1 but brings 0 coins. The same
    // receipt from the other player gets status 0.
    auto again = check(client, "a", "coins_1");
    EXPECT_EQ(whole(again["status"]), 1);
    EXPECT_EQ(whole(again["reward"]["coins"]), 0);
    EXPECT_EQ(whole(check(other, "a", "coins_1")["status"]), 0) << "not with somebody else's receipt";

    // None of these three may pay: a purchaseState of 1 is only reported back, a wrong key gives
    // 403 and an unknown product 404. The balances at the end would show a coin given by mistake.
    EXPECT_EQ(whole(check(client, "b", "coins_1", 1)["purchase_state"]), 1) << "cancelled";
    EXPECT_EQ(whole(check(client, "c", "coins_1", 0, "guessed")["err"]), 403);
    EXPECT_EQ(whole(check(client, "d", "coins_9")["err"]), 404);
    EXPECT_EQ(client.coins(), start + 1000);
    EXPECT_EQ(other.coins(), start);
}

TEST_F(CreditTest, WhoHasJustBoughtCoinsIsNotOfferedSomeBecauseHeHasNone) {
    server.stop();
    std::ofstream(folder / "pack/gameserver/popups.json") << R"([
        {"id": "low", "displayon": "AWARD_ON_LOW_COINS", "content": {}}])";
    server.start();
    Client client(server.port());
    client.login("phone");
    const auto isOffered = [&] {
        return present(client.call("Promotions.getPopupContent", Value::record({{"popup_id", "low"}}))[0]);
    };
    // Free plays are no coins, so plays_3 leaves the offer standing. coins_1 takes it away, and 60
    // seconds later it is back.
    check(client, "a", "plays_3");
    EXPECT_TRUE(isOffered());
    check(client, "b", "coins_1");
    EXPECT_FALSE(isOffered());
    server.next(parseJson(R"({"advance": 60})"));
    EXPECT_TRUE(isOffered());
}

TEST_F(CreditTest, WhatIsSoldNoMoreIsWorthWhatItWas) {
    Client client(server.port());
    client.login("phone");
    check(client, "a", "coins_1");
    // The store is empty in both rounds. In the first the database still has its notes on the
    // products; in the second these are deleted too, so the worth of coins_1 can come only from
    // orders credited before, which is why order a precedes the loop.
    for (bool isNoted : {true, false}) {
        server.stop();
        std::ofstream(folder / "pack/gameserver/store.json") << R"({"coinpacks": []})";
        // An earlier version has kept nothing but what it has credited.
        if (!isNoted) Database(folder / "data/server.db").run("DELETE FROM products");
        server.start();
        client.connectTo(server.port());
        client.login("phone");
        const auto coins = client.coins();
        const auto reward = check(client, isNoted ? "b" : "c", "coins_1")["reward"];
        EXPECT_EQ(whole(reward["coins"]), 1000);
        EXPECT_EQ(client.coins(), coins + 1000);
        // Nobody has bought plays_3 before, so its worth is known only while the products are
        // noted.
        if (isNoted) EXPECT_EQ(whole(check(client, "d", "plays_3")["reward"]["freeplay_count"]), 4);
    }
}

TEST_F(CreditTest, ABonusGameWhoseMachineIsGoneIsPaidInCoins) {
    Client client(server.port());
    client.login("phone");
    // No game has ended yet, so the money turns into coins: 3.98 is twice the price of coins_1,
    // which makes 2 x 1000.
    EXPECT_EQ(whole(check(client, "early", "replay_4")["reward"]["coins"]), 2000) << "what his money buys";
    playBonus(client, "2", "6", 100);
    // Two choices for the two receipts to come: a is used while the machine exists, b after it has
    // gone.
    for (int i = 0; i < 2; ++i) chooseReplay(client, "2");
    auto dealt = check(client, "a", "replay_4");
    // Both texts are joined: game "6" and "0" coins make "60", so the money went into the game
    // alone.
    EXPECT_EQ(text(dealt["bonus_pending_data"][0]["bonus_game_id"]) + text(dealt["reward"]["coins"]), "60");
    auto coins = client.coins();
    server.stop();
    std::filesystem::remove(machineFile("2"));
    server.start();
    client.connectTo(server.port());
    client.login("phone");
    // 90000 seconds are 25 hours. By then the game that was dealt but never played has been paid
    // in coins, as its machine is gone.
    server.next(parseJson(R"({"advance": 90000})"));
    // The assignment inside the check also raises coins for the lines below.
    EXPECT_EQ(client.coins(), coins += 2000) << "for the one that waited there no less than his money buys";
    EXPECT_EQ(whole(check(client, "b", "replay_4")["reward"]["coins"]), 25 * 120) << "what it brings at that bet";
    EXPECT_EQ(client.coins(), coins + 25 * 120);
}

TEST_F(CreditTest, ABonusGameThatIsPaidForIsDealtWhateverHeHasPlayedMeanwhile) {
    Client client(server.port());
    client.login("phone");
    server.next(parseJson(R"({"players": {"coins": 100000}})"));
    const auto dealt = [&](const char* order, const Value& payload) { return dealtTo(client, order, payload); };
    playBonus(client, "2", "6", 100);
    chooseReplay(client, "2");
    // Two later games, one of them in the same room, must not displace the chosen one with its bet
    // of 100.
    playBonus(client, "2", "13", 1);
    playBonus(client, "3", "6", 1);
    EXPECT_EQ(dealt("a", nullptr), "6 in 2, 100 a line");

    playBonus(client, "2", "13", 1);
    chooseReplay(client, "2");
    playBonus(client, "3", "6", 1);
    chooseReplay(client, "3");
    // Two choices stand now, and the payload picks between them. Room 2 was chosen first, so
    // taking the latest choice would deal the wrong game.
    EXPECT_EQ(dealt("b", parseJson(R"({"room_id": "2", "bonus_game_id": "13"})")), "13 in 2, 1 a line");
    EXPECT_EQ(dealt("c", parseJson(R"({"room_id": "3", "bonus_game_id": "6"})")), "6 in 3, 1 a line");

    // He has chosen one and not paid, and paid for one whose choice never came.
    const auto first = parseJson(R"({"room_id": "2", "bonus_game_id": "6"})");
    // The order matters: game 6 is chosen at a bet of 1 and then ended again at 100 without a
    // choice. Receipt d gets the newer game, e gets the choice that still stands, and f finds
    // neither and is worth coins.
    playBonus(client, "2", "6", 1);
    chooseReplay(client, "2");
    playBonus(client, "2", "6", 100);
    EXPECT_EQ(dealt("d", first), "6 in 2, 100 a line");
    playBonus(client, "2", "13", 1);
    EXPECT_EQ(dealt("e", first), "6 in 2, 1 a line");
    const auto paid = check(client, "f", "replay_4", 0, "store", Value::record({{"payload", first}}));
    EXPECT_EQ(whole(paid["reward"]["coins"]), 2000) << "nobody knows his bet, and no other game is right";

    // An earlier version has only marked the machine.
    server.stop();
    Database(folder / "data/server.db").run("DROP TABLE chosen_replays");
    // With the table gone and only a mark on room 2, the last game ended there counts, which is 13
    // at a bet of 1. Each Database lives for one statement, so the file is free again when the
    // server starts.
    Database(folder / "data/server.db").run("UPDATE replays SET chosen = 1 WHERE room = '2'");
    server.start();
    client.connectTo(server.port());
    EXPECT_EQ(dealt("g", nullptr), "13 in 2, 1 a line");
}

TEST_F(CreditTest, WhatAGuestIsPayingForTakesNothingFromHisAccount) {
    const auto token = SocialToken{"7", "Robin", "1"}.signedWith("network");
    Client account(server.port()), guest(server.port());
    account.loginSocially("7", token);
    guest.login("tablet");
    const auto former = guest.player;
    for (auto* client : {&account, &guest}) {
        // Both end and choose the same game, at bets of 100 and 1, so that after the merge one
        // account holds two choices that the payload cannot tell apart.
        playBonus(*client, "2", "13", client == &account ? 100 : 1);
        chooseReplay(*client, "2");
    }
    EXPECT_EQ(whole(account.loginSocially("7", token, "tablet", former)["account_merged"]), 1);
    const auto same = parseJson(R"({"room_id": "2", "bonus_game_id": "13"})");
    // A set, as it does not matter which receipt gets which game. The bet of 100 is cut to 20:
    // game 13 pays 50 times the stake, and 50 x 20 x 3 lines are 3000 coins, as many as two packs
    // of 1500 hold for the same 3.98.
    const std::set<std::string> both{dealtTo(account, "a", same), dealtTo(account, "b", same)};
    EXPECT_EQ(both, (std::set<std::string>{"13 in 2, 1 a line", "13 in 2, 20 a line"}))
        << "at most such games bring what his money buys at best, 3000 coins";
}

TEST_F(CreditTest, ASaleEndsButNotForWhoHasPaid) {
    Client client(server.port());
    client.login("phone");
    auto offer = [&] { return client.call("Promotions.getInAppItems"); };
    // The loop below moves the clock by one hour at a time, less than the five hours of a sale, so
    // it cannot jump over one.
    auto isSale = [&] { return text(offer()["data"][0]["product_id"]) == "coins_2"; };
    while (!isSale()) server.next(Value::record({{"advance", 3600}}));
    auto sale = offer();
    EXPECT_EQ(sale["data"].size(), 1u);
    // 1500 coins at the price of 1000 are half as many again; actual_coins names the 1000 that the
    // discount is measured against.
    EXPECT_EQ(text(sale["data"][0]["price_discount"]), "+50%");
    EXPECT_EQ(whole(sale["data"][0]["actual_coins"]), 1000);

    // expires_at holds the seconds that are left, so one second more is past the end. A receipt
    // for the sale's pack still brings its 1500 coins afterwards.
    server.next(Value::record({{"advance", whole(sale["expires_at"]) + 1}}));
    EXPECT_FALSE(isSale());
    EXPECT_EQ(text(offer()["expires_at"]), "0");
    EXPECT_EQ(text(offer()["data"][0]["price_discount"]), "0%");
    EXPECT_EQ(whole(check(client, "late", "coins_2")["reward"]["coins"]), 1500);
}

TEST_F(CreditTest, OnlyTheVideoServiceSaysWhoHasWatched) {
    Client client(server.port());
    client.login("phone");
    const auto start = client.coins();
    EXPECT_EQ(watched(client, client.player, "1"), 200);
    // The repeated report of video 1 is answered with 200 again but pays nothing: the balance
    // below rises by 700 once, not twice.
    EXPECT_EQ(watched(client, client.player, "1"), 200);
    EXPECT_EQ(watched(client, client.player, "2", ""), 403);
    EXPECT_EQ(client.coins(), start + 700);
}

TEST_F(CreditTest, VideosAreOfferedOnlyWhereTheyArePaid) {
    // It has no storeKey, and a data folder of its own because two servers cannot use the same
    // one.
    GameServer keyless{{.data = folder / "keyless", .content = folder / "pack", .test = true}};
    keyless.start();
    for (auto* one : {&server, &keyless}) {
        Client client(one->port());
        client.login("phone");
        one->next(parseJson(R"({"players": {"level": 3}})"));
        // The bool counts as a number here: 1 is expected from the server with a key and 0 from
        // the other.
        EXPECT_EQ(whole(client.call("User.get")["ads"]["is_eligible_for_ads"]), one == &server);
    }
    keyless.stop();
}

TEST_F(CreditTest, WhatAGuestHasBoughtGoesWithHimIntoHisAccount) {
    const auto token = SocialToken{"7", "Robin", "1"}.signedWith("network");
    Client account(server.port()), guest(server.port());
    account.loginSocially("7", token);
    auto coins = account.coins();
    guest.login("tablet");
    const auto former = guest.player;
    server.next(
        Value::record({{"players", Value::record({{"id", former}, {"coins", 100}})}})); // he has lost the others
    // He now has 100 + 1000 coins, but only the 1000 that he bought arrive in the account: what is
    // left of the coins a guest began with is not carried over.
    check(guest, "a", "coins_1");
    check(guest, "b", "plays_3");
    EXPECT_EQ(whole(account.loginSocially("7", token, "tablet", former)["account_merged"]), 1);
    EXPECT_EQ(account.coins(), coins += 1000);
    EXPECT_EQ(toJson(account.call("Inventory.getInventoryDetails")), R"([{"room_id":"0","freespin_count":4}])");

    // What was under way when he went finds him.
    auto again = check(account, "a", "coins_1");
    // Status "1" and tx_count "2" are joined. Both of the guest's orders, a and b, count as
    // purchases of the account now.
    EXPECT_EQ(text(again["status"]) + text(again["tx_count"]), "12") << "it is his receipt still";
    EXPECT_EQ(whole(again["coins"]), coins);
    // The report still names the guest's former id; its 700 coins have to reach the account that
    // took him in.
    EXPECT_EQ(watched(guest, former, "1"), 200);
    EXPECT_EQ(account.coins(), coins + 700);
}

} // namespace
} // namespace zumo::server
