/*
 * Checks the stops that compose() picks for a wished outcome on three short reels. Each strip is a
 * ring of eight symbols, and a line names one row per reel, so the symbol seen is the one at stop
 * plus row, modulo eight. Since the choice is random, wishes are tried over several rounds with
 * one generator.
 */
#include "slots/debug/ForcedStops.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

/// Letters are symbols: W is wild, S a scatter.
OutcomeReels reels() {
    // Lines are numbered from 1 in a wish: "3" means rows 0, 1 and 2 on the three reels.
    OutcomeReels reels{.lines = {{1, 1, 1}, {0, 0, 0}, {0, 1, 2}}, .wild = "W", .scatters = {"S"}};
    for (std::string strip : {"ABCWSDAB", "CABWDSBA", "DBACWBSA"}) {
        auto& ids = reels.strips.emplace_back();
        for (char symbol : strip) ids.emplace_back(1, symbol);
    }
    return reels;
}

TEST(ForcedStops, ReelsStopWhereTheWishComesTrue) {
    struct Case {
        OutcomeWish wish;
        std::string line; ///< what lies on the first line's row, or on that of the wish: ? is anything else
        int number;
    };
    const Case cases[] = {
        {{.lineNum = "1", .symNum = "B", .numOccur = "3"}, "BBB", 1},
        {{.lineNum = "3", .symNum = "C", .numOccur = "2"}, "CC?", 3},
        {{.lineNum = "9", .symNum = "A", .numOccur = "3", .numWilds = "5"}, "WWW", 3},
    };
    std::minstd_rand random;
    for (auto& test : cases)
        for (int round = 0; round < 10; ++round) {
            // Qualified, because the new variable already hides the function of the same name
            // here.
            auto reels = zumo::reels();
            auto outcome = compose(test.wish, reels, random);
            ASSERT_EQ(outcome.stops.size(), 3u);
            EXPECT_EQ(outcome.line, test.number);
            std::string seen;
            for (std::size_t reel = 0; reel < 3; ++reel) {
                auto row = reels.lines[static_cast<std::size_t>(test.number) - 1][reel];
                auto& strip = reels.strips[reel];
                auto at = [&](int row) { return strip[std::size_t(outcome.stops[reel] + row) % strip.size()]; };
                if (test.line[reel] != '?') {
                    seen += at(row);
                    continue;
                }
                EXPECT_NE(at(0), test.wish.symNum);
                EXPECT_NE(at(0), "W");
                seen += '?';
            }
            EXPECT_EQ(seen, test.line);
        }
}

TEST(ForcedStops, WhatCannotBeIsLeftToChance) {
    std::minstd_rand random;
    EXPECT_TRUE(compose({.symNum = "A", .numOccur = "3"}, reels(), random).stops.empty()) << "no line is said";
    // No strip holds a Z, yet the reels still get stops.
    EXPECT_EQ(compose({.lineNum = "1", .symNum = "Z", .numOccur = "3"}, reels(), random).stops.size(), 3u);
    // The unreadable x becomes 0 and the fourth value is dropped, as there are three reels. The 10
    // stays as it is although the strip has eight symbols.
    EXPECT_EQ(compose({.stopPos = "5,10,x,7"}, reels(), random).stops, (std::vector{5, 10, 0}));
    for (int round = 0; round < 20; ++round) {
        // The second strip has its S at index 5, so stops 3, 4 and 5 would show it in one of the
        // three rows and must not be chosen.
        auto stop = static_cast<std::size_t>(compose({.scatterIndex = "2,8"}, reels(), random).stops.at(1));
        for (std::size_t row = 0; row < 3; ++row) EXPECT_NE(reels().strips[1][(stop + row) % 8], "S");
    }
}

} // namespace
} // namespace zumo
