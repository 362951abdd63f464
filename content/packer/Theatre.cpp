/*
 * Paints three pieces of stage scenery into a Scene with cairo: a curtain, a floor of boards and a
 * heap of coins. Each reads its arguments one after another, so the order of the reads is the
 * order in which they have to be given. Later strokes cover earlier ones, which decides the order
 * of the steps throughout. Curtain and coins are first drawn apart; then a dark glow of the shape
 * goes down a little lower as its shadow, and the shape itself on top.
 */
#include "content/packer/Scene.h"

#include <numbers>

namespace zumo::packer {

using namespace paint;

namespace {
constexpr double pi = std::numbers::pi;
constexpr double width = Scene::width, height = Scene::height;

// Packs a pixel as cairo's ARGB32 wants it, with the colour already multiplied by alpha. byte(1)
// is therefore alpha itself: at 0.5 it gives 128, and a red of 0.4 becomes 51.
std::uint32_t pixelOf(const Colour& c, double alpha) {
    const auto byte = [&](double v) { return static_cast<std::uint32_t>(std::clamp(v * alpha, 0.0, 1.0) * 255 + 0.5); };
    return byte(1) << 24 | byte(c.r) << 16 | byte(c.g) << 8 | byte(c.b);
}

/// How far a drape reaches into the stage: gathered by a cord at `waist`.
double reach(double y, double waist) {
    // Each side of the waist has its own distance, from 0 there to 1 at the top or bottom, so
    // pow() never gets a negative base. The cloth is 346 wide at the top, 96 at the waist and 168
    // at the bottom. The waist has to lie strictly between 0 and height, or one of the divisions
    // is by zero.
    const double t = y < waist ? (waist - y) / waist : (y - waist) / (height - waist);
    return y < waist ? 96 + 250 * std::pow(t, 1.9) : 96 + 72 * std::pow(t, 0.7);
}

/// Cloth in folds, all of which run together at the waist.
Picture drapes(const Scene& s, const Colour& c, double waist) {
    Picture cloth(width, height, s.scale);
    for (int row = 0; row < cloth.rows(); ++row) {
        const double y = row / s.scale, edge = reach(y, waist);
        // 1 at the waist and about 0.37 at 60 units from it; it darkens the cloth there by up to
        // 45 percent.
        const double gathered = std::exp(-std::pow((y - waist) / 60, 2));
        auto to = cloth.row(row);
        // Only the left half is worked out; each pixel is also written to its mirror image on the
        // right.
        for (int column = 0; column < cloth.columns() / 2; ++column) {
            const double x = column / s.scale, u = x / edge;
            // The share of the pixel that the cloth covers, for a smooth edge: with an edge at
            // 96.25 and a scale of 2, the pixel at 96 gets 0.5. Further right there is only less,
            // hence the break.
            const double cover = std::clamp((edge - x) * s.scale, 0.0, 1.0);
            if (cover <= 0) break;
            // Folds are counted along u, the share of the width, not along x. That draws them
            // together: about 15 units each at the waist, 54 at the top.
            const double fold = u * 6.4 + 1.5 * noise(u * 4, y / 1400, 2, 5);
            const double wave = 0.5 + 0.5 * std::cos(2 * pi * fold);
            const double light = std::pow(wave, 1.7) * (1 - 0.45 * gathered) * (0.72 + 0.28 * y / height);
            // From deep shade to the plain colour, which is reached at a light of 2/3; beyond 0.62
            // a lighter tone is mixed in for the ridges.
            const auto colour =
                c.darker(0.82).mix(c, std::min(1.0, light * 1.5)).mix(c.lighter(0.4), std::max(0.0, light - 0.62));
            to[column] = to[cloth.columns() - 1 - column] = pixelOf(colour, cover);
        }
    }
    return cloth;
}

void cord(Scene& s, double waist) {
    for (int side = 0; side < 2; ++side) {
        // The rope is 112 long and starts 12 units outside the picture, so it ends at 100, just
        // past the cloth's 96 at the waist.
        const double middle = side ? width - 44 : 44;
        auto rope = s.layer([&](Pen& pen) {
            cairo_move_to(pen, middle - 56, waist - 7);
            cairo_curve_to(pen, middle - 20, waist + 12, middle + 20, waist + 12, middle + 56, waist - 7);
            // White only gives the shape; emboss() below gets the gold.
            pen.stroke(white, 11);
            const double x = side ? width - 84 : 84;
            circle(pen, x, waist + 12, 10), pen.fill(white);
            polygon(pen, {{x - 7, waist + 20}, {x + 7, waist + 20}, {x + 13, waist + 74}, {x - 13, waist + 74}});
            pen.fill(white);
        });
        s.pen.draw(glow(rope, Colour(0, 0, 0, 0.7), 5), 0, 4);
        s.pen.draw(emboss(rope, gold, 5), 0, 0);
    }
}
} // namespace

// The order matters: drapes, then the cord that gathers them, then the swags, which hide the
// drapes' upper ends.
void curtain(Scene& s, Arguments& in) {
    const auto c = in.colour();
    const double top = s.top, waist = 590;
    const auto sides = drapes(s, c, waist);
    s.pen.draw(glow(sides, Colour(0, 0, 0, 0.8), 16), 0, 6);
    s.pen.draw(sides, 0, 0);
    cord(s, waist);

    const auto swags = s.layer([&](Pen& pen) {
        cairo_rectangle(pen, 0, 0, width, top);
        pen.fill(linear(0, top - 60, 0, top, {{0, c.darker(0.75)}, {0.8, c.darker(0.45)}, {1, c.darker(0.7)}}));
        for (int swag = 0; swag < 5; ++swag) {
            const double x = swag * 256;
            // From the deepest fold, 87, to the shallowest, 22, as each one covers the upper part
            // of the one before.
            for (int fold = 5; fold >= 0; --fold) {
                const double deep = 22 + fold * 13;
                cairo_move_to(pen, x - 14, top - 4);
                // A curve with its handles at 1.35 * deep sags to about 1.01 * deep, so the
                // gradient, which ends at deep, fits the fold. Neighbours are 256 apart but 284
                // wide and overlap.
                cairo_curve_to(pen, x + 50, top + deep * 1.35, x + 206, top + deep * 1.35, x + 270, top - 4);
                cairo_close_path(pen);
                pen.fill(
                    linear(0, top + deep * 0.4, 0, top + deep,
                           {{0, c.darker(0.6)}, {0.55, c.darker(0.05)}, {0.8, c.lighter(0.2)}, {1, c.darker(0.35)}}));
            }
        }
    });
    s.pen.draw(glow(swags, Colour(0, 0, 0, 0.75), 12), 0, 8);
    s.pen.draw(swags, 0, 0);
    if (top > 4) {
        cairo_rectangle(s.pen, 0, top - 7, width, 7);
        s.pen.fill(linear(0, top - 7, 0, top, {{0, Colour(0xFFF0A8)}, {0.5, Colour(0xF0A51E)}, {1, Colour(0x7A4408)}}));
    }
    for (int swag = 0; swag < 5; ++swag) // golden fringe
        for (double t = 0.04; t <= 0.96; t += 0.018) {
            // Follows the curve of the deepest fold above: 150 and 618 are three times its handles
            // at 50 and 206, and 117 is 87 * 1.35. The threads start about 2 units above the hem.
            // Whoever changes the swags has to change this, too.
            const double u = 1 - t,
                         x = swag * 256 + (-14 * u * u * u + 150 * u * u * t + 618 * u * t * t + 270 * t * t * t),
                         y = top + 3 * u * t * 117 - 3;
            cairo_move_to(s.pen, x, y);
            cairo_line_to(s.pen, x, y + 10);
            s.pen.stroke(linear(0, y, 0, y + 10, {{0, Colour(0xFFE38A)}, {1, Colour(0xB06A10)}}), 2.6);
        }
}

void boards(Scene& s, Arguments& in) {
    const double y = in.number();
    const auto wood = in.colour(), lamp = in.colour();
    const double away = y - 230; ///< where the planks would meet
    Chance chance(5);
    // The clip keeps planks and light on the floor. It has to be lifted before the dark line at
    // the end, which begins 3 units above the floor.
    cairo_save(s.pen);
    cairo_rectangle(s.pen, 0, y, width, height - y);
    cairo_clip(s.pen);
    for (int plank = -24; plank < 24; ++plank) {
        // Where seam n crosses the height line. At the bottom the planks are 84 wide; at line ==
        // away all seams would meet in the middle.
        const auto at = [&](double n, double line) { return width / 2 + n * 84 * (line - away) / (height - away); };
        polygon(
            s.pen,
            {{at(plank, y), y}, {at(plank + 1, y), y}, {at(plank + 1, height), height}, {at(plank, height), height}});
        const auto tone = wood.lighter(chance.between(0, 0.12)).darker(chance.between(0, 0.18));
        s.pen.fillKeep(linear(0, y, 0, height, {{0, tone.darker(0.45)}, {0.25, tone}, {1, tone.darker(0.3)}}));
        s.pen.stroke(wood.darker(0.75).alpha(0.8), 1.6);
    }
    // The light above lies on the polish.
    cairo_translate(s.pen, width / 2, y + 60);
    // Squeezes the circle to an ellipse 1240 wide and 248 high. Moving comes first, since
    // otherwise the 60 would shrink to 12.
    cairo_scale(s.pen, 1, 0.2);
    s.pen.cover(radial(0, 0, 620, {{0, lamp.alpha(0.75)}, {0.45, lamp.alpha(0.3)}, {1, lamp.alpha(0)}}));
    cairo_restore(s.pen);
    cairo_rectangle(s.pen, 0, y - 3, width, 6);
    s.pen.fill(linear(0, y - 3, 0, y + 3, {{0, wood.darker(0.85)}, {1, wood.darker(0.6).alpha(0)}}));
}

void coins(Scene& s, Arguments& in) {
    const double x = in.number(), y = in.number(), wide = in.number(), size = 44;
    Chance chance(static_cast<std::uint64_t>(in.number(1)));
    const auto face = coin(size, s.scale);
    const auto rim = tinted(face, Colour(0xB86E12));
    // Most of them lie flat, some lean; a coin's edge shows below its face.
    const auto lay = [&](Pen& pen, double at, double ground) {
        cairo_save(pen);
        cairo_translate(pen, at, ground);
        cairo_rotate(pen, chance.between(-0.22, 0.22));
        cairo_scale(pen, 1, chance.between(0.36, 0.62));
        // Five rims from the lowest up, then the face over them. The offsets are squeezed along
        // with the coin, so a flat one, at 0.36, shows 3.6 units of edge and a leaning one, at
        // 0.62, shows 6.2.
        for (double edge = 10; edge > 0; edge -= 2) pen.drawCentred(rim, 0, edge);
        pen.drawCentred(face, 0, 0);
        cairo_restore(pen);
    };
    const auto heap = s.layer([&](Pen& pen) {
        // One layer for every 26 units of width, each 9 higher than the last. A width below 44
        // gives no coins, because half is then negative.
        const int layers = static_cast<int>(wide / 26);
        for (int layer = 0; layer < layers; ++layer) {
            // The root rounds the heap's outline: with a width of 260 there are 10 layers, from
            // 108 to either side at the bottom to 34 at the top.
            const double half = (wide - size) / 2 * std::sqrt(1 - static_cast<double>(layer) / layers);
            // The second row lies 9 lower and is drawn later, so it stands in front. The middle of
            // a row is raised by up to 9; the + 1 avoids a division by zero when half is 0.
            for (int depth = 0; depth < 2; ++depth)
                for (double from = -half; from <= half; from += size * 0.5)
                    lay(pen, x + from + chance.between(-7, 7),
                        y - layer * 9 + depth * 9 - 9 * (1 - std::abs(from) / (half + 1)) + chance.between(-2, 2));
        }
    });
    s.pen.draw(glow(heap, Colour(0, 0, 0, 0.75), 9), 0, 7);
    s.pen.draw(heap, 0, 0);
    for (int i = 0; i < 5; ++i) {
        glint(s.pen, x + chance.between(-0.4, 0.4) * wide, y - chance.between(0, 0.3) * wide, chance.between(7, 15),
              0.08);
        s.pen.fill(white);
    }
}

} // namespace zumo::packer
