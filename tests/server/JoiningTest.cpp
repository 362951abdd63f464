/*
 * Joins guest accounts to a social account and checks what the account gains by it. The fixture
 * writes a small set of content to a temporary folder, starts a server on it and logs Robin in;
 * `coins` keeps the balance the tests expect of him. Guests then win, buy or stake something, and
 * `joins` logs Robin in on their device with their player id. Welcome coins must not add up, one
 * guest a week may join, and one more if he has paid. Time moves only through `next`, so a test
 * must advance a week before it can expect another free place.
 */
#include "runtime/core/Digest.h"
#include "runtime/device/SocialToken.h"
#include "server/core/Database.h"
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
    // The process id keeps test programs that run at the same time out of each other's folders.
    fs::path folder = fs::temp_directory_path() / fmt::format("zumo-joining-{}", getpid());
    GameServer server{
        {.data = folder / "data", .content = folder, .socialKey = "network", .storeKey = "store", .test = true}};
    const std::string token = SocialToken{"7", "Robin", "1"}.signedWith("network");
    std::unique_ptr<Client> robin;
    std::int64_t coins = 0;

    JoiningTest() {
        // One machine is changed and written three times, so a value that is set stays for the
        // later files unless it is set again. That is why the level goes back to 1 before the
        // tournament's machine is written.
        auto machine = smallMachine();
        machine.set("unlock_level", 1);
        machine.set("denominations", Value::list({5}));
        machine.set("id", "1");
        write("machines/1.json", machine);
        machine.set("id", "2");
        machine.set("unlock_level", 2);
        write("machines/2.json", machine);
        machine.set("unlock_level", 1);
        machine.set("id", "71");
        const auto contest = parseJson(R"({"sfs_group_id": "71", "entry_cost": 1000, "prizes": [5000], "max_users": 4,
                                           "credits_given": 20, "credits_per_spin": 10, "bet_per_line": 2,
                                           "time_limit": 600})");
        for (auto& [key, value] : contest.members()) machine.set(key, value);
        write("machines/71.json", machine);
        write(
            "store.json",
            parseJson(R"({"coinpacks": [{"product_id": "pack", "dollar": "1.99", "coins": 1000, "free_plays": 4}]})"));
        write("popups.json", parseJson(R"([
            {"id": "news", "displayon": "STARTUP", "times": 1, "content": {}},
            {"id": "waits", "displayon": "STARTUP", "again": 500000, "guest_waits": 1, "content": {}},
            {"id": "gift", "from_level": 2, "gift": 500, "free_plays": 3, "content": {}},
            {"id": "picture", "from_level": 2, "content": {},
             "puzzle": {"spins_for_a_heart": 1, "jackpot": 70, "pieces": [{"hearts": 1, "reward": 5}]}}])"));
        for (auto name : {"startup.json", "friends.json"}) write(name, Value::record());
        server.start();
        robin = std::make_unique<Client>(server.port());
        robin->loginSocially("7", token);
        // What he has at first is the base for the sums in the tests.
        coins = robin->coins();
    }
    ~JoiningTest() override {
        // The server keeps its database in this folder, so it stops before the folder goes.
        server.stop();
        fs::remove_all(folder);
    }
    void write(const std::string& name, const Value& file) const {
        auto path = folder / "gameserver" / name;
        fs::create_directories(path.parent_path());
        std::ofstream(path) << toJson(file);
    }
    void next(const std::string& wish) { server.next(parseJson(wish)); }
    /// `left`: of his welcome coins, as the database has it.
    void have(const Client& player, std::int64_t coins, std::int64_t left = 0) {
        next(fmt::format(R"({{"players": {{"id": "{}", "coins": {}, "coins_given": {}}}}})", player.player, coins,
                         left));
    }
    /// In a tournament, for 1000 coins.
    static void takePlace(OnlineClient& player, int number) {
        player.say("JoinTournamentRoom", Value::record({{"groupid", "71"}, {"message_number", number}}));
        player.hear("TournamentRoomJoined");
    }
    /// Robin connects on the device, and takes its guest along. Tells whether that is done.
    bool joins(const std::string& device, const Client& guest) {
        return truthy(robin->loginSocially("7", token, device, guest.player)["account_merged"]);
    }
    /// 1000 coins and four free plays.
    static void buy(Client& player, const std::string& order) {
        // The signature covers the exact text of the receipt, so the text is made once and used
        // for both.
        auto receipt = toJson(Value::record({{"orderId", order}, {"productId", "pack"}, {"purchaseState", 0}}));
        player.call("GooglePlay.processCreditBuy",
                    Value::record({{"receipt", receipt}, {"signature", signatureHex(receipt, "store")}}));
    }
    void spin(Client& player, const char* stops) {
        // Fixes where the reels stop in the coming spin, which makes its win known: it costs 5 * 3
        // = 15 coins, and stops of [0, 0, 0] win 75, a gain of 60.
        next(fmt::format(R"({{"call": "Game.machineSpin", "stops": {}}})", stops));
        player.spin("1", 5, 3);
    }
};

TEST_F(JoiningTest, WelcomeCoinsCountOnceAndNobodyHasFewerThanAsAGuest) {
    constexpr struct {
        std::int64_t account, guest, left, together;
        // At most 25000 of a guest's coins count as welcome coins, even where more is noted. So
        // the first two cases both add 33650 - 25000 = 8650 to 30000.
        const char* why;
    } cases[] = {{30000, 33650, 25000, 38650, "what levels and bonuses gave him is his"},
                 {30000, 33650, 33650, 38650, "earlier versions noted all gifts"},
                 {30000, 4000, 4000, 30000, "he has played with his welcome coins"},
                 {500, 33650, 25000, 33650, "the account has lost its own"}};
    for (auto& [account, guests, left, together, why] : cases) {
        // A week passes before each case, since one guest a week may join.
        next(R"({"advance": 604800})");
        Client guest(server.port());
        guest.login(why);
        have(*robin, account);
        have(guest, guests, left);
        EXPECT_TRUE(joins(why, guest));
        EXPECT_EQ(robin->coins(), together) << why;
    }
}

TEST_F(JoiningTest, NobodyTurnsWelcomeCoinsIntoOthers) {
    // He pays them into tournaments that he never plays, and gets them back when their time is up, before he joins or
    // after it.
    for (bool isBack : {true, false}) {
        const auto device = isBack ? "tablet" : "old tablet";
        OnlineClient guest(server, device);
        // A new place gives back the stake of the one before, so one stake of 1000 is out at the
        // end.
        for (int place = 1; place <= 25; ++place) takePlace(guest, place);
        EXPECT_EQ(guest.coins(), 24000) << "all but the last place were paid back at once";
        // One second more than the tournament's limit of 600, after which the last stake comes
        // back, too.
        if (isBack) next(R"({"advance": 601})");
        if (isBack) EXPECT_EQ(guest.coins(), 25000);
        EXPECT_TRUE(joins(device, guest));
        // This is longer than a week, so it frees the place for the next guest, and it also ends
        // the tournament of the guest who joined with a stake still out. Those 1000 were welcome
        // coins and must not reach Robin as won ones.
        next(R"({"advance": 700000})");
        EXPECT_EQ(robin->coins(), coins);
    }

    // He stakes small wins on cards and takes them back.
    Client guest(server.port());
    guest.login("phone");
    // Each round costs 15 and wins 10, so he ends up poorer than he began. What passes over the
    // card table must still not count as won.
    for (int i = 0; i < 20; ++i) {
        spin(guest, "[2, 3, 0]"); // 10 for 15
        guest.call("Gamble.initiate", Value::record({{"current_win", 10}}));
        guest.call("Gamble.collect");
    }
    EXPECT_TRUE(joins("phone", guest));
    EXPECT_EQ(robin->coins(), coins);

    // The account looks poor while its coins lie in a tournament.
    next(R"({"advance": 700000})");
    // This device has joined, so its login opens Robin's account and not a new guest.
    OnlineClient his(server, "phone");
    have(his, 25500);
    // This leaves 24500 in sight, fewer than the 25000 of the guest who comes now. If the stake
    // were not counted, the account would be raised to 25000 and have 26000 once the stake is
    // back.
    takePlace(his, 1);
    Client last(server.port());
    last.login("old phone");
    EXPECT_TRUE(joins("old phone", last));
    next(R"({"advance": 601})");
    EXPECT_EQ(robin->coins(), 25500);
}

TEST_F(JoiningTest, AllThatWaitsForAGuestComesWithHim) {
    OnlineClient guest(server, "phone");
    // Enough experience for the call below to lift him to level 2, from which the two popups are
    // given.
    next(fmt::format(R"({{"players": {{"id": "{}", "xp": 100000}}}})", guest.player));
    guest.call("UserLevel.levelUp");
    guest.call("Bonus.getBonus");
    spin(guest, "[0, 0, 0]");
    auto popup = [&](const char* call, const char* id, const char* said) {
        guest.call(call, Value::record({{"popup_id", id}, {"value", 1}, {"misc_data", parseJson(said)}}));
    };
    popup("Promotions.getPopupContent", "picture", "{}");
    popup("Promotions.popupResponse", "picture", R"({"puzzle": 1})");
    popup("Promotions.getPopupContent", "gift", "{}");
    takePlace(guest, 1);
    // What he brings is all above the 25000 welcome coins, with the 1000 that lie in the
    // tournament. The gift and the picture are not in his balance yet and are added further down.
    coins += guest.coins() + 1000 - 25000;
    spin(guest, "[0, 0, 0]");
    coins += 60;
    // The 75 of this win now lie on the card table. The 60 above count them, so they must come
    // back with him.
    guest.call("Gamble.initiate", Value::record({{"current_win", 75}}));

    EXPECT_TRUE(joins("phone", guest));
    // The gift's three free plays arrive as coins, 200 for each, while the five plays for room 2
    // stay plays.
    constexpr auto gift = 500, picture = 70, freePlays = 3 * 200;
    EXPECT_EQ(robin->coins(), coins + gift + picture + freePlays);
    EXPECT_EQ(toJson(robin->call("Inventory.getInventoryDetails")), R"([{"room_id":"2","freespin_count":5}])");
    EXPECT_EQ(whole(robin->call("Bonus.getBonus")), 2500) << "his own is due";
}

TEST_F(JoiningTest, OneGuestAWeekJoinsAndTheOthersLoseNothingByWaiting) {
    // Each has won 60 coins.
    std::vector<std::unique_ptr<Client>> guests;
    for (auto device : {"a", "b", "c", "d"}) {
        guests.push_back(std::make_unique<Client>(server.port()));
        guests.back()->login(device);
        // A spin for 15 that wins 75, which leaves each guest 60 above his welcome coins.
        spin(*guests.back(), "[0, 0, 0]");
    }
    const auto see = [this](const char* popup) {
        robin->call("Promotions.getPopupContent", Value::record({{"popup_id", popup}}));
    };
    see("news");
    EXPECT_TRUE(joins("a", *guests[0]));
    // The popup `waits` is shown for a guest who has to wait, and so far none has.
    EXPECT_FALSE(present(robin->call("Game.getDialog")));
    EXPECT_FALSE(joins("b", *guests[1]));
    EXPECT_EQ(text(robin->call("Game.getDialog")["popup_id"]), "waits");
    // Seeing it puts it away for these guests; one more who is refused brings it back before its
    // own time to repeat is over.
    see("waits");
    EXPECT_FALSE(present(robin->call("Game.getDialog")));
    EXPECT_FALSE(joins("c", *guests[2]));
    EXPECT_EQ(text(robin->call("Game.getDialog")["popup_id"]), "waits") << "he has brought another one";
    EXPECT_EQ(robin->coins(), coins + 60);
    spin(*guests[1], "[0, 0, 0]"); // he may play on

    // Who has paid waits for none of them.
    buy(*guests[3], "d");
    const auto comes = parseJson(R"({"room_id": "1", "inventory_required": 1, "is_general_inventory": 1})");
    // He has put his four bought plays to use, so loading the machine shows them. After joining,
    // Robin's load must not, since the choice does not come along with the plays.
    guests[3]->call("Inventory.setFreespinCount", parseJson(R"({"freeplay_selected": 4})"));
    EXPECT_TRUE(guests[3]->call("Game.machineLoad", comes).has("inventory"));
    EXPECT_TRUE(joins("d", *guests[3]));
    EXPECT_FALSE(robin->call("Game.machineLoad", comes).has("inventory")) << "he takes them along anew";
    // The first 60 are from guest a, who joined before; 60 + 1000 are the win and the purchase of
    // guest d.
    EXPECT_EQ(robin->coins(), coins += 60 + 60 + 1000);
    Client another(server.port());
    another.login("e");
    buy(another, "e");
    EXPECT_FALSE(joins("e", another)) << "or a thousand would come for a pack each";

    // In the first week guest b comes with his two wins of 60, and guest e on the place for those
    // who have paid, with 1000. Guest c brings 60 in the second week, and nobody is left for the
    // third.
    for (auto won : {120 + 1000, 60, 0}) {
        next(R"({"advance": 604800})");
        robin->login("a"); // PLAY AS GUEST opens his account, too
        EXPECT_EQ(robin->coins(), coins += won);
    }
    EXPECT_FALSE(present(robin->call("Game.getDialog"))) << "all are there";
    Client later(server.port());
    later.login("c");
    EXPECT_EQ(later.player, robin->player);
}

TEST_F(JoiningTest, WhoHasPaidTakesEitherPlaceAndBringsThePlaysThatHeHasBought) {
    for (auto device : {"phone", "tablet", "old phone"}) {
        Client guest(server.port());
        guest.login(device);
        buy(guest, device);
        // The gift is given from level 2 on.
        next(fmt::format(R"({{"players": {{"id": "{}", "level": 2}}}})", guest.player));
        guest.call("Promotions.getPopupContent", parseJson(R"({"popup_id": "gift"})")); // with three free plays
        // A paying guest may use the free place of the week or the one kept for those who have
        // paid. That makes two, and the third is refused.
        EXPECT_EQ(joins(device, guest), device != std::string("old phone"));
    }
    // Two guests with four bought plays each make 8. The plays from the gift were given, so they
    // become coins instead.
    EXPECT_EQ(toJson(robin->call("Inventory.getInventoryDetails")), R"([{"room_id":"0","freespin_count":8}])");
    constexpr auto gift = 500, given = 3 * 200;
    EXPECT_EQ(robin->coins(), coins + 2 * (1000 + gift + given));
}

TEST_F(JoiningTest, WhoseAccountIsLostBeginsAnewOnce) {
    Client guest(server.port());
    guest.login("phone");
    // Kept because the login after the restart gives this client another player.
    const auto former = guest.player;
    joins("phone", guest);
    server.stop();
    // The row is deleted while the server is stopped, so that it cannot work on with the lost
    // account.
    Database(folder / "data/server.db").run("DELETE FROM players WHERE id = ?", {robin->player});
    server.start();
    // The port is asked for again, since the server has been started anew.
    for (auto* one : {&guest, robin.get()}) one->connectTo(server.port());
    guest.login("phone");
    const auto his = guest.player;
    EXPECT_EQ(guest.coins(), 25000);
    // The second login must find the new account and not make yet another.
    guest.login("phone");
    EXPECT_EQ(guest.player, his);
    // The former guest has been joined once already, so naming him again brings nothing.
    EXPECT_EQ(whole(robin->loginSocially("7", token, "phone", former)["account_merged"]), 0);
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
    // The week is over, and a guest still noted for Robin would be taken in by this login. Now
    // that he belongs to the other account, neither balance may change.
    robin->loginSocially("7", token);
    EXPECT_EQ(other.coins(), his);
    EXPECT_EQ(robin->coins(), coins);
}

} // namespace
} // namespace zumo::server
