/*
 * Feeds Pace with spins at chosen times and counts those that it accepts, at a person's speed, in
 * a burst, at a program's speed and after the clock has gone back.
 */
#include "server/player/Pace.h"

#include <gtest/gtest.h>

namespace zumo::server {
namespace {

TEST(PaceTest, CountsAllSpinsOfAPersonAndOneASecondOfAProgram) {
    std::int64_t now = 1767225600000;
    Pace pace;
    auto counted = [&](int spins, int milliseconds) {
        int count = 0;
        for (int i = 0; i < spins; ++i, now += milliseconds) {
            pace.onSpin(now);
            count += pace.counts();
        }
        return count;
    };
    EXPECT_EQ(counted(1000, 1200), 1000);
    EXPECT_EQ(counted(3, 0), 3) << "a slow line has brought them together";
    // 10000 spins at 10 milliseconds last 100 seconds, which makes about 100 at one a second.
    EXPECT_NEAR(counted(10000, 10), 100, 6);
    now -= 24 * 60 * 60 * 1000;
    EXPECT_EQ(counted(100, 1200), 100) << "the clock was set back";
}

} // namespace
} // namespace zumo::server
