#include "content/packer/paint/Widgets.h"

namespace zumo::paint {

void plate(Pen& pen, double x, double y, double w, double h, const Plate& style, double scale) {
    const double margin = 8;
    auto outer = drawn(w + 2 * margin, h + 2 * margin, scale, [&](Pen& p) {
        roundRect(p, margin, margin, w, h, style.radius);
        p.fill(white);
    });
    pen.draw(glow(outer, Colour(0, 0, 0, 0.5), 4), x - margin, y - margin + 2);
    {
        Pen hole(outer);
        cairo_set_operator(hole, CAIRO_OPERATOR_CLEAR);
        roundRect(hole, margin + style.rim, margin + style.rim, w - 2 * style.rim, h - 2 * style.rim,
                  style.radius - style.rim);
        cairo_fill(hole);
    }
    const double r = style.rim;
    roundRect(pen, x + r * 0.5, y + r * 0.5, w - r, h - r, style.radius - r * 0.5);
    pen.fill(linear(0, y, 0, y + h, {{0, style.bottom.darker(0.3)}, {0.25, style.bottom}, {1, style.top}}));
    roundRect(pen, x + r, y + r, w - 2 * r, (h - 2 * r) * 0.4, style.radius - r);
    pen.fill(linear(0, y, 0, y + h * 0.5, {{0, Colour(0, 0, 0, 0.4)}, {1, Colour(0, 0, 0, 0)}}));
    pen.draw(emboss(outer, *style.metal, r * 0.6), x - margin, y - margin);
}

std::vector<Picture> button(double w, double h, double scale, const Colour& colour, const Picture& label,
                            double radius) {
    const double rim = std::min(5.0, h * 0.07);
    const auto face = [&](bool pressed) {
        return drawn(w, h, scale, [&](Pen& pen) {
            const double x = 4, y = 3, bw = w - 8, bh = h - 10, down = pressed ? 3 : 0;
            auto outer = drawn(w, h, scale, [&](Pen& p) { roundRect(p, x, y + down, bw, bh, radius), p.fill(white); });
            pen.draw(glow(outer, Colour(0, 0, 0, 0.6), 3.5), 0, pressed ? 1 : 4);
            if (!pressed) pen.draw(tinted(outer, Colour(0x6A3500)), 0, 3);
            pen.draw(emboss(outer, gold, rim), 0, 0);
            auto inner = drawn(w, h, scale, [&](Pen& p) {
                roundRect(p, x + rim, y + rim + down, bw - 2 * rim, bh - 2 * rim, radius - rim);
                p.fill(white);
            });
            pen.draw(emboss(inner, candy(pressed ? colour.darker(0.25) : colour), bh * 0.16), 0, 0);
            roundRect(pen, x + rim + 3, y + rim + 2 + down, bw - 2 * rim - 6, bh * 0.4, radius - rim);
            pen.fill(linear(0, y + rim, 0, y + bh * 0.5,
                            {{0, Colour(1, 1, 1, pressed ? 0.2 : 0.5)}, {1, Colour(1, 1, 1, 0.04)}}));
            pen.drawCentred(label, w / 2, y + bh / 2 + down);
        });
    };
    auto off = face(false);
    saturate(off, 0.12);
    Pen dark(off);
    cairo_set_operator(dark, CAIRO_OPERATOR_ATOP);
    dark.cover(Colour(0.1, 0.05, 0.15, 0.42));
    return {face(false), face(true), off};
}

Picture label(std::string_view text, double size, double scale, double widest) {
    const double margin = 6;
    auto letters = lettering(text, fonts::heavy.sized(size), scale, margin, widest);
    return drawn(letters.width(), letters.height(), scale, [&](Pen& pen) {
        pen.draw(glow(letters, Colour(0, 0, 0, 0.75), 2.5, 2), 0, 1.5);
        pen.draw(tinted(letters, linear(0, margin, 0, letters.height() - margin, {{0, white}, {1, Colour(0xFFE9C0)}})),
                 0, 0);
    });
}

} // namespace zumo::paint
