/*
 * Replays spins against the experience that a level asks for, to check how many spins and minutes
 * the levels take and how much they give back. One stake's experience is added until the sum
 * exceeds the level's, and the count of spins is then turned into minutes or into the coins
 * staked. The last test checks which coin a free play uses for a number of lines.
 */
#include "server/player/Levels.h"

#include <gtest/gtest.h>

namespace zumo::server {
namespace {

struct Career {
    const char* player;
    double share; ///< of the highest bet that his level allows
    double firstMinutes, lastMinutes;
};

TEST(LevelsTest, TheFirstThreeComeAtOnceForWhoLeavesTheBetAsItIs) {
    int spins = 0;
    // The count of spins runs on through the levels, so the three expectations are about 10, 20
    // and 30 in all.
    for (Level level{1}; level.number <= 3; ++level.number) {
        for (std::int64_t xp = 0; xp <= level.xp(); xp += level.xpOf(100)) ++spins;
        EXPECT_NEAR(spins, 10 * static_cast<int>(level.number), 1);
    }
}

TEST(LevelsTest, EachTakesItsTimeFromTheFourthToTheHundredth) {
    constexpr double minutesASpin = 7.5 / 60; // with its wins, as played
    const Career careers[] = {{"bets as high as he may", 1, 5, 30},
                              {"plays with a hundredth of that", 0.01, 50, 300},
                              {"is a high roller", 1000, 5, 30}};
    for (auto& career : careers) {
        double before = 0;
        for (Level level{4}; level.number < 100; ++level.number) {
            const auto bets = allowedBets(level.number);
            const auto stake = static_cast<std::int64_t>(20 * number(bets[bets.size() - 1]) * career.share);
            std::int64_t spins = 0;
            for (std::int64_t xp = 0; xp <= level.xp(); xp += level.xpOf(stake)) ++spins;
            const auto minutes = static_cast<double>(spins) * minutesASpin;
            ASSERT_GE(minutes, before * 0.99) << career.player << level.number;
            // Clamping gives the nearest bound, so the difference is zero within the range. For 5
            // to 30 minutes, anything from 4.5 to 30.5 passes.
            ASSERT_NEAR(minutes, std::clamp(minutes, career.firstMinutes, career.lastMinutes), career.firstMinutes / 10)
                << career.player << level.number;
            before = minutes;
            // From who plays best, the best machines keep little more than one of 100 coins: nobody lives on new
            // levels.
            if (const auto bonus = Level{level.number + 1}.bonus(spins * stake); career.share >= 1 && level.number > 20)
                ASSERT_LE(bonus, spins * stake / 89) << level.number;
        }
        EXPECT_NEAR(before, career.lastMinutes, career.firstMinutes / 10) << career.player;
    }
}

TEST(LevelsTest, AFreePlayOnManyLinesIsWorthNoMoreThanOnTwenty) {
    const auto machine = Value::record({{"denominations", Value::list({1, 2, 5, 10, 25})}});
    // 20 lines at 10 and 40 lines at 5 both stake 200. With 1000 lines no coin fits into that, and
    // the smallest is the answer.
    EXPECT_EQ(freePlayBet(machine, 20, 1), 10);
    EXPECT_EQ(freePlayBet(machine, 40, 1), 5);
    EXPECT_EQ(freePlayBet(machine, 1000, 1), 1);
}

} // namespace
} // namespace zumo::server
