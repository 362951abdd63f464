/*
 * Draws vector scenes offscreen and compares single pixels with expected colours. Each test builds
 * its scene on a stage laid over the program, then expectSpots advances time, takes a picture and
 * measures the listed spots. Picture and design have the same size, so stage coordinates are pixel
 * coordinates. The tests cover a popup read from SVG, masks with filters and shapes, and cached
 * pictures whose contents change.
 */
#include "runtime/display/Program.h"
#include "runtime/vector/Art.h"
#include "runtime/vector/Shape.h"
#include "runtime/vector/Stage.h"
#include "runtime/vector/TextField.h"

#include "tests/Paths.h"

#include <gtest/gtest.h>

#include <fstream>

namespace zumo::vec {
namespace {

std::string fileText(const std::string& path) {
    // A file that can't be opened gives empty text, not an error.
    std::ifstream file(tests::root / path);
    return {std::istreambuf_iterator<char>(file), {}};
}

struct VectorShow : testing::Test {
    Program program{{.width = 1024, .height = 768, .offscreen = true}};
    Ref<Stage> stage = make<Stage>();

    VectorShow() {
        program.setDesignSize(1024, 768);
        program.addOverlay(stage.get());
    }

    struct Spot {
        const char* what;
        int x, y;
        Color color;
        int tolerance = 12; ///< of each of its parts
    };
    /// The pictures are there to be looked at as well: SLOTSZUMO_PICTURES names a folder for them.
    void expectSpots(const std::string& name, std::initializer_list<Spot> spots) {
        program.advance(0.1);
        program.picture();
        // The second picture is the one compared, so the spots judge a repeated drawing and not
        // the first.
        Bitmap picture = program.picture();
        if (auto* folder = std::getenv("SLOTSZUMO_PICTURES")) writePng(picture, fmt::format("{}/{}.png", folder, name));
        for (auto& spot : spots) {
            // Rows follow each other with 1024 pixels each, so (20, 20) is at 20 * 1024 + 20 =
            // 20500. Spots are not checked against the picture's size. The mask drops the byte
            // above the colour.
            Color pixel = picture.pixels[std::size_t(spot.y) * 1024 + std::size_t(spot.x)] & 0xFFFFFF;
            int farthest = 0;
            for (int shift : {0, 8, 16})
                farthest = std::max(farthest, std::abs(int(pixel >> shift & 0xFF) - int(spot.color >> shift & 0xFF)));
            EXPECT_LE(farthest, spot.tolerance) << fmt::format("{}: {:06x}, not {:06x}", spot.what, pixel, spot.color);
        }
    }
};

TEST_F(VectorShow, APopupLooksAsItWasDrawn) {
    auto popup = Art::read(fileText("tests/runtime/vector/show.svg"), "show.svg")->create();
    stage->addChild(popup);
    popup->find<Clip>("slot_1")->gotoAndStop("selected");
    popup->find<Clip>("gray_btn")->setFilters({ColorMatrix::gray()});
    popup->find<Clip>("ok_btn")->setAlpha(0.5);
    expectSpots("popup", {{"the table around the popup", 20, 20, 0x0B3D2E},
                          {"a slot in its other frame", 360, 245, 0x7DFF8A},
                          {"cut to a circle", 790, 195, 0x3399FF},
                          {"the popup, where the circle ends", 744, 194, 0x4E2577},
                          {"a button without its colours", 250, 574, 0xE6E6E6},
                          {"a button half seen", 512, 566, 0x947E72},
                          {"emoji in their colours", 614, 118, 0x2080FF, 96}}); // fonts have a blue of their own
}

TEST_F(VectorShow, MasksFiltersAndShapes) {
    stage->add<Shape>(Rectangle{0, 0, 1024, 768}, 0x204060);
    // The disc reaches from 10 to 110 both ways, with a blue square in its middle; the spots that
    // look for its orange lie outside the square.
    auto disc = [](double alpha = 1) {
        auto sprite = make<Sprite>();
        sprite->add<Shape>()->addDisc({60, 60}, 50, 0xFFAA00, alpha).addRectangle({40, 40, 40, 40}, 0x0000FF);
        return sprite;
    };
    // Places objects on a grid of 160 with a margin of 40. Column 1, row 0 starts at (200, 40), so
    // its disc ends on the left at 210 and the spot at 206 sees just the glow.
    auto at = [&](int column, int row, const Ref<DisplayObject>& object) {
        stage->addChild(object);
        object->setPosition(40 + column * 160, 40 + row * 160);
        return object;
    };
    at(0, 0, disc());
    at(1, 0, disc())->setFilters({Glow{.color = 0xFFFFFF, .blurX = 20, .blurY = 20, .quality = 3}});
    at(2, 0, disc())->setFilters({Glow{.color = 0xFF0000, .blurX = 30, .blurY = 30, .inner = true}});
    at(3, 0, disc())->setFilters({Glow{.color = 0x00FF00, .blurX = 20, .blurY = 20, .knockout = true}});
    // The spot (790, 130) is 58 from the disc's centre (740, 100), so outside it, but 45 from the
    // shadow's centre (750, 110), so inside that.
    at(4, 0, disc())->setFilters({DropShadow{.x = 10, .y = 10, .blur = 10}});
    at(5, 0, disc())->setFilters({Blur{16, 16, 2}});
    at(0, 1, disc())->setFilters({ColorMatrix::adjusted(-100, -80, 0, -100)});

    auto strip = make<Sprite>();
    // Stripes 38 wide, 2 apart, in red, green, blue, red and green, as the shift goes 0, 8, 16, 0,
    // 8.
    for (int i = 0; i < 5; ++i) strip->add<Shape>(Rectangle{i * 40.0, 0, 38, 100}, 0xFF0000 >> (i % 3 * 8));
    // The mask is not on the stage and is placed by the object it cuts: 20 to 80 here is 220 to
    // 280 on the stage. Both spots at 230 and 210 are on the red stripe, but the second is outside
    // the mask.
    at(1, 1, strip)->setMask(make<Shape>(Rectangle{20, 20, 60, 60}));
    auto turned = at(2, 1, disc());
    turned->setRotation(30);
    // Set on a turned object, so it must turn too. The spot (345, 290) is at about (32, 85) in the
    // disc's own coordinates, within the 60; (400, 300) is at about (85, 67), beyond it. An
    // upright mask would swap the two results.
    turned->setMask(make<Shape>(Rectangle{0, 0, 60, 120}));
    auto cutByText = at(3, 1, make<Shape>(Rectangle{0, 0, 300, 120}, 0xFFFF00));
    cutByText->setMask(make<TextField>(300, 120, "MASK", TextStyle{.font = "FuturaCondensedExtraBold", .size = 110}));

    auto mirrored = at(1, 2, disc(0.5));
    // Flips about the object's own left edge, so the disc lies to the left of 200 with its centre
    // at 140. Half of 0xFFAA00 over 0x204060 gives 0x907530.
    mirrored->setScaleX(-1);
    // Taken of an object that is on no stage; the rectangle ends at the disc's centre.
    Bitmap snapshot = disc()->snapshot({0, 0, 60, 120});
    at(2, 2, make<Image>(snapshot));
    auto lines = make<Shape>();
    lines->addLine({0, 0}, {100, 100}, 8, 0xFFFFFF).addRectangle({20, 0, 80, 40}, 0xFF00FF, 0.5, 16);
    at(3, 2, lines);
    // Squeezed to no width, which can't be reversed. No spot looks at it; drawing has to get
    // through it.
    at(4, 2, disc())->setScaleX(0);

    expectSpots("masks", {{"a light around", 206, 100, 0xB6C1CB},
                          {"a light inside", 373, 100, 0xFF1D00},
                          {"only the light is left", 580, 100, 0x204060},
                          {"a shadow to the lower right", 790, 130, 0x03070A},
                          {"out of play", 60, 260, 0x282828},
                          {"in the window", 230, 250, 0xFF0000},
                          {"beside the window", 210, 250, 0x204060},
                          {"a mask that turns along", 345, 290, 0xFFAA00},
                          {"cut by the turned mask", 400, 300, 0x204060},
                          {"letters as a mask", 565, 290, 0xFFFF00},
                          {"between the letters", 625, 240, 0x204060},
                          {"mirrored, half seen", 100, 420, 0x907530},
                          {"a snapshot of the left half", 375, 420, 0xFFAA00}});
}

TEST_F(VectorShow, PicturesFollowWhatChangesInThem) {
    auto outer = stage->add<Sprite>();
    // The cached picture has to be made anew when something deep inside changes; each step below
    // changes one thing and looks again.
    outer->setCached(true);
    auto inner = outer->add<Sprite>();
    auto disc = inner->add<Shape>();
    disc->addDisc({50, 50}, 50, 0xFF0000);
    auto window = make<Shape>();
    // Drawn in black, yet it shows the disc in full colour: a mask counts by where it covers.
    window->addDisc({50, 50}, 30, 0);
    inner->setMask(window);
    expectSpots("inside-1", {{"through the window", 50, 50, 0xFF0000}, {"beyond it", 50, 90, 0}});
    disc->clear();
    disc->addDisc({50, 50}, 50, 0x00FF00);
    expectSpots("inside-2", {{"another colour", 50, 50, 0x00FF00}});
    inner->setX(200);
    expectSpots("inside-3", {{"gone from here", 50, 50, 0}, {"moved with its window", 250, 50, 0x00FF00}});
    // The window is no child of `inner`, but its move must still reach the cache of `outer`. Its
    // centre goes to (250, 90) and it now covers 60 to 120 downwards, so 50 is shut.
    window->setY(40);
    expectSpots("inside-4", {{"the window is lower", 250, 90, 0x00FF00}, {"and closed above", 250, 50, 0}});
}

} // namespace
} // namespace zumo::vec
