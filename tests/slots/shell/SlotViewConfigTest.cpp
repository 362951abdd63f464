#include "slots/shell/SlotViewConfig.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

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

TEST(SlotViewConfig, RowsComeInTheSizeOfTheLayout) {
    static constexpr LayoutRow place{{10, 20}}, newer{.numbers = {10}, .newer = {40}},
        anew{.numbers = {10}, .small = {1}, .large = {3}}, none{};
    struct Case {
        PhoneLayout layout;
        double x, newer, anew;
    };
    const Case cases[] = {
        {PhoneLayout::w768, 6, 24, 1}, {PhoneLayout::w1920, 15, 15, 3}, {PhoneLayout::w1280, 10, 40, 10}};
    for (auto& c : cases) {
        SlotViewConfig::install(makePhoneLayout(c.layout, false));
        EXPECT_DOUBLE_EQ(SlotViewConfig::point(place).x, c.x);
        EXPECT_DOUBLE_EQ(SlotViewConfig::value(newer), c.newer);
        EXPECT_DOUBLE_EQ(SlotViewConfig::value(anew), c.anew);
    }
    EXPECT_EQ(SlotViewConfig::value(none), -1);
    EXPECT_EQ(SlotViewConfig::point(newer).x, 0) << "one number is not a point";
    EXPECT_EQ(SlotViewConfig::rectangle(place).width, 0);
}

} // namespace
} // namespace zumo
