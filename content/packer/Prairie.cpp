/*
 * Paints a wooden house front with its sign, and scenery to go with it: flat rocks, that house at
 * a given spot, a boarded wall and a shelf. paintHouse() returns a picture, lit or dark; the
 * scenery functions read their arguments in turn from a line of a scene and paint straight on its
 * pen. Later shapes cover earlier ones, so the order of the steps is the order of depth.
 * Unevenness comes from seeded chances, where one draw more or less changes whatever is drawn
 * after it.
 */
#include "content/packer/Houses.h"
#include "content/packer/Scene.h"
#include "content/packer/paint/Widgets.h"

namespace zumo::packer {

using namespace paint;

namespace {
/// Boards that lie above each other, weathered differently.
void weatherboard(Pen& pen, double x, double y, double w, double h, double board, const Colour& c, Chance& chance) {
    // The last board is cut to what is left, but its gradient still spans a whole board, so it
    // looks cropped and not squeezed: with h 12 and board 5 they are 5, 5 and 2 tall. `board` has
    // to be positive for the loop to end.
    for (double at = y; at < y + h; at += board) {
        const double tall = std::min(board, y + h - at);
        const auto own = c.lighter(chance.between(0, 0.1)).darker(chance.between(0, 0.14));
        cairo_rectangle(pen, x, at, w, tall);
        pen.fill(linear(0, at, 0, at + board,
                        {{0, own.lighter(0.2)}, {0.25, own}, {0.85, own.darker(0.22)}, {1, own.darker(0.6)}}));
    }
}

// The measures are those of the glass alone. The frame reaches a tenth of w beyond it on each
// side, so a pane 14 wide takes up 16.8; leave room for that.
void pane(Pen& pen, double x, double y, double w, double h, bool lit) {
    const double rim = w * 0.1;
    cairo_rectangle(pen, x - rim, y - rim, w + 2 * rim, h + 2 * rim), pen.fill(Colour(0x4A2412));
    cairo_rectangle(pen, x - rim * 0.5, y - rim * 0.5, w + rim, h + rim), pen.fill(Colour(0xF4E2BC));
    cairo_rectangle(pen, x, y, w, h);
    pen.fill(
        lit ? linear(x, y, x, y + h, {{0, Colour(0xFFF8C0)}, {0.5, Colour(0xFFD050)}, {1, Colour(0xFF9A2A)}})
            : linear(x, y, x + w, y + h, {{0, Colour(0x8AD0E0)}, {0.45, Colour(0x2A5A78)}, {1, Colour(0x16304A)}}));
    cairo_rectangle(pen, x + w / 2 - rim * 0.25, y, rim * 0.5, h), pen.fill(Colour(0xF4E2BC));
    cairo_rectangle(pen, x, y + h / 2 - rim * 0.25, w, rim * 0.5), pen.fill(Colour(0xF4E2BC));
}
} // namespace

// Everything is measured in u, a hundredth of the width, so one drawing serves all sizes. The
// weathering is seeded by the length of the sign: a house looks the same whenever it is painted,
// and signs of equal length weather alike.
Picture paintHouse(const House& house, double h, double scale, bool open) {
    const double w = h * houseShape, u = w / 100, foot = h - 3 * u;
    const auto& c = house.colour;
    Chance chance(house.sign.size() * 7 + 3);
    return drawn(w, h, scale, [&](Pen& pen) {
        // The front is taller than the house behind it, and cut out at the top.
        const double top = 12 * u, eaves = 30 * u, porch = foot - 46 * u;
        // Takes a bare cairo_t because both the mask and the main pen trace it. Filling, stroking
        // and clipping use the path up, so each of them needs it traced anew.
        const auto outline = [&](cairo_t* p) {
            cairo_move_to(p, 8 * u, foot), cairo_line_to(p, 8 * u, eaves), cairo_line_to(p, 18 * u, eaves);
            cairo_curve_to(p, 18 * u, top + 6 * u, 30 * u, top + 8 * u, 34 * u, top);
            cairo_line_to(p, 66 * u, top);
            cairo_curve_to(p, 70 * u, top + 8 * u, 82 * u, top + 6 * u, 82 * u, eaves);
            cairo_line_to(p, 92 * u, eaves), cairo_line_to(p, 92 * u, foot), cairo_close_path(p);
        };
        const auto front = drawn(w, h, scale, [&](Pen& p) { outline(p), p.fill(white); });
        pen.draw(glow(front, open ? Colour(0xFFE070) : Colour(0, 0, 0, 0.7), (open ? 5 : 3) * u, open ? 1.8 : 1), 0,
                 open ? 0 : u);
        // The boards and the shading cover the whole picture and get their shape from this clip.
        // It has to be lifted before the outline is stroked, or the outer half of that line would
        // be lost.
        cairo_save(pen);
        outline(pen), cairo_clip(pen);
        weatherboard(pen, 0, 0, w, h, 5.2 * u, c, chance);
        cairo_rectangle(pen, 0, 0, w, h);
        pen.fill(
            linear(0, 0, w, 0, {{0, Colour(1, 1, 1, 0.12)}, {0.4, Colour(0, 0, 0, 0)}, {1, Colour(0, 0, 0, 0.34)}}));
        cairo_restore(pen);
        outline(pen), pen.stroke(Colour(0x4A2412), 3.2 * u);
        outline(pen), pen.stroke(Colour(0xF8E6C0), 1.6 * u);

        for (double x : {19.0, 67.0}) pane(pen, x * u, eaves + 26 * u, 14 * u, 12.5 * u, open);
        pen.drawCentred(rounded(emoji(house.figure, 17 * u, scale, 3 * u), 3 * u, 0.5), 50 * u, eaves - 5 * u);

        // Below the porch: shade, two windows, and the door.
        cairo_rectangle(pen, 8 * u, porch, 84 * u, foot - porch);
        pen.fill(linear(0, porch, 0, foot,
                        {{0, Colour(0x1A0A10, 0.75)}, {0.6, Colour(0x1A0A10, 0.35)}, {1, Colour(0x1A0A10, 0.2)}}));
        // Painted after the shade, so that the panes keep their full brightness. They mirror each
        // other about 50: from 17 to 31 and from 69 to 83.
        for (double x : {17.0, 69.0}) pane(pen, x * u, porch + 15 * u, 14 * u, 17 * u, open);
        cairo_rectangle(pen, 37 * u, porch + 9 * u, 26 * u, foot - porch - 9 * u), pen.fill(Colour(0x3A1A0C));
        cairo_rectangle(pen, 39 * u, porch + 11 * u, 22 * u, foot - porch - 11 * u);
        pen.fill(open ? linear(0, porch, 0, foot, {{0, white}, {0.4, Colour(0xFFE88A)}, {1, Colour(0xFFA82A)}})
                      : linear(0, porch, 0, foot, {{0, Colour(0x140810)}, {1, Colour(0x40202A)}}));
        for (double side : {-1.0, 1.0}) { // swing doors, pushed aside when somebody is in
            // The doorway runs from 39 to 61. Closed, the right wing spans 50.1 to 60.5 and nearly
            // meets the left one; open, it is a narrow strip from 57.5 to 60.9 at the jamb.
            const double wide = open ? 3.4 * u : 10.4 * u, x = 50 * u + side * (open ? 9.2 : 5.3) * u - wide / 2;
            roundRect(pen, x, porch + 19 * u, wide, 18 * u, 1.5 * u);
            pen.fillKeep(linear(0, porch + 19 * u, 0, porch + 37 * u,
                                {{0, c.mix(Colour(0xE8A860), 0.6)}, {1, Colour(0x7A4020)}}));
            pen.stroke(Colour(0x3A1A0C), 0.8 * u);
            for (double slat = 22; slat < 35; slat += 3.2) {
                cairo_rectangle(pen, x + wide * 0.18, porch + slat * u, wide * 0.64, 1.1 * u);
                pen.fill(Colour(0x3A1A0C, 0.7));
            }
        }
        // The light falls over windows and doors, but the roof and the posts come later and stay
        // clear of it.
        if (open)
            pen.cover(radial(50 * u, foot - 16 * u, 42 * u, {{0, Colour(0xFFE890, 0.75)}, {1, Colour(0xFFC040, 0)}}));

        polygon(pen,
                {{10 * u, porch - 4 * u}, {90 * u, porch - 4 * u}, {98 * u, porch + 8 * u}, {2 * u, porch + 8 * u}});
        pen.fillKeep(linear(0, porch - 4 * u, 0, porch + 8 * u, {{0, Colour(0xA05A38)}, {1, Colour(0x6A3018)}}));
        pen.stroke(Colour(0x3A1A0C), u);
        // The lines fan out with the slanting roof: the one at 14 ends at 7.52, the one at 86 at
        // 92.48, while the edges go from 10 to 2 and from 90 to 98.
        for (double x = 14; x < 90; x += 6) { // shingles
            cairo_move_to(pen, x * u, porch - 4 * u), cairo_line_to(pen, (x + (x - 50) * 0.18) * u, porch + 8 * u);
            pen.stroke(Colour(0x3A1A0C, 0.5), 0.7 * u);
        }
        for (double x : {5.0, 32.0, 64.5, 91.5}) {
            cairo_rectangle(pen, x * u, porch + 8 * u, 3.5 * u, foot - porch - 8 * u);
            pen.fill(linear(x * u, 0, (x + 3.5) * u, 0,
                            {{0, Colour(0xF0C890)}, {0.5, Colour(0xB87848)}, {1, Colour(0x6A3A20)}}));
        }
        cairo_rectangle(pen, u, foot - 3 * u, 98 * u, 5 * u);
        pen.fill(linear(0, foot - 3 * u, 0, foot + 2 * u,
                        {{0, Colour(0xD8A068)}, {0.3, Colour(0x9A6038)}, {1, Colour(0x4A2818)}}));

        plate(pen, 9 * u, eaves + 4 * u, 82 * u, 19 * u,
              {.top = c.darker(0.35), .bottom = c.darker(0.75), .radius = 4 * u, .rim = 1.4 * u, .metal = &gold},
              scale);
        pen.drawCentred(sign(lettering(house.sign, Font{"Vollkorn", "Black", 17 * u}, scale, 4 * u, 74 * u),
                             {.bevel = 0.9 * u, .outlineWidth = 0.9 * u, .haloRadius = 0.6 * u, .drop = 0.5 * u}),
                        50 * u, eaves + 13.5 * u);
    });
}

/// Rocks with flat tops, in layers of stone.
void mesas(Scene& s, Arguments& in) {
    // The order of these reads is the order of the words in the scene's line. The seed comes last,
    // may be left out, and steers both the chances and the noise.
    const double y = in.number(), tall = in.number();
    const auto c = in.colour();
    const auto seed = static_cast<std::uint32_t>(in.number(1));
    Chance chance(seed * 19 + 5);
    // The ground is laid first; the feet of the rocks reach 8 below y and so stand in it.
    cairo_rectangle(s.pen, 0, y - 4, Scene::width, Scene::height);
    s.pen.fill(linear(0, y - 4, 0, y + tall, {{0, c.lighter(0.3)}, {1, c.darker(0.15)}}));
    // Starts and ends beyond the edges, so that rocks may be cut off by the border. The step grows
    // with `tall`, which must be positive.
    for (double x = chance.between(-60, 60); x < Scene::width + 80;) {
        const double half = tall * chance.between(0.25, 0.75), h = tall * chance.between(0.5, 1), top = y - h,
                     ledge = y - h * 0.42;
        std::vector<std::pair<double, double>> rock{{x - half * 2, y + 8}, {x - half * 1.25, ledge}};
        // Left cliff upwards, then right cliff downwards, so that the outline goes round once
        // without crossing itself. With a rock 100 high the cliffs fill the upper 58 and the slope
        // below the ledge the rest.
        for (double side : {-1.0, 1.0})
            for (int i = 0; i <= 6; ++i) { // the cliffs are not quite straight
                const double t = side < 0 ? i / 6.0 : 1 - i / 6.0;
                rock.emplace_back(x + side * half * (1.1 - 0.12 * t + chance.between(-0.03, 0.03)),
                                  ledge + (top - ledge) * t);
            }
        rock.emplace_back(x + half * 1.25, ledge), rock.emplace_back(x + half * 2, y + 8);
        cairo_save(s.pen);
        polygon(s.pen, rock), cairo_clip(s.pen);
        s.pen.cover(
            linear(0, top, 0, y + 20, {{0, c.lighter(0.3)}, {0.2, c}, {0.6, c.darker(0.22)}, {1, c.lighter(0.3)}}));
        // A layer fills 35 to 70 percent of the way to the next one, so bare rock shows between
        // them.
        for (double band = top + 6, next; band < y - 10; band = next) { // layers of stone
            next = band + chance.between(10, 34);
            const double thick = (next - band) * chance.between(0.35, 0.7);
            // The height of the band goes into the noise, which gives each layer its own wave. The
            // lower edge is read at a slightly shifted place, so the thickness varies along the
            // layer.
            const auto edge = [&](double at, double below) {
                return band + below + 9 * noise(at / 45, band / 20, 3, seed);
            };
            cairo_move_to(s.pen, x - half * 2, edge(x - half * 2, 0));
            for (double at = x - half * 2; at <= x + half * 2; at += 5) cairo_line_to(s.pen, at, edge(at, 0));
            for (double at = x + half * 2; at >= x - half * 2; at -= 5)
                cairo_line_to(s.pen, at, edge(at * 1.02, thick));
            s.pen.fill(chance.unit() < 0.4 ? c.lighter(0.35).alpha(0.22)
                                           : c.darker(0.45).alpha(chance.between(0.12, 0.34)));
        }
        for (int i = 0; i < 11; ++i) { // gullies
            const double at = x + half * chance.between(-1.1, 1.1), w = half * chance.between(0.03, 0.1),
                         deep = top + (ledge - top) * chance.between(0.5, 1.15);
            polygon(s.pen, {{at - w * 0.3, top},
                            {at + w * 0.3, top},
                            {at + w, deep},
                            {at + w * 0.2, deep + 9},
                            {at - w, deep - 5}});
            s.pen.fill(linear(at - w, 0, at + w, 0, {{0, c.darker(0.7).alpha(0.42)}, {1, c.darker(0.6).alpha(0)}}));
        }
        // Light from the left, shade on the right. It comes after layers and gullies to tint them
        // too, and within the clip so that the sky stays untouched.
        s.pen.cover(
            linear(x - half * 1.3, 0, x + half * 1.5, 0,
                   {{0, Colour(1, 0.95, 0.8, 0.34)}, {0.45, Colour(1, 1, 1, 0)}, {1, c.darker(0.8).alpha(0.55)}}));
        cairo_restore(s.pen);
        x += half * chance.between(2.3, 4.6);
    }
}

void house(Scene& s, Arguments& in) {
    // x is the middle of the house and y the lower edge of its picture. The three numbers must be
    // read before House takes the words that follow.
    const double x = in.number(), y = in.number(), tall = in.number();
    const auto picture = paintHouse(House(in), tall, s.scale, false);
    s.pen.draw(picture, x - picture.width() / 2, y - tall);
}

/// The wall of a room, of upright boards.
void planks(Scene& s, Arguments& in) {
    const auto c = in.colour();
    // A fixed seed: every such wall has the same boards and knots, and only the colour differs.
    Chance chance(53);
    for (double x = 0; x < Scene::width;) {
        const double w = chance.between(58, 86);
        const auto own = c.lighter(chance.between(0, 0.09)).darker(chance.between(0, 0.2));
        cairo_save(s.pen);
        cairo_rectangle(s.pen, x, 0, w, Scene::height), cairo_clip(s.pen);
        s.pen.cover(linear(x, 0, x + w, 0,
                           {{0, own.darker(0.7)},
                            {0.04, own.lighter(0.16)},
                            {0.5, own},
                            {0.95, own.darker(0.25)},
                            {1, own.darker(0.75)}}));
        const double knot = chance.between(80, 720), at = x + w * chance.between(0.3, 0.7);
        // Begins and ends 10 outside the board, since knots and noise push the lines sideways and
        // would otherwise bare its edges. The clip removes the surplus.
        for (double grainLine = -10; grainLine < w + 10; grainLine += chance.between(3, 8)) {
            for (double y = 0; y <= Scene::height; y += 12) {
                // The grain bends round the knot. A line through it stays straight, one 12 beside
                // it is pushed 4.5 outwards, one 36 beside it only 2.7, and above and below the
                // push dies away.
                const double away = (x + grainLine - at) / 12,
                             pull = std::exp(-std::pow((y - knot) / 34, 2)) * 9 * away / (1 + away * away);
                const double line = x + grainLine + pull + 3 * noise(y / 160, x + grainLine, 2, 9);
                y == 0 ? cairo_move_to(s.pen, line, y) : cairo_line_to(s.pen, line, y);
            }
            s.pen.stroke(own.darker(0.6).alpha(chance.between(0.08, 0.3)), chance.between(0.8, 2));
        }
        cairo_restore(s.pen);
        x += w;
    }
}

void shelf(Scene& s, Arguments& in) {
    const double x = in.number(), y = in.number(), w = in.number();
    const auto c = in.colour();
    // The brackets begin 10 below y, behind the board of 16 that is painted last. The shadow lies
    // between the two steps and so darkens their upper ends.
    for (double side : {x + w * 0.08, x + w * 0.92}) {
        polygon(s.pen, {{side - 6, y + 10}, {side + 6, y + 10}, {side + 4, y + 46}, {side - 4, y + 46}});
        s.pen.fill(c.darker(0.45));
    }
    cairo_rectangle(s.pen, x, y + 16, w, 16);
    s.pen.fill(linear(0, y + 16, 0, y + 32, {{0, Colour(0, 0, 0, 0.5)}, {1, Colour(0, 0, 0, 0)}}));
    roundRect(s.pen, x, y, w, 16, 3);
    s.pen.fill(linear(0, y, 0, y + 16, {{0, c.lighter(0.45)}, {0.25, c}, {1, c.darker(0.5)}}));
}

} // namespace zumo::packer
