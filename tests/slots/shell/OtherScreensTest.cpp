/*
 * Logs in and plays on three screen sizes, each with its own layout name. One test enters a
 * machine, compares the bounds of its buttons with the screen and the reels, and then finishes a
 * spin. The other enters two machines with side panels and checks that these lie outside the
 * screen while no round runs.
 */
#include "slots/lobby/AddonsView.h"
#include "slots/rounds/clams/ClamBars.h"
#include "slots/rounds/race/RacePanels.h"
#include "tests/Paths.h"
#include "tests/slots/PlayedGame.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

// One screen to test; hasTabs tells whether the AddonsView is expected to be visible there.
struct OtherScreen {
    const char* layout;
    int width, height;
    bool hasTabs;
};
// GoogleTest finds this function through the type of its argument and names a failed case by its
// layout instead of by the bytes of the struct.
void PrintTo(const OtherScreen& screen, std::ostream* out) { *out << screen.layout; }

/// A player whose screen is higher or longer than those that the game was drawn for.
class OtherScreensTest : public testing::TestWithParam<OtherScreen>, protected PlayedGame {
protected:
    OtherScreensTest() : PlayedGame(tests::pack, GetParam().width, GetParam().height, false, GetParam().layout) {
        logIn();
        program.setFrameRate(20);
    }
};

TEST_P(OtherScreensTest, AllThatHePressesIsOnTheScreenAndBesideTheReels) {
    EXPECT_EQ(all<AddonsView>().at(0)->visible(), GetParam().hasTabs) << "small phones have no place for them";
    enter("102");
    auto& stage = program.stage();
    const Rectangle screen{0, 0, stage.stageWidth(), stage.stageHeight()};
    std::vector<DisplayObject*> buttons{dynamic_cast<HUDView&>(*ui()->hudView()).backToLobby.get()};
    for (auto button : {Console::betPlus, Console::maxBet, Console::spin, Console::help})
        buttons.push_back(console().button(button));
    for (auto* button : buttons) {
        const auto place = button->boundsIn(stage);
        // The intersection equals the button's own bounds only if no part of it sticks out of the
        // screen.
        EXPECT_EQ(place.intersection(screen), place);
        for (auto* reel : all<ReelView>()) EXPECT_TRUE(place.intersection(reel->boundsIn(stage)).empty());
    }
    press(Console::spin);
    // Waits first for the console to switch off. Otherwise the next wait could end at once, before
    // the spin has begun.
    until("turning reels", [&] { return !console().activated(); });
    until("end of the spin", [&] { return console().activated(); });
    EXPECT_EQ(player().coins(), whole(ask("User.get")["userinfo"]["coins"]));
    leave();
}

TEST_P(OtherScreensTest, WhatWaitsForARoundIsOutOfSight) {
    next(R"({"players": {"level": 40}})");
    auto& stage = program.stage();
    const Rectangle screen{0, 0, stage.stageWidth(), stage.stageHeight()};
    // A failed ASSERT_EQ leaves only this lambda: panels[0] is not touched when the count is
    // wrong, and the test goes on with the next panels.
    auto expectNothing = [&](auto panels) {
        ASSERT_EQ(panels.size(), 1u);
        EXPECT_TRUE(panels[0]->boundsIn(stage).intersection(screen).empty());
        panels[0]->hide(); // as after a round
        wait(1);
        EXPECT_TRUE(panels[0]->boundsIn(stage).intersection(screen).empty());
    };
    enter("202");
    expectNothing(all<SocialRoundLeftUIView>());
    expectNothing(all<SocialRoundRightUIView>());
    leave();
    enter("8205");
    expectNothing(all<LeftBar>());
    expectNothing(all<RightBar>());
    leave();
}

// Width to height is about 1.33, 1.5 and 1.78 here.
INSTANTIATE_TEST_SUITE_P(Screens, OtherScreensTest,
                         testing::Values(OtherScreen{"ipad2", 1024, 768, true}, OtherScreen{"iphone4", 960, 640, false},
                                         OtherScreen{"iphone5", 1136, 640, false}));

} // namespace
} // namespace zumo
