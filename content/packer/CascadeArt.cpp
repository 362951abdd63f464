/*
 * Draws what a machine with cascades needs on top of its usual art: the pieces that move when
 * symbols clear, and the rungs of the ladder beside the reels, dark and lit. The list of spins
 * read from the rules decides everything: when it is empty, nothing is drawn and the product stays
 * untouched. Otherwise pictures gather in one sheet while a copy of the product's params collects
 * the names that point to them. Both are handed over at the end, so a name set in the copy counts
 * only once the copy is put back.
 */
#include "content/packer/Art.h"
#include "content/packer/FrameArt.h"
#include "content/packer/paint/Widgets.h"

namespace zumo::packer {

using namespace paint;

namespace {
// The first win comes one rung later, so the rules must say a ladder of 4.
constexpr std::size_t blankRungs = 3; ///< of the ladder, before those that win

Picture light(double s, const Colour& colour) {
    return drawn(190, 190, s, [&](Pen& pen) {
        pen.cover(radial(95, 95, 94, {{0, white}, {0.3, colour.lighter(0.5).alpha(0.8)}, {1, colour.alpha(0)}}));
    });
}
Picture spark(double s) {
    return drawn(48, 48, s, [](Pen& pen) {
        pen.cover(radial(24, 24, 17, {{0, Colour(1, 0.95, 0.8, 0.9)}, {1, Colour(1, 0.8, 0.4, 0)}}));
        glint(pen, 24, 24, 23, 0.09), pen.fill(white);
    });
}

Picture flame(double s) {
    // Only lays the path, and the caller fills it. The tip is 1.5 sizes above the foot: a size of
    // 66 with its foot at 110 reaches up to 11, which keeps it inside the picture. The last curve
    // ends where the first began, so the shape is closed.
    const auto tongue = [](Pen& p, double x, double y, double size) { // its foot at y
        cairo_move_to(p, x + size * 0.06, y - size * 1.5);
        cairo_curve_to(p, x + size * 0.1, y - size, x + size * 0.62, y - size * 0.8, x + size * 0.5, y - size * 0.3);
        cairo_curve_to(p, x + size * 0.4, y + size * 0.06, x - size * 0.4, y + size * 0.06, x - size * 0.5,
                       y - size * 0.3);
        cairo_curve_to(p, x - size * 0.56, y - size * 0.7, x - size * 0.12, y - size * 0.9, x + size * 0.06,
                       y - size * 1.5);
    };
    auto fire = drawn(92, 122, s, [&](Pen& pen) {
        // Three tongues, each smaller and brighter than the one before and with its foot a little
        // higher, must be painted from the outside in, or the large one would hide the others.
        tongue(pen, 46, 110, 66);
        pen.fill(linear(0, 10, 0, 110, {{0, Colour(0xE0203A, 0.7)}, {0.5, Colour(0xFF5A1E)}, {1, Colour(0xFF9A1E)}}));
        tongue(pen, 46, 107, 45);
        pen.fill(linear(0, 40, 0, 107, {{0, Colour(0xFF9A1E)}, {0.6, Colour(0xFFD23C)}, {1, Colour(0xFFF0A0)}}));
        tongue(pen, 46, 104, 24);
        pen.fill(Colour(0xFFFDE8));
    });
    // Blurred after all three are painted, so that their edges melt into each other as well as
    // into the air.
    blur(fire, 1.6);
    return fire;
}

/// Soft balls of dust or mist, lit from above.
Picture cloud(double s, const Colour& colour) {
    auto ball = drawn(104, 104, s, [&](Pen& pen) {
        Chance chance(5);
        for (int i = 0; i < 9; ++i) {
            // Steps of 2.4 radians, about 137 degrees, put each ball well away from the one
            // before, so nine of them fill the ring without a visible order.
            const double angle = i * 2.4, x = 52 + 20 * std::cos(angle), y = 52 + 17 * std::sin(angle);
            const double radius = chance.between(20, 28);
            // The middle of each gradient is moved up and to the left, which makes the light seem
            // to come from there.
            pen.cover(radial(x - 5, y - 7, radius,
                             {{0, colour.lighter(0.45).alpha(0.75)}, {0.6, colour.alpha(0.5)}, {1, colour.alpha(0)}}));
        }
    });
    return ball;
}

/// A splinter of a mirror.
Picture shard(double s, double size, double lean) {
    // The lean is where the upper corner stands, as a share of the width: 0.3 of 54 puts it at
    // 16.2, and 0.7 of 30 at 21, so shards and splinters point different ways.
    return drawn(size, size, s, [&](Pen& pen) {
        polygon(pen, {{size * lean, size * 0.05}, {size * 0.95, size * 0.6}, {size * 0.25, size * 0.95}});
        // Keeps the path after filling, since the stroke below outlines the same triangle.
        pen.fillKeep(
            linear(0, 0, size, size,
                   {{0, white}, {0.35, Colour(0xBFE4FF)}, {0.5, white}, {0.65, Colour(0x7AA8E8)}, {1, white}}));
        pen.stroke(Colour(0x3A4A8A, 0.8), 1.2);
    });
}

Picture leaf(double s) {
    return drawn(46, 30, s, [](Pen& pen) {
        cairo_move_to(pen, 3, 16);
        cairo_curve_to(pen, 12, 0, 32, 0, 43, 14);
        cairo_curve_to(pen, 32, 29, 12, 29, 3, 16);
        pen.fillKeep(linear(0, 2, 0, 28, {{0, Colour(0xD0FF8A)}, {0.5, Colour(0x5FC04A)}, {1, Colour(0x1F7A34)}}));
        pen.stroke(Colour(0x14501E), 1.4);
        cairo_move_to(pen, 6, 16), cairo_line_to(pen, 36, 14);
        pen.stroke(Colour(0xE8FFC0, 0.8), 1.4);
    });
}

/// What the rigs of these names move, beside the symbol itself.
std::vector<std::pair<const char*, Picture>> piecesOf(std::string_view rig, double s) {
    // The names become the last part of the texture names, below the name of the effect, so they
    // have to agree with what the rig looks for.
    if (rig == "burn") return {{"light", light(s, Colour(0xFF8A1E))}, {"flame", flame(s)}, {"spark", spark(s)}};
    if (rig == "dust") return {{"cloud", cloud(s, Colour(0xB89A78))}, {"bit", shard(s, 16, 0.4)}, {"spark", spark(s)}};
    if (rig == "shatter")
        return {{"light", light(s, Colour(0x8AC8FF))},
                {"shard", shard(s, 54, 0.3)},
                {"splinter", shard(s, 30, 0.7)},
                {"spark", spark(s)}};
    // Taken for every rig not named above, so a new rig needs its own branch before this line.
    return {{"cloud", cloud(s, Colour(0xDDF5C0))}, {"leaf", leaf(s)}, {"spark", spark(s)}};
}

/// A rung of the ladder, with what it wins or a figure.
Picture rung(const Frame& frame, std::string_view spins, bool isLit, double s) {
    constexpr double width = 156, height = 52;
    return drawn(width, height, s, [&](Pen& pen) {
        // A plain white shape that serves twice, for the glow or shadow behind the rung and for
        // its metal.
        const auto plank =
            drawn(width, height, s, [&](Pen& p) { roundRect(p, 4, 4, width - 8, height - 9, 13), p.fill(white); });
        pen.draw(glow(plank, isLit ? Colour(0xFFE070) : Colour(0, 0, 0, 0.7), 3, isLit ? 1.8 : 1), 0, isLit ? 0 : 1);
        pen.draw(emboss(plank, *frame.metal, 3), 0, 0);
        // Four units inside the plank on each side, which leaves the metal showing as a rim.
        roundRect(pen, 8, 8, width - 16, height - 17, 9);
        const auto top = isLit ? Colour(0xFF9A1E) : frame.glass.darker(0.45);
        const auto bottom = isLit ? Colour(0xD0203A) : frame.glass.darker(0.8);
        pen.fill(linear(0, 8, 0, height - 9, {{0, top}, {1, bottom}}));
        const double middle = height / 2 - 0.5;
        const auto ink = isLit ? Colour(0xFFF6C0) : Colour(0xFFD84A).mix(frame.glass.darker(0.5), 0.25);
        // A blank rung shows the theme's figure three times, at 42, 78 and 114, and skips the
        // words.
        if (spins.empty()) {
            const auto figure = tinted(emoji(frame.figure, 27, s, 2), ink);
            for (double x : {-36.0, 0.0, 36.0}) pen.drawCentred(figure, width / 2 + x, middle, isLit ? 1 : 0.6);
            return;
        }
        pen.drawCentred(tinted(lettering(spins, fonts::heavy.sized(35), s, 3), ink), 44, middle + 1);
        // The middle is 25.5, so FREE is centred at 18 and SPINS at 34.
        double y = middle - 7.5;
        for (auto* word : {"FREE", "SPINS"}) {
            pen.drawCentred(tinted(lettering(word, fonts::narrow.sized(18), s, 2), isLit ? white : ink), 104, y);
            y += 16;
        }
    });
}
} // namespace

void makeCascades(Product& product, const Machine& machine) {
    const auto spins = cascadeSpins(machine);
    if (spins.empty()) return;
    const double s = product.scale();
    Sheet sheet(machine.id + "_cascades", Priority::onDemand);
    const Frame frame(*machine.theme);
    auto params = product.notes["params"].clone();
    // Ties a param to a rig and packs the pieces under the same name: "BL_effects_shatter" gets
    // "rig_shatter" and textures such as "BL_effects_shatter/shard".
    const auto effect = [&](const std::string& name, const std::string& rig) {
        params.set(name, "rig_" + rig);
        sheet.texture(name + "/symbol", Picture(4, 4, s)); // the client puts the symbol there
        for (auto& [piece, picture] : piecesOf(rig, s)) sheet.texture(name + "/" + piece, picture);
    };
    // A rig named in the rules serves every clearing through one param; without it three effects
    // are set, each with a rig of its own.
    if (auto all = machine.rules["clears"].asText(); !all.empty()) {
        effect("sym_clear", all);
    } else {
        effect("BL_effects_major_explosion", "burn");
        effect("BL_effects_minor_explosion", "dust");
        effect("BL_effects_shatter", "shatter");
    }

    // Frame 0 is the dark rung and frame 1 the lit one.
    const auto leave = [&](const std::string& param, const std::string& id, std::string_view spins) {
        params.set(param, id);
        sheet.animation(id, {rung(frame, spins, false, s), rung(frame, spins, true, s)});
    };
    leave("accumulator_blood", "accumulator_blank", "");
    // Goes through the spins in order and stays at the last when they run out: 8, 12 and 20 spins
    // give 8, 12, 20, 20, 20. The numbers in the param names play no part. The early return above
    // keeps the size from being 0 here.
    std::size_t grade = 0;
    for (auto* param : {"accumulator_7", "accumulator_10", "accumulator_15", "accumulator_25", "accumulator_50"})
        leave(param, param, spins[std::min(grade++, spins.size() - 1)]);
    product.notes.set("params", params);
    sheet.leaveIn(product, "rooms/" + machine.key);
}

std::vector<std::string> cascadeSpins(const Machine& machine) {
    if (machine.rules["name"].asText() != "cascades") return {};
    // Must come before the first bonus is read below, as there may be none.
    if (machine.rules["ladder"].asInteger() != blankRungs + 1 || machine.bonuses.empty())
        machine.theme->one("rules").fail(
            fmt::format("the ladder beside the reels wins from fall {} on: \"ladder {}\" and a bonus are missing",
                        blankRungs + 1, blankRungs + 1));
    std::vector<std::string> spins;
    auto& told = machine.bonuses[0].server["spins"];
    // A single count is treated as a list of one, and then all five winning rungs show it.
    for (auto& count : told.isList() ? told.items() : std::vector{told}) spins.push_back(text(count));
    return spins;
}

} // namespace zumo::packer
