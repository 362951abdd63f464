#include "slots/shell/SlotViewConfig.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

using G = SlotViewConfigGlobalKeys;
using R = SlotViewConfigRoomKeys;

TEST(SlotViewConfig, TheLayoutNearestInWidthIsScaledIntoTheScreen) {
    struct Case {
        double width, height;
        bool legacy;
        PhoneLayout layout;
        double scale;
    };
    const Case cases[] = {
        {1280, 800, false, PhoneLayout::w1280, 1},     {1280, 720, false, PhoneLayout::w1280, 0.9},
        {1024, 600, false, PhoneLayout::w768, 1.25},   {1600, 900, false, PhoneLayout::w1280, 1.125},
        {1920, 1080, false, PhoneLayout::w1920, 0.9},  {2560, 1600, false, PhoneLayout::w1920, 4 / 3.0},
        {1280, 800, true, PhoneLayout::w768, 5 / 3.0}, {768, 480, true, PhoneLayout::w768, 1},
    };
    for (auto& c : cases) {
        auto choice = choosePhoneLayout(c.width, c.height, c.legacy);
        EXPECT_EQ(choice.layout, c.layout) << c.width << " x " << c.height;
        EXPECT_DOUBLE_EQ(choice.scale, c.scale) << c.width << " x " << c.height;
    }
}

TEST(SlotViewConfig, EveryLayoutKeepsItsSwitchesAndFractions) {
    SlotViewConfig::install(makePhoneLayout(PhoneLayout::w768, false));
    EXPECT_EQ(SlotViewConfig::point(G::DEVICE_RESOLUTION).x, 768);
    EXPECT_TRUE(SlotViewConfig::enabled(G::FLAG_HUD_NEWLAYOUT));
    EXPECT_EQ(SlotViewConfig::value(R::SOCIAL_VAULE), 0.5);
    EXPECT_EQ(SlotViewConfig::row(G::LOBBY_ROOM_SCALE)[1], 0.8);

    SlotViewConfig::install(makePhoneLayout(PhoneLayout::w1920, true));
    EXPECT_FALSE(SlotViewConfig::enabled(R::FLAG_NEW_LAYOUT));
    EXPECT_TRUE(SlotViewConfig::enabled(R::SOCIAL_BAR_TAB_LAYOUT));

    EXPECT_EQ(SlotViewConfig::value(R::MACHINE_DIMENSION), -1);
    EXPECT_EQ(SlotViewConfig::point(R::TILE_DIMENSION).x, 0) << "one number is not a point";
    EXPECT_EQ(SlotViewConfig::rectangle(G::HUD_SOUNDS_BTN).width, 0);
    SlotViewConfig::install(makePhoneLayout(PhoneLayout::w1280, false));
}

} // namespace
} // namespace zumo
