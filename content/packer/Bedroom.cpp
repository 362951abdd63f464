/*
 * Paints two parts of a bedroom: a striped wallpaper with stars, and a wardrobe with eyes in the
 * dark between its doors. Both functions read their arguments one after another, so the order of
 * the reads is the order in which the values must be given. Later strokes cover earlier ones,
 * hence both work from back to front.
 */
#include "content/packer/Scene.h"
#include "content/packer/paint/Widgets.h"

namespace zumo::packer {

using namespace paint;

namespace {
constexpr double width = Scene::width, height = Scene::height;
} // namespace

void wallpaper(Scene& s, Arguments& in) {
    const auto paper = in.colour(), pattern = in.colour();
    s.pen.cover(paper);
    constexpr double stripe = 64;
    for (int i = 0; i * stripe < width; ++i) {
        // The comma keeps path and fill together under the `if`, so only odd stripes are tinted.
        if (i % 2) cairo_rectangle(s.pen, i * stripe, 0, stripe, height), s.pen.fill(pattern.alpha(0.16));
        for (int row = 0; row < 9; ++row) {
            // Stars stand 96 apart, and those on odd stripes begin half a step higher, at 24
            // instead of 72.
            const double x = (i + 0.5) * stripe, y = (row + (i % 2 ? 0.25 : 0.75)) * 96, size = i % 2 ? 11 : 8;
            star(s.pen, x, y, size, size * 0.45, 5, 0.3 * i), s.pen.fill(pattern.alpha(i % 2 ? 0.55 : 0.35));
        }
    }
    // Comes last, so that it darkens stripes and stars alike.
    s.pen.cover(
        linear(0, 0, 0, height, {{0, Colour(0, 0, 0, 0.35)}, {0.4, Colour(0, 0, 0, 0)}, {1, black.alpha(0.3)}}));
}

void wardrobe(Scene& s, Arguments& in) {
    // Nearly all sizes are multiples of u, a hundredth of the height: 500 high gives u = 5 and a
    // width of 210.
    const double x = in.number(), foot = in.number(), h = in.number(), u = h / 100, w = 42 * u, top = foot - h;
    const auto c = in.colour(), eyes = in.colour();
    const auto board = [&](double left, double y, double wide, double tall, double bevel) {
        const auto shape = s.layer([&](Pen& p) { roundRect(p, left, y, wide, tall, 2.5 * u), p.fill(white); });
        s.pen.draw(emboss(shape, {{{0, c.lighter(0.3)}, {0.5, c}, {1, c.darker(0.4)}}, {}, 0, 0.8, 0.5}, bevel), 0, 0);
    };
    const auto whole = s.layer([&](Pen& p) { roundRect(p, x - w / 2, top, w, h, 4 * u), p.fill(white); });
    s.pen.draw(glow(whole, Colour(0, 0, 0, 0.8), 4 * u), 0, 2 * u);
    board(x - w / 2, top + 5 * u, w, h - 8 * u, 2 * u);
    board(x - w / 2 - 2 * u, top, w + 4 * u, 8 * u, 2 * u);
    for (double side : {-1.0, 1.0}) board(x + side * w * 0.38 - 4 * u, foot - 4 * u, 8 * u, 4 * u, u);

    // Inside it is dark, but not empty.
    const double inside = x - w / 2 + 4 * u, doorY = top + 12 * u, doorTall = h - 22 * u;
    cairo_rectangle(s.pen, inside, doorY, w - 8 * u, doorTall);
    s.pen.fill(radial(x, doorY + doorTall * 0.4, h * 0.6, {{0, eyes.darker(0.82)}, {1, Colour(0x08020E)}}));
    for (int pair = 0; pair < 3; ++pair) {
        // (pair * 2 + 1) % 3 gives 1, 0, 2, so the pairs sit 39 u, 18 u and 60 u below doorY and
        // not on one slope.
        const double px = x + (pair - 1) * 4.5 * u, py = doorY + (18 + 21 * ((pair * 2 + 1) % 3)) * u,
                     size = (2.4 - 0.3 * pair) * u;
        for (double side : {-1.0, 1.0}) {
            const double ex = px + side * size * 1.5;
            const auto eye = s.layer([&](Pen& p) { circle(p, ex, py, size), p.fill(white); });
            s.pen.draw(glow(eye, eyes, 2 * u, 1.6), 0, 0);
            s.pen.draw(tinted(eye, eyes.lighter(0.75)), 0, 0);
            // The pupil is shifted the same way in both eyes, so that they look in one direction.
            circle(s.pen, ex + size * 0.25, py + size * 0.1, size * 0.42), s.pen.fill(Colour(0x10041A));
        }
    }
    // Both doors stand ajar.
    for (double side : {-1.0, 1.0}) {
        // The hinges are 17 u from the middle and each door is 6.5 u wide, which leaves 21 u open.
        // Painted after the eyes, the doors cover any glow that reaches them.
        const double wide = 6.5 * u, hinge = x + side * (w / 2 - 4 * u), left = side < 0 ? hinge : hinge - wide;
        board(left, doorY, wide, doorTall, 1.6 * u);
        board(left + 1.4 * u, doorY + 4 * u, wide - 2.8 * u, doorTall * 0.42, u);
        board(left + 1.4 * u, doorY + doorTall * 0.52, wide - 2.8 * u, doorTall * 0.42, u);
        // The knob sits near the door's free edge, 11.9 u from the middle of the wardrobe, at the
        // height of the gap between the two panels.
        const auto knob = s.layer([&](Pen& p) {
            circle(p, hinge - side * (wide - 1.4 * u), doorY + doorTall * 0.5, 1.2 * u), p.fill(white);
        });
        s.pen.draw(emboss(knob, gold, u), 0, 0);
    }
}

} // namespace zumo::packer
