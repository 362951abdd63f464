/*
 * Paints white signs on transparent ground, found by name in a table of painter functions. icon()
 * scales the pen so that a painter's 100 x 100 square fills the picture, then runs the painter.
 * Solid parts are filled or stroked in white, and holes are cut afterwards with the CLEAR
 * operator, which makes pixels transparent again. raisedIcon() takes such a flat sign, gives it a
 * margin and lays the embossed shape over its own shadow.
 */
#include "content/packer/paint/Icons.h"

#include <fmt/format.h>

#include <numbers>
#include <stdexcept>

namespace zumo::paint {

namespace {
constexpr double pi = std::numbers::pi;

void line(Pen& pen, double width) { pen.stroke(white, width); }

// All are drawn in a square of 100 x 100.
void home(Pen& pen) {
    polygon(
        pen,
        {{50, 8}, {94, 48}, {82, 50}, {82, 90}, {60, 90}, {60, 62}, {40, 62}, {40, 90}, {18, 90}, {18, 50}, {6, 48}});
    // The fill keeps the path so that the stroke can follow the same outline. The pen's round
    // joins then soften the corners, and the shape grows by 2.5 units all round.
    pen.fillKeep(white), line(pen, 5);
}
void gear(Pen& pen) {
    // cairo_save() does not cover the path, so each tooth stays in it after the restore and is
    // filled together with the disc. A tooth reaches from 26 to 48 units off the centre and the
    // disc to 34, so they overlap by 8 and no seam shows.
    for (int i = 0; i < 8; ++i) {
        cairo_save(pen);
        cairo_translate(pen, 50, 50);
        cairo_rotate(pen, i * pi / 4);
        roundRect(pen, -10, -48, 20, 26, 5);
        cairo_restore(pen);
    }
    circle(pen, 50, 50, 34);
    pen.fill(white);
    // CLEAR stays set on the pen, so the cut has to be the last step: anything drawn after it
    // would erase too.
    cairo_set_operator(pen, CAIRO_OPERATOR_CLEAR);
    circle(pen, 50, 50, 15), cairo_fill(pen);
}
void letter(Pen& pen) {
    roundRect(pen, 6, 20, 88, 60, 9);
    pen.fill(white);
    cairo_set_operator(pen, CAIRO_OPERATOR_CLEAR);
    cairo_move_to(pen, 12, 27), cairo_line_to(pen, 50, 57), cairo_line_to(pen, 88, 27);
    cairo_set_line_width(pen, 6), cairo_stroke(pen);
}
void friends(Pen& pen) {
    // The smaller figure behind comes first, because the one in front cuts its gap out of it. With
    // s = 1 the head has radius 19 and the hole 25, which leaves 6 units between them.
    for (auto [x, y, s] : {std::tuple{70.0, 36.0, 0.82}, {36.0, 34.0, 1.0}}) {
        if (s == 1) { // a gap around the one in front
            cairo_set_operator(pen, CAIRO_OPERATOR_CLEAR);
            circle(pen, x, y, 25), cairo_fill(pen);
            roundRect(pen, x - 39, y + 20, 78, 60, 30), cairo_fill(pen);
            cairo_set_operator(pen, CAIRO_OPERATOR_OVER);
        }
        circle(pen, x, y, 19 * s);
        pen.fill(white);
        cairo_save(pen);
        // The body is 80 high and would run past the square; the clip ends it in a flat edge at
        // 88. The restore lifts the clip again for the next figure.
        cairo_rectangle(pen, 0, 0, 100, 88), cairo_clip(pen);
        roundRect(pen, x - 32 * s, y + 25 * s, 64 * s, 80, 28 * s);
        pen.fill(white);
        cairo_restore(pen);
    }
}
void lock(Pen& pen) {
    roundRect(pen, 18, 44, 64, 48, 9);
    pen.fill(white);
    // Angles grow clockwise on the screen as y points down, so pi to 0 runs over the top, from
    // (29, 40) to (71, 40). The legs go on to 48, into the body that starts at 44.
    cairo_arc(pen, 50, 40, 21, pi, 0);
    cairo_move_to(pen, 29, 40), cairo_line_to(pen, 29, 48), cairo_move_to(pen, 71, 40), cairo_line_to(pen, 71, 48);
    line(pen, 11);
    cairo_set_operator(pen, CAIRO_OPERATOR_CLEAR);
    circle(pen, 50, 63, 7), cairo_fill(pen);
    polygon(pen, {{47, 64}, {53, 64}, {55, 80}, {45, 80}}), cairo_fill(pen);
}
void spin(Pen& pen) {
    for (double start : {0.15, 0.15 + pi}) {
        cairo_new_path(pen);
        cairo_arc(pen, 50, 50, 34, start, start + pi * 0.72);
        // A flat end keeps the band from bulging into the arrowhead that is set on it.
        cairo_set_line_cap(pen, CAIRO_LINE_CAP_BUTT);
        line(pen, 14);
        const double a = start + pi * 0.72, x = 50 + 34 * std::cos(a), y = 50 + 34 * std::sin(a);
        // (dx, dy) is the direction in which the arc runs at its end, and (dy, -dx) points away
        // from the centre. The tip lies 24 ahead, the other two corners 20 outside and inside the
        // band.
        const double dx = -std::sin(a), dy = std::cos(a);
        polygon(pen, {{x + dx * 24, y + dy * 24}, {x + dy * 20, y - dx * 20}, {x - dy * 20, y + dx * 20}});
        pen.fill(white);
    }
}
void stop(Pen& pen) { roundRect(pen, 16, 16, 68, 68, 12), pen.fill(white); }
void minus(Pen& pen) { roundRect(pen, 10, 39, 80, 22, 8), pen.fill(white); }
void plus(Pen& pen) { minus(pen), roundRect(pen, 39, 10, 22, 80, 8), pen.fill(white); }
void list(Pen& pen) {
    for (double y : {22.0, 50.0, 78.0}) {
        star(pen, 18, y, 13, 6), pen.fill(white);
        roundRect(pen, 38, y - 7, 54, 14, 6), pen.fill(white);
    }
}
void cards(Pen& pen) {
    for (double turn : {-0.3, 0.22}) {
        cairo_save(pen);
        cairo_translate(pen, 50 + turn * 48, 52);
        cairo_rotate(pen, turn);
        // Each card first clears a place 5 units larger on every side, so the second stands apart
        // from the first. The heart is a hole as well. The restore brings back the operator along
        // with the position.
        cairo_set_operator(pen, CAIRO_OPERATOR_CLEAR);
        roundRect(pen, -30, -42, 60, 84, 11), cairo_fill(pen);
        cairo_set_operator(pen, CAIRO_OPERATOR_OVER);
        roundRect(pen, -25, -37, 50, 74, 8), pen.fill(white);
        cairo_set_operator(pen, CAIRO_OPERATOR_CLEAR);
        heart(pen, 0, 2, 36), cairo_fill(pen);
        cairo_restore(pen);
    }
}
void play(Pen& pen) { polygon(pen, {{28, 14}, {84, 50}, {28, 86}}), pen.fillKeep(white), line(pen, 10); }
void back(Pen& pen) { polygon(pen, {{72, 14}, {16, 50}, {72, 86}}), pen.fillKeep(white), line(pen, 10); }
void cross(Pen& pen) {
    cairo_move_to(pen, 22, 22), cairo_line_to(pen, 78, 78), cairo_move_to(pen, 78, 22), cairo_line_to(pen, 22, 78);
    line(pen, 18);
}
void gift(Pen& pen) {
    roundRect(pen, 14, 50, 72, 42, 5), pen.fill(white);
    roundRect(pen, 8, 30, 84, 17, 4), pen.fill(white);
    // `side` mirrors the loops of the bow about x = 50: their outer ends lie at 20 and 80.
    for (int side : {-1, 1}) {
        cairo_move_to(pen, 50, 28);
        cairo_curve_to(pen, 50 + side * 12, 2, 50 + side * 38, 6, 50 + side * 30, 22), cairo_line_to(pen, 50, 28);
        line(pen, 8);
    }
    cairo_set_operator(pen, CAIRO_OPERATOR_CLEAR);
    // The ribbon is a gap that starts 2 units below the top of the lid, so a thin strip still
    // joins both halves under the bow.
    cairo_rectangle(pen, 44, 32, 12, 60), cairo_fill(pen);
}
void basket(Pen& pen) {
    cairo_move_to(pen, 4, 16), cairo_line_to(pen, 20, 16), cairo_line_to(pen, 34, 66), cairo_line_to(pen, 80, 66);
    line(pen, 9);
    polygon(pen, {{26, 26}, {94, 26}, {84, 56}, {35, 56}}), pen.fill(white);
    circle(pen, 42, 84, 8), circle(pen, 74, 84, 8), pen.fill(white);
}

void speaker(Pen& pen) {
    polygon(pen, {{6, 36}, {24, 36}, {48, 14}, {48, 86}, {24, 64}, {6, 64}}), pen.fillKeep(white), line(pen, 4);
}
void sound(Pen& pen) {
    speaker(pen);
    for (double radius : {18.0, 35.0}) {
        cairo_new_path(pen);
        cairo_arc(pen, 52, 50, radius, -0.9, 0.9);
        line(pen, 8);
    }
}
void silence(Pen& pen) {
    speaker(pen);
    cairo_move_to(pen, 62, 36), cairo_line_to(pen, 92, 66);
    cairo_move_to(pen, 92, 36), cairo_line_to(pen, 62, 66);
    line(pen, 9);
}

// A painter can be reached only through its entry here; speaker() has none, as it is just the
// common part of two signs.
constexpr struct {
    std::string_view name;
    void (*draw)(Pen&);
} icons[] = {{"home", home},     {"gear", gear},   {"letter", letter},  {"friends", friends}, {"lock", lock},
             {"spin", spin},     {"stop", stop},   {"plus", plus},      {"minus", minus},     {"list", list},
             {"cards", cards},   {"play", play},   {"back", back},      {"cross", cross},     {"gift", gift},
             {"basket", basket}, {"sound", sound}, {"silence", silence}};
} // namespace

Picture icon(std::string_view name, double size, double scale) {
    for (auto& [known, draw] : icons)
        if (known == name)
            return drawn(size, size, scale, [size, draw = draw](Pen& pen) {
                // Line widths are scaled too: at size 50, a stroke of 10 becomes 5 units wide.
                cairo_scale(pen, size / 100, size / 100);
                draw(pen);
            });
    throw std::logic_error(fmt::format("there is no icon {}", name));
}

Picture raisedIcon(std::string_view name, double size, double scale, const Material* metal) {
    // Room for the shadow, which spreads and is shifted down. The result is larger than `size`:
    // 100 gives 132 x 132.
    const double margin = size * 0.16;
    const auto shape = icon(name, size, scale);
    const auto whole =
        drawn(size + 2 * margin, size + 2 * margin, scale, [&](Pen& pen) { pen.draw(shape, margin, margin); });
    const Material cream{{{0, white}, {0.6, Colour(0xFFF4DC)}, {1, Colour(0xFFD9A0)}}, {}, 0, 0.55, 0.3};
    return drawn(whole.width(), whole.height(), scale, [&](Pen& pen) {
        // The shadow goes first to lie below the shape, and a little lower, as if lit from above.
        pen.draw(glow(whole, Colour(0, 0, 0, 0.8), size * 0.05, 1.6), 0, size * 0.04);
        pen.draw(emboss(whole, metal ? *metal : cream, size * 0.06), 0, 0);
    });
}

} // namespace zumo::paint
