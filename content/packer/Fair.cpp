/*
 * Paints the pieces of a fairground into a scene: a striped tent roof seen from within, an awning,
 * and a string of flags. Each function reads its arguments in a fixed order, so the order of the
 * declarations is the order in the scene's text. The awning and the flags are first painted on a
 * layer of their own, so that one shadow can be made from the whole shape.
 */
#include "content/packer/Scene.h"

#include <numbers>

namespace zumo::packer {

using namespace paint;

namespace {
constexpr double width = Scene::width;
}

void bigTop(Scene& s, Arguments& in) {
    const double x = in.number(), y = in.number();
    const auto light = in.colour(), dark = in.colour();
    s.pen.cover(light);
    constexpr int stripes = 32;
    // Only even stripes are painted, and the light ground shows between them. Each is 11.25
    // degrees wide, so i = 2 runs from 22.5 to 33.75.
    for (int i = 0; i < stripes; i += 2) {
        const double from = 2 * std::numbers::pi * i / stripes, to = from + 2 * std::numbers::pi / stripes;
        // A stripe is a triangle with a straight far edge, which comes as near as about 1791 to
        // the centre. The picture must end before that.
        polygon(s.pen, {{x, y},
                        {x + 1800 * std::cos(from), y + 1800 * std::sin(from)},
                        {x + 1800 * std::cos(to), y + 1800 * std::sin(to)}});
        s.pen.fill(dark);
    }
    s.pen.cover(
        radial(x, y, 900,
               {{0, Colour(1, 0.95, 0.7, 0.55)}, {0.25, Colour(1, 0.9, 0.6, 0.1)}, {1, Colour(0.1, 0, 0.1, 0.62)}}));
}

void awning(Scene& s, Arguments& in) {
    const double y = in.number(), tall = in.number();
    const auto first = in.colour(), second = in.colour();
    constexpr int flaps = 16;
    constexpr double flap = width / flaps;
    const auto cloth = s.layer([&](Pen& pen) {
        for (int i = 0; i < flaps; ++i) {
            // One unit too wide, so that the next flap covers the seam.
            cairo_rectangle(pen, i * flap, y, flap + 1, tall - flap / 2);
            // From 0 to pi is the lower half of the circle in cairo, where y grows downwards. Its
            // lowest point is at y + tall.
            cairo_arc(pen, (i + 0.5) * flap, y + tall - flap / 2, flap / 2, 0, std::numbers::pi);
            const auto& c = i % 2 ? first : second;
            pen.fill(
                linear(0, y, 0, y + tall, {{0, c.darker(0.35)}, {0.5, c}, {0.85, c.lighter(0.2)}, {1, c.darker(0.2)}}));
        }
    });
    s.pen.draw(glow(cloth, Colour(0, 0, 0, 0.7), 10), 0, 8);
    s.pen.draw(cloth, 0, 0);
}

void pennants(Scene& s, Arguments& in) {
    const double y = in.number(), sag = in.number();
    const auto colours = in.colours();
    constexpr int count = 21;
    // A parabola that is y at both ends and y + sag in the middle; with a sag of 40 it hangs by 30
    // at t = 0.25.
    const auto at = [&](double t) { return y + sag * 4 * t * (1 - t); };
    const auto line = s.layer([&](Pen& pen) {
        cairo_move_to(pen, 0, at(0));
        for (int i = 1; i <= count; ++i) cairo_line_to(pen, width * i / count, at(1.0 * i / count));
        pen.stroke(Colour(0x3A1A10), 3);
        for (int i = 0; i < count; ++i) {
            const double from = (i + 0.12) / count, to = (i + 0.88) / count;
            // The colours repeat along the string, so at least one is needed.
            const auto& c = colours[static_cast<std::size_t>(i) % colours.size()];
            polygon(
                pen,
                {{width * from, at(from)}, {width * to, at(to)}, {width * (from + to) / 2, at((from + to) / 2) + 46}});
            pen.fill(linear(width * from, 0, width * to, 0, {{0, c.lighter(0.3)}, {0.5, c}, {1, c.darker(0.35)}}));
        }
    });
    s.pen.draw(glow(line, Colour(0, 0, 0, 0.6), 5), 0, 4);
    s.pen.draw(line, 0, 0);
}

} // namespace zumo::packer
