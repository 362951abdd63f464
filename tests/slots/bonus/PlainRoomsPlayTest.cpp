#include "rules/ClassicRoom.h"
#include "slots/bonus/BonusGame.h"
#include "tests/Paths.h"
#include "tests/slots/PlayedGame.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

namespace fs = std::filesystem;

/// What the settings of a room say of a bonus game's art, whoever has painted it.
const std::map<std::string_view, std::string_view> plainWords{
    {"2", "bg_asset_id gameEndTxt intro_formatter left_timer_msg levels popup_asset_id star_scml_path "
          "summary_formatter symbols texts tile_glow_data timerBg winCounterBg win_anim_text_asset"},
    {"3", "bg_asset_id intro_formatter popup_asset_id star_scml_path summary_formatter symbols txtInfo1 txtInfo2 "
          "txtInfo3 txtLevel txtRule txtSummaryTitle txtSummaryTitle1 txtTitle"},
    {"5", "animations assets bg_asset_id intro_formatter popup_asset_id scml_asset_ids summary_formatter symbols"},
    {"10", "assets coordinates intro_formatter scml_asset_ids summary_formatter"},
    {"11", "assets coordinates"},
    {"12", "anims intro_formatter popup_asset_id star_scml_path summary_formatter symbols"},
    {"22", "backCard bg blackAlpha bottumText cardPosInfo glow imgInfo numbers"},
    {"24", "backCard bg bg2 bottumText headerText numbers popup_asset_id summary_formatter watch"},
    {"38", "bg_asset_id intro_formatter popup_asset_id star_scml_path summary_formatter symbols txtInfo1 txtInfo2 "
           "txtInfo3 txtLevel txtRule txtSummaryTitle txtSummaryTitle1 txtTitle"},
};

/// The pack, but its rooms have no words of our own for these games.
class PlainPack {
public:
    PlainPack() {
        for (auto& entry : fs::recursive_directory_iterator(tests::pack)) {
            const auto place = folder / entry.path().lexically_relative(tests::pack);
            if (entry.is_directory())
                fs::create_directories(place);
            else
                fs::create_hard_link(entry.path(), place);
        }
        for (auto& entry : fs::directory_iterator(folder / "content/config/androidp1/rooms")) {
            auto room = readJsonFile(entry.path());
            auto& games = room.edit("room_assets").edit("bonus_games");
            for (auto& [id, words] : plainWords)
                if (games.has(id)) games.edit(id).set("assets", plain(games[id]["assets"], words));
            fs::remove(entry.path());
            std::ofstream(entry.path()) << toJson(room);
        }
    }
    ~PlainPack() { fs::remove_all(folder); }

    const fs::path folder = fs::path(tests::pack).parent_path() / fmt::format("plain-pack-{}", getpid());

private:
    static Value plain(const Value& assets, std::string_view words) {
        auto left = Value::record();
        std::istringstream list{std::string(words)};
        for (std::string word; list >> word;)
            if (assets.has(word)) left.set(word, assets[word]);
        return left;
    }
};

struct Round {
    const char *room, *bonus, *wish;
    std::vector<Point> taps;
};
const Round rounds[] = {
    {"202", "2", R"("unmixed": 1)", {{482, 240}, {640, 240}}},
    {"203", "3", R"("picks": 1, "order": [9])", {{180, 150}}},
    {"203", "38", R"("picks": 2, "order": [0, 1])", {{200, 190}, {430, 130}}},
    {"204", "5", R"("pick": 100, "shots": 1)", {{640, 738}}},
    {"206", "10", R"("pick": 6)", {{1115, 737}}},
    {"206", "11", R"("pick": 20)", {{1048, 560}}},
    {"228", "12", R"("picks": 1, "order": [13])", {{140, 138}}},
    {"12", "22", R"("pays": 7)", {{156, 312}, {398, 312}}},
    {"15", "24", R"("pays": 7)", {{310, 386}, {640, 386}}},
};

/// A player in rooms that somebody else could have made.
class PlainRoomsPlayTest : public testing::TestWithParam<bool>, protected PlayedGame {
protected:
    static const fs::path& pack() {
        static const PlainPack pack;
        return pack.folder;
    }
    PlainRoomsPlayTest() : PlayedGame(pack()) {
        logIn();
        program.setFrameRate(20);
    }
};
INSTANTIATE_TEST_SUITE_P(NewerAndClassic, PlainRoomsPlayTest, testing::Bool());

TEST_P(PlainRoomsPlayTest, EachGameComesToItsEnd) {
    int ends = 0;
    bus().addListener(BonusGameCloseEvent::CLOSE, game.get(),
                      [&](Event& event) { ends += dynamic_cast<BonusGameCloseEvent&>(event).answer.has_value(); });
    std::string room;
    for (auto& round : rounds) {
        const auto wanted = (GetParam() ? "8" : "") + std::string(round.room);
        if (room != wanted) {
            if (!room.empty()) leave();
            enter(room = wanted);
        }
        next(fmt::format(R"({{"call": "{}", "bonus": "{}", {}}})", GetParam() ? "Game.spin" : "Game.machineSpin",
                         round.bonus, round.wish));
        press(Console::spin);
        ends = 0;
        until(fmt::format("end of game {} in {}", round.bonus, room), [&] {
            for (auto& tap : round.taps) program.click(tap);
            for (double y : {644.0, 620.0}) program.click({640, y});
            return ends > 0;
        });
        finishSpin();
        wait(2); // classic rooms load their machine anew
        EXPECT_EQ(player().coins(), whole(ask("User.get")["userinfo"]["coins"])) << "game " << round.bonus;
    }
}

} // namespace
} // namespace zumo
