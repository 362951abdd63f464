/*
 * Plays through friendships, gifts, invites and purchases between guests and the regulars, the
 * house's own characters, by calling a running server as clients do. The fixture writes a tiny
 * content pack, starts a server on it and steers time and regulars through next(), so no test has
 * to wait. Tests that need state to outlive a server start their own with a data directory inside
 * the pack, stop it, change the database or friends.json, and start again on the same data. The
 * same device name leads back to the same player.
 */
#include "runtime/core/Digest.h"
#include "runtime/device/SocialToken.h"
#include "server/GameServer.h"
#include "server/core/Database.h"
#include "tests/server/Client.h"
#include "tests/server/SmallMachine.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

namespace zumo::server {
namespace {

namespace fs = std::filesystem;

// Gift 1 costs 100 coins and lasts ten minutes, gift 2 is too dear for a new guest to send twice,
// and gift 3 holds 2000 coins and is bought with money. The people answer to the ids from 1001 on
// in this order: 1002 is the second entry, 1006 the last. Reordering them breaks the tests.
constexpr const char* friends = R"({
    "gifts": [{"id": "1", "type": "virtual", "expires_in_mins": "10", "cost_coins": 100},
              {"id": "2", "type": "virtual", "expires_in_mins": "0", "cost_coins": 20000},
              {"id": "3", "type": "coins", "cost": [{"coins": 2000, "dollar": 2, "prefix": "gift_", "id": "3"}]}],
    "people": [{"name": "Mia Torres", "level": 1, "mood": "cheerful"}, {"name": "Theo", "level": 2, "mood": "keen"},
               {"name": "Otto", "level": 3, "mood": "generous"}, {"name": "Ray", "level": 4, "mood": "keen"},
               {"name": "Ada", "level": 5, "mood": "generous"}, {"name": "Ivo", "level": 30, "mood": "shy"}]})";

/// A server with a machine, three gifts and six regulars.
struct RegularsTest : testing::Test {
    // Must stay above server, whose options read it: members are initialised in the order of their
    // declaration. The process id keeps test runs side by side out of each other's files.
    fs::path pack = fs::temp_directory_path() / fmt::format("zumo-friends-{}", getpid());
    GameServer server{{.content = pack, .socialKey = "network", .seed = 1, .storeKey = "store", .test = true}};

    RegularsTest() {
        auto machine = smallMachine();
        machine.set("id", "7");
        // A new guest is below this level, which the test of invites depends on.
        machine.set("unlock_level", 2);
        fs::create_directories(pack / "gameserver/machines");
        std::ofstream(pack / "gameserver/machines/7.json") << toJson(machine);
        std::ofstream(pack / "gameserver/startup.json") << "{}";
        std::ofstream(pack / "gameserver/friends.json") << friends;
        // Comes last, since the server is constructed before this body has written the pack.
        server.start();
    }
    ~RegularsTest() override { fs::remove_all(pack); }

    void next(const std::string& wish) { server.next(parseJson(wish)); }
    // Negative seconds turn the clock back.
    void advance(int seconds) { next(fmt::format(R"({{"advance": {}}})", seconds)); }
    /// A regular does something for him.
    void does(const std::string& regular, const std::string& deed, const Client& client) {
        next(fmt::format(R"({{"regular": "{}", "does": "{}", "for": "{}"}})", regular, deed, client.player));
    }
    struct Guest : Client {
        Guest(const RegularsTest& test, const std::string& device) : Client(test.server.port()) { login(device); }
    };
    static Value about(std::string_view key, const Value& value) { return Value::record({{std::string(key), value}}); }
    // The last argument is the user_gift_id of a received gift that this one returns; it stays
    // empty for a gift out of the blue.
    static Value gift(std::string_view id, const std::vector<Value>& receivers, std::string_view answered = "") {
        return Value::record({{"gift_id", id}, {"friend_ids", Value::list(receivers)}, {"user_gift_id", answered}});
    }
    /// Somebody pays for the gift with the coins.
    static Value buyFor(const std::string& receiver, Client& buyer) {
        // The order id is the same in every call, so a second purchase repeats the first order.
        // The product is the prefix of gift 3 followed by its id, and the signature has to be made
        // with the storeKey of the server called.
        constexpr auto receipt = R"({"orderId": "1", "productId": "gift_3", "purchaseState": 0, "quantity": 1})";
        return buyer.call("GooglePlay.processCreditBuy",
                          Value::record({{"receipt", receipt},
                                         {"signature", signatureHex(receipt, "store")},
                                         {"data", about("payload", about("friend_id", receiver))}}));
    }
    // Picks one member out of each row, in order, so that ElementsAre can compare a whole answer.
    static std::vector<std::string> column(const Value& rows, std::string_view key) {
        std::vector<std::string> values;
        for (auto& row : rows.items()) values.push_back(text(row[key]));
        return values;
    }
};

using testing::ElementsAre;
using testing::IsEmpty;

TEST_F(RegularsTest, TwoPlayersFindEachOtherAndExchangeGifts) {
    Guest ann(*this, "a"), bob(*this, "b");
    auto found = ann.call("User.searchUserByCode", about("user_code", bob.player));
    EXPECT_EQ(text(found["user_id"]), bob.player);
    EXPECT_TRUE(ann.call("User.searchUserByCode", about("user_code", "nobody")).isNull());
    EXPECT_EQ(ann.call("Friends.addFriend", about("friend_id", bob.player)), "requested");
    EXPECT_EQ(ann.call("Friends.addFriend", about("friend_id", bob.player)), false) << "he has been asked";

    // Only a lower bound here and Contains below, as regulars may ask him too.
    EXPECT_GE(whole(bob.call("Notifications.getNotificationCount")["friends"]), 1);
    EXPECT_THAT(column(bob.call("Friends.getPendingRequests"), "user_id"), testing::Contains(ann.player));
    EXPECT_EQ(bob.call("Friends.acceptFriendship", about("friend_id", ann.player)), true);
    EXPECT_EQ(bob.call("Friends.acceptFriendship", about("friend_id", ann.player)), false);
    EXPECT_THAT(column(ann.call("Friends.getAllFriends"), "user_id"), ElementsAre(bob.player));

    auto coins = ann.coins();
    EXPECT_EQ(ann.call("Gifts.sendGift", gift("1", {bob.player})), true);
    EXPECT_EQ(ann.coins(), coins - 100);
    auto received = bob.call("Gifts.giftNotifications");
    ASSERT_THAT(column(received, "gift_id"), ElementsAre("1"));
    // Returning the gift takes the received one out of his inbox, and hers arrives with
    // gifted_back set.
    EXPECT_EQ(bob.call("Gifts.sendGift", gift("1", {ann.player}, text(received[0]["user_gift_id"]))), true);
    EXPECT_THAT(column(bob.call("Gifts.giftNotifications"), "gift_id"), IsEmpty());
    EXPECT_THAT(column(ann.call("Gifts.giftNotifications"), "gifted_back"), ElementsAre("1"));

    // A gift lasts from its first showing.
    advance(3600);
    // An hour after it was sent the gift still has its full 10 * 60 = 600 seconds, because they
    // run from this call. After 601 more it is gone from his profile.
    EXPECT_EQ(whole(bob.call("Gifts.useGift", about("gift_id", "1"))["expires_in_secs"]), 600);
    EXPECT_THAT(column(ann.call("Friends.getAllFriends"), "profile_gift_id"), ElementsAre("1"));
    advance(601);
    EXPECT_THAT(column(ann.call("Friends.getAllFriends"), "profile_gift_id"), ElementsAre(""));
    ann.call("Gifts.sendGift", gift("1", {bob.player}));
    EXPECT_EQ(whole(bob.call("Gifts.useGift", about("gift_id", "1"))["expires_in_secs"]), 600) << "a new one";
    advance(601);
    // With no gift left to start, the answer is zero seconds rather than an error.
    EXPECT_EQ(toJson(bob.call("Gifts.useGift", about("gift_id", "1"))), R"({"expires_in_secs":0})");
}

TEST_F(RegularsTest, WhoseInboxIsFullIsLeftOut) {
    Guest ann(*this, "a"), bob(*this, "b"), eve(*this, "c");
    // Two givers take turns, 50 gifts each, so it is the sum of 100 in his inbox that counts and
    // not what one of them has sent.
    for (int i = 0; i < 100; ++i) EXPECT_EQ((i % 2 ? ann : eve).call("Gifts.sendGift", gift("1", {bob.player})), true);
    const auto coins = ann.coins();
    const auto name = "Guest " + bob.player.substr(2);
    // A refused gift is answered with a record holding a notice where a delivered one gives true,
    // and it costs nothing.
    EXPECT_EQ(text(ann.call("Gifts.sendGift", gift("1", {bob.player}))["notice"]),
              name + " has not opened the last gifts yet.");
    EXPECT_EQ(ann.coins(), coins);
    // One full inbox does not stop the others: friend_ids names the two who were reached, and only
    // they are paid for, 2 * 100 coins.
    auto sent = ann.call("Gifts.sendGift", gift("1", {bob.player, eve.player, "1001"}));
    EXPECT_EQ(sent["friend_ids"].size(), 2u);
    EXPECT_EQ(text(sent["notice"]), "Everybody has your gift but " + name + ", who has not opened the last ones yet.");
    EXPECT_EQ(ann.coins(), coins - 200);
    EXPECT_EQ(eve.call("Gifts.giftNotifications").size(), 1u);

    buyFor(bob.player, ann);
    // Asking for the list also marks the gifts as seen, which is what lets the next gift through.
    EXPECT_EQ(bob.call("Gifts.giftNotifications").size(), 101u) << "there is always room for what was bought";
    EXPECT_EQ(ann.call("Gifts.sendGift", gift("1", {bob.player})), true) << "he has seen the others";
    // Of 102 gifts 101 are listed: one of kind 1 is no longer shown, while the bought one keeps
    // its place.
    auto received = column(bob.call("Gifts.giftNotifications"), "gift_id");
    EXPECT_EQ(received.size(), 101u);
    EXPECT_EQ(std::ranges::count(received, "3"), 1);
    for (int i = 0; i < 101; ++i) EXPECT_EQ(ann.call("Gifts.sendGift", gift("1", {"1001"})), true) << "no inbox";
}

TEST_F(RegularsTest, OnlySoManyCanAskForFriendship) {
    Guest bob(*this, "b");
    // Runs 101 times, each with a device and so a player of its own; the last one, i = 100, is
    // turned away by the player but not by the regular.
    for (int i = 0; i <= 100; ++i) {
        Guest stranger(*this, fmt::format("stranger {}", i));
        EXPECT_EQ(truthy(stranger.call("Friends.addFriend", about("friend_id", bob.player))), i < 100);
        EXPECT_EQ(stranger.call("Friends.addFriend", about("friend_id", "1006")), "requested") << "he may never answer";
    }
    EXPECT_EQ(bob.call("Friends.getPendingRequests").size(), 100u);
}

TEST_F(RegularsTest, WhoHasAThousandFriendsKeepsThemAndGetsNoMorePlayers) {
    const Options options{.data = pack / "data", .content = pack};
    GameServer other(options);
    other.start();
    Client ann(other.port()), bob(other.port());
    ann.login("a");
    bob.login("b");
    ann.call("Friends.addFriend", about("friend_id", bob.player));
    other.stop();
    // Written while the server is stopped. The numbers end at 1000, so regular 1001 is not among
    // these friends and can still be asked below.
    Database(options.database())
        .run("WITH RECURSIVE numbers (n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM numbers WHERE n < 1000) "
             "INSERT INTO friendships (player, friend, since) SELECT ?, n, 1 FROM numbers",
             {bob.player});
    other.start();
    // The clients only connect anew and do not log in, so their sessions have to outlast the
    // restart.
    for (auto* client : {&ann, &bob}) client->connectTo(other.port());
    // The limit holds in both directions, and also for a request made before he reached it.
    EXPECT_EQ(bob.call("Friends.acceptFriendship", about("friend_id", ann.player)), false);
    EXPECT_EQ(bob.call("Friends.addFriend", about("friend_id", ann.player)), false);
    EXPECT_EQ(ann.call("Friends.addFriend", about("friend_id", bob.player)), false);
    EXPECT_EQ(bob.call("Friends.addFriend", about("friend_id", "1001")), "requested");
}

TEST_F(RegularsTest, CoinsInAGiftOutliveItsKind) {
    const Options options{.data = pack / "data", .content = pack, .storeKey = "store"};
    // Each call runs a fresh server on the same data and destroys it on return, which leaves the
    // database free for the statement between the calls.
    auto play = [&](auto&& does) {
        GameServer other(options);
        other.start();
        Client ann(other.port()), bob(other.port());
        ann.login("a");
        bob.login("b");
        does(ann, bob);
    };
    std::int64_t coins = 0;
    play([&](Client& ann, Client& bob) {
        buyFor(bob.player, ann);
        coins = bob.coins();
    });
    // As earlier versions have stored it.
    Database(options.database()).run("ALTER TABLE gifts DROP COLUMN coins");
    play([&](Client&, Client& bob) { EXPECT_EQ(bob.coins(), coins) << "he has not opened it"; });
    // Takes gift 3 out of the content while one lies unopened. Its 2000 coins are then paid out,
    // and the second round proves that this happens once.
    std::ofstream(pack / "gameserver/friends.json") << "{}";
    for (int times = 0; times < 2; ++times)
        play([&](Client&, Client& bob) { EXPECT_EQ(bob.coins(), coins + 2000) << "nobody can open it any more"; });
}

TEST_F(RegularsTest, WhoHasLeftTheHouseLeavesNothingButCoins) {
    GameServer other({.data = pack / "data", .content = pack, .test = true, .calm = true});
    other.start();
    auto does = [&](const char* deed, const Client& client) {
        other.next(parseJson(fmt::format(R"({{"regular": "1006", "does": "{}", "for": "{}"}})", deed, client.player)));
    };
    Client ann(other.port()), bob(other.port());
    ann.login("a");
    bob.login("b");
    // She accepts the request and he leaves it open, so that both a friendship and a mere request
    // are there when the regular goes.
    for (auto* client : {&ann, &bob}) does("request", *client);
    ann.call("Friends.acceptFriendship", about("friend_id", "1006"));
    for (auto* deed : {"coins", "gift", "gift", "gift"}) does(deed, bob);
    const auto coins = bob.coins();
    auto news = [&] { return toJson(bob.call("Notifications.getNotificationCount")); };
    // One open request, and four gifts: one with coins and three without.
    ASSERT_EQ(news(), R"({"friends":1,"gifts":4,"invites":0})");
    other.stop();

    auto fewer = parseJson(friends);
    // Position 5 is the last of the people, the regular 1006.
    fewer.edit("people").eraseItem(5);
    std::ofstream(pack / "gameserver/friends.json") << toJson(fewer);
    other.start();
    for (auto* client : {&ann, &bob}) client->connectTo(other.port());
    ann.login("a");
    EXPECT_EQ(whole(ann.call("User.getProfileData")["number_of_friends"]), 0);
    // The second login must not pay the 2000 coins again.
    for (int times = 0; times < 2; ++times) {
        bob.login("b");
        EXPECT_EQ(bob.coins(), coins + 2000);
    }
    EXPECT_EQ(news(), R"({"friends":0,"gifts":0,"invites":0})");
}

TEST_F(RegularsTest, GiftsThatHeHasSeenKeepNobodyFromGiving) {
    Guest ann(*this, "a");
    for (int looks = 1; looks <= 30; ++looks) {
        // The fifth gift finds four unseen ones and is not added. Looking at them makes room for
        // the next four, so the list grows to 4 * 25 = 100 on the 25th look and stays there,
        // though 30 looks would make 120.
        for (int gifts = 0; gifts < 5; ++gifts) does("1001", "gift", ann);
        EXPECT_EQ(whole(ann.call("Notifications.getNotificationCount")["gifts"]), 4);
        EXPECT_EQ(ann.call("Gifts.giftNotifications").size(), std::min(4 * looks, 100));
    }
}

TEST_F(RegularsTest, AClockThatWasAheadKeepsNobodyAway) {
    Guest ann(*this, "a");
    // Holds seconds, 2592000 of them, as advance expects.
    constexpr int days = 30 * 86400;
    advance(days);
    ann.call("Friends.addFriend", about("friend_id", "1002"));
    does("1001", "coins", ann);
    // The request and the first coins now bear times that lie ahead of the clock. The regular must
    // still answer, and his second gift must still arrive, instead of both waiting a month.
    advance(-days);
    EXPECT_THAT(column(ann.call("Friends.getAllFriends"), "name"), ElementsAre("Theo"));
    does("1001", "coins", ann);
    EXPECT_EQ(std::ranges::count(column(ann.call("Gifts.giftNotifications"), "gift_id"), "3"), 2);
}

TEST_F(RegularsTest, CoinsInAGiftArePaidOnceAndOnlyToWhomTheyWereSent) {
    Guest ann(*this, "a"), bob(*this, "b");
    does("1001", "coins", ann);
    // at() throws on an empty inbox, which fails the test at once.
    auto delivery = column(ann.call("Gifts.giftNotifications"), "user_gift_id").at(0);
    auto take = about("user_gift_id", delivery);
    auto coins = ann.coins();
    // The id of a delivery is no use to anybody but its receiver, and his failed attempt does not
    // use it up for her.
    EXPECT_EQ(bob.call("Gifts.acceptGift", take), false);
    EXPECT_EQ(ann.call("Gifts.acceptGift", take), true);
    EXPECT_EQ(ann.call("Gifts.acceptGift", take), false);
    EXPECT_EQ(ann.coins(), coins + 2000);
}

TEST_F(RegularsTest, CoinsBoughtForAFriendReachHimOnce) {
    Guest ann(*this, "a"), bob(*this, "b");
    auto coins = ann.coins();
    // Both calls carry the same order, and the repeated one also reports status 1, yet a single
    // gift arrives. The buyer's coins stay as they were because gift 3 is paid with money.
    for (int times = 0; times < 2; ++times) EXPECT_EQ(whole(buyFor(bob.player, ann)[0]["status"]), 1);
    EXPECT_EQ(ann.coins(), coins);
    EXPECT_THAT(column(bob.call("Gifts.giftNotifications"), "gift_id"), ElementsAre("3"));
}

TEST_F(RegularsTest, RegularsAnswerAfterAWhileAndNeverFlood) {
    Guest ann(*this, "a");
    EXPECT_EQ(ann.call("Friends.addFriend", about("friend_id", "1002")), "requested");
    // Shows that the answer is not immediate; within 100 seconds it has come.
    EXPECT_THAT(column(ann.call("Friends.getAllFriends"), "name"), IsEmpty());
    advance(100);
    EXPECT_THAT(column(ann.call("Friends.getAllFriends"), "name"), ElementsAre("Theo"));

    EXPECT_EQ(ann.call("Gifts.sendGift", gift("1", {"1002"})), true);
    advance(250);
    ann.call("Friends.getAllFriends");
    EXPECT_THAT(column(ann.call("Gifts.giftNotifications"), "gifted_back"), testing::Contains("1"));

    // A day on which he does not look.
    for (int hour = 0; hour < 24; ++hour) {
        advance(3600);
        ann.call("Friends.getUserLadderList");
    }
    EXPECT_LE(ann.call("Friends.getPendingRequests").size(), 3u);
    EXPECT_LE(whole(ann.call("Notifications.getNotificationCount")["gifts"]), 4);
    EXPECT_LE(ann.call("Invites.getPendingInvites").size(), 1u);
}

TEST_F(RegularsTest, AFriendIsFoundInHisMachine) {
    Guest ann(*this, "a");
    next(R"({"regular": "1001", "plays": "7"})");
    EXPECT_EQ(text(ann.call("User.getUserRoomData", about("player_id", "1001"))["group_id"]), "7");
    does("1001", "invite", ann);
    EXPECT_THAT(ann.call("Invites.getPendingInvites").items(), IsEmpty()) << "it is locked for her";
    // Reaches the level at which machine 7 unlocks. Exactly one invite is then there, though two
    // were made.
    next(R"({"players": {"level": 2}})");
    does("1001", "invite", ann);
    EXPECT_THAT(column(ann.call("Invites.getPendingInvites"), "room_id"), ElementsAre("7"));
    next(R"({"regular": "1001", "plays": ""})");
    EXPECT_EQ(text(ann.call("User.getUserRoomData", about("player_id", "1001"))["group_id"]), "");
}

TEST_F(RegularsTest, WhatIsNotAllowedChangesNothing) {
    Guest ann(*this, "a");
    auto coins = ann.coins();
    // Each row ends with the err expected in the answer. Gift 9 does not exist and gift 3 is for
    // money, hence 403; no receiver, an unknown one, the same one twice or oneself give 400; two
    // of gift 2 would cost 40000 coins, more than she has, hence 402.
    const std::tuple<const char*, Value, int> attempts[] = {
        {"Gifts.sendGift", gift("9", {"1001"}), 403},
        {"Gifts.sendGift", gift("3", {"1001"}), 403},
        {"Gifts.sendGift", gift("1", {}), 400},
        {"Gifts.sendGift", gift("1", {"nobody"}), 400},
        {"Gifts.sendGift", gift("1", {"1001", "1001"}), 400},
        {"Gifts.sendGift", gift("1", {ann.player}), 400},
        {"Gifts.sendGift", gift("2", {"1001", "1002"}), 402},
        {"Friends.addFriend", about("friend_id", ann.player), 404},
        {"Invites.inviteToPlay", about("friend_ids", Value::list({"1001"})), 403},
        {"User.getEventCompletionStatus", Value::record(), 403},
        {"User.updateData", about("name", "   "), 400},
        {"User.updateData", about("name", "much too long for a name"), 400},
        {"User.updateData", about("name", "two\nlines"), 400},
    };
    for (auto& [call, request, reason] : attempts)
        EXPECT_EQ(whole(ann.call(call, request)["err"]), reason) << call << toJson(request);
    EXPECT_EQ(ann.coins(), coins);
    // Blanks around the name are cut off, while &, < and letters beyond ASCII are kept as typed,
    // not escaped.
    EXPECT_EQ(ann.call("User.updateData", about("name", " Änn & <b>Co ")), true);
    EXPECT_EQ(text(ann.call("User.get")["userinfo"]["name"]), "Änn & <b>Co");
}

TEST_F(RegularsTest, FriendsFollowAGuestIntoHisSocialAccount) {
    Guest guest(*this, "phone");
    does("1001", "request", guest);
    guest.call("Friends.acceptFriendship", about("friend_id", "1001"));
    guest.call("Friends.addFriend", about("friend_id", "1002"));
    // Signed with the fixture's socialKey. The account number 7 has nothing to do with machine 7.
    auto token = SocialToken{"7", "Robin", "1"}.signedWith("network");
    Client robin(server.port());
    robin.loginSocially("7", token); // he has an account there already
    // Both accounts get a gift before they are joined, so the merged one has 2 * 600 = 1200
    // seconds.
    Guest(*this, "a").call("Gifts.sendGift", gift("1", {guest.player, robin.player}));
    EXPECT_EQ(whole(robin.loginSocially("7", token, "phone", guest.player)["account_merged"]), 1);
    EXPECT_EQ(whole(robin.call("Gifts.useGift", about("gift_id", "1"))["expires_in_secs"]), 1200) << "he has two";
    EXPECT_THAT(column(robin.call("Friends.getAllFriends"), "user_id"), ElementsAre("1001"));
    // The request to 1002 was still open at the merge; it moves along, and the answer reaches the
    // joined account.
    advance(90);
    EXPECT_THAT(column(robin.call("Friends.getAllFriends"), "user_id"), testing::Contains("1002")) << "he had asked";
}

} // namespace
} // namespace zumo::server
