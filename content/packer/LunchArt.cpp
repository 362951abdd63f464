/*
 * Makes the pictures and notes for two bonus games: a lunch box of three by three cells, and
 * respins with a multiplier. For the box, the scene, frame, fields and title are painted into one
 * JPEG, while the cells' tile and the start button go on a sheet. Notes then tell the client where
 * numbers, lines and the button belong on that picture. Painting and notes share the measures
 * below, in units of a 1280 x 800 scene, so a change to one side has to be matched on the other.
 */
#include "content/packer/Art.h"
#include "content/packer/Scenery.h"
#include "content/packer/ServerMachine.h"
#include "content/packer/Settings.h"
#include "content/packer/paint/Widgets.h"

namespace zumo::packer {

using namespace paint;

namespace {
// The client's measures of its nine cells, and where the first of them lies.
constexpr double cell = 117, columnPitch = 117 + 27.6, rowPitch = 130, boxX = 438, boxY = 196;
// Two steps and a last cell: 2 * 144.6 + 117 = 406.2 wide and 2 * 130 + 117 = 377 high.
constexpr double boxWidth = 2 * columnPitch + cell, boxHeight = 2 * rowPitch + cell;

const Colour lacquer(0x2A0C10), red(0xC8281E);

/// A compartment, deep and dark, with a red glaze.
Picture compartment(double s) {
    return drawn(cell, cell, s, [&](Pen& pen) {
        roundRect(pen, 0, 0, cell, cell, 14), cairo_clip(pen);
        pen.cover(radial(cell * 0.5, cell * 0.62, cell * 0.8,
                         {{0, Colour(0xFFF2DC)}, {0.55, Colour(0xF8D8B0)}, {1, Colour(0xC88A60)}}));
        // Six strokes, from 18 down to 3 wide, lie on top of each other, and the clip hides their
        // outer halves. The outermost 1.5 units get all six, about 57% lacquer (1 - 0.87^6), and
        // the shade thins out towards the middle.
        for (double deep = 9; deep > 0; deep -= 1.5) {
            roundRect(pen, 0, 0, cell, cell, 14);
            pen.stroke(lacquer.alpha(0.13), deep * 2);
        }
        pen.cover(linear(0, 0, 0, 26, {{0, Colour(0.15, 0.02, 0.02, 0.5)}, {1, Colour(0, 0, 0, 0)}}));
    });
}

void box(Pen& pen, double s) {
    // Gives the path of the box, grown by `more` on each side. The corner radius grows as well,
    // which keeps the rims parallel around the corners.
    const auto outline = [](double more) {
        return [more](cairo_t* p) {
            roundRect(p, boxX - 34 - more, boxY - 34 - more, boxWidth + 68 + 2 * more, boxHeight + 68 + 2 * more,
                      34 + more);
        };
    };
    // The layers go from back to front and from large to small: shadow, lacquer, gold line, red
    // inside, and a light surround for each cell. Each leaves a rim of the one before in sight.
    const auto shape = drawn(1280, 800, s, [&](Pen& p) { outline(14)(p), p.fill(white); });
    pen.draw(glow(shape, Colour(0, 0, 0, 0.75), 16, 1.3), 0, 14);
    pen.draw(emboss(shape, candy(lacquer), 12), 0, 0);
    outline(3)(pen), pen.stroke(linear(0, boxY - 40, 0, boxY + boxHeight + 40,
                                       {{0, Colour(0xFFE9A8)}, {0.5, Colour(0xC8902E)}, {1, Colour(0xFFE08A)}}),
                                4);
    outline(0)(pen);
    pen.fill(
        linear(0, boxY - 30, 0, boxY + boxHeight + 30, {{0, red.darker(0.15)}, {0.5, red}, {1, red.darker(0.35)}}));
    for (int column = 0; column < 3; ++column)
        for (int row = 0; row < 3; ++row) {
            roundRect(pen, boxX + column * columnPitch - 4, boxY + row * rowPitch - 4, cell + 8, cell + 8, 17);
            pen.fill(Colour(0xFFD88A, 0.85));
        }
}

void field(Pen& pen, std::string_view caption, double x, double y, double width, double s) {
    plate(pen, x, y, width, 128, {.top = Colour(0x8A1C18), .bottom = Colour(0x32080C), .radius = 24, .rim = 5}, s);
    pen.drawCentred(tinted(lettering(caption, fonts::narrow.sized(28), s, 4), Colour(0xFFD84A)), x + width / 2, y + 28);
}

// Takes scene units and hands out pixels, the size of the font included.
Value textBox(double x, double y, double width, double height, double size, std::string_view text, double s) {
    return Value::record({{"x", x * s},
                          {"y", y * s},
                          {"width", width * s},
                          {"height", height * s},
                          {"font_size", size * s},
                          {"font_family", "FuturaCondensedExtraBold"},
                          {"text", text},
                          {"visible", true}});
}

/// Lines run through the middles of their cells, and a little beyond.
Value line(std::size_t number) {
    const auto& cells = boxLines()[number];
    // Cells are numbered down the columns: cell 5 is in column 1, row 2, with its middle at 438 +
    // 144.6 + 58.5 = 641.1 and 196 + 260 + 58.5 = 514.5.
    const auto middle = [](int at) {
        return std::pair(boxX + at / 3 * columnPitch + cell / 2, boxY + at % 3 * rowPitch + cell / 2);
    };
    const auto [x0, y0] = middle(cells.front());
    const auto [x1, y1] = middle(cells.back());
    const double beyond = 0.36;
    auto points = Value::list();
    const auto point = [&](double x, double y) { points.push(Value::record({{"x", x}, {"y", y}})); };
    // Each end lies 36% of the way between the outer cells further out. Through cells 1, 4 and 7
    // the middles span 496.5 to 785.7, so the line runs from about 392 to 890 and shows on both
    // sides of the box. This needs the cells listed in order along the line.
    point(x0 - (x1 - x0) * beyond, y0 - (y1 - y0) * beyond);
    for (int at : cells) point(middle(at).first, middle(at).second);
    point(x1 + (x1 - x0) * beyond, y1 + (y1 - y0) * beyond);
    return Value::record({{"payline_number", fmt::format("{}", number + 1)},
                          {"orientation", "L"},
                          {"payline_color", lineColour(number)},
                          {"reelwise_coordinates", points}});
}
} // namespace

// The bonus must have a place, as its scene is the ground for all the rest.
void makeLunchBox(Product& product, const Machine& machine, const Bonus& bonus) {
    const double s = product.scale();
    const auto folder = "rooms/" + machine.key;
    auto table = paintScene(*bonus.place, s);
    {
        // The block ends the pen's life before the table is turned into a JPEG.
        Pen pen(table);
        box(pen, s);
        // The text boxes in the notes below lie 20 inside these fields at the left and right, and
        // 40 below their top, clear of the caption. A field that moves must take its text box
        // along.
        field(pen, "SPINS LEFT", 62, 216, 260, s);
        field(pen, "THIS SPIN", 958, 216, 260, s);
        field(pen, "WON SO FAR", 958, 396, 260, s);
        pen.drawCentred(banner(bonus.name, 560, 96, s, red), 640, 74);
    }
    const auto place = fmt::format("{}_place_{}", machine.id, bonus.id);
    product.asset(place, folder + "/lunch_box.jpg", "image", Priority::onDemand, table.jpeg());

    Sheet sheet(machine.id + "_lunch_box", Priority::onDemand);
    sheet.animation("bns_machine_bg_tile", {compartment(s)});
    sheet.animation("lunch_start", button(300, 96, s, Colour(0x2FB344), label("START", 48, s), 30), true);
    sheet.leaveIn(product, folder);
    product.notes.edit("params").set("bns_machine_bg_tile", "bns_machine_bg_tile");

    auto lines = Value::record(), cells = Value::record();
    for (std::size_t n = 0; n < boxLines().size(); ++n) {
        const auto number = fmt::format("{}", n + 1);
        lines.set(number, line(n));
        auto& places = cells.set(number, Value::list());
        // One record for each cell, from column to row: cell 5 becomes {"1": 2}. The keys of the
        // lines count from 1, as in line().
        for (int at : boxLines()[n]) places.push(Value::record({{fmt::format("{}", at / 3), at % 3}}));
    }
    // The start button, 300 wide, stands at 490, which puts its middle at 640, half the width of
    // the scene.
    product.notes.edit("bonuses").set(
        bonus.id,
        Value::record(
            {{"bg_asset_id", place},
             {"MachineConfig", Value::record({{"xPos", boxX * s}, {"yPos", boxY * s}})},
             {"paylines", lines},
             {"stopPositions", Value::list(std::vector<Value>(9, 0))},
             {"TextBox",
              Value::record({{"SpinsCount", textBox(82, 256, 220, 76, 68, "0", s)},
                             {"BonusWin", textBox(978, 256, 220, 76, 54, "0", s)},
                             {"TotalBonusWin", textBox(978, 436, 220, 76, 54, "0", s)},
                             {"MessageBar", textBox(62, 396, 260, 128, 32, "Three of a kind in a row wins.", s)}})},
             {"Buttons",
              Value::record(
                  {{"startBtn", Value::record({{"anim_id", "lunch_start"}, {"x", 490 * s}, {"y", 672 * s}})}})},
             {"intro_formatter", ".bsd.Bonus3x3IntroPopupFormater"},
             {"summary_formatter", ".bsd.Bonus3x3SummaryPopupFormater"}}));
    product.notes.edit("bonus_data")
        .set(bonus.id, Value::record({{"gameConfigData", Value::record({{"paylines", cells}})}}));
}

// The multiplier comes from the same settings as the game's rules, so the picture agrees with
// them. The key "image3x" stays the same for other multipliers too.
void makeRespins(Product& product, const Machine& machine, const Bonus& bonus) {
    const double s = product.scale();
    Sheet sheet(machine.id + "_respins", Priority::onDemand);
    const auto times = lettering(fmt::format("x{}", whole(bonus.server["multiplier"])), fonts::heavy.sized(92), s, 22);
    sheet.animation("respin_times",
                    {sign(times, {.bevel = 6, .outline = lacquer, .outlineWidth = 8, .haloRadius = 9, .drop = 5})});
    sheet.leaveIn(product, "rooms/" + machine.key);
    product.notes.edit("bonuses").set(
        bonus.id, Value::record({{"image3x", "respin_times"},
                                 {"intro_formatter", ".bsd.respin.BonusBSDReSpinIntroPopupFormater"},
                                 {"summary_formatter", ".bsd.respin.BonusBSDReSpinSummaryPopupFormater"}}));
}

} // namespace zumo::packer
