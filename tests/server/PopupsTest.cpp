#include "server/GameServer.h"
#include "tests/server/Client.h"
#include "tests/server/SmallMachine.h"

#include <gtest/gtest.h>

#include <fstream>

namespace zumo::server {
namespace {

namespace fs = std::filesystem;

/// A player, and operators who have a handful of popups for him.
struct PopupsServerTest : testing::Test {
    fs::path folder = fs::temp_directory_path() / fmt::format("zumo-popups-{}", getpid());
    GameServer server{{.content = folder, .test = true}};

    PopupsServerTest() {
        write("gameserver/popups.json", R"([
            {"id": "gift", "displayon": "BACK_TO_LOBBY", "again": 3600, "gift": 500, "from_level": 2, "content": {}},
            {"id": "level", "displayon": "IMMEDIATE", "at_levels": [3], "times": 1, "content": {}},
            {"id": "letters", "displayon": "STARTUP", "content": {"action": {"type": "GET_EMAIL"}},
             "email": {"reward": 100, "thanks": "Thanks"}},
            {"id": "weekly", "displayon": "STARTUP", "button_in_lobby": "event", "lasts": 604800, "content": {},
             "challenges": [{"title": "A", "text": "Spin", "asks": "spins", "count": 2, "reward": 1000},
                            {"title": "B", "text": "Spin", "asks": "spins", "count": 1, "reward": 10},
                            {"title": "C", "text": "Spin", "asks": "spins", "count": 1, "reward": 10}]},
            {"id": "hearts", "content": {},
             "puzzle": {"spins_for_a_heart": 1, "jackpot": 70,
                        "pieces": [{"hearts": 1, "reward": 5}, {"hearts": 2, "reward": 5}]}}])");
        auto machine = smallMachine();
        machine.set("id", "1");
        machine.set("unlock_level", 1);
        machine.set("denominations", Value::list({1, 2}));
        write("gameserver/machines/1.json", toJson(machine));
        server.start();
        client = std::make_unique<Client>(server.port());
        client->login("phone");
    }
    ~PopupsServerTest() override { fs::remove_all(folder); }
    void write(const std::string& name, std::string_view text) const {
        fs::create_directories((folder / name).parent_path());
        std::ofstream(folder / name) << text;
    }

    std::vector<std::string> dialogs(const char* moment) {
        auto answer = client->call("Game.getDialog", Value::record({{"event", moment}}));
        std::vector<std::string> ids;
        if (present(answer)) ids.push_back(text(answer["popup_id"]));
        for (auto& other : answer["other_popup"].items()) ids.push_back(text(other["popup_id"]));
        return ids;
    }
    Value open(const char* popup) {
        return client->call("Promotions.getPopupContent", Value::record({{"popup_id", popup}}))[0];
    }
    Value answer(const char* popup, const Value& value, const Value& misc = Value::record()) {
        return client->call("Promotions.popupResponse",
                            Value::record({{"popup_id", popup}, {"value", value}, {"misc_data", misc}}));
    }
    std::unique_ptr<Client> client;
};

using Ids = std::vector<std::string>;

TEST_F(PopupsServerTest, ChoosesByLevelMomentAndHistory) {
    EXPECT_EQ(dialogs("Back_To_Lobby"), (Ids{"letters", "weekly", "hearts"}));
    server.next(parseJson(R"({"players": {"level": 3}})"));
    EXPECT_EQ(dialogs("Back_To_Lobby"), (Ids{"gift", "letters", "weekly", "hearts"}));
    EXPECT_EQ(dialogs("Level_Up")[1], "level");
    EXPECT_TRUE(present(open("gift")));
    EXPECT_FALSE(present(open("gift"))) << "he has only just seen it";
    EXPECT_EQ(dialogs("Back_To_Lobby")[0], "letters");
    server.next(parseJson(R"({"advance": 3600})"));
    EXPECT_EQ(dialogs("Back_To_Lobby")[0], "gift");
}

TEST_F(PopupsServerTest, PaysWhatItOwesOnce) {
    server.next(parseJson(R"({"players": {"level": 3, "coins": 0}})"));
    EXPECT_EQ(whole(answer("gift", 1000000)["err"]), 403) << "never opened";
    open("gift");
    answer("gift", 1000000);
    answer("gift", "BUTTON_CLOSE");
    EXPECT_EQ(client->coins(), 500);

    open("letters");
    EXPECT_TRUE(answer("letters", "", Value::record({{"email", "nobody"}})).empty());
    auto address = Value::record({{"email", "ann@example.org"}});
    EXPECT_EQ(whole(answer("letters", "", address)[0]["coins"]), 100);
    EXPECT_TRUE(answer("letters", "", address).empty());
    EXPECT_EQ(client->coins(), 600);
}

TEST_F(PopupsServerTest, CountsSpinsForChallengesAndHearts) {
    server.next(parseJson(R"({"players": {"coins": 1000}})"));
    auto spin = [&] {
        server.next(parseJson(R"({"call": "Game.machineSpin", "stops": [0, 3, 5]})"));
        return client->spin("1", 1, 1);
    };
    auto first = spin();
    EXPECT_EQ(first["special_data"].size(), 1u) << "a heart";
    auto second = spin();
    auto& news = second["special_data"][1];
    EXPECT_EQ(text(news["type"]), "challenge");
    EXPECT_EQ(whole(news["data"]["coins"]), 1000);
    EXPECT_EQ(client->coins(), whole(second["coins"]) + 1000) << "on top of the balance that the spin tells";
    EXPECT_EQ(whole(news["data"]["challenges"][0]["status"]), 4);
    EXPECT_EQ(whole(news["data"]["challenges"][1]["status"]), 2) << "the next one follows";

    auto before = client->coins();
    open("hearts");
    auto piece = [&](int number) { return answer("hearts", number, Value::record({{"puzzle", 1}})); };
    piece(1);
    EXPECT_EQ(whole(piece(2)["err"]), 402) << "one heart is left, and it takes two";
    answer("hearts", "hearts", Value::record({{"puzzle_award", 1}}));
    EXPECT_EQ(client->coins(), before + 5);
    spin();
    piece(2);
    before = client->coins();
    answer("hearts", "hearts", Value::record({{"puzzle_award", 1}}));
    answer("hearts", "hearts", Value::record({{"puzzle_award", 1}}));
    EXPECT_EQ(client->coins(), before + 70);
}

} // namespace
} // namespace zumo::server
