/*
 * Plays bonus games in rooms whose settings lack the words that only our own art has, to show that
 * the client manages without them. It builds a changed copy of the content pack once and runs a
 * table of rounds on it, in newer and in classic rooms. Each round scripts a spin, taps until the
 * game closes with an answer, and compares the balance with the server's.
 */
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
    {"1", "assets intro_formatter scml_asset_ids slice_frames summary_formatter"},
    {"2", "bg_asset_id gameEndTxt intro_formatter left_timer_msg levels popup_asset_id star_scml_path "
          "summary_formatter symbols texts tile_glow_data timerBg winCounterBg win_anim_text_asset"},
    {"3", "bg_asset_id intro_formatter popup_asset_id star_scml_path summary_formatter symbols txtInfo1 txtInfo2 "
          "txtInfo3 txtLevel txtRule txtSummaryTitle txtSummaryTitle1 txtTitle"},
    {"5", "animations assets bg_asset_id intro_formatter popup_asset_id scml_asset_ids summary_formatter symbols"},
    {"6", "bg_asset_id bubbles popup_asset_id result_text_anim scml_asset_ids summary_formatter summary_popup_delay"},
    {"7", "bg_asset_id clams popup_asset_id scml_asset_ids summary_formatter symbol_asset_ids text"},
    {"8", "animations bg_asset_id bubbles popup_asset_id scml_asset_ids summary_formatter text"},
    {"9", "animations assets"},
    {"10", "assets coordinates intro_formatter scml_asset_ids summary_formatter"},
    {"11", "assets coordinates"},
    {"12", "anims intro_formatter popup_asset_id star_scml_path summary_formatter symbols"},
    {"13",
     "bg_asset_id bongos_asset_ids bubbles popup_asset_id result_text_anim summary_formatter summary_popup_delay"},
    {"14", "bg_asset_id frames popup_asset_id summary_formatter symbol_asset_ids text"},
    {"15", "bg_asset_id frames popup_asset_id summary_formatter text textContainer"},
    {"16", "animations assets pos"},
    {"17", "Buttons MovieClips TextBox animations bagsCollectionData bagsPositionData bg_asset_id intro_formatter "
           "messageBar popup_asset_id result_text_anim scmls summary_formatter timeLineData"},
    {"22", "backCard bg blackAlpha bottumText cardPosInfo glow imgInfo numbers"},
    {"24", "backCard bg bg2 bottumText headerText numbers popup_asset_id summary_formatter watch"},
    {"27", "bonus_game_asset_id popup_asset_id summary_formatter"},
    {"38", "bg_asset_id intro_formatter popup_asset_id star_scml_path summary_formatter symbols txtInfo1 txtInfo2 "
           "txtInfo3 txtLevel txtRule txtSummaryTitle txtSummaryTitle1 txtTitle"},
};

/// What others paint apart, where our art has all in one. Any picture will do.
void addParts(Value& games) {
    // Each part is added only where the room has that game, so the function can be run on the
    // settings of every room.
    if (games.has("1")) {
        auto& wheel = games.edit("1").edit("assets");
        wheel.set("slice_frames", Value::list({0}));
        for (auto* part : {"wheel_slices", "left_score_bg", "pointer_back", "spin_text"})
            wheel.edit("assets").set(part, "coc_bigspin_bust");
    }
    if (games.has("24"))
        games.edit("24").edit("assets").set("bg2", Value::record({{"id", "15_pairs"}, {"x", 640}, {"y", 400}}));
    if (games.has("31")) {
        auto& reels = games.edit("31").edit("assets");
        // Both pictures use the same texture but only one is visible, so the round of game 31
        // expects to see it once.
        const auto picture = [](int x, bool isShown) {
            return Value::record({{"texture", "lunch_start_0002"}, {"x", x}, {"y", 20}, {"visible", isShown}});
        };
        reels.set("Images", Value::record({{"left", picture(20, true)}, {"right", picture(900, false)}}));
        reels.edit("TextBox").edit("MessageBar").set("visible", "0");
        // Cloned before the buttons are replaced, since the replacement drops the old entry. The
        // new key differs from the button's name on purpose of the check: the name inside the
        // entry has to be enough.
        auto button = reels["Buttons"]["startBtn"].clone();
        button.set("name", "startBtn");
        reels.set("Buttons", Value::record({{"first", button}}));
    }
}

/// The pack, but its rooms have no words of our own for these games.
class PlainPack {
public:
    // Mirrors the pack with hard links instead of copies, then rewrites the room settings. A
    // directory is visited before what is in it, so the target folder exists when a file is
    // linked.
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
            // Comes after the filter, which would otherwise throw out added parts that are not in
            // its list.
            addParts(games);
            // The link has to go before the file is written: writing through it would change the
            // original pack as well.
            fs::remove(entry.path());
            std::ofstream(entry.path()) << toJson(room);
        }
    }
    // Removes only links and the rewritten rooms; the pack's own files keep their first names.
    ~PlainPack() { fs::remove_all(folder); }

    // Lies beside the pack because hard links cannot cross file systems. The process id keeps runs
    // at the same time apart.
    const fs::path folder = fs::path(tests::pack).parent_path() / fmt::format("plain-pack-{}", getpid());

private:
    // Keeps the listed words that the assets have and leaves out the rest. Only the top level is
    // filtered; what is under a kept word stays whole.
    static Value plain(const Value& assets, std::string_view words) {
        auto left = Value::record();
        std::istringstream list{std::string(words)};
        for (std::string word; list >> word;)
            if (assets.has(word)) left.set(word, assets[word]);
        return left;
    }
};

// The wish is pasted as raw JSON members into the scripted spin, and the taps are repeated until
// the game ends. A round without a picture expects to see it zero times.
struct Round {
    const char *room, *bonus, *wish;
    std::vector<Point> taps;
    std::string_view picture = {}; ///< that is painted apart,
    std::size_t times = 0;         ///< and seen so often
    bool isInClassicRooms = true;
};
/// Symbols that wait for a tap, and the tiles behind one of them.
std::vector<Point> tiles() {
    std::vector<Point> all;
    // Three rows of six, 158 apart. Tile 7 is the second of the second row, at 356 + 158 = 514 and
    // 196 + 158 = 354.
    for (int tile = 0; tile < 18; ++tile) all.push_back({356.0 + 158 * (tile % 6), 196.0 + 158 * (tile / 6)});
    return all;
}
// Rounds of the same room stand together, because the test changes rooms whenever the name differs
// from the last.
const Round rounds[] = {
    {"201", "1", R"("busts": [0, 0, 0])", {{850, 744}, {430, 744}}, "coc_bigspin_bust_0001", 16 + 3},
    {"205", "6", R"("pick": 8)", {{905, 470}}},
    {"205", "7", R"("spins": 2)", {{640, 590}}},
    {"205", "8", R"("pick": 2)", {{345, 410}}},
    {"205", "9", R"("spins": 2)", {}},
    {"225", "13", R"("pick": 8)", {{640, 660}}},
    {"225", "14", R"("spins": 2)", {{560, 420}}},
    {"225", "15", R"("pick": 2)", {{640, 430}}},
    {"225", "16", R"("spins": 2)", {}},
    {"209", "17", R"("pick": 2)", {{390, 450}}},
    {"210", "31", R"("spins": 1)", {{640, 720}}, "lunch_start_0002", 1, false},
    {"216", "27", R"("lines": 1)", tiles()},
    {"202", "2", R"("unmixed": 1)", {{482, 240}, {640, 240}}},
    {"203", "3", R"("picks": 1, "order": [9])", {{180, 150}}},
    {"203", "38", R"("picks": 2, "order": [0, 1])", {{200, 190}, {430, 130}}},
    {"204", "5", R"("pick": 100, "shots": 1)", {{640, 738}}},
    {"206", "10", R"("pick": 6)", {{1115, 737}}},
    {"206", "11", R"("pick": 20)", {{1048, 560}}},
    {"228", "12", R"("picks": 1, "order": [13])", {{140, 138}}},
    {"12", "22", R"("pays": 7)", {{156, 312}, {398, 312}}},
    {"15", "24", R"("pays": 7)", {{370, 300}, {640, 300}}}, // on their frame
};

/// A player in rooms that somebody else could have made.
class PlainRoomsPlayTest : public testing::TestWithParam<bool>, protected PlayedGame {
protected:
    // Built at the first use and shared by both parameters; its folder is removed when the program
    // ends.
    static const fs::path& pack() {
        static const PlainPack pack;
        return pack.folder;
    }
    PlainRoomsPlayTest() : PlayedGame(pack()) {
        logIn();
        program.setFrameRate(20);
    }
    std::size_t timesSeen(std::string_view picture) {
        // No picture gives no texture, and then nothing counts, which matches the default of zero
        // times.
        const auto texture = picture.empty() ? nullptr : get<SlotRoom>()->animations().getTexture(picture);
        const auto isMeant = [&](Image* image) { return texture && image->visible() && image->texture() == texture; };
        std::vector<Image*> images;
        for (auto* screen : all<BonusGame>()) collect(*screen, images);
        return static_cast<std::size_t>(std::ranges::count_if(images, isMeant));
    }
};
// True stands for the classic rooms, whose names have an 8 in front: 205 becomes 8205.
INSTANTIATE_TEST_SUITE_P(NewerAndClassic, PlainRoomsPlayTest, testing::Bool());

TEST_P(PlainRoomsPlayTest, EachGameComesToItsEnd) {
    int ends = 0;
    // Adds one only if the close event carries an answer, so a game that is broken off without one
    // does not pass for finished.
    bus().addListener(BonusGameCloseEvent::CLOSE, game.get(),
                      [&](Event& event) { ends += dynamic_cast<BonusGameCloseEvent&>(event).answer.has_value(); });
    std::string room;
    for (auto& round : rounds) {
        if (GetParam() && !round.isInClassicRooms) continue;
        const auto wanted = (GetParam() ? "8" : "") + std::string(round.room);
        if (room != wanted) {
            if (!room.empty()) leave();
            enter(room = wanted);
        }
        next(fmt::format(R"({{"call": "{}", "bonus": "{}", {}}})", GetParam() ? "Game.spin" : "Game.machineSpin",
                         round.bonus, round.wish));
        press(Console::spin);
        ends = 0;
        std::size_t seen = 0;
        until(fmt::format("end of game {} in {}", round.bonus, room), [&] {
            // Keeps the first count that is not zero, as the picture may be gone again before the
            // game ends.
            if (seen == 0) seen = timesSeen(round.picture);
            for (auto& tap : round.taps) program.click(tap);
            for (double y : {644.0, 620.0}) program.click({640, y});
            return ends > 0;
        });
        EXPECT_EQ(seen, round.times) << "game " << round.bonus;
        finishSpin();
        wait(2); // classic rooms load their machine anew
        EXPECT_EQ(player().coins(), whole(ask("User.get")["userinfo"]["coins"])) << "game " << round.bonus;
    }
}

} // namespace
} // namespace zumo
