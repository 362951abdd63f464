/*
 * Paints a machine's pictures and leaves them in the product: symbols, payline chips, reel tiles,
 * the room's background, the lobby cards and the loading screen. makeMachine runs it all. It
 * paints the scene once and frames the reels on a copy, the stage; tiles and background are cut
 * from the stage, while the posters use the plain scene. The poster helper serves the cards
 * directly and the loading screen through vision. Between sheets and posters the machine goes to
 * further makers, of which makeBonusArt also takes both scene and stage.
 */
#include "content/packer/Art.h"
#include "content/packer/FrameArt.h"
#include "content/packer/Scenery.h"
#include "content/packer/Settings.h"
#include "content/packer/SymbolArt.h"
#include "content/packer/paint/Widgets.h"

namespace zumo::packer {

using namespace paint;

namespace {
// Of a stage 1280 by 800, the top piece takes the first 145 units, the two sides share the next
// 495, and the bottom gets the last 160.
constexpr double skyEnd = 145, sidesEnd = 640; ///< where the scenery is cut into the pieces that the client wants

Picture marker(int number, const Colour& colour, double s) {
    return drawn(26, 23, s, [&](Pen& pen) {
        auto chip = drawn(26, 23, s, [&](Pen& p) { roundRect(p, 1.5, 1, 23, 20, 6), p.fill(white); });
        pen.draw(emboss(chip, candy(colour), 3), 0, 0);
        pen.drawCentred(label(fmt::format("{}", number), 14.5, s), 13, 11);
    });
}

/// Cuts a name where its lines come out most alike. A single word has an empty second line.
std::array<std::string, 2> inTwoLines(const std::string& name) {
    // The second line starts as a blank. A cut wins if its longer line is strictly shorter than
    // the best so far, so the first of equal cuts stays: "Wild West Gold" gives 9 at both blanks
    // and becomes "Wild" over "West Gold".
    std::array<std::string, 2> best{name, " "};
    std::size_t longest = name.size();
    for (auto blank = name.find(' '); blank != std::string::npos; blank = name.find(' ', blank + 1)) {
        const auto length = std::max(blank, name.size() - blank - 1);
        if (length < longest) longest = length, best = {name.substr(0, blank), name.substr(blank + 1)};
    }
    return best;
}

/// The machine's face for the lobby and the loading screen: its world, its best symbols, its name.
Picture poster(const Machine& machine, const Picture& scene, const Frame& frame, double w, double h, double s,
               bool card) {
    return drawn(w, h, s, [&](Pen& pen) {
        const double margin = card ? 5 : 14, radius = card ? 26 : 34, border = card ? 8 : 11;
        // The card's full shape, with three units more left free at the foot. The clip and the
        // ring below allow for the same three, which keeps the border equally wide on all sides.
        auto whole = drawn(w, h, s, [&](Pen& p) {
            roundRect(p, margin, margin, w - 2 * margin, h - 2 * margin - 3, radius), p.fill(white);
        });
        pen.draw(glow(whole, Colour(0, 0, 0, 0.7), margin * 0.7), 0, 2);
        cairo_save(pen);
        // The clip lies three units inside the card's outline. The ring painted later is 8 or 11
        // wide, so the cut edge of the scene ends up beneath the metal.
        roundRect(pen, margin + 3, margin + 3, w - 2 * margin - 6, h - 2 * margin - 9, radius - 3);
        cairo_clip(pen);
        {
            // The larger ratio lets the scene cover the card both ways, with 8 percent to spare. A
            // card of 301 by 346 has ratios 0.235 and 0.4325, so the scale is 0.467 and the scene
            // measures about 598 by 374.
            const double grow = std::max(w / 1280, h / 800) * 1.08;
            cairo_save(pen);
            cairo_translate(pen, w / 2, h / 2);
            cairo_scale(pen, grow, grow);
            pen.drawCentred(scene, 0, 0);
            cairo_restore(pen);
        }
        // The offsets put the middle of the rays at half the width and 40 percent of the height,
        // behind the symbols.
        pen.draw(burst(w * 1.25, s, frame.glass.lighter(0.55), 16), -w * 0.125, h * 0.4 - w * 0.625, 0.75,
                 CAIRO_OPERATOR_SCREEN);
        // The lower half darkens towards the foot to give the name its ground. This comes before
        // the symbols, which therefore keep their full brightness.
        pen.cover(linear(0, h * 0.5, 0, h,
                         {{0, frame.glass.darker(0.8).alpha(0)},
                          {0.6, frame.glass.darker(0.75).alpha(0.75)},
                          {1, frame.glass.darker(0.85).alpha(0.95)}}));

        // The best payer in front, the next two behind its shoulders.
        std::vector<const Symbol*> best;
        for (auto& symbol : machine.symbols)
            if (symbol.type == Symbol::Type::normal) best.push_back(&symbol);
        // Sorted by the pay for five of a kind; equal payers keep the theme's order. The loop
        // below reads the first three, so a machine needs at least three normal symbols.
        std::stable_sort(best.begin(), best.end(), [](auto a, auto b) { return a->pays[5] > b->pays[5]; });
        const double size = std::min(w, h) * (card ? 0.6 : 0.62);
        // Counts down so that the best payer is painted last and overlaps the others. The second
        // stands to the left and the third to the right, at 76 percent of its size, each leaning
        // outwards by 0.2 radians.
        for (int i : {2, 1, 0}) {
            const double turn = i == 0   ? 0
                                : i == 1 ? -0.2
                                         : 0.2,
                         x = w / 2 + (i == 0   ? 0
                                      : i == 1 ? -1
                                               : 1) *
                                         size * 0.46,
                         y = h * (card ? 0.36 : 0.41) + (i ? size * 0.03 : 0);
            const auto picture = paintSymbol(*best[static_cast<std::size_t>(i)], size * (i ? 0.76 : 1), s);
            cairo_save(pen);
            cairo_translate(pen, x, y);
            cairo_rotate(pen, turn);
            pen.drawCentred(picture, 0, 0);
            cairo_restore(pen);
        }
        // Ends the clip as well. Were it still in force, it would shave three units off the
        // outside of the ring.
        cairo_restore(pen);
        auto ring = whole.clone();
        {
            Pen hole(ring);
            // CLEAR erases instead of painting, which turns the full shape into a ring. The hole's
            // corner radius is smaller by the border, so inner and outer curves share a centre.
            cairo_set_operator(hole, CAIRO_OPERATOR_CLEAR);
            roundRect(hole, margin + border, margin + border, w - 2 * (margin + border), h - 2 * (margin + border) - 3,
                      radius - border);
            cairo_fill(hole);
        }
        pen.draw(emboss(ring, *frame.metal, border * 0.45), 0, 0);

        const auto lines = inTwoLines(machine.name);
        const double line = w * (card ? 0.16 : 0.135);
        const Sign style{.face = frame.letters,
                         .bevel = line * 0.075,
                         .outline = frame.glass.darker(0.85),
                         .outlineWidth = line * 0.085,
                         .halo = Colour(0, 0, 0, 0.8),
                         .haloRadius = line * 0.1,
                         .drop = line * 0.05};
        const auto first = lettering(lines[0], frame.face.sized(line), s, line * 0.4, w * 0.8);
        const auto second = lettering(lines[1], frame.face.sized(line), s, line * 0.4, w * 0.8);
        const double foot = card ? h * 0.16 : h * 0.03; // the lobby hangs its padlocks there
        // Both rows are measured up from the foot and stand 0.96 of the letter size apart. On the
        // card of 301 by 346 the letters are 48 and the foot 55, which puts the rows near 205 and
        // 251. A name of one word stands in the upper row, as its second line is blank.
        pen.drawCentred(sign(first, style), w / 2, h - foot - line * 1.78);
        pen.drawCentred(sign(second, style), w / 2, h - foot - line * 0.82);
        if (!card) return;
        // More symbols below, with a star where the padlock of a locked machine hangs.
        const double low = h * 0.905;
        // Starts with the second best, since the best is already large in front. The index stops
        // at the last symbol: with three normal ones the four places get 1, 2, 2 and 2. The gap in
        // the middle is left for the star.
        for (std::size_t i = 0; i < 4; ++i)
            pen.drawCentred(paintSymbol(*best[std::min(i + 1, best.size() - 1)], w * 0.13, s),
                            w * std::array{0.175, 0.325, 0.675, 0.825}[i], low);
        const auto jewel = drawn(w * 0.12, w * 0.12, s,
                                 [&](Pen& p) { star(p, w * 0.06, w * 0.06, w * 0.05, w * 0.023), p.fill(white); });
        pen.drawCentred(emboss(jewel, *frame.metal, w * 0.012), w / 2, low);
    });
}

/// The loading screen is black: the machine's world shines out of it, with the poster before it.
Picture vision(const Machine& machine, const Picture& scene, const Frame& frame, double s) {
    constexpr double w = 1280, h = 500;
    return drawn(w, h, s, [&](Pen& pen) {
        // Shows the units from 150 to 650 of the scene's 800, that is, its middle.
        pen.draw(scene, 0, -150);
        // Black without opacity, so the gradients fade from black to clear without tinting the
        // scene.
        const Colour night(0, 0, 0, 0);
        pen.cover(linear(0, 0, 0, h, {{0, black}, {0.3, night}, {0.66, night}, {1, black}}));
        pen.cover(linear(0, 0, w, 0, {{0, black}, {0.26, night}, {0.74, night}, {1, black}}));
        pen.draw(burst(900, s, frame.glass.lighter(0.5), 18), w / 2 - 450, h / 2 - 450, 0.5, CAIRO_OPERATOR_SCREEN);
        // The rays were painted over the first two gradients and would brighten the rim, so top
        // and bottom are blackened once more before the poster goes on.
        pen.cover(linear(0, 0, 0, h, {{0, black}, {0.14, night}, {0.9, night}, {1, black}}));
        pen.drawCentred(poster(machine, scene, frame, 470, 440, s, false), w / 2, h / 2);
    });
}

} // namespace

void leaveBackground(Sheet& sheet, const std::string& name, const Picture& stage) {
    sheet.animation(name + "_top", {stage.cut(0, 0, 1280, skyEnd)});
    // The sides are stored a quarter turn to the left, so 640 by 495 becomes 495 by 640. Whoever
    // shows them has to turn them back.
    sheet.animation(name + "_right", {stage.cut(640, skyEnd, 640, sidesEnd - skyEnd).turnedLeft()});
    sheet.animation(name + "_bottom", {stage.cut(0, sidesEnd, 1280, 800 - sidesEnd)});
    sheet.animation(name + "_left", {stage.cut(0, skyEnd, 640, sidesEnd - skyEnd).turnedLeft()});
}

void makeMachine(Product& product, const Machine& machine, const fs::path& content) {
    const double s = product.scale();
    const auto folder = "rooms/" + machine.key;
    const Frame frame(*machine.theme);
    const auto scene = paintScene(machine.theme->one("scene"), s);

    // The frame goes on a copy because the posters and makeBonusArt still need the scene without
    // it.
    auto stage = scene.clone();
    {
        Pen pen(stage);
        frameReels(pen, scene, frame, machine, s);
    }

    const ReelArea reels(machine.rows);
    const double cell = reels.cell;
    Sheet symbols(machine.id + "_symbols", Priority::onDemand);
    for (auto& symbol : machine.symbols) symbols.animation("symbol_" + symbol.name, {paintSymbol(symbol, cell, s)});
    const Colour colours[] = {Colour(0xFF3B5C), Colour(0x35B0FF), Colour(0xF0B81E), Colour(0x48C05B), Colour(0xF060C8),
                              Colour(0xF08028), Colour(0x8A6BFF), Colour(0x1EC6A5), Colour(0x8890B8), Colour(0xA6C01A)};
    for (int n = 1; n <= static_cast<int>(paylines().size()); ++n) {
        // The colours repeat after ten: chip 11 looks like chip 1 but for its number.
        const auto chip = marker(n, colours[static_cast<std::size_t>(n - 1) % std::size(colours)], s);
        symbols.texture(fmt::format("pip_{}", n), chip);
        symbols.texture(fmt::format("terminator_{}", n), chip);
    }
    symbols.texture("fx_beams", burst(cell * 1.15, s, frame.glass.lighter(0.6), 14));
    symbols.texture("fx_glint", drawn(44, 44, s, [](Pen& pen) {
                        pen.cover(radial(22, 22, 15, {{0, Colour(1, 1, 1, 0.8)}, {1, Colour(1, 1, 1, 0)}}));
                        glint(pen, 22, 22, 21, 0.08), pen.fill(white);
                    }));
    // The cells' own pictures are pieces of the stage, reel by reel: drawn over a symbol they hide it, and nobody sees
    // where they lie.
    std::vector<Picture> tiles;
    // Runs down one reel before the next, so a cell's picture has the index reel * rows + row:
    // with three rows, row 1 of reel 2 is tile 7. The stage must have its frame by now, or the
    // tiles would not match what surrounds them.
    for (int reel = 0; reel < reelCount; ++reel)
        for (int row = 0; row < machine.rows; ++row)
            tiles.push_back(stage.cut(reels.reelX(reel), reelsY + row * cell, cell, cell));
    symbols.animation("machine_bg_tile", tiles);
    // Ten units longer at either end than the piece cut from it. The bevel of the ends falls away
    // with them, and the strip shines along its sides alone.
    auto bar = drawn(gap + 10, reelsHeight + 20, s,
                     [&](Pen& p) { cairo_rectangle(p, 5, 0, gap, reelsHeight + 20), p.fill(white); });
    symbols.animation("machine_border", {emboss(bar, *frame.metal, 4).cut(5, 10, gap, reelsHeight)});
    symbols.leaveIn(product, folder);

    Sheet background(machine.id + "_background", Priority::onDemand);
    leaveBackground(background, "room_bg", stage);
    background.leaveIn(product, folder);
    makeBonusArt(product, machine, content, scene, stage);
    makeCascades(product, machine);
    makeLargeSymbols(product, machine);
    makeShields(product, machine);
    makeTapped(product, machine);
    makeHorses(product, machine);
    makeSpotlight(product, machine);
    makeRounds(product, machine);
    makeClams(product, machine);

    const auto card = [&](const std::string& what, double w, double h) {
        const auto add = [&](const std::string& name, const Picture& picture) {
            product.asset(machine.id + "_" + name, folder + "/" + name + ".webp", "image", Priority::onDemand,
                          picture.webp());
        };
        auto picture = poster(machine, scene, frame, w, h, s, true);
        // The plain card is handed over first, because the banner is then painted into the same
        // picture. A machine without a high table stops after this one.
        add(what, picture);
        if (!machine.highRollerLevel) return;
        Pen(picture).drawCentred(banner("HIGH ROLLER", w * 0.94, w * 0.17, s), w / 2, h * 0.1);
        add(what + "_high", picture);
    };
    card("lobby", 301, 346);
    card("icon", 224, 258);
    product.asset(machine.id + "_loader", folder + "/loader.jpg", "image", Priority::onDemand,
                  vision(machine, scene, frame, s).jpeg());
}

} // namespace zumo::packer
