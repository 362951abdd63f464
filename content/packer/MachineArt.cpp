#include "content/packer/Art.h"
#include "content/packer/Settings.h"
#include "content/packer/paint/Widgets.h"

namespace zumo::packer {

using namespace paint;

namespace {
constexpr double reelsX = 213, reelsY = 144, cell = 164, gap = 9, reelsWidth = 5 * cell + 4 * gap,
                 reelsHeight = 3 * cell;
constexpr double skyEnd = 145; ///< the scenery is cut here: above, the top piece; below, the sides

Picture symbolPicture(const Symbol& symbol, double size, double scale) {
    const auto& look = *symbol.look;
    const auto& words = look.words();
    const auto kind = look.choice(words.empty() ? "" : words[0], {"emoji", "letters", "gem"});
    if (words.size() < 2) look.fail("\"look\" wants a kind and what to draw");
    Picture figure;
    if (kind == 0) figure = rounded(emoji(words[1], size * 0.84, scale), size * 0.15, 0.5);
    if (kind == 1) {
        const auto letters = lettering(words[1], fonts::heavy.sized(size * (words[1].size() > 1 ? 0.4 : 0.85)), scale,
                                       size * 0.07, size * 0.86);
        figure = sign(letters, {});
    }
    if (kind == 2) figure = gem("round", Colour(0xE0115F), size * 0.8, scale);
    return drawn(size, size, scale, [&](Pen& pen) {
        const auto whole = drawn(size, size, scale, [&](Pen& p) { p.drawCentred(figure, size / 2, size / 2); });
        pen.draw(glow(whole, Colour(0, 0, 0, 0.6), size * 0.03), 0, size * 0.025);
        pen.draw(whole, 0, 0);
    });
}

Picture scenery(double scale) {
    return drawn(1280, 800, scale, [&](Pen& pen) {
        pen.cover(linear(0, 0, 0, 800, {{0, Colour(0x1B0B45)}, {0.6, Colour(0x7A2A8C)}, {1, Colour(0x2A0B3C)}}));
        plate(pen, reelsX - 18, reelsY - 16, reelsWidth + 36, reelsHeight + 32,
              {Colour(0x2A0E4A), Colour(0x12041F), 20, 12}, scale);
    });
}
} // namespace

void makeMachine(Product& product, const Machine& machine) {
    const double scale = product.scale();
    const auto folder = "rooms/" + machine.key;
    Sheet symbols(machine.id + "_symbols", Priority::onDemand);
    for (auto& symbol : machine.symbols)
        symbols.animation("symbol_" + symbol.name, {symbolPicture(symbol, cell, scale)});
    for (std::size_t n = 1; n <= paylines().size(); ++n) {
        const auto marker = drawn(26, 22, scale, [&](Pen& pen) {
            roundRect(pen, 1, 1, 24, 20, 6);
            pen.fill(Colour(0x2A0E4A));
            pen.drawCentred(label(fmt::format("{}", n), 14, scale), 13, 11);
        });
        symbols.texture(fmt::format("pip_{}", n), marker);
        symbols.texture(fmt::format("terminator_{}", n), marker);
    }
    symbols.animation("machine_bg_tile",
                      {drawn(cell, cell, scale, [&](Pen& pen) { pen.cover(Colour(1, 1, 1, 0.06)); })});
    symbols.animation("machine_border",
                      {drawn(gap, reelsHeight, scale, [&](Pen& pen) { pen.cover(Colour(0xB5650A)); })});
    symbols.leaveIn(product, folder);

    // The client builds the scenery of four pieces: the sides lie on their side, each half a screen wide.
    const auto scene = scenery(scale);
    Sheet background(machine.id + "_background", Priority::onDemand);
    background.animation("room_bg_top", {scene.cut(0, 0, 1280, skyEnd)});
    background.animation("room_bg_right", {scene.cut(640, skyEnd, 640, 495).turnedLeft()});
    background.animation("room_bg_bottom", {scene.cut(0, skyEnd + 495, 1280, 160)});
    background.animation("room_bg_left", {scene.cut(0, skyEnd, 640, 495).turnedLeft()});
    background.leaveIn(product, folder);

    const auto picture = [&](const char* what, double w, double h) {
        const auto face = drawn(w, h, scale, [&](Pen& pen) {
            pen.cover(linear(0, 0, 0, h, {{0, Colour(0x7A2A8C)}, {1, Colour(0x1B0B45)}}));
            pen.drawCentred(symbolPicture(machine.symbols[2], w * 0.7, scale), w / 2, h * 0.45);
            pen.drawCentred(label(machine.name, w * 0.12, scale, w - 20), w / 2, h * 0.88);
        });
        product.asset(machine.id + "_" + what, folder + "/" + what + ".png", "image", Priority::onDemand, face.png());
    };
    picture("lobby", 301, 340);
    picture("loader", 560, 420);
    picture("icon", 160, 160);
    product.asset(
        machine.id + "_paytable", folder + "/paytable.svg", "swf", Priority::onDemand,
        bytesOf(
            R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 1280 800"><g data-name="scroll_mc"></g></svg>)"));
}

} // namespace zumo::packer
