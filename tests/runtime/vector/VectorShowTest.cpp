#include "runtime/display/Program.h"
#include "runtime/vector/Art.h"
#include "runtime/vector/Shape.h"
#include "runtime/vector/Stage.h"
#include "runtime/vector/TextField.h"

#include <gtest/gtest.h>

#include <fstream>

namespace zumo::vec {
namespace {

std::string fileText(const std::string& path) {
    std::ifstream file(SLOTSZUMO_ROOT "/" + path);
    return {std::istreambuf_iterator<char>(file), {}};
}

TEST(VectorShow, APopupLooksAsItWasDrawn) {
    Program program({.width = 1024, .height = 768, .offscreen = true});
    program.setDesignSize(1024, 768);
    auto stage = make<Stage>();
    program.addOverlay(stage.get());
    auto popup = Art::read(fileText("tests/runtime/vector/show.svg"), "show.svg")->create();
    stage->addChild(popup);
    popup->find<Clip>("slot_1")->gotoAndStop("selected");
    popup->find<Clip>("gray_btn")->setFilters({ColorMatrix::gray()});
    popup->find<Clip>("ok_btn")->setAlpha(0.5);
    program.advance(0.1);

    // To be looked at: SLOTSZUMO_PICTURES names a folder.
    if (auto* folder = std::getenv("SLOTSZUMO_PICTURES")) program.savePicture(std::string(folder) + "/popup.png");
    Bitmap picture = program.picture();
    struct Case {
        const char* what;
        int x, y;
        Color color;
    } cases[] = {
        {"the table around the popup", 20, 20, 0x0B3D2E},
        {"a slot in its other frame", 360, 245, 0x7DFF8A},
        {"cut to a circle", 790, 195, 0x3399FF},
        {"the popup, where the circle ends", 744, 194, 0x4E2577},
        {"a button without its colours", 250, 574, 0xE6E6E6},
        {"a button half seen", 512, 566, 0x947E72},
        {"emoji in their colours", 596, 145, 0xFFA804},
    };
    for (auto& c : cases) {
        Color pixel = picture.pixels[std::size_t(c.y) * 1024 + std::size_t(c.x)];
        for (int shift : {0, 8, 16})
            EXPECT_NEAR(pixel >> shift & 0xFF, c.color >> shift & 0xFF, 12) << c.what << fmt::format(" {:06x}", pixel);
    }
}

} // namespace
} // namespace zumo::vec
