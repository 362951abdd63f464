/*
 * Checks what the game tells its collectors and trackers. Two tests feed records and tracking
 * names straight into the functions that arrange them. The third plays: it enters machine 101,
 * spins once, lowers the bet and leaves, then compares the reports the test server received, the
 * calls made on the device and the game's log with that visit.
 */
#include "slots/reports/VerticaAnalytics.h"
#include "slots/reports/WebAnalytics.h"
#include "tests/Paths.h"
#include "tests/server/Client.h"
#include "tests/slots/PlayedGame.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

TEST(ReportsTest, FieldsKeepTheOrderOfTheServerAndSayNullForNothing) {
    auto record = parseJson(R"({"level": 0, "from": "", "won": false, "machine": "12", "bonus": null})");
    record.set("friends", std::nan(""));
    // The values have one place per name in the list, with null for a field that is unknown,
    // empty, not a number or null itself, while 0 and false stay. The members are just the fields
    // that say something, in the order of the list and not of the record.
    auto report = VerticaAnalytics::arranged(
        parseJson(R"(["machine", "unknown", "from", "friends", "bonus", "level", "won"])"), record);
    EXPECT_EQ(toJson(report.values), R"(["12",null,null,null,0,false])");
    EXPECT_EQ(toJson(report.members), R"({"machine":"12","level":0,"won":false})");
}

TEST(ReportsTest, TrackingNamesBecomeCategoriesAndLabels) {
    auto data =
        parseJson(R"({"machineName": "Sands", "numOfLinesBet": 4.99, "level": 12, "giftID": 7, "state": "on"})");
    // INVITE_FRIENDS stays whole as a category though it holds an underscore, 4.99 is cut to 4,
    // and a name with no action after its category gives nothing.
    const std::pair<const char*, const char*> cases[] = {
        {"MACHINE_AUTO_SPIN", "MACHINE AUTO_SPIN Sands 4"},
        {"GAMBLE_SUIT_WIN", "MACHINE GAMBLE_SUIT_WIN Sands 0"},
        {"PLAY_LEVEL_UP", "PLAY LEVEL_UP NEW_LEVEL_12 12"},
        {"HUD_CLICK_BUY_COINS", "HUD CLICK BUY_COINS 1"},
        {"HUD_SETTINGS_MUTE", "HUD SETTINGS MUTE 0"},
        {"GIFTS_SEND_ROOM", "GIFTS SEND_ROOM GIFT_7 0"},
        {"INVITE_FRIENDS_ROOM_EMAIL", "INVITE_FRIENDS ROOM EMAIL 0"},
        {"MACHINE_", ""},
        {"LOBBY_CLICK_BROWSE_LEFT", ""},
    };
    for (auto& [name, told] : cases) {
        auto tracked = WebAnalytics::trackedOf(name, data);
        // Nothing tracked reads as an empty text, so one table holds both kinds of case.
        EXPECT_EQ(tracked
                      ? fmt::format("{} {} {} {}", tracked->category, tracked->action, tracked->label, tracked->value)
                      : "",
                  told);
    }
}

struct PlayedReportsTest : testing::Test, protected PlayedGame {
    PlayedReportsTest() : PlayedGame(tests::pack) {}

    /// What the collectors have of an event.
    std::vector<Value> received(std::string_view collector, std::string_view event) {
        // Asks the server anew at each call, so that until() can poll it, and keeps the order in
        // which the server lists the reports.
        auto all = parseJson(server::Client(server.port()).send("/test/reports").body);
        std::vector<Value> found;
        for (auto& report : all.items())
            if (text(report["collector"]) == collector && text(report["event"]) == event)
                found.push_back(report["data"]);
        return found;
    }
};

TEST_F(PlayedReportsTest, CollectorsHearWhatWasPlayed) {
    logIn();
    enter("101");
    auto before = player().coins();
    next(R"({"call": "Game.machineSpin", "stops": [1, 2, 3, 4, 5]})");
    spin();
    press(Console::betMinus);
    leave();
    for (auto* collector : {"events", "records"}) {
        // Reports may still be on their way when the visit is over, so each collector is waited
        // for by itself.
        until(collector, [&] { return !received(collector, "SZ_MCLEAV").empty(); });
        auto spins = received(collector, "SZ_MCSPIN");
        ASSERT_EQ(spins.size(), 1u);
        auto& spin = spins.front();
        EXPECT_EQ(text(spin["user_id"]), player().id());
        EXPECT_EQ(text(spin["machine_id"]), "101");
        // Coins before the spin, less the stake, plus the win, must be the reported balance.
        EXPECT_EQ(before - whole(spin["coins_used"]) + whole(spin["coins_gained"]), whole(spin["coin_balance"]));
        EXPECT_FALSE(present(spin["bonus_game_id"]));
        // An event keeps to itself what it alone has to say.
        EXPECT_FALSE(received(collector, "SZ_MCLEAV").front().has("coins_gained"));
        EXPECT_EQ(received(collector, "SZ_MCENTR").size(), 1u);
        EXPECT_EQ(text(received(collector, "SZ_SSEVNT").back()["other_data"]), "Back to lobby");
    }
    EXPECT_EQ(device->asked("startTracker").size(), 1u);
    for (auto* once : {"pixelConversionUpdate", "publishInstall"}) EXPECT_EQ(device->asked(once).size(), 1u) << once;
    EXPECT_TRUE(text(device->asked("trackEvent").front().arguments[2]).starts_with("JOINED_20"));
    EXPECT_EQ(device->asked("kochavaTrackEvent").front().arguments[1], Value("Start Up"));
    std::ifstream log(folder / "log");
    std::string journal(std::istreambuf_iterator<char>(log), {});
    // The raw string needs a delimiter of its own, since the text contains )" and that would end a
    // plain one.
    EXPECT_NE(journal.find(R"-("Password":"(hidden)")-"), journal.npos);
}

} // namespace
} // namespace zumo
