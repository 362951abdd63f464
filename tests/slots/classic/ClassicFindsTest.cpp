/*
 * Checks which numbered sounds go with stars on stopping reels under three payline modes. A helper
 * sets up a small room from hand-made settings, shows its columns one after another to a fresh
 * finder and gathers the numbers it answers. The test compares these lists with a table of boards,
 * in which one row per reel says where the star lies.
 */
#include "slots/classic/ClassicFinds.h"
#include "slots/settings/ConfigManager.h"
#include "tests/slots/room/RoomFixture.h"

namespace zumo {
namespace {

class ClassicFindsTest : public RoomFixture {
protected:
    // Rows run from 0 to 2, so -1 matches none of them and the reel gets no star.
    static constexpr int none = -1;

    /// The numbers of the sounds that are heard while reels stop which show a star in these rows.
    std::vector<int> heardOn(std::string_view mode, const std::vector<int>& rows) {
        auto settings = Value::record({{"rooms", Value::record({{"7", Value::record()}})}});
        context->injector().get<ConfigManager>()->rewriteGameSettingsData(
            Value::list({Value::record({{"data_to_replace", settings}})}), {}, {});
        const auto flashing = fmt::format(R"({{"symbols": [{{"id": "9", "reels": [0, 1, 2, 3, 4], "pos": [0, 1, 2]}}],
                                               "payline": {}}})",
                                          mode);
        auto lines = parseJson(R"({"1": {"reelwise_positions": [1, 1, 1, 1, 1]},
                                   "2": {"reelwise_positions": [0, 0, 1, 0, 0]}})");
        auto assets = Value::record({{"room_params", Value::record({{"flash_symbols", flashing}})},
                                     {"symbols", Value::record()},
                                     {"paylines", lines}});
        room->init("7", Value::record({{"room_assets", assets}}), {}, {});
        auto finds = context->injector().make<ClassicFinds>();
        finds->begin();
        std::vector<int> heard;
        // The reels must come from the left and to the same finder: stars on the last two reels
        // are heard if the first reel had one, too, but not after three reels without any.
        for (int reel = 0; reel < static_cast<int>(rows.size()); ++reel) {
            std::vector<Ref<SymbolVO>> column;
            for (int row = 0; row < 3; ++row) {
                auto symbol = make<SymbolSettings>();
                // With rows {0, 2, 1, none, none} reel 1 gets "1", "1", "9" in its rows 0, 1 and
                // 2.
                symbol->id = row == rows[static_cast<std::size_t>(reel)] ? "9" : "1";
                column.push_back(make<SymbolVO>(symbol));
            }
            for (int number : finds->on(*make<ReelVO>(reel, ReelStrip(column)))) heard.push_back(number);
        }
        room->cleanUp();
        return heard;
    }
};

TEST_F(ClassicFindsTest, CountsWhatCanStillLeadToABonus) {
    using Sounds = std::vector<int>;
    const struct {
        const char* mode;
        std::vector<int> rows;
        Sounds sounds;
    } cases[] = {
        {"0", {0, 2, 1, none, none}, {0, 1, 2}},
        {"0", {0, none, none, 1, 2}, {0, 1, 2}},
        {"0", {none, none, none, 1, 2}, {}}, // three can't come any more
        {"2", {0, 0, 1, 1, 2}, {1, 2, 3}},
        {"2", {none, 1, 1, 1, 1}, {}},
        {"1", {1, 1, 1, 1, 1}, {0, 1, 2, 3, 4}},
        {"1", {0, 0, 1, 2, 0}, {0, 1, 2}}, // leaves its line on the fourth reel
        {"1", {2, 2, 2, 2, 2}, {}},
    };
    for (auto& one : cases) EXPECT_EQ(heardOn(one.mode, one.rows), one.sounds) << one.mode << " " << one.rows[0];
}

} // namespace
} // namespace zumo
