#include "server/machine/Rules.h"
#include "rules/CascadeReel.h"
#include "tests/server/SmallMachine.h"

#include <gtest/gtest.h>

namespace zumo::server {
namespace {

TEST(CascadeReelTest, SymbolsFallAndNoneComesBack) {
    struct Case {
        const char* what;
        int length, stop;
        std::vector<unsigned> removed; ///< rows, a bit each, step by step
        std::array<int, 3> shown;
    };
    const Case cases[] = {
        {"what is above falls into the gap", 40, 10, {0b010}, {9, 10, 12}},
        {"symbols that went before are left out", 40, 10, {0b010, 0b101}, {7, 8, 10}},
        {"over the start of the strip", 40, 0, {0b111}, {37, 38, 39}},
        {"a strip that is used up begins anew", 4, 0, {0b111, 0b111}, {2, 3, 0}},
    };
    for (auto& c : cases) {
        CascadeReel reel(c.length, c.stop);
        for (auto rows : c.removed) reel.remove(rows);
        EXPECT_EQ((std::array{reel.position(0), reel.position(1), reel.position(2)}), c.shown) << c.what;
    }
}

TEST(CascadesTest, EveryStepPaysForWhatItShows) {
    auto file = smallMachine();
    file.edit("symbols").edit("9").set("type", "NORMAL");
    file.set("rules", parseJson(R"({"name": "cascades", "ladder": 2})"));
    file.set("bonus_games", parseJson(R"({"25": {"game": "free-spins", "spins": [7, 10]}})"));
    auto rules = readRules(file, "small");
    Dice dice(1);
    int longest = 0;
    for (int i = 0; i < 2000; ++i) {
        Seat seat;
        Spin spin{seat, dice, {5, 3}};
        rules->play(spin);
        auto answer = Value::record({{"wins", rules->winsOf(spin, spin.landings.front())}});
        rules->tellSpin(spin, answer);
        auto& boards = answer["winning_objects"];
        std::int64_t sum = 0;
        for (auto& board : boards.items()) sum += whole(board["totalWin"]);
        ASSERT_EQ(sum, spin.won);
        ASSERT_EQ(whole(boards[boards.size() - 1]["totalWin"]), 0) << "the last board is only shown";

        auto steps = static_cast<int>(boards.size()) - 1;
        longest = std::max(longest, steps);
        ASSERT_EQ(seat.bonuses.size(), steps >= 2 ? 1 : 0);
        if (steps >= 2) ASSERT_EQ(whole(spin.started["feature_pending_count"]), steps == 2 ? 7 : 10);
    }
    EXPECT_GT(longest, 2);
}

} // namespace
} // namespace zumo::server
