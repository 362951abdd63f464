#include "runtime/core/Digest.h"
#include "runtime/device/SocialToken.h"
#include "tests/server/OnlineClient.h"
#include "tests/server/SmallMachine.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

namespace zumo::server {
namespace {

namespace fs = std::filesystem;

/// Robin has an account in the social network, and guests join it: from his other devices, or made up.
struct JoiningTest : testing::Test {
    fs::path folder = fs::temp_directory_path() / fmt::format("zumo-joining-{}", getpid());
    GameServer server{{.content = folder, .socialKey = "network", .storeKey = "store", .test = true}};
    const std::string token = SocialToken{"7", "Robin", "1"}.signedWith("network");
    std::unique_ptr<Client> robin;
    std::int64_t coins = 0;

    JoiningTest() {
        auto machine = smallMachine();
        machine.set("unlock_level", 1);
        machine.set("denominations", Value::list({5}));
        machine.set("id", "1");
        write("machines/1.json", machine);
        machine.set("id", "71");
        const auto contest = parseJson(R"({"sfs_group_id": "71", "entry_cost": 1000, "prizes": [5000], "max_users": 4,
                                           "credits_given": 20, "credits_per_spin": 10, "bet_per_line": 2,
                                           "time_limit": 600})");
        for (auto& [key, value] : contest.members()) machine.set(key, value);
        write("machines/71.json", machine);
        write(
            "store.json",
            parseJson(R"({"coinpacks": [{"product_id": "pack", "dollar": "1.99", "coins": 1000, "free_plays": 4}]})"));
        write("popups.json",
              Value::list({Value::record({{"id", "waits"}, {"displayon", "STARTUP"}, {"guest_waits", 1}})}));
        for (auto name : {"startup.json", "friends.json"}) write(name, Value::record());
        server.start();
        robin = std::make_unique<Client>(server.port());
        robin->loginSocially("7", token);
        coins = robin->coins();
    }
    ~JoiningTest() override {
        server.stop();
        fs::remove_all(folder);
    }
    void write(const std::string& name, const Value& file) const {
        auto path = folder / "gameserver" / name;
        fs::create_directories(path.parent_path());
        std::ofstream(path) << toJson(file);
    }
    void next(const std::string& wish) { server.next(parseJson(wish)); }
    /// Robin connects on the device, and takes its guest along. Tells whether that is done.
    bool joins(const std::string& device, const Client& guest) {
        return truthy(robin->loginSocially("7", token, device, guest.player)["account_merged"]);
    }
    void spin(Client& player, const char* stops) {
        next(fmt::format(R"({{"call": "Game.machineSpin", "stops": {}}})", stops));
        player.spin("1", 5, 3);
    }
};

TEST_F(JoiningTest, WhatAGuestWasGivenStaysBehindHoweverHeTurnsItOver) {
    // He pays it into tournaments that he never plays, and gets it back when their time is up, before he joins or
    // after it.
    for (bool isBack : {true, false}) {
        const auto device = isBack ? "tablet" : "old tablet";
        OnlineClient guest(server, device);
        for (int place = 1; place <= 25; ++place) {
            guest.say("JoinTournamentRoom", Value::record({{"groupid", "71"}, {"message_number", place}}));
            guest.hear("TournamentRoomJoined");
        }
        EXPECT_EQ(guest.coins(), 24000) << "all but the last place were paid back at once";
        if (isBack) next(R"({"advance": 601})");
        if (isBack) EXPECT_EQ(guest.coins(), 25000);
        EXPECT_TRUE(joins(device, guest));
        next(R"({"advance": 700000})");
        EXPECT_EQ(robin->coins(), coins);
    }

    // He stakes small wins on cards and takes them back.
    Client guest(server.port());
    guest.login("phone");
    for (int i = 0; i < 20; ++i) {
        spin(guest, "[2, 3, 0]"); // 10 for 15
        guest.call("Gamble.initiate", Value::record({{"current_win", 10}}));
        guest.call("Gamble.collect");
    }
    EXPECT_TRUE(joins("phone", guest));
    EXPECT_EQ(robin->coins(), coins);
}

TEST_F(JoiningTest, OneGuestAWeekJoinsAndTheOthersLoseNothingByWaiting) {
    // Each has won 60 coins.
    std::vector<std::unique_ptr<Client>> guests;
    for (auto device : {"a", "b", "c", "d"}) {
        guests.push_back(std::make_unique<Client>(server.port()));
        guests.back()->login(device);
        spin(*guests.back(), "[0, 0, 0]");
    }
    EXPECT_TRUE(joins("a", *guests[0]));
    EXPECT_FALSE(present(robin->call("Game.getDialog")));
    EXPECT_FALSE(joins("b", *guests[1]));
    EXPECT_EQ(text(robin->call("Game.getDialog")["popup_id"]), "waits");
    EXPECT_FALSE(joins("c", *guests[2]));
    EXPECT_EQ(robin->coins(), coins + 60);
    spin(*guests[1], "[0, 0, 0]"); // he may play on

    // Who has paid is not made up.
    auto receipt = toJson(Value::record({{"orderId", "1"}, {"productId", "pack"}, {"purchaseState", 0}}));
    guests[3]->call("GooglePlay.processCreditBuy",
                    Value::record({{"receipt", receipt}, {"signature", signatureHex(receipt, "store")}}));
    const auto comes = parseJson(R"({"room_id": "1", "inventory_required": 1, "is_general_inventory": 1})");
    guests[3]->call("Inventory.setFreespinCount", parseJson(R"({"freeplay_selected": 4})"));
    EXPECT_TRUE(guests[3]->call("Game.machineLoad", comes).has("inventory"));
    EXPECT_TRUE(joins("d", *guests[3]));
    EXPECT_EQ(toJson(robin->call("Inventory.getInventoryDetails")), R"([{"room_id":"0","freespin_count":4}])");
    EXPECT_FALSE(robin->call("Game.machineLoad", comes).has("inventory")) << "he takes them along anew";
    EXPECT_EQ(robin->coins(), coins += 60 + 60 + 1000);

    for (auto won : {120, 60, 0}) {
        next(R"({"advance": 604800})");
        robin->loginSocially("7", token);
        EXPECT_EQ(robin->coins(), coins += won);
    }
    EXPECT_FALSE(present(robin->call("Game.getDialog"))) << "all are there";
    Client later(server.port());
    later.login("c");
    EXPECT_EQ(later.player, robin->player);
}

TEST_F(JoiningTest, AGuestWhoWaitsForOneAccountCanStillBecomeAnother) {
    Client first(server.port()), second(server.port()), other(server.port());
    first.login("a");
    second.login("b");
    joins("a", first);
    EXPECT_FALSE(joins("b", second));
    EXPECT_EQ(whole(other.loginSocially("8", SocialToken{"8", "Other", "1"}.signedWith("network"), "b",
                                        second.player)["account_merged"]),
              1);
    const auto his = other.coins();
    next(R"({"advance": 604800})");
    robin->loginSocially("7", token);
    EXPECT_EQ(other.coins(), his);
    EXPECT_EQ(robin->coins(), coins);
}

} // namespace
} // namespace zumo::server
