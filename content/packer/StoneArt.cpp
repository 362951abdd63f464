/*
 * Makes the pictures and the client's notes for a bonus game in which stones are turned over.
 * makeStones() first paints the scene with its two plates, then fills a sheet with faces, cover,
 * glow and panel, and last writes the levels and symbols. The parts are tied together by name: the
 * notes refer to the animations by the same name and suffix under which the sheet holds them. A
 * stone's place in the server's list also decides its frame and its id.
 */
#include "content/packer/Art.h"
#include "content/packer/FrameArt.h"
#include "content/packer/Scene.h"
#include "content/packer/paint/Widgets.h"

#include <numbers>

namespace zumo::packer {

using namespace paint;

namespace {
constexpr double size = 150; ///< of a stone, at its largest

/// No two edges of a stone are alike.
void boulder(cairo_t* pen, double radius) {
    // Steps of 6 degrees, the last of which meets the first. The noise is read along a circle, so
    // it has the same value at both ends and the edge closes without a jump. With no path begun
    // yet, the first cairo_line_to only sets the starting point.
    for (int i = 0; i <= 60; ++i) {
        const double a = i * std::numbers::pi / 30,
                     r = radius * (0.84 + 0.22 * noise(2 + std::cos(a), 2 + std::sin(a), 3, 7));
        cairo_line_to(pen, size / 2 + r * 1.06 * std::cos(a), size / 2 + r * std::sin(a));
    }
    cairo_close_path(pen);
}

Picture stone(const Material& rock, double s, const std::function<void(Pen&)>& inside) {
    // A radius of 66 around the centre at 75 leaves a margin in the picture for the uneven edge
    // and the shadow.
    const auto shape = drawn(size, size, s, [](Pen& p) { boulder(p, 66), p.fill(white); });
    auto body = emboss(shape, rock, 13);
    grain(body, 0.05);
    return drawn(size, size, s, [&](Pen& pen) {
        // The shadow goes first and 5 units lower, so that it shows below the body; what is inside
        // comes last, on top of the stone.
        pen.draw(glow(shape, Colour(0, 0, 0, 0.75), 4), 0, 5);
        pen.draw(body, 0, 0);
        inside(pen);
    });
}

// For the covered side.
const Material granite{
    .body = {{0, Colour(0xC8D0DC)}, {0.4, Colour(0x94A0B2)}, {1, Colour(0x5A6478)}},
    .mirror = {},
    .relief = 0.9,
    .shine = 0.25,
};
// For the turned side: a light cream, against which the dark brown glow around the figures stands
// out.
const Material slate{
    .body = {{0, Colour(0xFFF6E0)}, {0.5, Colour(0xF0DCB4)}, {1, Colour(0xC8A878)}},
    .mirror = {},
    .relief = 0.7,
    .shine = 0.3,
};

void sidePlate(Pen& pen, double x, std::string_view caption, const Frame& frame, double s) {
    // The caption is centred at half the width of 244. The plate ends at y 258, and the texts in
    // the notes of makeStones() fit below the caption: 28 + 12 gives their x of 40, and 244 - 24
    // their width of 220. Move them together.
    plate(pen, x, 118, 244, 140, {.top = frame.glass.darker(0.3), .bottom = frame.glass.darker(0.75), .radius = 22}, s);
    pen.drawCentred(tinted(lettering(caption, fonts::narrow.sized(30), s, 4), Colour(0xFFE27A)), x + 122, 146);
}
} // namespace

void makeStones(Product& product, const Machine& machine, const Bonus& bonus) {
    const double s = product.scale();
    const auto folder = "rooms/" + machine.key, name = fmt::format("{}_stones", machine.id);
    const Frame frame(*machine.theme);
    auto land = paintScene(*bonus.place, s);
    {
        Pen pen(land);
        sidePlate(pen, 28, "TIME LEFT", frame, s);
        sidePlate(pen, 1008, "WON SO FAR", frame, s);
    }
    product.asset(name, folder + "/stones.jpg", "image", Priority::onDemand, land.jpeg());

    Sheet sheet(name + "_turned", Priority::onDemand);
    // In the order of the server's stones, since symbol_frame below is an index into this list.
    std::vector<Picture> faces;
    const auto& pictures = bonus.server["stones"];
    for (auto& glyph : pictures.items())
        faces.push_back(stone(slate, s, [&](Pen& pen) {
            const auto figure = rounded(emoji(text(glyph), 84, s, 6), 8, 0.5);
            pen.drawCentred(glow(figure, Colour(0x4A2A10, 0.6), 3), size / 2, size / 2 + 2);
            pen.drawCentred(figure, size / 2, size / 2);
        }));
    sheet.animation(name + "_face", faces);
    sheet.animation(name + "_cover", {stone(granite, s, [&](Pen& pen) { // a flag is cut into it
                        const auto mark = drawn(size, size, s, [](Pen& p) {
                            // The pole reaches from x 56 to 62, and the cloth starts at 62, so the
                            // two join without a gap.
                            roundRect(p, 56, 46, 6, 62, 3), p.fill(white);
                            polygon(p, {{62, 48}, {100, 62}, {62, 77}}), p.fill(white);
                        });
                        // The light copy lies a little to the lower right and the dark one covers
                        // the rest of it, which leaves a bright rim like that of a carved edge.
                        pen.draw(tinted(mark, Colour(1, 1, 1, 0.5)), 1.5, 2);
                        pen.draw(tinted(mark, Colour(0x3A4458, 0.85)), 0, 0);
                    })});
    // Larger than a stone's picture of 150: the circle ends 26 units before the border, which
    // gives the glow room to fade.
    const auto halo = drawn(200, 200, s, [](Pen& p) { circle(p, 100, 100, 74), p.fill(white); });
    sheet.animation(name + "_glow", {glow(halo, Colour(0xFFE060), 9, 1.8)});
    sheet.animation(name + "_panel", {drawn(244, 110, s, [&](Pen& pen) {
                        plate(pen, 0, 0, 244, 110, {.top = Colour(0xE8392E), .bottom = Colour(0x8A1418), .radius = 20},
                              s);
                        pen.drawCentred(label("THE CLOCK STARTS", 23, s), 122, 38);
                        pen.drawCentred(label("WITH YOUR FIRST STONE", 19, s), 122, 72);
                    })});
    addStars(sheet, s);
    sheet.leaveIn(product, folder);

    // The client wants places as texts.
    const auto at = [s](std::initializer_list<double> numbers) {
        std::string list;
        // Numbers are scaled on the way: {5, 15} at a scale of 0.5 becomes "2.5,7.5".
        for (double number : numbers) list += fmt::format("{}{}", list.empty() ? "" : ",", number * s);
        return list;
    };
    auto levels = Value::record(), places = Value::record(), symbols = Value::record(), looks = Value::record();
    // The server's lists are read side by side: widest and seconds need an entry for each entry of
    // lines, and pays one for each stone.
    for (std::size_t i = 0; i < bonus.server["lines"].size(); ++i) {
        const double lines = number(bonus.server["lines"][i], 0), widest = number(bonus.server["widest"][i], 0),
                     cell = std::min(560 / lines, 158.0);
        auto offsets = Value::list();
        // Each line is shifted half a step less than the one before: three lines get 1, 0.5 and 0.
        for (double line = 0; line < lines; ++line) offsets.push(Value::record({{"offset", (lines - 1 - line) / 2}}));
        const auto level = fmt::format("{}", i + 1);
        levels.set(level, Value::record({{"cols", bonus.server["lines"][i]},
                                         {"rows", bonus.server["widest"][i]},
                                         {"time", bonus.server["seconds"][i]},
                                         {"map", offsets}}));
        // The first cell lies half the board's span from (640, 398). With four lines, a widest of
        // 5 and cells of 140, that is 640 - 2 * 140 = 360 and 398 - 1.5 * 140 = 188.
        places.set(level, Value::record({{"size", cell / 158},
                                         {"position_rect", at({640 - (widest - 1) / 2 * cell,
                                                               398 - (lines - 1) / 2 * cell, cell, cell})}}));
    }
    for (std::size_t i = 0; i < pictures.size(); ++i) {
        // Ids count from 1 but frames from 0, so the stone with id 1 shows frame 0.
        const auto id = fmt::format("{}", i + 1);
        symbols.set(id, Value::record({{"id", id}, {"reward_x", bonus.server["pays"][i]}}));
        looks.set(id, Value::record({{"tile_anim_id", name + "_face"},
                                     {"symbol_frame", i},
                                     {"cover_tile_asset", name + "_cover"},
                                     {"cover_tile_frame", 0}}));
    }
    // The size here is that of the text and hides the stone's size of 150.
    const auto lettered = [&](std::initializer_list<double> box, double size) {
        return Value::record({{"pos", at(box)}, {"size", size * s}});
    };
    // Both notes use the same keys for levels and symbols: this one holds times and pays, the next
    // one places and pictures.
    product.notes.edit("bonus_data").set(bonus.id, Value::record({{"levels", levels}, {"symbols", symbols}}));
    product.notes.edit("bonuses").set(
        bonus.id, Value::record({{"bg_asset_id", name},
                                 {"levels", places},
                                 {"symbols", looks},
                                 {"tile_glow_data", Value::record({{"asset", name + "_glow"}, {"pos", at({0, 0})}})},
                                 {"texts", Value::record({{"timer", lettered({40, 166, 220, 84}, 72)},
                                                          {"winnings", lettered({1020, 166, 220, 84}, 60)}})},
                                 {"gameEndTxt", lettered({640, 385, 800, 130}, 100)},
                                 {"left_timer_msg", name + "_panel"},
                                 {"star_scml_path", "rig_stars"},
                                 {"intro_formatter", ".tot.BonusGameTOTMatchIntroPopupFormater"},
                                 {"summary_formatter", ".tot.BonusGameTOTMatchSummaryPopupFormater"}}));
}

} // namespace zumo::packer
