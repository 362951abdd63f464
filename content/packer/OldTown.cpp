/*
 * Paints two pieces of a street scene with cairo: a row of houses across the whole width and a
 * single lamp. Both take their values from the arguments in a fixed order and then paint from back
 * to front, so later shapes hide parts of earlier ones.
 */
#include "content/packer/Scene.h"

namespace zumo::packer {

using namespace paint;

/// A row of narrow houses with steep roofs. Somebody is still awake in some of them.
void gables(Scene& s, Arguments& in) {
    const double y = in.number(), tall = in.number();
    const auto c = in.colour(), windows = in.colour();
    // One seeded source serves the whole row. A draw added or left out shifts the ones after it
    // and so changes all later houses.
    Chance chance(static_cast<std::uint64_t>(in.number(1)) * 31 + 7);
    for (double x = -30; x < Scene::width;) {
        const double w = chance.between(84, 138), wall = tall * chance.between(0.52, 0.78), roof = w * 0.62;
        const double top = y - wall, middle = x + w / 2;
        const auto own = c.lighter(chance.between(0, 0.07));
        const auto brick = linear(0, top - roof, 0, y, {{0, own.lighter(0.1)}, {0.5, own}, {1, own.darker(0.55)}});
        const double chimney = x + w * chance.between(0.16, 0.3);
        // Wall and roof are painted over the chimney's foot, so it has to come first.
        cairo_rectangle(s.pen, chimney, top - roof * 0.9, w * 0.13, roof), s.pen.fill(brick);
        cairo_rectangle(s.pen, x, top, w + 1, wall), s.pen.fill(brick);
        polygon(s.pen, {{x - 7, top + 2}, {middle, top - roof}, {x + w + 7, top + 2}});
        s.pen.fill(linear(x, 0, x + w, 0, {{0, own.darker(0.2)}, {0.5, own.darker(0.5)}, {1, own.darker(0.7)}}));
        // With y at 600 and a wall of 200, floors begin at 420, 482 and 544; the next, 606, is
        // past the limit of 550. A window is 36 high, so the lowest ends above the ground.
        for (double floor = top + 20; floor < y - 50; floor += 62)
            for (double at : {0.27, 0.73}) {
                const double left = x + w * at - 11;
                const bool isLit = chance.unit() < 0.45;
                if (isLit)
                    s.pen.cover(radial(left + 11, floor + 18, 46, {{0, windows.alpha(0.4)}, {1, windows.alpha(0)}}));
                roundRect(s.pen, left, floor, 22, 36, 9);
                s.pen.fill(isLit ? windows : own.darker(0.75));
                cairo_rectangle(s.pen, left + 10, floor, 2, 36), s.pen.fill(own.darker(0.6));
                cairo_rectangle(s.pen, left, floor + 17, 22, 2), s.pen.fill(own.darker(0.6));
            }
        x += w;
    }
}

/// A gas lamp with its foot at Y.
void lamp(Scene& s, Arguments& in) {
    const double x = in.number(), y = in.number(), tall = in.number();
    const auto light = in.colour();
    // At a height of 200, u is 2. The post begins 26 u below the top and is 74 u long, so it ends
    // at y.
    const double u = tall / 100, head = y - tall;
    const auto post = s.layer([&](Pen& p) {
        cairo_rectangle(p, x - 1.8 * u, head + 26 * u, 3.6 * u, 74 * u), p.fill(white);
        roundRect(p, x - 6 * u, y - 7 * u, 12 * u, 7 * u, 2 * u), p.fill(white);
        roundRect(p, x - 10 * u, head + 31 * u, 20 * u, 2.4 * u, u), p.fill(white);
        polygon(p, {{x - 9 * u, head + 5 * u}, {x, head - 3 * u}, {x + 9 * u, head + 5 * u}}), p.fill(white);
        polygon(p, {{x - 8 * u, head + 5 * u},
                    {x + 8 * u, head + 5 * u},
                    {x + 5 * u, head + 26 * u},
                    {x - 5 * u, head + 26 * u}});
        p.stroke(white, 1.6 * u);
    });
    s.add(s.layer([&](Pen& p) {
        p.cover(
            radial(x, head + 15 * u, 74 * u, {{0, light.alpha(0.85)}, {0.25, light.alpha(0.35)}, {1, light.alpha(0)}}));
    }));
    // The same four corners as the lantern's outline in the post's layer; the two must change
    // together.
    polygon(
        s.pen,
        {{x - 8 * u, head + 5 * u}, {x + 8 * u, head + 5 * u}, {x + 5 * u, head + 26 * u}, {x - 5 * u, head + 26 * u}});
    s.pen.fill(radial(x, head + 17 * u, 16 * u, {{0, white}, {0.35, light.lighter(0.5)}, {1, light}}));
    s.pen.draw(glow(post, Colour(0, 0, 0, 0.6), 3), 0, 2);
    s.pen.draw(emboss(post, ebony, 2.5 * u), 0, 0);
}

} // namespace zumo::packer
