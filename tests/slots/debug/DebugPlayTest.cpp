/*
 * Plays the game with debugging switched on and works the tools as a person would, by clicks, keys
 * and typing. Values typed into input fields must show in the global spin delays and in the reels'
 * stop positions, both in a newer room and in one of the older form. The second test opens and
 * closes the console with its key.
 */
#include "runtime/vector/TextField.h"
#include "slots/debug/DebugTool.h"
#include "slots/debug/DebugTools.h"
#include "slots/reels/SpinDelays.h"
#include "tests/Paths.h"
#include "tests/slots/PlayedGame.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

class DebugPlayTest : public testing::Test, protected PlayedGame {
protected:
    DebugPlayTest() : PlayedGame(tests::pack) { environment->debug = true; }
    // The delays are global, so without this reset they would slow down or speed up the tests that
    // follow.
    ~DebugPlayTest() override { SPIN_DELAYS = {}; }

    std::vector<vec::TextField*> fields() {
        std::vector<vec::TextField*> found;
        // Fields are numbered in the order of this walk; write() depends on that order.
        get<ViewPort>()->nativeStage().forEachBelow([&](vec::DisplayObject& object) {
            if (auto* field = dynamic_cast<vec::TextField*>(&object); field && field->isInput()) found.push_back(field);
        });
        return found;
    }
    void expectStopsFrom(int first) {
        // Consecutive stops are expected: from 4, five reels stand at 4, 5, 6, 7 and 8.
        for (auto* reel : all<ReelView>()) EXPECT_EQ(reel->vo().stopPosition, first++);
    }
    void write(std::size_t field, const std::string& text) {
        auto* place = fields().at(field);
        // A point just inside the field, converted to stage coordinates, gives it the focus before
        // typing.
        program.click(program.stage().toLocal(place->toGlobal({5, 5})));
        program.type(text);
        EXPECT_EQ(place->text(), text);
    }
};

TEST_F(DebugPlayTest, ChosenStopsArePlayedAndTimingsHoldInTheNextRoom) {
    logIn();
    program.click({50, 587}); // shows the fields
    wait(0.1);
    write(0, "0.01");
    enter("101");
    EXPECT_EQ(SPIN_DELAYS[0], 0.01);
    EXPECT_EQ(SPIN_DELAYS[1], std::nullopt);

    write(6, "4,5,6,7,8");
    spin();
    expectStopsFrom(4);

    program.click({150, 352}); // "TriggerBonus"
    spin();
    auto symbols = seen();
    EXPECT_EQ(std::ranges::count(symbols, "10102"), 5);

    leave();
    enter("8101"); // the older form
    write(6, "1,2,3,4,5");
    spin();
    expectStopsFrom(1);
}

TEST_F(DebugPlayTest, TheConsoleComesWithItsKeyAndGoesAgain) {
    logIn();
    auto* console = all<DebugToolsView>().at(0);
    // The console exists from login on but is parked far to the left of the stage.
    EXPECT_LT(console->x(), -1000);
    program.key(KeyEvent::BACKQUOTE);
    wait(0.5);
    EXPECT_EQ(console->x(), 0);
    // Typed without a click first, so opening the console must also have focused its field.
    program.type("hello");
    EXPECT_EQ(fields().back()->text(), "hello");
    program.key(KeyEvent::BACKQUOTE);
    wait(0.5);
    EXPECT_LT(console->x(), -1000);
}

} // namespace
} // namespace zumo
