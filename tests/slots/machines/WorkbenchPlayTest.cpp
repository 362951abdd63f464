/*
 * Plays room 227, where three reel views turn although the server is given five stops. Wished
 * stops make a landing known in advance, and the tests hold it against the reel views, the number
 * of spins and the server's coins.
 */
#include "slots/bonus/BonusGame.h"
#include "slots/room/SpinEvents.h"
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
        // The loop's own `spin` hides the member function, hence `this->`.
        this->spin();
        auto reels = all<ReelView>();
        ASSERT_EQ(reels.size(), 3u);
        for (auto* reel : reels) {
            EXPECT_EQ(reel->vo().stopPosition, spin);
            ++places[reel->children()[0]->y() / reel->vo().symbolHeight];
        }
    }
    // Has to come first, because places[0] would add a missing key. With two keys, both found
    // below, no reel rested anywhere but at 0 or half a symbol's height.
    ASSERT_EQ(places.size(), 2u);
    EXPECT_GT(places[0], 0);
    EXPECT_GT(places[0.5], 0);
}

TEST_F(WorkbenchPlayTest, FreeSpinsTurnOnTheRoomsOwnReelsAndTheNextSpinIsAnOrdinaryOne) {
    int spins = 0;
    count(SlotMachinSpinEvent::SPIN, spins);
    next(R"({"call": "Game.machineSpin", "bonus": "33", "spins": 3})");
    press(Console::spin);
    until("bonus game", [&] { return !all<BonusGame>().empty(); });
    until("its end", [&] {
        EXPECT_EQ(all<SlotMachineView>().size(), 1u);
        for (double y : {644.0, 620.0}) program.click({640, y});
        return all<BonusGame>().empty();
    });
    finishSpin();
    // One paid spin and the three free ones that it won.
    EXPECT_EQ(spins, 4);
    auto coins = [&] { return whole(ask("User.get")["userinfo"]["coins"]); };
    EXPECT_EQ(player().coins(), coins());

    next(R"({"call": "Game.machineSpin", "stops": [4, 5, 6, 1, 1]})");
    spin();
    EXPECT_EQ(spins, 5);
    EXPECT_EQ(all<ReelView>()[1]->vo().stopPosition, 5);
    EXPECT_EQ(player().coins(), coins());
}

} // namespace
} // namespace zumo
