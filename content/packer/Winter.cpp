/*
 * Paints the winter parts of a scene: rows of snowed-in cottages, firs, falling snow and a glass
 * globe around what is already there. The functions outside the unnamed namespace each read their
 * arguments in a fixed order and paint on the scene's pen or on layers of it. Their random numbers
 * come from a Chance seeded with those arguments, not with the clock. All coordinates have y
 * growing downwards, so what is higher has the smaller y. Snow on roofs and branches comes from
 * blanket, and cottages gathers the windows' light on a layer of its own to lay a halo over the
 * finished row.
 */
#include "content/packer/Scene.h"

#include <numbers>

namespace zumo::packer {

using namespace paint;

namespace {
constexpr double pi = std::numbers::pi;
const Colour snow(0xF6FAFF), snowShade(0x9DB4E0);

/// A blanket of snow from left to right along a line, with a soft lower edge that hangs over.
void blanket(Pen& pen, double x0, double y0, double x1, double y1, double thick, Chance& chance) {
    // The normal points up only when the line runs from left to right: with x1 > x0, ny is
    // negative. Swapped ends would hang the thick side underneath.
    const double length = std::hypot(x1 - x0, y1 - y0), nx = (y1 - y0) / length, ny = -(x1 - x0) / length;
    // A line of 100 with a thickness of 10 gets 100 / 16, so 6 waves. Short lines still get two.
    const int waves = std::max(2, static_cast<int>(length / (thick * 1.6)));
    cairo_move_to(pen, x0 + nx * thick, y0 + ny * thick);
    cairo_line_to(pen, x1 + nx * thick, y1 + ny * thick);
    // Here t = 0 is the right end, because the lower edge is drawn on the way back, and drop is
    // measured away from the upper edge.
    const auto at = [&](double t, double drop) {
        return std::pair(x1 + (x0 - x1) * t - nx * drop, y1 + (y0 - y1) * t - ny * drop);
    };
    for (int i = 0; i < waves; ++i) {
        const double deep = thick * chance.between(0.35, 1.1), from = static_cast<double>(i) / waves,
                     to = (i + 1.0) / waves;
        const auto [ax, ay] = at(from, deep);
        const auto [bx, by] = at(to, deep);
        const auto [ex, ey] = at(to, thick * 0.1);
        // The control points lie at the full depth and the ends at a tenth of the thickness, so a
        // wave sags about three quarters of the way. At the deepest, 1.1, that gives 0.75 * 1.1 +
        // 0.25 * 0.1 = 0.85 of the thickness.
        cairo_curve_to(pen, ax, ay, bx, by, ex, ey);
    }
    cairo_close_path(pen);
    const double top = std::min(y0, y1) - thick;
    pen.fill(linear(0, top, 0, std::max(y0, y1) + thick, {{0, white}, {0.6, snow}, {1, snowShade}}));
}

// Paints the window on the scene and its bare pane a second time on the lights, from which the
// halo is made. The bars and the sill go only on the scene and leave the halo whole. The frame,
// bars and sill are measured by the width, so w sets their strength even for a tall window.
void litWindow(Pen& pen, Pen& lights, double x, double y, double w, double h) {
    roundRect(pen, x - w * 0.14, y - w * 0.14, w * 1.28, h + w * 0.28, w * 0.12), pen.fill(Colour(0x3A2018));
    roundRect(pen, x, y, w, h, w * 0.08);
    pen.fill(linear(0, y, 0, y + h, {{0, Colour(0xFFF6B8)}, {0.6, Colour(0xFFD060)}, {1, Colour(0xFF9A38)}}));
    roundRect(lights, x, y, w, h, w * 0.1), lights.fill(Colour(0xFFC860));
    cairo_rectangle(pen, x + w * 0.45, y, w * 0.1, h), pen.fill(Colour(0x5A3420));
    cairo_rectangle(pen, x, y + h * 0.46, w, w * 0.1), pen.fill(Colour(0x5A3420));
    cairo_rectangle(pen, x - w * 0.2, y + h + w * 0.08, w * 1.4, w * 0.18), pen.fill(snow);
}

// foot is the ground line and size the width of the wall. What is drawn later covers what came
// before, so the order runs from the chimney to the snow on the roof.
void cottage(Pen& pen, Pen& lights, double x, double foot, double size, const Colour& wall, Chance& chance) {
    const double w = size, h = size * 0.52, eaves = foot - h, ridge = eaves - size * chance.between(0.42, 0.58),
                 over = size * 0.09, middle = x + w / 2, stack = middle + w * 0.2;
    // The chimney starts before the wall, so that the gable and the snow painted later cover its
    // lower part.
    cairo_rectangle(pen, stack, ridge - size * 0.02, w * 0.12, size * 0.32);
    pen.fill(linear(stack, 0, stack + w * 0.12, 0, {{0, Colour(0xA8604A)}, {1, Colour(0x5A2A2A)}}));
    roundRect(pen, stack - w * 0.02, ridge - size * 0.06, w * 0.16, size * 0.06, size * 0.03), pen.fill(snow);
    for (int i = 0; i < 7; ++i) { // smoke
        // The puffs rise, drift to the right and grow while they fade. The last has t = 1 and with
        // it no opacity, which lets the trail end softly.
        const double t = i / 6.0, sx = stack + w * 0.06 + std::sin(t * 5) * size * 0.05 + t * size * 0.12;
        circle(pen, sx, ridge - size * (0.12 + t * 0.5), size * (0.03 + t * 0.06));
        pen.fill(Colour(0.85, 0.88, 1, 0.3 * (1 - t)));
    }
    polygon(pen, {{x, foot}, {x, eaves}, {middle, ridge}, {x + w, eaves}, {x + w, foot}});
    pen.fill(linear(x, 0, x + w, 0, {{0, wall.lighter(0.16)}, {0.5, wall}, {1, wall.darker(0.4)}}));
    for (double at = x + w * 0.08; at < x + w; at += w * 0.1) {
        cairo_move_to(pen, at, eaves - size * 0.02), cairo_line_to(pen, at, foot);
        pen.stroke(Colour(0, 0, 0, 0.14), size * 0.008);
    }
    const double door = x + w * 0.41;
    roundRect(pen, door, foot - h * 0.66, w * 0.18, h * 0.7, w * 0.08), pen.fill(wall.darker(0.65));
    circle(pen, door + w * 0.09, foot - h * 0.42, w * 0.045);
    pen.stroke(Colour(0x2E8A4A), w * 0.025); // a wreath
    litWindow(pen, lights, x + w * 0.12, foot - h * 0.68, w * 0.17, h * 0.36);
    litWindow(pen, lights, x + w * 0.71, foot - h * 0.68, w * 0.17, h * 0.36);
    circle(pen, middle, eaves - size * 0.09, w * 0.075), pen.fill(Colour(0x3A2018));
    circle(pen, middle, eaves - size * 0.09, w * 0.058), pen.fill(Colour(0xFFE08A));
    circle(lights, middle, eaves - size * 0.09, w * 0.058), lights.fill(Colour(0xFFC860));
    // Both slopes are given from left to right, the left one climbing and the right one falling,
    // because blanket puts the snow on the upper side only in that direction. They start and end
    // beyond the wall, which makes the eaves overhang.
    blanket(pen, x - over, eaves + over * 0.8, middle, ridge, size * 0.07, chance);
    blanket(pen, middle, ridge, x + w + over, eaves + over * 0.8, size * 0.07, chance);
}
} // namespace

void cottages(Scene& s, Arguments& in) {
    // Separate declarators are evaluated in order, so the first number is y. Inside a single
    // call's argument list that order would not be certain.
    const double y = in.number(), tall = in.number();
    const auto colours = in.colours();
    Chance chance(static_cast<std::uint64_t>(y * 3 + tall));
    // An empty layer to collect the window panes of the whole row.
    auto glowing = s.layer([](Pen&) {});
    Pen lights(glowing);
    std::size_t next = 0;
    // The first cottage starts up to 0.4 of the height left of the picture, so the row seems to
    // come in from outside.
    for (double x = chance.between(-tall * 0.4, 0); x < Scene::width; ++next) {
        const double size = tall * chance.between(0.75, 1);
        // The walls take the colours in turn, which needs at least one in the list. One Chance
        // serves the whole row, so an additional draw in cottage changes the cottages after it
        // too.
        cottage(s.pen, lights, x, y + chance.between(0, tall * 0.08), size, colours[next % colours.size()], chance);
        x += size * chance.between(1.25, 1.7);
    }
    // The blur works on a copy and waits for the last cottage, so one pass serves all windows and
    // the halo also falls on neighbouring walls.
    auto halo = glowing.clone();
    blur(halo, tall * 0.09);
    s.add(halo), s.add(halo, 0.8);
}

void firs(Scene& s, Arguments& in) {
    const double y = in.number(), tall = in.number();
    const auto c = in.colour();
    Chance chance(static_cast<std::uint64_t>(in.number(1)) * 41 + 7);
    for (double x = chance.between(-30, 40); x < Scene::width + 40; x += tall * chance.between(0.2, 0.62)) {
        const double h = tall * chance.between(0.6, 1), foot = y + chance.between(0, tall * 0.08);
        constexpr int tiers = 5;
        // The tiers are stacked from the bottom, each covering the tip of the one below. They are
        // 0.3 of h high but only 0.17 apart, so they overlap by 0.13. With h = 100 the half widths
        // go 30, 25, 20, 15, 10 and the top is 106 above the foot.
        for (int tier = 0; tier < tiers; ++tier) {
            const double low = foot - h * 0.08 - h * 0.17 * tier, half = h * (0.3 - 0.05 * tier), top = low - h * 0.3;
            cairo_move_to(s.pen, x, top);
            cairo_curve_to(s.pen, x + half * 0.2, low - h * 0.12, x + half * 0.7, low - h * 0.03, x + half, low);
            cairo_curve_to(s.pen, x + half * 0.4, low + h * 0.045, x - half * 0.4, low + h * 0.045, x - half, low);
            cairo_curve_to(s.pen, x - half * 0.7, low - h * 0.03, x - half * 0.2, low - h * 0.12, x, top);
            s.pen.fill(linear(x - half, 0, x + half, 0, {{0, c.lighter(0.22)}, {0.5, c}, {1, c.darker(0.45)}}));
            // Two strips of snow follow the sides, again from left to right. The right one is
            // thinner, on the side that the gradient darkens.
            blanket(s.pen, x - half * 0.96, low - h * 0.005, x - half * 0.05, top + h * 0.07, h * 0.022, chance);
            blanket(s.pen, x + half * 0.12, top + h * 0.1, x + half * 0.9, low - h * 0.01, h * 0.014, chance);
        }
    }
}

void snowfall(Scene& s, Arguments& in) {
    const int count = static_cast<int>(in.number());
    Chance chance(static_cast<std::uint64_t>(count) + 23);
    for (int i = 0; i < count; ++i) {
        // The sixth power keeps nearly all flakes small: a draw of 0.5 adds about 0.17 to the
        // radius, one of 0.9 adds about 5.8. The big ones are also made paler below, so they look
        // close and out of focus.
        const double near = std::pow(chance.unit(), 6), r = 1.1 + 2.2 * chance.unit() + 11 * near;
        const double x = chance.between(0, Scene::width), y = chance.between(0, Scene::height);
        circle(s.pen, x, y, r);
        s.pen.fill(
            radial(x, y, r,
                   {{0, white.alpha(0.95 - 0.5 * near)}, {0.55, white.alpha(0.7 - 0.4 * near)}, {1, white.alpha(0)}}));
    }
}

// Must come after the parts that are to be seen inside the globe, because it covers all of the
// scene except a circle.
void globe(Scene& s, Arguments& in) {
    const double x = in.number(), y = in.number(), r = in.number();
    const auto room = in.colour(), lamp = in.colour();
    Chance chance(static_cast<std::uint64_t>(r));
    const auto outside = s.layer([&](Pen& pen) {
        pen.cover(linear(0, 0, 0, Scene::height, {{0, room.darker(0.35)}, {1, room}}));
        for (int i = 0; i < 46; ++i) {
            const double lx = chance.between(0, Scene::width), ly = chance.between(0, Scene::height),
                         size = chance.between(12, 38);
            circle(pen, lx, ly, size);
            pen.fill(
                radial(lx, ly, size,
                       {{0, lamp.alpha(0.34)}, {0.8, lamp.alpha(0.42)}, {0.95, lamp.alpha(0.5)}, {1, lamp.alpha(0)}}));
        }
        // Cuts the window out of the layer, through which the scene stays visible. It has to be
        // the last step on this layer, as the operator remains set and would make later drawing
        // erase too.
        cairo_set_operator(pen, CAIRO_OPERATOR_CLEAR);
        circle(pen, x, y, r), cairo_fill(pen);
    });
    s.pen.draw(outside, 0, 0);
    // Glass: thick at its edge, with the light of a window on its shoulder.
    s.add(s.layer([&](Pen& pen) {
        circle(pen, x, y, r);
        // The inner 0.88 of the radius stays quite clear, and the white sets in only towards the
        // rim.
        pen.fill(radial(
            x, y, r, {{0, white.alpha(0)}, {0.88, white.alpha(0)}, {0.97, white.alpha(0.2)}, {1, white.alpha(0.55)}}));
        circle(pen, x, y, r), pen.stroke(white.alpha(0.8), 3);
    }));
    auto shine = s.layer([&](Pen& pen) {
        // The angles are in units of pi, clockwise from the right: 1.08 to 1.34 is the upper left,
        // in two pieces, and 0.1 to 0.2 a fainter answer at the lower right.
        for (auto [from, to, wide, alpha] :
             {std::tuple(1.08, 1.27, 26.0, 0.5), {1.3, 1.34, 20.0, 0.4}, {0.1, 0.2, 16.0, 0.3}}) {
            cairo_arc(pen, x, y, r * 0.945, pi * from, pi * to);
            cairo_set_line_cap(pen, CAIRO_LINE_CAP_ROUND);
            pen.stroke(white.alpha(alpha), wide);
        }
    });
    blur(shine, 3);
    s.add(shine);
}

} // namespace zumo::packer
