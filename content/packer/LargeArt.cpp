/*
 * Paints the pictures of symbols that fill whole reels, and the wheel of multiplying wilds. For
 * each symbol with a large form, one picture is painted at its full width, as a train over all
 * reels or a flagpole on one, and the narrower forms are cut from it on the same sheet. Both kinds
 * start with the theme's scene as a backdrop and draw from back to front. Machines whose wilds
 * grow get a sheet with the wheel besides, and notes on where those wilds stand.
 */
#include "content/packer/Art.h"
#include "content/packer/FrameArt.h"
#include "content/packer/Scenery.h"
#include "content/packer/paint/Widgets.h"
#include "runtime/core/Json.h"

namespace zumo::packer {

using namespace paint;

namespace {
const ReelArea reels(3);
constexpr double height = reelsHeight, track = 322; ///< on which trains run

/// What a scene of 1280 x 800 shows of itself here.
void backdrop(Pen& pen, const Outline& scene, double width, double s) {
    // The larger ratio makes the scene cover the whole area, and what juts out is cut off evenly
    // on both sides. For 640 x 480 that is max(0.5, 0.6) = 0.6: the scene is 768 wide, and starts
    // 64 to the left of the edge.
    const double grow = std::max(width / 1280, height / 800);
    // Painted at the scale it ends up with, so that cairo_scale below brings it to the resolution
    // of the target.
    auto picture = paintScene(scene, s * grow);
    blur(picture, 1.2); // its grain would only make the file large
    cairo_save(pen);
    cairo_scale(pen, grow, grow);
    pen.draw(picture, (width / grow - 1280) / 2, (height / grow - 800) / 2);
    cairo_restore(pen);
}

/// A stone bridge with an arch below each reel.
void viaduct(Pen& pen, const Colour& stone, double width) {
    cairo_save(pen);
    // With the even-odd rule the arches, which lie inside the rectangle, become holes through
    // which the backdrop shows. cairo_restore puts the rule back for later fills.
    cairo_set_fill_rule(pen, CAIRO_FILL_RULE_EVEN_ODD);
    cairo_rectangle(pen, 0, track, width, height - track);
    // The radius leaves piers 30 wide between neighbouring arches.
    const double pitch = reels.cell + gap, radius = pitch / 2 - 15;
    for (double x = reels.cell / 2; x < width; x += pitch) {
        // Without a new sub-path, cairo_arc would draw a line from the last point to the start of
        // the arch.
        cairo_new_sub_path(pen);
        cairo_arc(pen, x, track + 34 + radius, radius, M_PI, 2 * M_PI);
        cairo_line_to(pen, x + radius, height), cairo_line_to(pen, x - radius, height);
        cairo_close_path(pen);
    }
    pen.fillKeep(linear(0, track, 0, height, {{0, stone.lighter(0.25)}, {0.25, stone}, {1, stone.darker(0.6)}}));
    pen.stroke(stone.darker(0.7), 2.5);
    cairo_restore(pen);
    cairo_rectangle(pen, 0, track - 3, width, 13);
    pen.fill(linear(0, track - 3, 0, track + 10, {{0, stone.lighter(0.65)}, {0.4, stone}, {1, stone.darker(0.6)}}));
}

/// `couples FIRST OTHERS STONE`: a car for each reel.
Picture train(const Outline& line, double s) {
    Arguments in(line);
    const auto first = in.word(), others = in.word();
    const auto stone = in.colour();
    in.end();
    const double width = reels.width, pitch = reels.cell + gap;
    return drawn(width, height, s, [&](Pen& pen) {
        backdrop(pen, line, width, s);
        viaduct(pen, stone, width);
        for (int reel = 0; reel < reelCount; ++reel) {
            // Cars touch each other, so that wherever the picture ends, a whole one does.
            auto car = emoji(reel ? others : first, pitch, s);
            // The first try only measures how wide the figure is at this size. If it is 120 wide
            // for a pitch of 150, the second is made at 150 * 150 / 120 = 187.5, and so comes out
            // about 150 wide.
            car = rounded(emoji(reel ? others : first, pitch * pitch / car.width(), s), 14, 0.5);
            // Half its height above the track, the car stands on it with its lower edge.
            const double x = reel * pitch + reels.cell / 2, y = track - car.height() / 2;
            pen.drawCentred(glow(car, Colour(0, 0, 0, 0.8), 4), x, y + 3);
            pen.drawCentred(car, x, y);
        }
        for (double y : {0.0, height - 9}) {
            cairo_rectangle(pen, 0, y, width, 9);
            pen.fill(linear(0, y, 0, y + 9, {{0, Colour(0xFFF6B0)}, {0.45, Colour(0xF0B030)}, {1, Colour(0x8A4A08)}}));
        }
    });
}

/// `grows FIGURE COLOUR WORD`: a flagpole as high as the reel, its word from top to bottom.
Picture pole(const Outline& line, double s) {
    Arguments in(line);
    const auto figure = in.word();
    const auto colour = in.colour();
    const auto word = in.word();
    in.end();
    const double width = reels.cell;
    return drawn(width, height, s, [&](Pen& pen) {
        backdrop(pen, line, width, s);
        const auto mast = drawn(width, height, s, [&](Pen& p) {
            // The mast is as long as the picture but begins 14 below its top, so its rounded foot
            // lies out of sight.
            roundRect(p, 14, 14, 13, height, 6), circle(p, 20.5, 17, 11), p.fill(white);
        });
        pen.draw(glow(mast, Colour(0, 0, 0, 0.7), 4), 3, 3);
        pen.draw(emboss(mast, gold, 5), 0, 0);
        // The flag waves: its edges swing together.
        const auto flag = drawn(width, height, s, [&](Pen& p) {
            cairo_move_to(p, 27, 36);
            // The lower edge has the points of this one, moved down by height - 68 and taken in
            // reverse. Change both together, or the flag's height varies along its length.
            cairo_curve_to(p, 60, 14, 110, 56, width - 6, 34);
            cairo_line_to(p, width - 6, height - 34);
            cairo_curve_to(p, 110, height - 12, 60, height - 54, 27, height - 32);
            cairo_close_path(p), p.fill(white);
        });
        pen.draw(glow(flag, Colour(0, 0, 0, 0.75), 4), 2, 4);
        pen.draw(emboss(flag, candy(colour), 7), 0, 0);
        const double middle = (27 + width - 6) / 2;
        const auto badge = rounded(emoji(figure, 104, s, 2), 10, 0.5);
        pen.drawCentred(glow(badge, Colour(0, 0, 0, 0.7), 3), middle, 104);
        pen.drawCentred(badge, middle, 100);
        // Letters share the space from 166, below the badge, to 48 above the lower end, so a
        // longer word gets smaller ones. Each byte counts as a letter, which is why the word must
        // be plain ASCII.
        const double pitch = (height - 214) / static_cast<double>(word.size());
        for (std::size_t i = 0; i < word.size(); ++i) {
            const auto letter = lettering(word.substr(i, 1), fonts::heavy.sized(pitch * 1.22), s, 12);
            pen.drawCentred(sign(letter, {.bevel = 4, .outline = colour.darker(0.8), .outlineWidth = 5}), middle,
                            166 + pitch * (static_cast<double>(i) + 0.5));
        }
    });
}

/// What the reel wheel runs through.
Picture multiplier(int times, const Frame& frame, double s) {
    const double size = reels.cell, c = size / 2;
    return drawn(size, size, s, [&](Pen& pen) {
        const auto wheel = drawn(size, size, s, [&](Pen& p) { circle(p, c, c, c - 8), p.fill(white); });
        pen.draw(glow(wheel, Colour(0, 0, 0, 0.75), 4), 0, 3);
        pen.draw(emboss(wheel, gold, 6), 0, 0);
        const Colour colours[] = {Colour(0xE8304A), Colour(0xFF9A1E)};
        // Twelve sectors of 30 degrees; an even number keeps the two colours alternating where the
        // last meets the first.
        for (int i = 0; i < 12; ++i) {
            cairo_move_to(pen, c, c);
            cairo_arc(pen, c, c, c - 20, i * M_PI / 6, (i + 1) * M_PI / 6);
            cairo_close_path(pen);
            pen.fill(radial(c, c, c, {{0, colours[i % 2].lighter(0.6)}, {1, colours[i % 2].darker(0.15)}}));
        }
        pen.drawCentred(sign(lettering(fmt::format("{}x", times), fonts::heavy.sized(92), s, 14),
                             {.bevel = 5, .outline = frame.glass.darker(0.85), .outlineWidth = 7}),
                        c, c - 8);
        pen.drawCentred(sign(lettering("WILD", fonts::heavy.sized(32), s, 8),
                             {.face = silver, .bevel = 2, .outline = frame.glass.darker(0.85), .outlineWidth = 4}),
                        c, c + 46);
    });
}

/// Where wilds grow, and what the wheel can stop on.
void leaveWilds(Product& product, const Machine& machine) {
    const auto* wild = machine.symbol(Symbol::Type::wild);
    if (machine.rules["name"].asText() != "growing-wilds" || !wild) return;
    auto grows = Value::list();
    // The rules count reels from 1, the notes from 0.
    for (auto& reel : machine.rules["reels"].items()) grows.push(whole(reel) - 1);
    product.notes.edit("params").set(
        "column_wild_symbols",
        toJson(Value::record(
            {{"symbols",
              Value::list({Value::record({{"id", wild->id}, {"reels", grows}, {"pos", Value::list({0, 1, 2})}})})}})));
    const Frame frame(*machine.theme);
    std::vector<Picture> wheel;
    // Frame 0 shows 2x and frame 3 shows 5x, so a frame's index is its multiplier less 2.
    for (int times = 2; times <= 5; ++times) wheel.push_back(multiplier(times, frame, product.scale()));
    Sheet sheet(machine.id + "_wheel", Priority::onDemand);
    sheet.animation("RG_sym_reelWheelWild", wheel);
    product.notes.edit("params").set("RG_sym_reelWheelWild", "RG_sym_reelWheelWild");
    sheet.leaveIn(product, "rooms/" + machine.key);
}
} // namespace

void makeLargeSymbols(Product& product, const Machine& machine) {
    const double s = product.scale();
    for (auto& symbol : machine.symbols) {
        if (!symbol.large) continue;
        // A sheet for each: a rig finds all of its pictures in one.
        Sheet sheet(fmt::format("{}_large_{}", machine.id, symbol.name), Priority::onDemand);
        const auto glints = drawn(44, 44, s, [](Pen& pen) {
            pen.cover(radial(22, 22, 16, {{0, Colour(1, 1, 0.9, 0.8)}, {1, Colour(1, 1, 0.9, 0)}}));
            glint(pen, 22, 22, 21, 0.08), pen.fill(white);
        });
        const auto stem = "symbol_" + symbol.name + "_";
        const auto parts = symbol.largeParts();
        // largeParts() puts the widest form last, and that is the one painted. This name hides the
        // function whole() within the loop.
        const auto whole = stem + parts.back().name;
        sheet.texture(whole + "0001",
                      symbol.large->word() == "grows" ? pole(*symbol.large, s) : train(*symbol.large, s));
        for (auto& [name, count] : parts) {
            // A part spans its cells and the gaps between them, but not the gap after the last:
            // for two reels, 2 * cell + gap. A flagpole has a single part, which is the whole, so
            // nothing is cut.
            if (stem + name != whole)
                sheet.part(stem + name + "0001", whole + "0001", count * (reels.cell + gap) - gap);
            sheet.texture(stem + name + "glint", glints);
        }
        sheet.leaveIn(product, "rooms/" + machine.key);
    }
    // Outside the loop, because wilds can grow on a machine without large symbols.
    leaveWilds(product, machine);
}

} // namespace zumo::packer
