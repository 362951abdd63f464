#include "runtime/display/Button.h"
#include "runtime/display/Program.h"

#include <gtest/gtest.h>

using namespace zumo;

TEST(Show, draws_in_design_units_into_any_window) {
    Program program({.width = 2000, .height = 1200, .offscreen = true});
    program.setDesignSize(1920, 1200);
    EXPECT_EQ(program.viewport(), (Rectangle{40, 0, 1920, 1200}));
    program.stage().add<Quad>(1920, 1200, 0x203050);
    auto image = program.stage().add<Image>(Texture::disc(0xFF0000, 100));
    image->setPosition(600, 300);
    auto picture = program.picture();
    auto pixel = [&](int x, int y) { return picture.pixels[std::size_t(y) * 2000 + x] & 0xFFFFFF; };
    EXPECT_EQ(pixel(39, 600), 0);
    EXPECT_EQ(pixel(40, 600), 0x203050);
    EXPECT_EQ(pixel(690, 350), 0xFF0000);
}
