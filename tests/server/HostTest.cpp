/*
 * Plays the part of a host that owns a player's tokens and tells the game server about them in
 * signed, numbered tickets. A ticket carries the tokens he has and what he has won or lost in
 * play. The server moves his coins by the change in tokens less the change in play, so that its
 * own wins are not added twice. The tests send tickets at login and during play, set coins behind
 * the host's back, and compare the balance after each step.
 */
#include "rules/HostTicket.h"
#include "server/GameServer.h"
#include "tests/Paths.h"
#include "tests/server/Client.h"

#include <gtest/gtest.h>

namespace zumo::server {
namespace {

/// A host with one player, as its server sees it.
struct Host {
    HostTicket ticket{.player = "4711", .name = "Robin", .tokens = 5000, .number = 1};

    Value record(std::string_view key = "host") const {
        return Value::record({{"mode", "device"}, {"qel_user_id", "4711"}, {"qel_ticket", ticket.signedWith(key)}});
    }
    Value login(Client& client, std::string_view key = "host") const {
        client.sequence = 0;
        auto answer = client.call("User.login", record(key));
        client.player = text(answer["user_id"]);
        return answer;
    }
    /// A new word on what he has.
    Value says(Client& client, std::int64_t tokens, std::int64_t played) {
        // The values stay in the ticket, so a later login or record repeats the last word unless
        // the test changes it.
        ticket.tokens = tokens;
        ticket.played = played;
        // A ticket that is not newer than the last accepted one is refused, so the number grows
        // before signing.
        ++ticket.number;
        return client.call("QELUserProcess.updateCoinBalance", record());
    }
};

TEST(HostTest, TakesOnlyWhatTheHostHasSigned) {
    GameServer server{{.content = tests::pack, .hostKey = "host"}}, closed{{.content = tests::pack}};
    server.start();
    closed.start();
    Client client(server.port()), other(closed.port());
    Host host;
    EXPECT_EQ(whole(host.login(client, "another")["err"]), 403);
    EXPECT_EQ(whole(host.login(other, "")["err"]), 403) << "a server without a key takes nobody's word";
    // The refused login above carried number 1 as well and has not used it up.
    EXPECT_EQ(whole(host.login(client)["new_user"]), 1);
    EXPECT_EQ(client.coins(), 5000) << "he gets nothing to begin with";

    Client guest(server.port());
    guest.login("a device");
    auto coins = guest.coins();
    EXPECT_EQ(whole(host.says(guest, 9000, 0)["err"]), 403) << "another account";
    EXPECT_EQ(guest.coins(), coins);

    // This is the ticket with 9000 tokens and number 2, which was refused for the guest. Once
    // number 3 has been accepted for the right player, it comes too late for him, too.
    auto old = host.record();
    host.says(client, 1000, 0);
    EXPECT_EQ(whole(client.call("QELUserProcess.updateCoinBalance", old)["err"]), 403)
        << "what he has spent since does not come back";
    EXPECT_EQ(client.coins(), 1000);
}

TEST(HostTest, NeitherLosesNorDoublesWhatTheHostHasNotHeard) {
    GameServer server{{.content = tests::pack, .hostKey = "host", .test = true}};
    server.start();
    Client client(server.port());
    Host host;
    host.login(client);
    // Sets the server's balance directly, as if he had won, while the host's ticket stays as it
    // was.
    auto winsInTheGame = [&](std::int64_t coins) {
        server.next(Value::record({{"players", Value::record({{"id", client.player}, {"coins", coins}})}}));
    };
    winsInTheGame(5700);
    // Killed before the host heard of these 700: he still has them, however often he comes back.
    for (int start = 0; start < 2; ++start) {
        ++host.ticket.number;
        host.login(client);
        EXPECT_EQ(client.coins(), 5700);
    }
    // Tokens and play have both grown by 700, so nothing is left to add. In the next word tokens
    // grow by 10000 and play by nothing, so all 10000 are added.
    EXPECT_EQ(whole(host.says(client, 5700, 700)["coins"]), 5700) << "now the host has heard";
    EXPECT_EQ(whole(host.says(client, 15700, 700)["coins"]), 15700) << "and has sold him more";
    // A stake that the host was told, and the server never saw
    ++host.ticket.number;
    // Tokens and play both fall by 100, from 15700 and 700. The difference is 0, and the balance
    // stays.
    host.ticket.tokens = 15600;
    host.ticket.played = 600;
    host.login(client);
    EXPECT_EQ(client.coins(), 15700);
}

TEST(HostTest, WhatIsLostHereIsNotBroughtAgain) {
    GameServer server{{.content = tests::pack, .hostKey = "host", .test = true}};
    server.start();
    Client client(server.port());
    Host host;
    host.login(client);
    const auto has = [&](std::int64_t coins) {
        server.next(Value::record({{"players", Value::record({{"id", client.player}, {"coins", coins}})}}));
    };
    has(0); // the host has not heard of it, and lets him carry his tokens away and back again
    for (int time = 0; time < 3; ++time) {
        // Taking 5000 from an empty balance leaves a debt of 5000, which the same 5000 then settle
        // on their way back. Without the debt each round would give him 5000 coins.
        EXPECT_EQ(whole(host.says(client, 0, 0)["coins"]), 0);
        EXPECT_EQ(whole(host.says(client, 5000, 0)["coins"]), 0);
    }
    EXPECT_EQ(whole(host.says(client, 6000, 0)["coins"]), 1000) << "what he buys is his";
    // 5500 go, but he has only 1000: he shows 0 and owes 4500.
    EXPECT_EQ(whole(host.says(client, 500, 0)["coins"]), 0);
    has(700);
    EXPECT_EQ(whole(host.says(client, 500, 0)["coins"]), 0) << "he still owes 4500";
    // The 4500 that come back settle the debt, and the 700 set above appear again.
    EXPECT_EQ(whole(host.says(client, 5000, 0)["coins"]), 700);
}

TEST(HostTest, OnlyAtHomeTheGamesWordCountsForWinsThatTheServerNeverSaw) {
    struct Case {
        bool isAtHome;
        std::int64_t played, coins;
    };
    // Away from home, unseen wins are taken off: 5000 - 700 = 4300. An unseen loss of 700 is not
    // added back in either place.
    for (auto [isAtHome, played, coins] :
         {Case{true, 700, 5000}, Case{false, 700, 4300}, Case{true, -700, 5000}, Case{false, -700, 5000}}) {
        GameServer server{{.content = tests::pack, .hostKey = "host", .isAtHome = isAtHome}};
        server.start();
        Client client(server.port());
        Host host;
        host.ticket.played = played;
        host.login(client);
        EXPECT_EQ(client.coins(), coins) << isAtHome << " " << played;
    }
}

TEST(HostTest, HisPlayersHearOfNoSale) {
    GameServer server{{.content = tests::pack, .hostKey = "host", .test = true}};
    server.start();
    Client guest(server.port()), client(server.port());
    guest.login("a device");
    const auto saleOf = [](Client& one) { return whole(one.call("Promotions.getInAppItems")["expires_at"]); };
    while (saleOf(guest) == 0) server.next(Value::record({{"advance", 3600}}));
    // The clock has stopped at an hour when the guest sees a sale, so a 0 here comes from the kind
    // of player and not from the time.
    Host().login(client);
    EXPECT_EQ(saleOf(client), 0);
}

TEST(HostTest, WhatLiesOnTheCardTableIsHisAsWell) {
    GameServer server{{.content = tests::pack, .hostKey = "host", .test = true}};
    server.start();
    Client client(server.port());
    Host host;
    host.login(client);
    // The stake leaves his coins: of 5000, 1000 remain while 4000 lie on the table.
    auto stake = [&](std::int64_t coins) {
        server.next(Value::record({{"players", Value::record({{"id", client.player}, {"gamble_offer", coins}})}}));
        EXPECT_FALSE(client.call("Gamble.initiate", Value::record({{"current_win", coins}})).has("err"));
    };
    stake(4000);
    EXPECT_EQ(whole(host.says(client, 5500, 0)["coins"]), 1500) << "the cards are still on the table";
    EXPECT_EQ(whole(client.call("Gamble.collect", Value::record())["total_winnings"]), 4000);

    stake(4000);
    // He had 5500 and staked 4000, which leaves 1500. The host takes 3500, so the table must cover
    // the missing 2000; the rest of it returns to his coins, and nothing is left to collect.
    EXPECT_EQ(whole(host.says(client, 2000, 0)["coins"]), 2000) << "he has spent more elsewhere than he has left here";
    EXPECT_EQ(whole(client.call("Gamble.collect", Value::record())["total_winnings"]), 0);

    stake(2000);
    // The same at login: all 2000 are on the table, the host takes 500, and 1500 come back as
    // coins.
    ++host.ticket.number;
    host.ticket.tokens = 1500;
    host.login(client);
    EXPECT_EQ(client.coins(), 1500);
}

} // namespace
} // namespace zumo::server
