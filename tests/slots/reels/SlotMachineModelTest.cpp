/*
 * Drives a machine's main model without a view and reads back what its reels would show. The
 * fixture installs a layout, makes the model through the injector, gives it three symbols and a
 * list of speeds, and then strips of four, two and one symbols. Every test starts from that state,
 * in which window() reads 123313222.
 */
#include "slots/reels/SlotMachineModel.h"
#include "runtime/core/Json.h"
#include "runtime/mvc/Injector.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

class SlotMachineModelTest : public testing::Test {
protected:
    SlotMachineModelTest() {
        SlotViewConfig::install(makeLayout(DeviceLayout::w1280, false));
        machine = injector->make<SlotMainMachineModel>();
        auto symbols = parseJson(R"({"1": {"type": "NORMAL", "symbol_image_id": "cherry"}, "2": {"type": "BONUS"},
                                     "3": {"type": "NORMAL", "kind": "WILD"}})");
        machine->init(7, {make<RoomSymbols>(symbols), SpinSpeeds::read("0.04,0.08,0.2,,0.03")});
        machine->configure(parseJson(R"([["1", 2, "3", 1], ["3", "1"], ["2"]])"));
    }
    // Ids joined reel by reel, row 0 first: the strips 1-2-3-1, 3-1 and 2 at stop 0 give 123, 313
    // and 222, the short ones going round.
    std::string window() const {
        std::string text;
        for (auto& reel : machine->getVO()->reels)
            for (int row = 0; row < reel->rows; ++row) text += reel->shownIn(row).shown().id;
        return text;
    }
    Ref<Injector> injector = make<Injector>();
    Ref<SlotMainMachineModel> machine;
};

TEST_F(SlotMachineModelTest, ShowsTheStripsAtTheAnsweredStopsAlsoPastTheirEnds) {
    EXPECT_EQ(window(), "123313222");
    machine->updateStopPositions(parseJson(R"([3, "1", 0])"));
    EXPECT_EQ(window(), "112131222");
    // Stops wrap in both directions: 6 on four symbols is 2 and shows 3, 1, 1, while -1 on two
    // symbols is 1.
    machine->updateStopPositions(parseJson("[6, -1]"));
    EXPECT_EQ(window(), "311131222");
    EXPECT_EQ(machine->stopPositions(), (std::vector{2, 1, 0}));
    machine->updateStopPositions({});
    EXPECT_EQ(window(), "123313222");
}

TEST_F(SlotMachineModelTest, RefusesStripsThatCannotBeShownAndStaysAsItWas) {
    for (auto strips : {"[]", "null", R"([["1"], []])", R"([["1"], "2"])"})
        EXPECT_THROW(machine->configure(parseJson(strips)), std::invalid_argument) << strips;
    EXPECT_EQ(window(), "123313222");
    // An id the room has no symbol for is accepted, and one strip makes one reel of three rows.
    machine->configure(parseJson(R"([["404"]])"));
    EXPECT_EQ(window(), "404404404");
}

TEST_F(SlotMachineModelTest, SymbolsStandInForOthersUntilUndone) {
    // No strip has a 9, so its entry changes nothing; 3 becomes 2 in both reels that have it.
    machine->replaceSymbols(parseJson(R"({"3": 2, "9": 1})"));
    EXPECT_EQ(window(), "122212222");
    EXPECT_EQ(machine->getVO()->reels[1]->shownIn(0).original->id, "3");
    // Goes by the symbol shown, not by the original: row 0 shows 2 in place of 3 and gets 5, row 1
    // shows 1 and keeps 1.
    machine->setWinMultiplier("2", 5);
    EXPECT_EQ(machine->getVO()->reels[1]->shownIn(0).winMultiplier, 5);
    EXPECT_EQ(machine->getVO()->reels[1]->shownIn(1).winMultiplier, 1);
    machine->undoSymbolsReplace();
    EXPECT_EQ(window(), "123313222");
}

TEST_F(SlotMachineModelTest, TurnsAtTheRoomsSpeeds) {
    auto spin = machine->getSpinVO();
    ASSERT_EQ(spin.reels.size(), 3u);
    auto& reel = spin.reels[0];
    EXPECT_EQ(reel.rowsPerTween, 3);
    EXPECT_DOUBLE_EQ(reel.spinDelay(), 0.04);
    reel.delayScale = 0.5;
    // The second entry, 0.08, times the scale of 0.5. Once the reel is forced the fifth entry
    // counts instead, 0.03 times 0.5.
    EXPECT_DOUBLE_EQ(reel.stopDelay(), 0.04);
    reel.isForced = true;
    EXPECT_DOUBLE_EQ(reel.spinDelay(), 0); // an empty entry
    EXPECT_DOUBLE_EQ(reel.stopDelay(), 0.015);
    EXPECT_DOUBLE_EQ(spin.stopGap, 0.2);
    EXPECT_DOUBLE_EQ(spin.forcedStopGap, 0.5); // not in the list
}

// The order is that of numbers, so 2 precedes 10 although "10" comes first in the record. Numbers
// may arrive as text.
TEST_F(SlotMachineModelTest, KeepsPaylinesInTheOrderOfTheirNumbers) {
    machine->setPaylines(parseJson(R"({
        "10": {"payline_number": 10, "orientation": "R", "payline_color": "0xFF0000", "reelwise_coordinates": []},
        "2": {"payline_number": "2", "orientation": "L", "payline_color": 255,
              "reelwise_coordinates": [{"x": 100, "y": "50"}, {"x": 300, "y": 60}]}})"));
    auto& lines = machine->getVO()->paylines;
    ASSERT_EQ(lines.size(), 2u);
    EXPECT_EQ(lines[0].id, 2);
    EXPECT_TRUE(lines[0].leftToRight);
    EXPECT_EQ(lines[0].points[0].y, 50);
    EXPECT_EQ(machine->getVO()->payline(10)->color, 0xFF0000u);
    EXPECT_EQ(machine->getVO()->payline(3), nullptr);
}

} // namespace
} // namespace zumo
