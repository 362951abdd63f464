/*
 * Paints the parts of a game's screen: plates, buttons, labels, boards, light bursts, banners and
 * the logo. The usual way is to draw a white silhouette, take shadow and glow from it, emboss it
 * in a material, and stack these from back to front. Where a frame is needed, the silhouette is
 * cut hollow, and the shadow has to come from the uncut one. `plate` paints straight onto the
 * caller's pen, while the others return pictures with room for their shadows; `board` and `logo`
 * use `burst` for the light behind.
 */
#include "content/packer/paint/Widgets.h"

#include <numbers>

namespace zumo::paint {

void plate(Pen& pen, double x, double y, double w, double h, const Plate& style, double scale) {
    const double margin = 8;
    auto outer = drawn(w + 2 * margin, h + 2 * margin, scale, [&](Pen& p) {
        roundRect(p, margin, margin, w, h, style.radius);
        p.fill(white);
    });
    // Taken before the hole is cut below, so that the shadow is that of a solid plate. The margin
    // gives it room to spread.
    pen.draw(glow(outer, Colour(0, 0, 0, 0.5), 4), x - margin, y - margin + 2);
    {
        Pen hole(outer);
        cairo_set_operator(hole, CAIRO_OPERATOR_CLEAR);
        // The inner radius is smaller by the rim, which keeps the rim equally wide around the
        // corners.
        roundRect(hole, margin + style.rim, margin + style.rim, w - 2 * style.rim, h - 2 * style.rim,
                  style.radius - style.rim);
        cairo_fill(hole);
    }
    const double r = style.rim;
    // The filling reaches half way under the rim, so no gap can show between the two.
    roundRect(pen, x + r * 0.5, y + r * 0.5, w - r, h - r, style.radius - r * 0.5);
    // The `bottom` colour lies at the upper edge and `top` at the lower one. With the shade below,
    // which fades downwards, the plate looks hollow.
    pen.fill(linear(0, y, 0, y + h, {{0, style.bottom.darker(0.3)}, {0.25, style.bottom}, {1, style.top}}));
    roundRect(pen, x + r, y + r, w - 2 * r, (h - 2 * r) * 0.4, style.radius - r);
    pen.fill(linear(0, y, 0, y + h * 0.5, {{0, Colour(0, 0, 0, 0.4)}, {1, Colour(0, 0, 0, 0)}}));
    // Comes last to cover the edge of the filling. `style.metal` is dereferenced and must not be
    // null.
    pen.draw(emboss(outer, *style.metal, r * 0.6), x - margin, y - margin);
}

std::vector<Picture> button(double w, double h, double scale, const Colour& colour, const Picture& label,
                            double radius) {
    // 7% of the height, up to 5: a button 60 high gets 4.2, one of 72 or more gets 5.
    const double rim = std::min(5.0, h * 0.07);
    const auto face = [&](bool pressed) {
        return drawn(w, h, scale, [&](Pen& pen) {
            // The body leaves 4 units on each side, 3 above and 7 below. Pressed, it sinks by 3
            // and still has 4 below it.
            const double x = 4, y = 3, bw = w - 8, bh = h - 10, down = pressed ? 3 : 0;
            auto outer = drawn(w, h, scale, [&](Pen& p) { roundRect(p, x, y + down, bw, bh, radius), p.fill(white); });
            // The silhouette has already moved down by 3 when pressed, so 1 more puts the shadow
            // at the same 4 as in the raised state.
            pen.draw(glow(outer, Colour(0, 0, 0, 0.6), 3.5), 0, pressed ? 1 : 4);
            // The side of the raised button, 3 units deep, which is just how far it sinks when
            // pressed.
            if (!pressed) pen.draw(tinted(outer, Colour(0x6A3500)), 0, 3);
            pen.draw(emboss(outer, gold, rim), 0, 0);
            auto inner = drawn(w, h, scale, [&](Pen& p) {
                roundRect(p, x + rim, y + rim + down, bw - 2 * rim, bh - 2 * rim, radius - rim);
                p.fill(white);
            });
            pen.draw(emboss(inner, candy(pressed ? colour.darker(0.25) : colour), bh * 0.16), 0, 0);
            // Gloss on the upper part, weaker when pressed.
            roundRect(pen, x + rim + 3, y + rim + 2 + down, bw - 2 * rim - 6, bh * 0.4, radius - rim);
            pen.fill(linear(0, y + rim, 0, y + bh * 0.5,
                            {{0, Colour(1, 1, 1, pressed ? 0.2 : 0.5)}, {1, Colour(1, 1, 1, 0.04)}}));
            pen.drawCentred(label, w / 2, y + bh / 2 + down);
        });
    };
    // The disabled state is a fresh raised face under a dark veil. ATOP keeps the veil to what is
    // already drawn.
    auto off = face(false);
    saturate(off, 0.12);
    Pen dark(off);
    cairo_set_operator(dark, CAIRO_OPERATOR_ATOP);
    dark.cover(Colour(0.1, 0.05, 0.15, 0.42));
    // Callers get the states in this order: raised, pressed, disabled.
    return {face(false), face(true), off};
}

Picture label(std::string_view text, double size, double scale, double widest) {
    const double margin = 6;
    // `widest` holds for the letters, so the picture can be 12 units wider. The margin is room for
    // the glow.
    auto letters = lettering(text, fonts::heavy.sized(size), scale, margin, widest);
    return drawn(letters.width(), letters.height(), scale, [&](Pen& pen) {
        pen.draw(glow(letters, Colour(0, 0, 0, 0.75), 2.5, 2), 0, 1.5);
        // The gradient starts and ends at the margin, so its whole range falls on the letters.
        pen.draw(tinted(letters, linear(0, margin, 0, letters.height() - margin, {{0, white}, {1, Colour(0xFFE9C0)}})),
                 0, 0);
    });
}

Picture board(double w, double h, double scale, const Colour& colour) {
    constexpr double margin = 26, rim = 15, radius = 34;
    auto whole = drawn(w, h, scale, [&](Pen& pen) {
        roundRect(pen, margin, margin, w - 2 * margin, h - 2 * margin, radius);
        pen.fill(white);
    });
    // A copy, because the uncut silhouette is still needed for the shadow and glow.
    auto frame = whole.clone();
    {
        Pen pen(frame);
        cairo_set_operator(pen, CAIRO_OPERATOR_CLEAR);
        roundRect(pen, margin + rim, margin + rim, w - 2 * (margin + rim), h - 2 * (margin + rim), radius - rim);
        cairo_fill(pen);
    }
    return drawn(w, h, scale, [&](Pen& pen) {
        pen.draw(glow(whole, Colour(0, 0, 0, 0.8), 14, 1.2), 0, 6);
        pen.draw(glow(whole, Colour(0xFFC860, 0.5), 9), 0, 0);
        cairo_save(pen);
        // Clips the surface 4 units inside the silhouette. The frame is 15 wide and drawn later,
        // so it hides this edge.
        roundRect(pen, margin + 4, margin + 4, w - 2 * margin - 8, h - 2 * margin - 8, radius - 4);
        cairo_clip(pen);
        pen.cover(
            linear(0, margin, 0, h - margin, {{0, colour.lighter(0.12)}, {0.45, colour}, {1, colour.darker(0.6)}}));
        // The burst is 1.5 times the longer side; taking off half of that, 0.75, centres it at (w
        // / 2, 0.36 h). SCREEN can brighten what is below but not darken it.
        pen.draw(burst(std::max(w, h) * 1.5, scale, colour.lighter(0.45)), w / 2 - std::max(w, h) * 0.75,
                 h * 0.36 - std::max(w, h) * 0.75, 0.4, CAIRO_OPERATOR_SCREEN);
        pen.cover(radial(w / 2, h * 0.4, std::max(w, h) * 0.62,
                         {{0, Colour(1, 1, 1, 0.14)}, {0.5, Colour(0, 0, 0, 0)}, {1, Colour(0.04, 0, 0.1, 0.62)}}));
        // A fine line inside the frame, and its shadow on the board.
        roundRect(pen, margin + rim, margin + rim, w - 2 * (margin + rim), h - 2 * (margin + rim), radius - rim);
        // The stroke is centred on the frame's inner edge, so the frame will cover its outer half
        // and 4.5 units stay visible as a shadow.
        pen.stroke(Colour(0, 0, 0, 0.5), 9);
        roundRect(pen, margin + rim + 9, margin + rim + 9, w - 2 * (margin + rim + 9), h - 2 * (margin + rim + 9),
                  radius - rim - 6);
        pen.stroke(Colour(0xFFD878, 0.4), 1.5);
        // Ends the clip, which would otherwise cut the frame and its bulbs.
        cairo_restore(pen);
        pen.draw(emboss(frame, gold, rim * 0.42), 0, 0);
        // The line along the middle of the frame, 26 + 7.5 = 33.5 from the edge of the picture.
        const double inset = margin + rim / 2, runX = w - 2 * inset, runY = h - 2 * inset;
        const auto bulb = [&](double x, double y, bool lit) {
            circle(pen, x, y, 4.6), pen.fill(Colour(0x7A3C00));
            circle(pen, x, y, 3.7);
            pen.fill(radial(x - 1, y - 1.2, 4.4,
                            {{0, white},
                             {0.5, lit ? Colour(0xFFF3B8) : Colour(0xFFB1DC)},
                             {1, lit ? Colour(0xFFB020) : Colour(0xE0408F)}}));
            // `cover` is not bound to a path; the glow ends because its gradient reaches alpha 0
            // at 13 units.
            if (lit) pen.cover(radial(x, y, 13, {{0, Colour(1, 0.95, 0.7, 0.55)}, {1, Colour(1, 0.9, 0.5, 0)}}));
        };
        // Rounding down keeps the bulbs at least 34 apart: a board 475 wide has a run of 408, thus
        // 12 gaps and 11 bulbs. Both loops leave out the corners, and a run under 68 gets none, so
        // a count of 0 never divides.
        const int across = static_cast<int>(runX / 34), down = static_cast<int>(runY / 34);
        for (int i = 1; i < across; ++i)
            for (double y : {inset, h - inset}) bulb(inset + runX * i / across, y, i % 2);
        for (int i = 1; i < down; ++i)
            for (double x : {inset, w - inset}) bulb(x, inset + runY * i / down, i % 2);
    });
}

Picture burst(double size, double scale, const Colour& colour, int beams) {
    constexpr double pi = std::numbers::pi;
    const double c = size / 2;
    auto light = drawn(size, size, scale, [&](Pen& pen) {
        for (int i = 0; i < beams; ++i) {
            // `wide` is half the angle of a beam. With 12 beams, 30 degrees apart, it is 9.3
            // degrees for even ones and 5.1 for odd ones, which are also shorter. An even number
            // of beams keeps the change regular all the way round.
            const double a = 2 * pi * i / beams, wide = pi / beams * (i % 2 ? 0.34 : 0.62), far = c * (i % 2 ? 0.8 : 1);
            polygon(pen, {{c, c},
                          {c + far * std::cos(a - wide), c + far * std::sin(a - wide)},
                          {c + far * std::cos(a + wide), c + far * std::sin(a + wide)}});
            pen.fill(radial(c, c, far,
                            {{0, colour.lighter(0.6).alpha(0.95)}, {0.35, colour.alpha(0.62)}, {1, colour.alpha(0)}}));
        }
        // The bright core lies over the point where the beams meet.
        circle(pen, c, c, c);
        pen.fill(radial(c, c, c * 0.62,
                        {{0, colour.lighter(0.85)}, {0.22, colour.lighter(0.4).alpha(0.7)}, {1, colour.alpha(0)}}));
    });
    blur(light, size * 0.006);
    return light;
}

Picture banner(std::string_view text, double w, double h, double scale, const Colour& c) {
    // `low` is how far the tails hang below the front and is added to the height: h 100 gives a
    // band of 76, a `low` of 18.24 and a picture 118.24 high.
    const double margin = 12, tail = h * 0.95, band = h - 2 * margin, low = band * 0.24;
    return drawn(w, h + low, scale, [&](Pen& pen) {
        for (int side = 0; side < 2; ++side) {
            cairo_save(pen);
            // The second pass mirrors the picture about its middle, so the same coordinates and
            // gradients make the right tail.
            if (side) cairo_translate(pen, w, 0), cairo_scale(pen, -1, 1);
            polygon(pen, {{margin, margin + low},
                          {margin + tail, margin + low},
                          {margin + tail, margin + low + band},
                          {margin, margin + low + band},
                          {margin + band * 0.36, margin + low + band / 2}});
            pen.fill(linear(margin, 0, margin + tail, 0, {{0, c}, {0.6, c.darker(0.3)}, {1, c.darker(0.65)}}));
            // The fold between front and tail: a dark triangle from the front's lower edge down to
            // the tail's.
            polygon(pen, {{margin + tail * 0.62, margin + band},
                          {margin + tail, margin + band},
                          {margin + tail, margin + band + low}});
            pen.fill(c.darker(0.75));
            cairo_restore(pen);
        }
        // The front starts at 0.62 of the tail and so covers its inner end. Together the sides
        // take 24 + 1.24 tails from the width, and the text another 30, so `w` must be well above
        // that.
        auto front = drawn(w, h + low, scale, [&](Pen& p) {
            roundRect(p, margin + tail * 0.62, margin, w - 2 * margin - tail * 1.24, band, 6), p.fill(white);
        });
        pen.draw(glow(front, Colour(0, 0, 0, 0.6), 6), 0, 4);
        pen.draw(emboss(front, candy(c), 5), 0, 0);
        for (double y : {margin + 6, margin + band - 6}) {
            cairo_move_to(pen, margin + tail * 0.62 + 6, y), cairo_line_to(pen, w - margin - tail * 0.62 - 6, y);
            pen.stroke(Colour(0xFFE08A, 0.9), 1.8);
        }
        const auto letters =
            lettering(text, fonts::heavy.sized(band * 0.62), scale, 12, w - 2 * margin - tail * 1.24 - 30);
        // Fields not named here keep the defaults of `Sign`, such as the gold face.
        pen.drawCentred(
            sign(letters, {.bevel = 3, .outline = c.darker(0.72), .outlineWidth = 3, .haloRadius = 3, .drop = 2}),
            w / 2, margin + band / 2);
    });
}

Picture logo(double width, double scale) {
    constexpr double w = 760, h = 400; // drawn once at this size, then made as large as asked
    // Gives the drawing as many pixels as the result: width 380 at scale 2 makes s 1, and 760 x
    // 400 units at 1 are the same pixels as 380 x 200 at 2. Nothing is drawn small and then
    // enlarged.
    const double s = scale * width / w;
    const auto zumo = lettering("ZUM", Font{"Cherry Bomb", "", 226, 2}, s, 60);
    const auto whole = drawn(w, h, s, [&](Pen& pen) {
        pen.draw(burst(420, s, Colour(0xFF9AE0)), 170, 0, 0.75, CAIRO_OPERATOR_SCREEN);
        Sign style{.bevel = 13,
                   .outline = Colour(0x5A0A4A),
                   .outlineWidth = 11,
                   .halo = Colour(0xFF5AC8, 0.9),
                   .haloRadius = 16,
                   .drop = 5};
        // The 120 are the two margins of the lettering, and the 180 are the place for the coin.
        // The same margin is taken off again when the letters are drawn at `left` - 60.
        const double total = zumo.width() - 120 + 180, left = (w - total) / 2, middle = 252;
        pen.draw(sign(zumo, style), left - 60, middle - zumo.height() / 2);
        // The last letter is a coin.
        const double cx = left + total - 90, size = 188;
        // The coin's outline as a plain disc, with 60 units around it for the glow.
        auto disc = drawn(size + 120, size + 120, s,
                          [&](Pen& p) { circle(p, size / 2 + 60, size / 2 + 60, size * 0.46), p.fill(white); });
        pen.drawCentred(glow(disc, Colour(0xFF5AC8, 0.9), 16, 1.4), cx, middle);
        // Two dark discs, one 5 lower, give the coin the kind of outline and depth that `sign`
        // gives the letters.
        circle(pen, cx, middle + 5, size * 0.46 + 10), pen.fill(Colour(0x5A0A4A));
        circle(pen, cx, middle, size * 0.46 + 10), pen.fill(Colour(0x5A0A4A));
        // The blank stamp leaves the face free for the star.
        pen.drawCentred(coin(size, s, 0, " "), cx, middle);
        // A five-pointed star reaches further above its centre than below, 1 to 0.81, so it is set
        // 3 units lower.
        auto symbol = drawn(size, size, s,
                            [&](Pen& p) { star(p, size / 2, size / 2 + 3, size * 0.31, size * 0.145), p.fill(white); });
        pen.drawCentred(tinted(symbol, Colour(0x8A4A00)), cx + 1.5, middle + 3);
        pen.drawCentred(emboss(symbol, gold, 12), cx, middle);

        const auto slots = lettering("Slots", Font{"Leckerli One", "", 126, 1}, s, 40);
        cairo_save(pen);
        cairo_translate(pen, 250, 96);
        cairo_rotate(pen, -0.09);
        const Material snow{{{0, white}, {0.5, Colour(0xF2F8FF)}, {1, Colour(0x9FD8FF)}}, {}, 0, 0.5, 0.6};
        // These values go by position, so a change in the order of the fields of `Sign` has to be
        // followed here.
        pen.drawCentred(sign(slots, {snow, 5, Colour(0x0C3C9A), 8, Colour(0x3DC8FF, 0.9), 9, 4}), 0, 0);
        cairo_restore(pen);
        for (auto [x, y, r] :
             {std::tuple{668.0, 122.0, 34.0}, {92.0, 176.0, 22.0}, {560.0, 70.0, 16.0}, {420.0, 352.0, 14.0}}) {
            pen.cover(radial(x, y, r * 1.3, {{0, Colour(1, 1, 1, 0.7)}, {1, Colour(1, 1, 1, 0)}}));
            glint(pen, x, y, r, 0.08), pen.fill(white);
        }
    });
    Picture result(width, h * width / w, scale);
    Pen pen(result);
    // Fits the 760 units of the drawing into `width`; together with the result's own scale this is
    // `s` again, so pixels meet pixels.
    cairo_scale(pen, width / w, width / w);
    pen.draw(whole, 0, 0);
    return result;
}

} // namespace zumo::paint
