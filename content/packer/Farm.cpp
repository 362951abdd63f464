/*
 * Paints a barn and a fence into a scene, both in proportions of a given height, so that they can
 * stand near or far. Later shapes cover earlier ones, so the order of painting is the order from
 * back to front. Chance is seeded from the measures, which ties the irregular boards and posts to
 * the size.
 */
#include "content/packer/Scene.h"

namespace zumo::packer {

using namespace paint;

/// Its foot at Y, with the gate open and the loft lit.
void barn(Scene& s, Arguments& in) {
    // u is a hundredth of the height and all other measures build on it: a barn 200 high has u = 2
    // and is 184 wide.
    const double middle = in.number(), foot = in.number(), h = in.number(), u = h / 100, w = 92 * u;
    const auto c = in.colour();
    const Colour trim(0xFFF2DC), dark(0x2A1410);
    // With more above zero this is the roof, which ends 46 u above the foot; with zero it is the
    // whole front down to the ground. The roof is filled first, so that only its overhang shows
    // around the front.
    const auto outline = [&](double more) { // a roof that breaks halfway, as barns have it
        polygon(s.pen, {{middle - w / 2 - more, foot + (more > 0 ? -46 * u : 0)},
                        {middle - w / 2 - more, foot - 48 * u},
                        {middle - w * 0.34 - more * 0.6, foot - 80 * u - more},
                        {middle, foot - 98 * u - more},
                        {middle + w * 0.34 + more * 0.6, foot - 80 * u - more},
                        {middle + w / 2 + more, foot - 48 * u},
                        {middle + w / 2 + more, foot + (more > 0 ? -46 * u : 0)}});
    };
    outline(5 * u);
    s.pen.fill(linear(0, foot - h, 0, foot - 40 * u, {{0, Colour(0x8A94A8)}, {0.5, Colour(0x5A6278)}, {1, dark}}));
    outline(0);
    cairo_save(s.pen);
    // Keeps boards and shading within the front. The last board would stick out otherwise, as 92 u
    // is not a whole number of boards 4.2 u wide.
    cairo_clip(s.pen);
    s.pen.cover(linear(middle - w / 2, 0, middle + w / 2, 0, {{0, c.darker(0.25)}, {0.7, c}, {1, c.lighter(0.2)}}));
    Chance chance(static_cast<std::uint64_t>(h));
    for (double x = middle - w / 2; x < middle + w / 2; x += 4.2 * u) { // boards
        cairo_rectangle(s.pen, x, foot - h, 4.2 * u, h);
        s.pen.fill(dark.alpha(chance.between(0, 0.2)));
        cairo_rectangle(s.pen, x, foot - h, 0.6 * u, h);
        s.pen.fill(dark.alpha(0.5));
    }
    s.pen.cover(linear(0, foot - h, 0, foot,
                       {{0, Colour(0, 0, 0, 0.35)}, {0.3, Colour(0, 0, 0, 0)}, {1, Colour(0, 0, 0, 0.3)}}));
    cairo_restore(s.pen);
    // The clip used up the path, so it is made again, and it is stroked after the restore so that
    // the clip does not halve the line.
    outline(0), s.pen.stroke(trim, 2.4 * u);
    const auto opening = [&](double x, double y, double wide, double tall) {
        cairo_rectangle(s.pen, x, y, wide, tall);
        // The path is kept for the stroke that follows.
        s.pen.fillKeep(
            radial(x + wide / 2, y + tall, tall * 1.2, {{0, Colour(0xFFD070)}, {0.6, Colour(0xB0602A)}, {1, dark}}));
        s.pen.stroke(trim, 2 * u);
    };
    opening(middle - 15 * u, foot - 36 * u, 30 * u, 36 * u);
    opening(middle - 7 * u, foot - 74 * u, 14 * u, 14 * u);
    for (double side : {-1.0, 1.0}) { // the gate's wings, folded back
        // The gate reaches 15 u to each side of the middle, and the wings stand from 16 u to 32 u.
        const double x = middle + side * 24 * u - 8 * u, y = foot - 36 * u, wide = 16 * u, tall = 36 * u;
        cairo_rectangle(s.pen, x, y, wide, tall);
        s.pen.fillKeep(linear(x, 0, x + wide, 0, {{0, c.lighter(0.12)}, {1, c.darker(0.25)}}));
        s.pen.stroke(trim, 1.8 * u);
        cairo_move_to(s.pen, x, y), cairo_line_to(s.pen, x + wide, y + tall);
        cairo_move_to(s.pen, x + wide, y), cairo_line_to(s.pen, x, y + tall);
        s.pen.stroke(trim, 1.6 * u);
    }
}

void fence(Scene& s, Arguments& in) {
    const double y = in.number(), h = in.number();
    const auto c = in.colour();
    Chance chance(static_cast<std::uint64_t>(y + h));
    const std::vector<Stop> wood{{0, c.lighter(0.35)}, {0.5, c}, {1, c.darker(0.35)}};
    for (double rail : {0.3, 0.68}) {
        // A rail at 0.3 has its top at 0.7 of the height above the ground.
        const double top = y - h * (1 - rail);
        cairo_rectangle(s.pen, 0, top + 3, Scene::width, h * 0.13), s.pen.fill(Colour(0, 0, 0, 0.25));
        cairo_rectangle(s.pen, 0, top, Scene::width, h * 0.13), s.pen.fill(linear(0, top, 0, top + h * 0.13, wood));
    }
    // The height must be above zero, because it sets the step. At 100 the posts begin at 10, 52
    // and 94 and are 17 wide.
    for (double x = h * 0.1; x < Scene::width; x += h * 0.42) {
        const double w = h * 0.17, top = y - h * chance.between(0.96, 1.04);
        polygon(s.pen, {{x, y}, {x, top + w * 0.6}, {x + w / 2, top}, {x + w, top + w * 0.6}, {x + w, y}});
        s.pen.fill(linear(x, 0, x + w, 0, wood));
    }
}

} // namespace zumo::packer
