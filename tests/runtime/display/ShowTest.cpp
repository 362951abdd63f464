/*
 * Runs whole programs without a window and checks what they draw, how they fit their layout and
 * which events they pass on. The large test fills one picture with labelled boxes, presses a
 * button, advances the clock, renders once and then reads single pixels through the coordinates of
 * the box they belong to. The smaller ones cover text sizes, window sizes, the events of a phone
 * app and touches that are cut off by a change to the background.
 */
#include "runtime/display/Button.h"
#include "runtime/display/FrameClip.h"
#include "runtime/display/ParticleSystem.h"
#include "runtime/display/Program.h"
#include "runtime/vector/Shape.h"
#include "runtime/vector/Stage.h"

#include <cairo.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <numbers>

using namespace zumo;

namespace {

/// Sparks that fly in all directions, without any chance in it.
class Fountain final : public ParticleSystem {
public:
    using ParticleSystem::ParticleSystem;

private:
    // The particle is reset first, so nothing of an earlier life stays. Each spark starts at the
    // emitter, 2.4 radians further round than the one before, which spreads them evenly and gives
    // the same picture on each run.
    void initParticle(Particle& spark) override {
        spark = {};
        spark.x = emitterX();
        spark.y = emitterY();
        spark.rotation = _born++ * 2.4;
        spark.totalTime = 1;
        spark.color = 0xFFA030;
    }
    // Moves 100 units a second along the angle chosen at birth. Alpha is 1 minus the age, so it
    // reaches 0 just as the life of one second ends.
    void advanceParticle(Particle& spark, double seconds) override {
        spark.x += std::cos(spark.rotation) * 100 * seconds;
        spark.y += std::sin(spark.rotation) * 100 * seconds;
        spark.currentTime += seconds;
        spark.alpha = 1 - spark.currentTime;
    }
    int _born = 0;
};

constexpr Color red = 0xCC1A1A, green = 0x1AB31A, blue = 0x1A33E6, yellow = 0xE6CC1A, ground = 0x203050;

/// Four fields, each of another colour, with a letter that shows which way is up.
Ref<Texture> board(double width, double height) {
    // The drawing runs over the four fields in the order left above, right above, left below,
    // right below: red, green, blue, yellow.
    return Texture::painted(width, height, 1, [&](cairo_t* cairo) {
        for (int i = 0; i < 4; ++i) {
            Color color = std::array{red, green, blue, yellow}[std::size_t(i)];
            cairo_set_source_rgb(cairo, (color >> 16) / 255.0, (color >> 8 & 0xFF) / 255.0, (color & 0xFF) / 255.0);
            // The integer parts are worked out first: for i = 3 and a board of 100 x 100, 3 % 2
            // and 3 / 2 are both 1, so the field starts at 50, 50.
            cairo_rectangle(cairo, i % 2 * width / 2, i / 2 * height / 2, width / 2, height / 2);
            cairo_fill(cairo);
        }
        // On a board of 100 the strokes run along x = 30 and y = 15 and are about 8 thick. Pixel
        // checks for a field's colour have to keep clear of them.
        cairo_set_source_rgb(cairo, 1, 1, 1);
        cairo_move_to(cairo, width * 0.3, height * 0.85);
        cairo_line_to(cairo, width * 0.3, height * 0.15);
        cairo_line_to(cairo, width * 0.7, height * 0.15);
        cairo_set_line_width(cairo, width / 12);
        cairo_stroke(cairo);
    });
}

/// One picture with everything that the GPU tree can show, each thing in a box of its own with its name below.
/// Set SLOTSZUMO_PICTURES to a folder to look at it.
struct Show : testing::Test {
    Program program{{.offscreen = true}};
    int boxes = 0;
    Bitmap picture;

    // The ground lies below all boxes, so a pixel where nothing else is drawn reads as the ground
    // colour and not as black.
    Show() { program.stage().add<Quad>(1280, 800, ground); }

    /// 200 x 130, with the place of its left upper corner.
    Ref<Sprite> box(const char* name) {
        auto box = program.stage().add<Sprite>();
        // Six boxes to a row: the last starts at 5 * 210 + 15 = 1065 and ends at 1265, inside the
        // 1280. A row takes 130 for the box and 20 for the label, with 8 to spare. Five rows fit
        // into the 800.
        box->setPosition(boxes % 6 * 210 + 15, boxes / 6 * 158 + 10);
        ++boxes;
        auto label = program.stage().add<TextField>(200, 20, name, TextStyle{.size = 13, .color = 0xA0B0D0});
        label->setPosition(box->x(), box->y() + 130);
        return box;
    }
    // Has to run before at(), which reads the picture kept here. Later changes to the tree do not
    // show until it is called again.
    void look(const char* file) {
        picture = program.picture();
        if (auto* folder = std::getenv("SLOTSZUMO_PICTURES")) writePng(picture, std::filesystem::path(folder) / file);
    }
    // Takes a point in the space of the given object, so checks stay right when boxes move. The
    // fraction is cut off, which picks the pixel that holds the point, and alpha is dropped to
    // compare with plain colours.
    Color at(const DisplayObject& space, double x, double y) const {
        Point point = space.toGlobal({x, y});
        return picture.pixels[std::size_t(point.y) * picture.width + std::size_t(point.x)] & 0xFFFFFF;
    }
};

} // namespace

TEST_F(Show, draws_everything_the_tree_can) {
    auto texture = board(100, 100);

    auto plain = box("image, half as large and mirrored");
    plain->add<Image>(texture);
    auto mirrored = plain->add<Image>(texture);
    // A negative scale draws to the left of the position, so the picture covers 110 to 160. The
    // pixel at 155, 5 is 10, 10 on the board, red, and 115, 45 is 90, 90, yellow.
    mirrored->setPosition(160, 0);
    mirrored->setScaleX(-0.5);
    mirrored->setScaleY(0.5);

    auto turned = box("turned by 30 degrees about the middle");
    auto diamond = turned->add<Image>(texture);
    // With the pivot in the middle, the position set next is that of the middle. The later check
    // at 88, 10 lies above where the board would reach without the turn; turned back it is about
    // 12, 8, in the red field.
    diamond->centerPivot();
    diamond->setPosition(100, 65);
    diamond->setRotation(std::numbers::pi / 6);

    auto lines = box("lines with soft edges");
    for (int i = 0; i < 12; ++i) {
        auto line = lines->add<Quad>(60, i % 3 + 1, yellow);
        line->setPosition(100, 65);
        line->setRotation(i * std::numbers::pi / 6);
    }

    auto clipped = box("a window, in a window turned by 90");
    // This window leaves x 20 to 120 and y 20 to 80. The inner one covers x 50 to 100 and y 0 to
    // 100, so what shows is x 50 to 100 and y 20 to 80. The checks at 45, 50 and 90, 85 each fall
    // outside just one of the two.
    clipped->setClipRect(Rectangle{20, 20, 100, 60});
    auto inner = clipped->add<Sprite>();
    inner->setPosition(100, 0);
    inner->setRotation(std::numbers::pi / 2);
    inner->setClipRect(Rectangle{0, 0, 100, 50}); // 50 wide and 100 high on the screen
    inner->add<Image>(texture);

    auto trimmed = box("part of a sheet with trimmed margins");
    // Takes the green field and puts it at 20, 30 in a frame of 100 x 100, so it covers x 20 to 70
    // and y 30 to 80.
    auto frame = texture->part({50, 0, 50, 50}, {-20, -30, 100, 100});
    // The black below makes the empty margins readable as 0, which tells them from the ground.
    trimmed->add<Quad>(100, 100, 0);
    trimmed->add<Image>(frame);

    auto progress = box("a bar at 40 percent, from a trimmed part");
    progress->add<Quad>(200, 40, 0);
    // The part is 100 wide in a frame of 120, with a margin of 10 on either side.
    auto bar = progress->add<Image>(texture->part({0, 0, 100, 50}, {-10, 0, 120, 50}));
    bar->setSize(200, 40);
    bar->setScaleX(0.4);
    // Both right corners move to 0.4 of the frame to match the scale, so the picture is cut off
    // and not squeezed. The bar is 80 wide and shows the first 48 of 120 units, which makes the
    // margin 10 / 48 * 80, nearly 17. So 10 is black, 20 is red and 82 is past the end. Without
    // the corners the margin would be under 7, and 10 would be red.
    bar->setCorner(Image::rightAbove, {0.4, 0});
    bar->setCorner(Image::rightBelow, {0.4, 1});

    auto pixels = box("smooth and not");
    for (bool smooth : {true, false}) {
        auto image = pixels->add<Image>(board(10, 10));
        image->setPosition(smooth ? 0 : 100, 0);
        image->setScale(9);
        image->setSmooth(smooth);
    }

    auto faded = box("alpha of a group, on a colour");
    faded->add<Quad>(200, 60, 0xFFFFFF);
    auto group = faded->add<Sprite>();
    // Alpha belongs to the group while the tint belongs to the image. The tint leaves just the red
    // channel, 0xCC, and half of that over half of the white gives about 229 in red and 127 in
    // blue.
    group->setAlpha(0.5);
    group->add<Image>(texture)->setColor(0xFF0000);

    auto buttons = box("button: up, held, disabled");
    auto face = Texture::filled(0x3070C0, 60, 40);
    Ref<Button> held;
    for (int i = 0; i < 3; ++i) {
        auto button = buttons->add<Button>(face, "Spin");
        button->setX(i * 68);
        button->label().setStyle({.font = "Futura", .size = 18, .color = 0xFFFFFF});
        // Kept so that it can be pressed once the whole tree stands.
        if (i == 1) held = button;
        if (i == 2) button->setEnabled(false);
    }

    auto film = box("film: the third frame after 0.1 s");
    std::vector<Ref<Texture>> frames;
    for (Color color : {red, green, blue, yellow}) frames.push_back(Texture::disc(color, 100));
    auto clip = film->add<FrameClip>(frames);
    // The clip does not run by being in the tree; this clock moves it when the program advances.
    program.loop().frameClock().add(clip.get());

    auto sparks = box("sparks that add their light");
    auto fountain = sparks->add<Fountain>(Texture::disc(0xFFFFFF, 14), 60, 60, particleBlend(770, 1));
    fountain->setPosition(100, 65);
    program.loop().frameClock().add(fountain.get());
    fountain->start();

    auto broken = box("a picture that cannot be read");
    // The length of 10 leaves out the zero that ends the literal.
    broken->add<Image>(Texture::decoded(std::as_bytes(std::span("no picture", 10)), "broken.png"));

    const std::pair<const char*, TextStyle> styles[] = {
        {"1,234,567", {.font = "FuturaCondensedExtraBold", .size = 40, .color = 0xFFD040}},
        {"BIG WIN", {.font = "Impact", .size = 44, .color = 0xFFD040, .outlineWidth = 3, .outlineColor = 0x702000}},
        {"Seven 7️⃣ cherries 🍒 and a bell 🔔", {.size = 20, .color = 0xFFFFFF}},
        {"Lines are broken where the box ends and stay in its middle",
         {.font = "Eurostile", .size = 16, .color = 0xFFFFFF}},
        {"left\nand\nup", {.font = "SIGNPAINTER", .size = 24, .color = 0xFFFFFF, .align = Align::start}},
        {"made smaller until all of it fits into the box", {.size = 60, .color = 0xFFFFFF}},
    };
    // Two fields are changed after the loop, by index: 4 is the one with three short lines, 5 the
    // one that has to shrink. New styles put before them would shift these numbers.
    std::vector<Ref<TextField>> texts;
    for (auto& [text, style] : styles) {
        auto field = box(style.font.c_str())->add<TextField>(200, 110, text, style);
        field->setBorder(true);
        texts.push_back(field);
    }
    texts[4]->setAlign(Align::start, Align::start);
    texts[5]->setAutoFit(true);

    // The press is not followed by a release, so the middle button is still held when the picture
    // is taken. The 0.1 s bring the film to its third frame and let sparks appear.
    program.press(held->toGlobal({10, 10}));
    program.advance(0.1);
    look("display.png");

    EXPECT_EQ(at(*plain, 10, 10), red);
    EXPECT_EQ(at(*plain, 155, 5), red);
    EXPECT_EQ(at(*plain, 115, 45), yellow);
    EXPECT_EQ(at(*turned, 88, 10), red);
    EXPECT_EQ(at(*clipped, 90, 25), red);
    EXPECT_EQ(at(*clipped, 90, 75), green);
    EXPECT_EQ(at(*clipped, 45, 50), ground);
    EXPECT_EQ(at(*clipped, 90, 85), ground);
    EXPECT_EQ(at(*trimmed, 19, 31), 0);
    EXPECT_EQ(at(*trimmed, 21, 78), green);
    EXPECT_EQ(at(*trimmed, 71, 78), 0);
    EXPECT_EQ(at(*progress, 10, 30), 0);
    EXPECT_EQ(at(*progress, 20, 30), red);
    EXPECT_EQ(at(*progress, 82, 30), 0);
    EXPECT_NEAR(at(*faded, 10, 10) >> 16, (0xCC + 0xFF) / 2, 2); // half the board's red, half white
    EXPECT_NEAR(at(*faded, 10, 10) & 0xFF, 0xFF / 2, 2);
    EXPECT_EQ(at(*film, 50, 50), blue);
    EXPECT_EQ(at(*broken, 32, 2), 0xFFFFFF);
    // Shrunk enough to fit into the height of 110, but not much further than needed, which the
    // lower bound of 60 checks.
    EXPECT_LT(texts[5]->textBounds().height, 110);
    EXPECT_GT(texts[5]->textBounds().height, 60);
}

// The number is the longest word, so it sets the limit. It is measured alone at the size found and
// must fit into the width of 120, while the bound of 20 rules out a size that is needlessly small.
TEST(TextLayoutTest, cuts_no_word_in_two_to_make_it_fit) {
    const TextStyle letters{.size = 60};
    const auto size = fittingTextSize("won 1,600,000", letters, 120, 200, true);
    EXPECT_GT(size, 20);
    EXPECT_LE(TextLayout("1,600,000", {.size = size}).width(), 120);
}

TEST(ProgramTest, fits_the_layout_into_any_window) {
    Program program({.width = 2000, .height = 1200, .offscreen = true});
    program.setDesignSize(1920, 1200);
    // The height fits exactly, so the scale is 1 and the spare width of 80 is split into two bars
    // of 40.
    EXPECT_EQ(program.viewport(), (Rectangle{40, 0, 1920, 1200}));
    // Wider than the layout on purpose: what reaches past it must not be drawn over the bars. The
    // pixels on both sides of each edge are read, 39 and 40, then 1959 and 1960.
    auto quad = program.stage().add<Quad>(3000, 1200, red);
    auto picture = program.picture();
    auto pixel = [&](int x) { return picture.pixels[std::size_t(600) * 2000 + std::size_t(x)] & 0xFFFFFF; };
    EXPECT_EQ(pixel(39), 0);
    EXPECT_EQ(pixel(40), red);
    EXPECT_EQ(pixel(1959), red);
    EXPECT_EQ(pixel(1960), 0);
}

TEST(ProgramTest, a_window_that_is_too_large_for_the_screen_keeps_its_shape) {
    // Each call starts a program of its own, as the size is settled when it is made.
    const auto sizeOf = [](int width, int height) {
        Program program({.width = width, .height = height, .fitsScreen = true, .offscreen = true});
        return Point{double(program.windowWidth()), double(program.windowHeight())};
    };
    // Width and height shrink by one factor: 1012 / 1280 * 800 is 632.5, cut to 632. In the tall
    // case the height is the limit, and 720 / 1536 * 800 is 375. The last window fits already and
    // stays as it is.
    EXPECT_EQ(sizeOf(1280, 800), (Point{1012, 632})) << "SDL's screen without a screen has 1024 x 768";
    EXPECT_EQ(sizeOf(800, 1536), (Point{375, 720}));
    EXPECT_EQ(sizeOf(640, 400), (Point{640, 400}));
}

TEST(ProgramTest, speaks_like_a_phone) {
    Program program({.offscreen = true, .arguments = {"zumo://room/101"}});
    struct Game final : Object {
        std::vector<std::string> heard;
        void onInvoke(InvokeEvent& event) { heard.push_back(event.arguments.front()); }
        // Serves key presses and typed text alike: the back key is told by its code, anything else
        // by its text.
        void onKey(KeyEvent& event) { heard.push_back(event.code == KeyEvent::BACK ? "back" : event.text); }
        void onActivate() { heard.push_back("activate"); }
        void onDeactivate() { heard.push_back("deactivate"); }
    };
    auto game = make<Game>();
    // The program got its arguments before there was a listener, yet they must be heard, and ahead
    // of the first key.
    program.addListener(Program::INVOKE, game.get(), &Game::onInvoke);
    program.addListener(Program::KEY_DOWN, game.get(), &Game::onKey);
    program.addListener(Program::TEXT, game.get(), &Game::onKey);
    program.addListener(Program::ACTIVATE, game.get(), &Game::onActivate);
    program.addListener(Program::DEACTIVATE, game.get(), &Game::onDeactivate);
    program.key(KeyEvent::BACK);
    program.type("é");
    program.activate(true); // it is already
    program.activate(false);
    // In the background the frame clock stands still while the real clock runs on. So they end at
    // 1 and at 5 + 1 = 6.
    program.advance(5);
    program.activate(true);
    program.advance(1);
    EXPECT_EQ(game->heard, (std::vector<std::string>{"zumo://room/101", "back", "é", "deactivate", "activate"}));
    EXPECT_NEAR(program.loop().frameClock().now(), 1, 1e-6);
    EXPECT_NEAR(program.loop().realClock().now(), 6, 1e-6);
}

// Does the same to a button in the GPU tree and to a shape in a classic stage laid over it. The
// two lie apart, at y 0 to 50 and 200 to 250, so each point reaches one of them.
TEST(ProgramTest, forgets_what_is_held_when_it_goes_to_the_background) {
    Program program({.offscreen = true});
    auto button = program.stage().add<Button>(Texture::filled(0xFFFFFF, 100, 50));
    auto classic = make<vec::Stage>();
    auto other = classic->add<vec::Sprite>();
    other->add<vec::Shape>(Rectangle{0, 200, 100, 50});
    program.addOverlay(classic.get());
    int pressed = 0;
    button->addListener(Button::TRIGGERED, button.get(), [&](Event&) { ++pressed; });
    other->addListener(vec::MouseEvent::CLICK, other.get(), [&](Event&) { ++pressed; });
    for (Point at : {Point{50, 25}, {50, 225}}) {
        pressed = 0;
        program.press(at);
        // Going to the background drops the touch, so the release after the return must not count
        // as a click.
        program.activate(false);
        program.activate(true);
        program.release(at);
        EXPECT_EQ(pressed, 0);
        program.advance(1);
        // A fresh click has to work again, which shows that the lost touch left nothing stuck.
        program.click(at);
        EXPECT_EQ(pressed, 1);
    }
    // The stage was declared after the program and so is let go before it. It is taken out while
    // both still exist.
    program.removeOverlay(classic.get());
}
