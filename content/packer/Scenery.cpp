/*
 * Turns the lines of a scene into one picture. paintScene() looks up the first word of each line
 * in the table of painters, gives the painter the shared Scene and an Arguments that reads the
 * rest of the line from left to right, and then checks that nothing is left over. Painters draw
 * straight onto the same picture, so a later line covers an earlier one; what glows is drawn on a
 * layer of its own and screened on. Besides the picture, the tint is what one line leaves behind
 * for those after it. Random shapes come from seeds that are fixed or computed from the arguments.
 */
#include "content/packer/Scenery.h"

#include "content/packer/Scene.h"

#include <numbers>

namespace zumo::packer {

using namespace paint;

namespace {
constexpr double pi = std::numbers::pi;
// Painters measure in these units, not in pixels. Only code that walks over pixels has to divide
// by the scale itself.
constexpr double width = Scene::width, height = Scene::height;

/// A line of land from left to right, closed at the bottom.
void ridge(Pen& pen, double y, double tall, double roughness, int octaves, std::uint32_t seed) {
    // Only lays the path; the caller fills or clips it. It runs a little past both sides and the
    // bottom, so that its closing edges stay out of sight. Roughness is how much noise the width
    // spans: with 5, the noise is read from 3 at the left edge to 8 at the right. dunes() and
    // grass() repeat this formula to find the line again, so change them together.
    cairo_move_to(pen, -2, height + 2);
    for (double x = -2; x <= width + 4; x += 2)
        cairo_line_to(pen, x, y - tall * noise(x / width * roughness + 3, seed * 7.7, octaves, seed));
    cairo_line_to(pen, width + 4, height + 2);
    cairo_close_path(pen);
}

void sky(Scene& s, Arguments& in) {
    const auto colours = in.colours();
    std::vector<Stop> stops;
    // Spreads the colours evenly: three of them stand at 0, 0.5 and 1. A single one is put at 0,
    // since dividing by size - 1 would be 0 / 0.
    for (std::size_t i = 0; i < colours.size(); ++i)
        stops.push_back(
            {colours.size() > 1 ? static_cast<double>(i) / static_cast<double>(colours.size() - 1) : 0, colours[i]});
    s.pen.cover(linear(0, 0, 0, height, stops));
}

void light(Scene& s, Arguments& in) {
    // Declarators in one statement are evaluated from left to right, so the words are read in
    // their written order. As arguments of one call, these reads would have no fixed order.
    const double x = in.number(), y = in.number(), r = in.number();
    const auto c = in.colour();
    s.add(s.layer([&](Pen& pen) {
        pen.cover(radial(x, y, r, {{0, c}, {0.25, c.alpha(c.a * 0.62)}, {0.6, c.alpha(c.a * 0.18)}, {1, c.alpha(0)}}));
    }));
}

void rays(Scene& s, Arguments& in) {
    const double x = in.number(), y = in.number();
    const int count = static_cast<int>(in.number());
    const auto c = in.colour();
    // The sum is negative for a point far enough left of or above the stage, and converting a
    // negative double straight to an unsigned type is undefined. By way of the signed type it just
    // wraps: x = -100, y = 20, count = 12 gives -28, still a usable seed.
    Chance chance(static_cast<std::uint64_t>(static_cast<std::int64_t>(x + y * 3 + count)));
    auto beams = s.layer([&](Pen& pen) {
        for (int i = 0; i < count; ++i) {
            // Each beam gets a sector of its own and varies within it. With 12 beams a sector is
            // 30 degrees, and w, half the beam's angle, lies between 4.5 and 13.5 degrees. The
            // length of 1600 exceeds the stage's diagonal of about 1509, and the gradient fades
            // out before the far end.
            const double a = 2 * pi * (i + chance.between(0.1, 0.6)) / count, w = pi / count * chance.between(0.3, 0.9),
                         far = 1600;
            polygon(pen, {{x, y},
                          {x + far * std::cos(a - w), y + far * std::sin(a - w)},
                          {x + far * std::cos(a + w), y + far * std::sin(a + w)}});
            pen.fill(
                radial(x, y, far * chance.between(0.45, 0.8), {{0, c}, {0.5, c.alpha(c.a * 0.45)}, {1, c.alpha(0)}}));
        }
    });
    // Softens the straight sides of the triangles. It has to come before the layer joins the
    // picture, or all that was painted earlier would blur too.
    blur(beams, 5);
    s.add(beams);
}

void stars(Scene& s, Arguments& in) {
    const int count = static_cast<int>(in.number());
    Chance chance(11);
    s.add(s.layer([&](Pen& pen) {
        for (int i = 0; i < count; ++i) {
            // The powers shape the spread: 1.4 draws the stars towards the top of the upper 70
            // percent, and 5 keeps most of them tiny. A size above 0.55 needs a unit() above about
            // 0.89, so roughly one star in nine gets a glint.
            const double x = chance.between(0, width), y = std::pow(chance.unit(), 1.4) * height * 0.7,
                         size = std::pow(chance.unit(), 5);
            circle(pen, x, y, 0.6 + size * 1.3);
            pen.fill(Colour(1, 0.97, 0.9, 0.35 + 0.65 * chance.unit()));
            if (size > 0.55) {
                glint(pen, x, y, 4 + size * 11, 0.06);
                pen.fill(Colour(1, 1, 1, 0.85));
                pen.cover(radial(x, y, 16, {{0, Colour(0.8, 0.85, 1, 0.35)}, {1, Colour(0.8, 0.85, 1, 0)}}));
            }
        }
    }));
}

void disc(Scene& s, Arguments& in) {
    const double x = in.number(), y = in.number(), r = in.number();
    const auto c = in.colour();
    s.add(s.layer([&](Pen& pen) {
        // The halo reaches five radii, so its stop at 0.2 lies just at the rim of the disc. The
        // face is drawn over it afterwards.
        pen.cover(
            radial(x, y, r * 5, {{0, c.alpha(0.75)}, {0.2, c.alpha(0.5)}, {0.45, c.alpha(0.16)}, {1, c.alpha(0)}}));
    }));
    // The face has a layer to itself so that the loop below darkens only its pixels and not the
    // sky behind.
    auto face = s.layer([&](Pen& pen) {
        circle(pen, x, y, r);
        pen.fill(radial(x - r * 0.3, y - r * 0.3, r * 1.5, {{0, c.lighter(0.75)}, {0.6, c.lighter(0.35)}, {1, c}}));
    });
    for (int py = 0; py < face.rows(); ++py) { // seas and craters
        auto row = face.row(py);
        for (int px = 0; px < face.columns(); ++px) {
            if (!(row[px] >> 24)) continue;
            // Dividing by scale and r keeps the pattern alike at every resolution and lets it grow
            // with the disc. It is anchored to the stage, so a moved disc shows other marks. Noise
            // up to 0.5 leaves the face alone; 0.7 gives 0.2 * 2.6 * 0.2 = 0.104, which turns a
            // byte of 200 into 179.
            const double mark =
                std::clamp((noise(px / s.scale / r * 2.2, py / s.scale / r * 2.2, 4, 5) - 0.5) * 2.6, 0.0, 1.0) * 0.2;
            const auto dim = [&](int shift) {
                return static_cast<std::uint32_t>((row[px] >> shift & 255) * (1 - mark)) << shift;
            };
            // Alpha stays and the colour bytes only shrink, so none can exceed alpha, as
            // premultiplied pixels require.
            row[px] = (row[px] & 0xFF000000) | dim(16) | dim(8) | dim(0);
        }
    }
    s.pen.draw(face, 0, 0);
}

void clouds(Scene& s, Arguments& in) {
    const double y = in.number(), tall = in.number();
    const auto c = in.colour();
    const auto seed = static_cast<std::uint32_t>(in.number(1));
    // Starts as an empty layer, whose pixels are then computed one by one; rows outside the band
    // stay transparent.
    auto mist = s.layer([](Pen&) {});
    for (int py = 0; py < mist.rows(); ++py) {
        const double v = (py / s.scale - y) / tall;
        if (v < 0 || v > 1) continue;
        // Zero at both edges of the band and 1 in its middle, so the clouds thin out instead of
        // being cut off.
        const double band = std::sin(v * pi);
        auto row = mist.row(py);
        for (int px = 0; px < mist.columns(); ++px) {
            const double n = noise(px / s.scale / 260, v * tall / 90, 5, seed);
            // Turns noise into cover: in the middle of the band 0.6 gives (0.6 - 0.34) * 3.2 =
            // 0.83, and anything up to 0.34 is clear sky. The second sample lies a little to the
            // right and above; where the cloud is thinner there, n - lit is positive and the spot
            // is lightened, as if lit from that side.
            const double thick = std::clamp((n * band - 0.34) * 3.2, 0.0, 1.0),
                         lit = noise(px / s.scale / 260 + 0.05, v * tall / 90 - 0.16, 5, seed);
            const auto shade = c.lighter(std::clamp((n - lit) * 3 + 0.1, 0.0, 0.6));
            const double a = thick * c.a;
            // Cairo wants colours multiplied by alpha, hence the extra a. Without it the thin
            // edges would come out far too bright.
            const auto byte = [&](double channel) { return static_cast<std::uint32_t>(channel * a * 255); };
            row[px] =
                static_cast<std::uint32_t>(a * 255) << 24 | byte(shade.r) << 16 | byte(shade.g) << 8 | byte(shade.b);
        }
    }
    s.pen.draw(mist, 0, 0);
}

void hills(Scene& s, Arguments& in) {
    const double y = in.number(), tall = in.number();
    const auto c = in.colour();
    ridge(s.pen, y, tall, 5, 5, static_cast<std::uint32_t>(in.number(1)));
    // The gradient spans 1.6 times the height. For y = 500 and tall = 100 it runs from 400 to 560,
    // with the plain colour at 480 and the lightest shade at the foot.
    s.pen.fill(linear(0, y - tall, 0, y + tall * 0.6, {{0, c.lighter(0.08)}, {0.5, c}, {1, c.lighter(0.16)}}));
}

void dunes(Scene& s, Arguments& in) {
    const double y = in.number(), tall = in.number();
    const auto lit = in.colour(), shade = in.colour();
    const auto seed = static_cast<std::uint32_t>(in.number(1));
    // Each crest has a bright side that faces the sun and a dark lee.
    const auto crest = [&](double x) { return y - tall * noise(x / width * 3.2 + 3, seed * 7.7, 2, seed); };
    cairo_t* pen = s.pen;
    // The 3.2 and the 2 octaves must equal those in crest(), or shadows and ripples would leave
    // the painted outline.
    ridge(s.pen, y, tall, 3.2, 2, seed);
    // The path has to survive this fill because the clip below uses it. The clip then holds
    // shadows and ripples inside the dunes until cairo_restore() lifts it; otherwise it would
    // confine later layers too.
    s.pen.fillKeep(linear(0, y - tall, 0, y + tall, {{0, lit}, {0.5, lit.mix(shade, 0.45)}, {1, shade}}));
    cairo_save(pen);
    cairo_clip(pen);
    for (double x = 0; x < width; x += 2) {
        // y grows downwards, so a positive slope means land that falls to the right, and that side
        // gets the shade. A slope of 2 gives a darkness of 0.28, and from about 4.3 on the limit
        // of 0.6 holds.
        const double slope = crest(x + 6) - crest(x - 6);
        if (slope < 0.4) continue;
        // Strips are 2.2 wide but only 2 apart; the overlap leaves no bright seams between them.
        cairo_rectangle(pen, x, crest(x) - 1, 2.2, tall * 0.9);
        const double dark = std::min(0.6, slope * 0.14);
        s.pen.fill(linear(0, crest(x), 0, crest(x) + tall * 0.75, {{0, shade.alpha(dark)}, {1, shade.alpha(0)}}));
    }
    for (int i = 0; i < 26; ++i) { // the wind's drawing
        for (double x = 0; x <= width; x += 8) {
            // Each ripple follows the crest, shifted down by a fourteenth of the height per line,
            // with a small wave whose phase differs from line to line.
            const double line = crest(x) + 6 + i * tall / 14 + std::sin(x / 60 + i) * 2;
            x == 0 ? cairo_move_to(pen, x, line) : cairo_line_to(pen, x, line);
        }
        s.pen.stroke(i % 2 ? lit.alpha(0.1) : shade.alpha(0.12), 1.2);
    }
    cairo_restore(pen);
}

void pyramid(Scene& s, Arguments& in) {
    const double x = in.number(), y = in.number(), size = in.number();
    const auto lit = in.colour(), shade = in.colour();
    // The near edge meets the ground right of the middle, which makes the lit face the wider one.
    // A size of 200 gives a height of 128 and faces 132 and 68 wide at the foot.
    const double top = y - size * 0.64, edge = x + size * 0.16;
    polygon(s.pen, {{x, top}, {x - size / 2, y}, {edge, y}});
    s.pen.fill(linear(x - size / 2, top, edge, y, {{0, lit.lighter(0.15)}, {1, lit}}));
    polygon(s.pen, {{x, top}, {edge, y}, {x + size / 2, y}});
    s.pen.fill(linear(edge, y, x + size / 2, top, {{0, shade}, {1, shade.lighter(0.12)}}));
    const int courses = static_cast<int>(size / 11);
    Chance chance(static_cast<std::uint64_t>(x + size));
    for (int i = 1; i < courses; ++i) {
        // t is the way from tip to foot, and the widths grow in proportion to it, so each course
        // bends exactly at the edge between the faces. A size of 200 makes 18 courses; below 22
        // there are no lines at all.
        const double t = static_cast<double>(i) / courses, line = top + (y - top) * t;
        cairo_move_to(s.pen, x - size / 2 * t, line);
        cairo_line_to(s.pen, x + (edge - x) * t, line);
        cairo_line_to(s.pen, x + size / 2 * t, line);
        s.pen.stroke(shade.darker(0.4).alpha(0.28), 0.9);
        // Joints start at a random offset and keep uneven distances, so that they don't line up
        // from course to course. Each reaches down exactly to the next line.
        for (double at = -size / 2 * t + chance.between(0, 16); at < size / 2 * t; at += chance.between(12, 24)) {
            cairo_move_to(s.pen, x + at, line);
            cairo_line_to(s.pen, x + at, line + (y - top) / courses);
            s.pen.stroke(shade.darker(0.4).alpha(0.16), 0.8);
        }
    }
}

void skyline(Scene& s, Arguments& in) {
    const double y = in.number(), tall = in.number();
    const auto c = in.colour(), windows = in.colour();
    Chance chance(static_cast<std::uint64_t>(in.number(1)) * 17);
    // Lights are gathered here while the walls go straight onto the stage. Since the buildings
    // stand side by side and never overlap, the lights can all be laid on at the end without
    // shining through a wall in front.
    auto glowing = s.layer([](Pen&) {});
    Pen lights(glowing);
    const Colour neon[] = {Colour(0xFF3DA5), Colour(0x29E3FF), Colour(0xFFD23D), Colour(0xA45CFF), Colour(0x3DFFB0)};
    for (double x = -20; x < width;) {
        const double w = chance.between(46, 108), h = tall * (0.35 + 0.65 * chance.unit()), top = y - h;
        cairo_rectangle(s.pen, x, top, w, height);
        s.pen.fill(linear(x, 0, x + w, 0, {{0, c.lighter(0.12)}, {0.2, c}, {1, c.darker(0.25)}}));
        const auto sign = neon[chance.next() % 5];
        if (chance.unit() < 0.5) { // a lit edge, or a spire with a lamp
            cairo_rectangle(lights, x + 2, top + 2, w - 4, 3);
            lights.fill(sign);
        } else {
            cairo_rectangle(s.pen, x + w * 0.46, top - h * 0.16, 4, h * 0.16);
            s.pen.fill(c);
            circle(lights, x + w * 0.46 + 2, top - h * 0.16, 3);
            lights.fill(Colour(0xFF5050));
        }
        const double pitch = chance.between(9, 13), row = pitch * 1.35, density = chance.between(0.25, 0.6);
        // Each window is lit or left out by chance, with a density chosen per building. About one
        // lit window in eight leans towards a neon colour.
        for (double wy = top + 14; wy < y + 40; wy += row)
            for (double wx = x + 8; wx < x + w - 9; wx += pitch)
                if (chance.unit() < density) {
                    cairo_rectangle(lights, wx, wy, pitch * 0.52, row * 0.5);
                    lights.fill(windows.mix(neon[chance.next() % 5], chance.unit() < 0.12 ? 0.7 : 0)
                                    .alpha(chance.between(0.25, 0.95)));
                }
        if (h > tall * 0.6 && chance.unit() < 0.45) { // an upright sign
            const double sx = x + w - 14;
            roundRect(lights, sx, top + h * 0.15, 12, h * 0.4, 4);
            lights.stroke(sign, 2.5);
            // The bulbs stay inside the frame, which ends at 0.15 + 0.4 = 0.55 of the height. For
            // h = 200 it spans 30 to 110 below the roof, and six bulbs stand from 39 to 94.
            for (double at = top + h * 0.15 + 9; at < top + h * 0.55 - 6; at += 11)
                circle(lights, sx + 6, at, 2.6), lights.fill(sign.lighter(0.5));
        }
        x += w + (chance.unit() < 0.3 ? chance.between(2, 18) : 0);
    }
    // blur() changes the picture it is given, so the halo needs a copy; the sharp lights are still
    // wanted on top. Adding the halo twice strengthens it: over black, a value of 0.5 becomes 0.5
    // and then 0.7.
    auto halo = glowing.clone();
    blur(halo, 7);
    s.add(halo);
    s.add(halo, 0.8);
    s.pen.draw(glowing, 0, 0);
}

// Draws one bent limb and then calls itself for the arms at its end, each shorter and thinner. It
// strokes with whatever colour the pen holds, so the caller sets that first, and it leaves the
// line width changed. Depth 4 makes between 31 and 121 strokes. Angles follow the downward y, so
// -pi / 2 points up.
void branch(Pen& pen, double x, double y, double angle, double length, double thick, Chance& chance, int depth) {
    const double ex = x + length * std::cos(angle), ey = y + length * std::sin(angle);
    cairo_move_to(pen, x, y);
    cairo_curve_to(pen, x + length * 0.4 * std::cos(angle + 0.25), y + length * 0.4 * std::sin(angle + 0.25),
                   ex - length * 0.3 * std::cos(angle - 0.2), ey - length * 0.3 * std::sin(angle - 0.2), ex, ey);
    cairo_set_line_width(pen, thick);
    cairo_stroke(pen);
    if (depth == 0) return;
    const int arms = 2 + (chance.unit() < 0.4);
    // Arms fan out evenly around the parent's direction: two get the factors -0.5 and 0.5, three
    // get -1, 0 and 1. The 2.0 matters, since integer division would turn two arms into 0 and 1
    // and tilt the tree.
    for (int i = 0; i < arms; ++i)
        branch(pen, ex, ey, angle + (i - (arms - 1) / 2.0) * chance.between(0.45, 0.85) + chance.between(-0.15, 0.15),
               length * chance.between(0.62, 0.82), thick * 0.62, chance, depth - 1);
}

void trees(Scene& s, Arguments& in) {
    const double y = in.number(), tall = in.number();
    const auto c = in.colour();
    Chance chance(static_cast<std::uint64_t>(in.number(1)) * 31);
    s.pen.use(c);
    for (double x = chance.between(-40, 60); x < width + 60; x += chance.between(tall * 0.16, tall * 0.42)) {
        const double h = tall * chance.between(0.7, 1.1), thick = h * chance.between(0.05, 0.085);
        // Needed anew for each tree, because the leaves of the one before were filled in other
        // shades.
        s.pen.use(c);
        polygon(s.pen, {{x - thick * 1.5, y + 30},
                        {x - thick * 0.5, y - h * 0.2},
                        {x + thick * 0.5, y - h * 0.2},
                        {x + thick * 1.7, y + 30}});
        cairo_fill(s.pen);
        branch(s.pen, x, y - h * 0.1, -pi / 2 + chance.between(-0.1, 0.1), h * 0.36, thick, chance, 4);
        for (int i = 0; i < 60; ++i) { // leaves in clumps
            // The square root spreads the clumps evenly over the crown; a plain unit() would crowd
            // them in its middle.
            const double a = chance.between(0, 2 * pi), r = std::sqrt(chance.unit());
            const double lx = x + r * std::cos(a) * h * 0.4, ly = y - h * 0.72 + r * std::sin(a) * h * 0.3;
            for (int k = 0; k < 5; ++k)
                circle(s.pen, lx + chance.between(-14, 14), ly + chance.between(-9, 9),
                       h * chance.between(0.012, 0.036));
            // The comparison counts as 0 or 1, so only clumps in the upper part of the crown are
            // lightened.
            s.pen.fill(c.lighter(chance.between(0, 0.09) * (ly < y - h * 0.7)).alpha(0.88));
        }
    }
}

void grass(Scene& s, Arguments& in) {
    const double y = in.number(), tall = in.number();
    const auto c = in.colour();
    const auto seed = static_cast<std::uint32_t>(in.number(1));
    Chance chance(seed * 13 + 1);
    ridge(s.pen, y, tall * 0.4, 4, 3, seed);
    s.pen.fill(linear(0, y - tall * 0.4, 0, y + tall, {{0, c}, {1, c.darker(0.5)}}));
    for (int i = 0; i < 1500; ++i) {
        // The foot repeats the outline from ridge() with the same 0.4, 4 and 3, then sinks by up
        // to 0.3 of the height, so that blades also grow from the ground in front of the edge.
        const double x = chance.between(-10, width + 10),
                     foot =
                         y - tall * 0.4 * noise(x / width * 4 + 3, seed * 7.7, 3, seed) + chance.between(0, tall * 0.3),
                     h = tall * chance.between(0.2, 0.75), lean = chance.between(-0.35, 0.35) * h;
        cairo_move_to(s.pen, x - 2, foot + 3);
        cairo_curve_to(s.pen, x - 1, foot - h * 0.5, x + lean * 0.5, foot - h * 0.8, x + lean, foot - h);
        cairo_curve_to(s.pen, x + lean * 0.5 + 1.5, foot - h * 0.7, x + 2, foot - h * 0.4, x + 2.4, foot + 3);
        s.pen.fill(c.lighter(chance.between(0, 0.14)).darker(chance.between(0, 0.2)));
    }
}

void kelp(Scene& s, Arguments& in) {
    const double y = in.number(), tall = in.number();
    const auto c = in.colour();
    Chance chance(static_cast<std::uint64_t>(in.number(1)) * 37);
    for (int i = 0; i < 46; ++i) {
        // Roots lie within 420 of either side, crowded towards the edges by the power, which
        // leaves the middle 440 of the stage free of them.
        const double side = chance.unit() < 0.5 ? std::pow(chance.unit(), 1.8) * 420
                                                : width - std::pow(chance.unit(), 1.8) * 420,
                     h = tall * chance.between(0.35, 1), phase = chance.between(0, 6), sway = chance.between(7, 20),
                     w = chance.between(5, 13);
        std::vector<std::pair<double, double>> left, right;
        for (double t = 0; t <= 1; t += 0.04) {
            // The sway is multiplied by t, so the foot stays in place and the tip swings most. The
            // width shrinks with 1 - t * t towards a point.
            const double x = side + std::sin(t * 7 + phase) * sway * t,
                         half = w * (1 - t * t) * (0.75 + 0.25 * std::sin(t * 34));
            left.emplace_back(x - half, y - h * t), right.emplace_back(x + half, y - h * t);
        }
        // The right side is appended from tip to foot, so the outline goes up one side and down
        // the other. In the same direction it would cross itself.
        left.insert(left.end(), right.rbegin(), right.rend());
        polygon(s.pen, left);
        const auto own = c.lighter(chance.between(0, 0.2)).darker(chance.between(0, 0.35));
        s.pen.fill(linear(0, y - h, 0, y, {{0, own.lighter(0.2)}, {1, own.darker(0.4)}}));
    }
}

void reef(Scene& s, Arguments& in) {
    const double y = in.number(), tall = in.number();
    const auto colours = in.colours();
    Chance chance(static_cast<std::uint64_t>(y + tall));
    for (int i = 0; i < 44; ++i) {
        // Plants alternate between the two sides. Squaring u gathers them near the edges, and
        // those further in are up to half as tall.
        const double u = chance.unit(), side = i % 2 ? u * u * 470 : width - u * u * 470,
                     h = tall * chance.between(0.25, 0.9) * (1 - u * 0.5);
        const auto c = colours[chance.next() % colours.size()].darker(chance.between(0, 0.35));
        const double foot = y + chance.between(0, 40);
        const int kind = static_cast<int>(chance.next() % 3);
        // White gives only the shape; the colour comes in with emboss(). In this small picture a
        // plant's foot is at (0.8 h, 1.2 h), which is what the final draw subtracts to set it down
        // at side and foot. For h = 100 that is (80, 120) in a picture of 160 x 135.
        auto plant = drawn(h * 1.6, h * 1.35, s.scale, [&](Pen& pen) {
            pen.use(white);
            if (kind == 0) branch(pen, h * 0.8, h * 1.2, -pi / 2, h * 0.36, h * 0.11, chance, 4);
            if (kind == 1) // a fan of fingers
                for (int k = -4; k <= 4; ++k) {
                    cairo_move_to(pen, h * 0.8, h * 1.2);
                    cairo_curve_to(pen, h * 0.8, h * 0.9, h * (0.8 + k * 0.09), h * 0.8, h * (0.8 + k * 0.13),
                                   h * (0.35 + std::abs(k) * 0.07));
                    pen.stroke(white, h * 0.085);
                }
            if (kind == 2) // a round one
                circle(pen, h * 0.8, h * 0.95, h * 0.38), pen.fill(white);
        });
        // The holes must be cut before embossing, so that the relief is made from the pierced
        // shape. CLEAR removes alpha whatever the source is, so no colour is set.
        if (kind == 2) {
            Pen holes(plant);
            cairo_set_operator(holes, CAIRO_OPERATOR_CLEAR);
            for (int k = 0; k < 26; ++k)
                circle(holes, h * 0.8 + chance.between(-0.34, 0.34) * h, h * 0.95 + chance.between(-0.34, 0.34) * h,
                       h * 0.022),
                    cairo_fill(holes);
        }
        s.pen.draw(emboss(plant, candy(c), std::max(2.0, h * 0.045)), side - h * 0.8, foot - h * 1.2);
    }
}

void sea(Scene& s, Arguments& in) {
    const double y = in.number();
    const auto c = in.colour(), glitter = in.colour();
    Chance chance(23);
    cairo_rectangle(s.pen, 0, y, width, height - y);
    s.pen.fill(linear(0, y, 0, height, {{0, c.lighter(0.12)}, {0.15, c}, {1, c.darker(0.55)}}));
    s.add(s.layer([&](Pen& pen) {
        for (int i = 0; i < 900; ++i) {
            // The power crowds the glitter near the horizon, where t is 0. Towards the viewer the
            // flecks grow longer and thicker, and their path widens from 130 to 550 on either side
            // of the middle.
            const double t = std::pow(chance.unit(), 1.7), wy = y + t * (height - y), w = 4 + t * 46 * chance.unit();
            const double middle = width / 2 + chance.between(-1, 1) * (130 + t * 420);
            cairo_save(pen);
            cairo_translate(pen, middle, wy);
            cairo_scale(pen, w, 0.7 + t * 2);
            circle(pen, 0, 0, 1);
            // Restoring before the fill keeps the path, which cairo doesn't save with the state,
            // but drops the scaling: the unit circle stays an ellipse.
            cairo_restore(pen);
            pen.fill(glitter.alpha(chance.between(0.05, 0.5) * (1 - t * 0.5)));
        }
    }));
}

void bubbles(Scene& s, Arguments& in) {
    Chance chance(41);
    for (int i = static_cast<int>(in.number()); i > 0; --i) {
        // The fourth power keeps most bubbles small: a unit() of 0.5 gives a radius of 3.25, while
        // the largest approach 22.
        const double r = 2 + std::pow(chance.unit(), 4) * 20, x = chance.between(0, width),
                     y = chance.between(0, height);
        circle(s.pen, x, y, r);
        s.pen.fillKeep(radial(
            x, y, r, {{0, Colour(1, 1, 1, 0.02)}, {0.7, Colour(0.7, 0.95, 1, 0.08)}, {1, Colour(0.85, 1, 1, 0.4)}}));
        s.pen.stroke(Colour(0.9, 1, 1, 0.4), 0.7);
        circle(s.pen, x - r * 0.35, y - r * 0.4, r * 0.2);
        s.pen.fill(Colour(1, 1, 1, 0.8));
    }
}

void bokeh(Scene& s, Arguments& in) {
    const int count = static_cast<int>(in.number());
    const double size = in.number();
    const auto colours = in.colours();
    Chance chance(static_cast<std::uint64_t>(count + size * 5));
    auto discs = s.layer([&](Pen& pen) {
        for (int i = 0; i < count; ++i) {
            const double x = chance.between(0, width), y = chance.between(0, height),
                         r = size * chance.between(0.25, 1);
            // The alpha drawn here replaces the one written in the file. At most 0.3, it stays
            // below 1 even after the rim's factor of 1.3. The list is never empty, because
            // colours() demands at least one.
            const auto c = colours[chance.next() % colours.size()].alpha(chance.between(0.06, 0.3));
            circle(pen, x, y, r);
            pen.fillKeep(radial(x, y, r, {{0, c.alpha(c.a * 0.6)}, {0.82, c}, {1, c.alpha(c.a * 1.3)}}));
            pen.stroke(c, 1);
        }
    });
    blur(discs, 1.6);
    s.add(discs);
}

void sparks(Scene& s, Arguments& in) {
    const int count = static_cast<int>(in.number());
    const auto colours = in.colours();
    Chance chance(static_cast<std::uint64_t>(count * 7 + 3));
    s.add(s.layer([&](Pen& pen) {
        for (int i = 0; i < count; ++i) {
            const double x = chance.between(0, width), y = chance.between(0, height), r = chance.between(0.8, 2.6);
            const auto c = colours[chance.next() % colours.size()];
            circle(pen, x, y, r * 7);
            pen.fill(radial(x, y, r * 7, {{0, c.alpha(0.55)}, {0.3, c.alpha(0.16)}, {1, c.alpha(0)}}));
            circle(pen, x, y, r);
            pen.fill(c.lighter(0.6));
        }
    }));
}

void figure(Scene& s, Arguments& in) {
    const auto glyph = in.word();
    const double x = in.number(), y = in.number(), size = in.number(), soft = in.number(0), shade = in.number(0);
    // Blur and shade may be left out, but a shade can only follow a blur, even one of 0. The
    // margin grows with the blur to give it room to spread.
    auto shape = emoji(glyph, size, s.scale, soft * 3 + 2);
    // A full silhouette hides all modelling, so the rounding is skipped for it.
    if (shade < 1) shape = rounded(shape, size * 0.12, 0.5);
    if (shade > 0) {
        Pen pen(shape);
        // ATOP paints only where the figure already is and keeps its alpha; without it the tint
        // would fill the whole rectangle. The blur comes after, so that it softens figure and tint
        // together.
        cairo_set_operator(pen, CAIRO_OPERATOR_ATOP);
        pen.cover(s.tint.alpha(shade));
    }
    if (soft > 0) blur(shape, soft);
    s.pen.drawCentred(shape, x, y);
}

// Holds for the figures on later lines, until the next tint. Its own alpha doesn't matter to them,
// since figure() puts the shade in its place.
void tint(Scene& s, Arguments& in) { s.tint = in.colour(); }

void fog(Scene& s, Arguments& in) {
    const double y = in.number(), tall = in.number();
    const auto c = in.colour();
    cairo_rectangle(s.pen, 0, y, width, tall);
    s.pen.fill(linear(0, y, 0, y + tall, {{0, c.alpha(0)}, {0.5, c}, {1, c.alpha(0)}}));
}

void vignette(Scene& s, Arguments& in) {
    const double strength = in.number();
    // Clear up to 387 units from a centre slightly above the middle. The lower corners are about
    // 772 away, or 0.9 of the radius, and so get roughly three quarters of the strength.
    s.pen.cover(radial(width / 2, height * 0.46, 860,
                       {{0.45, Colour(0, 0, 0, 0)},
                        {0.8, Colour(0.02, 0, 0.06, strength * 0.5)},
                        {1, Colour(0.02, 0, 0.06, strength)}}));
}

// A painter can be named in a scene only if it has a row here. The order of rows is free, but if a
// word stood twice, the first row would win.
constexpr struct {
    std::string_view word;
    void (*paint)(Scene&, Arguments&);
} layers[] = {
    {"wallpaper", wallpaper}, {"wardrobe", wardrobe}, {"bigtop", bigTop},     {"awning", awning},
    {"pennants", pennants},   {"sky", sky},           {"light", light},       {"rays", rays},
    {"stars", stars},         {"disc", disc},         {"clouds", clouds},     {"hills", hills},
    {"dunes", dunes},         {"pyramid", pyramid},   {"skyline", skyline},   {"trees", trees},
    {"grass", grass},         {"kelp", kelp},         {"reef", reef},         {"sea", sea},
    {"bubbles", bubbles},     {"bokeh", bokeh},       {"sparks", sparks},     {"figure", figure},
    {"tint", tint},           {"fog", fog},           {"vignette", vignette}, {"curtain", curtain},
    {"boards", boards},       {"coins", coins},       {"mesas", mesas},       {"house", house},
    {"planks", planks},       {"shelf", shelf},       {"islands", islands},   {"route", route},
    {"balloon", balloon},     {"peaks", peaks},       {"flag", flag},         {"rain", rain},
    {"gables", gables},       {"lamp", lamp},         {"cottages", cottages}, {"firs", firs},
    {"snowfall", snowfall},   {"globe", globe},       {"barn", barn},         {"fence", fence},
};
} // namespace

const std::string& Arguments::word() {
    // The lines after fail() count on it not returning; otherwise the index would lie past the
    // last word.
    if (!more()) _line.fail(fmt::format("\"{}\" wants more", _line.word()));
    return _line.words()[_at++];
}

bool Arguments::says(std::string_view word) {
    const bool isThere = more() && _line.words()[_at] == word;
    // Adds 1 on a match and 0 otherwise, so a word that doesn't fit is still there for the next
    // reader.
    _at += isThere;
    return isThere;
}

double Arguments::number() {
    if (!more()) _line.fail(fmt::format("\"{}\" wants another number", _line.word()));
    return _line.number(_at++);
}

Colour Arguments::colour() {
    Colour colour;
    const auto& text = word();
    if (!Colour::parse(text, colour)) _line.fail(fmt::format("\"{}\" is no colour; write #rrggbb or #rrggbbaa", text));
    return colour;
}

std::vector<Colour> Arguments::colours() {
    // The first colour is read unconditionally, so an empty list ends in an error and callers may
    // index the result. It takes everything up to the end of the line, so nothing can be read
    // after it.
    std::vector<Colour> all{colour()};
    while (more()) all.push_back(colour());
    return all;
}

Font Arguments::face() {
    static constexpr Font faces[] = {fonts::heavy,
                                     fonts::narrow,
                                     fonts::script,
                                     {"Vollkorn", "Black"},
                                     {"Lobster Two", "Bold"},
                                     {"Kaushan Script", ""},
                                     {"Cherry Bomb", ""},
                                     {"StayPuft", ""},
                                     {"Apropal", "Bold"},
                                     {"National Park", "Heavy"},
                                     {"Oldania ADF Std", "Bold"},
                                     {"Klaudia", "Bold"},
                                     {"Gamaliel", ""}};
    // The position of the word in this list picks the font from faces, so both lists must keep the
    // same order and length: "roman" is the fourth here and gets Vollkorn Black.
    return faces[_line.choice(word(), {"heavy", "narrow", "script", "roman", "sign", "brush", "bubble", "toy", "poster",
                                       "park", "elfin", "celtic", "gothic"})];
}

void Arguments::end() const {
    if (more()) _line.fail(fmt::format("\"{}\" is too much", _line.words()[_at]));
}

// Stops at the first line that fails, be it for an unknown word, a bad argument or one too many,
// and then yields no picture.
Picture paintScene(const Outline& scene, double scale, double top) {
    Scene stage(scale, top);
    // Has the same order as layers, since the position found here is used as an index there.
    // Sorting or filtering it would call the wrong painters.
    std::vector<std::string> known;
    for (auto& [word, paint] : layers) known.emplace_back(word);
    for (auto line : scene.each()) {
        const auto found = std::find(known.begin(), known.end(), line->word());
        if (found == known.end()) {
            const auto close = nearest(line->word(), known);
            line->fail(fmt::format("no scenery is called \"{}\"{}", line->word(),
                                   close.empty() ? "" : "; did you mean \"" + close + "\"?"));
        }
        Arguments arguments(*line);
        layers[found - known.begin()].paint(stage, arguments);
        // Can only be checked after painting, because each painter decides for itself how many
        // words it reads.
        arguments.end();
    }
    // Comes last so that the grain lies evenly over all layers, blurred and sharp alike.
    grain(stage.picture, 0.012);
    return stage.picture;
}

} // namespace zumo::packer
