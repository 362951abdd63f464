#include "tests/Paths.h"
#include "tests/slots/PlayedGame.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

class WorkbenchPlayTest : public testing::Test, protected PlayedGame {
protected:
    WorkbenchPlayTest() : PlayedGame(tests::pack) {
        logIn();
        enter("227");
    }
};

TEST_F(WorkbenchPlayTest, ThreeOfFiveReelsRestOnTheirRowsOrHalfARowLower) {
    std::map<double, int> places;
    for (int spin = 1; spin <= 12; ++spin) {
        next(fmt::format(R"({{"call": "Game.machineSpin", "stops": [{0}, {0}, {0}, 1, 1]}})", spin));
        this->spin();
        auto reels = all<ReelView>();
        ASSERT_EQ(reels.size(), 3u);
        for (auto* reel : reels) {
            EXPECT_EQ(reel->vo().stopPosition, spin);
            ++places[reel->children()[0]->y() / reel->vo().symbolHeight];
        }
    }
    ASSERT_EQ(places.size(), 2u);
    EXPECT_GT(places[0], 0);
    EXPECT_GT(places[0.5], 0);
}

} // namespace
} // namespace zumo
