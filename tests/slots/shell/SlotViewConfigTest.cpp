/*
 * Checks how a layout is chosen for a screen and which numbers its rows then give. The first test
 * covers the choice and scale for phones, the second the way one row serves three widths, and the
 * third the separate tables of tablets and small phones. SlotViewConfig is shared state: its
 * static getters answer for the layout that was installed last, so each loop installs one before
 * it asks.
 */
#include "slots/hud/Layout.h"
#include "slots/reels/Layout.h"
#include "slots/room/Layout.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

TEST(SlotViewConfig, TheLayoutNearestInWidthIsScaledIntoTheScreen) {
    struct Case {
        double width, height;
        bool legacy;
        DeviceLayout layout;
        double scale;
    };
    // The smaller of the two ratios decides. For 1024 x 600 the layout of 768 x 480 allows 1.33 in
    // width and 1.25 in height, so the scale is 1.25. The width 1024 is equally far from 768 and
    // 1280, and 1600 from 1280 and 1920; in both cases the smaller layout is expected. The legacy
    // flag leads to w768 even at 1280 x 800, where 1280 / 768 gives 5 / 3.
    const Case cases[] = {
        {1280, 800, false, DeviceLayout::w1280, 1},     {1280, 720, false, DeviceLayout::w1280, 0.9},
        {1024, 600, false, DeviceLayout::w768, 1.25},   {1600, 900, false, DeviceLayout::w1280, 1.125},
        {1920, 1080, false, DeviceLayout::w1920, 0.9},  {2560, 1600, false, DeviceLayout::w1920, 4 / 3.0},
        {1280, 800, true, DeviceLayout::w768, 5 / 3.0}, {768, 480, true, DeviceLayout::w768, 1},
    };
    for (auto& c : cases) {
        auto choice = choosePhoneLayout(c.width, c.height, c.legacy);
        EXPECT_EQ(choice.layout, c.layout) << c.width << " x " << c.height;
        EXPECT_DOUBLE_EQ(choice.scale, c.scale) << c.width << " x " << c.height;
    }
}

TEST(SlotViewConfig, RowsComeInTheSizeOfTheLayout) {
    // The four rows differ in what they fill in: plain numbers, a newer value beside them,
    // separate small and large values, and nothing at all.
    static constexpr LayoutRow place{{10, 20}}, newer{.numbers = {10}, .newer = {40}},
        anew{.numbers = {10}, .small = {1}, .large = {3}}, none{};
    struct Case {
        DeviceLayout layout;
        double x, newer, anew;
    };
    // Plain numbers are meant for w1280 and scaled by 0.6 for w768 and by 1.5 for w1920, so 10
    // becomes 6 or 15. The newer value replaces them for w1280 and w768, where 40 becomes 24, but
    // not for w1920. Small and large values are taken unscaled.
    const Case cases[] = {
        {DeviceLayout::w768, 6, 24, 1}, {DeviceLayout::w1920, 15, 15, 3}, {DeviceLayout::w1280, 10, 40, 10}};
    for (auto& c : cases) {
        SlotViewConfig::install(makeLayout(c.layout, false));
        EXPECT_DOUBLE_EQ(SlotViewConfig::point(place).x, c.x);
        EXPECT_DOUBLE_EQ(SlotViewConfig::value(newer), c.newer);
        EXPECT_DOUBLE_EQ(SlotViewConfig::value(anew), c.anew);
    }
    // A row without numbers gives -1 as a value, whereas a point or a rectangle that lacks numbers
    // gives 0.
    EXPECT_EQ(SlotViewConfig::value(none), -1);
    EXPECT_EQ(SlotViewConfig::point(newer).x, 0) << "one number is not a point";
    EXPECT_EQ(SlotViewConfig::rectangle(place).width, 0);
}

/// Tablets and small phones have tables of their own. Views place themselves in the size of the art, on a board that
/// lies in the middle of the screen.
TEST(SlotViewConfig, OtherScreensHaveRowsOfTheirOwn) {
    namespace Room = SlotViewConfigRoomKeys;
    using Numbers = std::vector<double>;
    struct Case {
        const char* name;
        Numbers reels, title, tile, lobbyButton;
        const char *platform, *buildTarget;
        Point beyond; ///< the board
    };
    // The pc row takes ipad2 as its platform but has its own build target, and its last reel
    // number is 162 instead of 163. An empty title row means that the title is switched off.
    const Case cases[] = {
        {"ipad4", {294, 326, 325, 320, 292, 324}, {1}, {280}, {20, 16}, "ipad4", "ipad", {0, 120}},
        {"ipad2", {147, 163, 162.5, 160, 146, 163}, {0.5}, {140}, {10, 8}, "ipad2", "ipad", {0, 120}},
        {"pc", {147, 163, 162.5, 160, 146, 162}, {0.5}, {140}, {10, 8}, "ipad2", "pc", {0, 120}},
        {"iphone4", {141, 113, 173, 109}, {}, {131}, {7, 6}, "iphone4", "iphone", {0, 40}},
        {"iphone5", {229, 113, 261, 109}, {}, {131}, {7, 6}, "iphone5", "iphone", {105, 0}},
    };
    for (auto& c : cases) {
        const auto layout = layoutNamed(c.name).value();
        EXPECT_EQ(rowOf(layout, Room::ROOM_INIT_DATA), c.reels) << c.name;
        EXPECT_EQ(rowOf(layout, Room::FLAG_ROOM_TITLE_ENABLED), c.title) << c.name;
        EXPECT_EQ(rowOf(layout, Room::TILE_DIMENSION), c.tile) << c.name;
        EXPECT_EQ(rowOf(layout, SlotViewConfigGlobalKeys::HUD_LOBBY_BTN), c.lobbyButton) << c.name;

        // rowOf above reads the table as it stands. From here on the getters answer in the size of
        // the art, so the tile is 246 for each layout, whether its row says 280, 140 or 131.
        SlotViewConfig::install(makeLayout(layout, false));
        EXPECT_EQ(SlotViewConfig::layout().platform, c.platform);
        EXPECT_EQ(SlotViewConfig::layout().buildTarget, c.buildTarget);
        EXPECT_EQ(SlotViewConfig::enabled(Room::FLAG_ROOM_TITLE_ENABLED), !c.title.empty());
        EXPECT_EQ(SlotViewConfig::value(Room::TILE_DIMENSION), 246) << "as the symbols are drawn";
        // The origin is that of the board, so a screen that reaches beyond it starts at a negative
        // place, such as y = -120 on the ipad2.
        EXPECT_NEAR(SlotViewConfig::screen().x, -c.beyond.x, 0.01) << c.name;
        EXPECT_NEAR(SlotViewConfig::screen().y, -c.beyond.y, 0.01) << c.name;
    }
    EXPECT_FALSE(layoutNamed("ipad3"));
}

} // namespace
} // namespace zumo
