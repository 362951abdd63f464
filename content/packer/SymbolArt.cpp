/*
 * Paints the picture of one symbol from the words of its look. paintSymbol() takes the first word
 * as the kind, finds the painter for it in a table and hands it an Easel. The painter takes its
 * own words from the shared Arguments, in a fixed order, before it paints. Shadows, bodies and
 * figures are laid over one another, so the order of drawing decides what covers what.
 */
#include "content/packer/SymbolArt.h"

#include "content/packer/Scenery.h"
#include "content/packer/paint/Widgets.h"

namespace zumo::packer {

using namespace paint;

namespace {
/// Everything is painted for a cell of 100 x 100 and grows with it.
struct Easel {
    // Shared with paintSymbol(): a word that a painter takes is gone for whoever reads next, so
    // the order of reading is the order of words in a theme.
    Arguments& in;
    double size, scale;
    // One hundredth of the cell. In a cell of 150 it is 1.5, and 50 units make 75, the middle.
    double unit() const { return size / 100; }
    template<class Draw>
    Picture paint(Draw&& draw) const {
        return drawn(size, size, scale, draw);
    }
};

// The height is in hundredths of the cell: 84 in a cell of 150 asks for an emoji 126 tall.
Picture figure(const Easel& e, const std::string& glyph, double tall) {
    auto shape = rounded(emoji(glyph, tall * e.unit(), e.scale, 3 * e.unit()), 12 * e.unit(), 0.55);
    saturate(shape, 1.12);
    return shape;
}

/// A thin dark edge keeps figures apart from any background.
void stand(Pen& pen, const Picture& shape, double x, double y, double unit) {
    pen.drawCentred(glow(shape, Colour(0, 0, 0, 0.9), unit * 0.7, 2.2), x, y);
    // Wider, fainter and lower than the edge, this one reads as a shadow. Both have to be drawn
    // before the shape, which covers their middle.
    pen.drawCentred(glow(shape, Colour(0, 0, 0, 0.6), unit * 2.2), x, y + unit * 2.4);
    pen.drawCentred(shape, x, y);
}

/// The shape, less a strip along its edge.
Picture thinner(const Picture& shape, double strip) {
    Mask mask(shape);
    // The strip is given in units, the blur in pixels.
    blur(mask, strip * shape.scale());
    Picture inner(shape.width(), shape.height(), shape.scale());
    for (int y = 0; y < inner.rows(); ++y) {
        auto to = inner.row(y);
        for (int x = 0; x < inner.columns(); ++x)
            to[x] = 0x01010101u * static_cast<std::uint32_t>(std::clamp((mask.at(x, y) - 0.75) * 8, 0.0, 1.0) * 255);
    }
    return inner;
}

Picture emojiSymbol(const Easel& e) {
    const auto glyph = e.in.word();
    // Has to be asked before the colour is read, as reading uses the word up. Without a colour
    // there is no light behind the figure.
    const bool lit = e.in.more();
    const auto colour = e.in.colour(white);
    return e.paint([&](Pen& pen) {
        const double c = e.size / 2;
        if (lit)
            pen.cover(
                radial(c, c, c * 0.98, {{0, colour.alpha(0.75)}, {0.5, colour.alpha(0.32)}, {1, colour.alpha(0)}}));
        stand(pen, figure(e, glyph, 84), c, c, e.unit());
    });
}

// Words: the text, a colour and, if wanted, a typeface.
Picture lettersSymbol(const Easel& e) {
    const auto text = e.in.word();
    const auto colour = e.in.colour();
    const auto face = e.in.more() ? e.in.face() : fonts::heavy;
    return e.paint([&](Pen& pen) {
        // Lettering is fitted in two passes, as its height is known only once it is made. The 24
        // units taken off are the margin of 12 above and below. Letters 100 units tall are made
        // again at 82 / 100 of the size, 88.56 instead of 108.
        const double u = e.unit();
        auto letters = lettering(text, face.sized(108 * u), e.scale, 12 * u, 88 * u);
        // Some letters hang below the line or lean far out.
        if (const double tall = letters.height() - 24 * u; tall > 82 * u)
            letters = lettering(text, face.sized(108 * u * 82 * u / tall), e.scale, 12 * u, 88 * u);
        // A golden letter, and a smaller one of enamel set into it.
        pen.drawCentred(sign(letters, {.bevel = 3.4 * u,
                                       .outline = colour.darker(0.8),
                                       .outlineWidth = 3.4 * u,
                                       .halo = Colour(0, 0, 0, 0.7),
                                       .haloRadius = 2.4 * u,
                                       .drop = 2.4 * u}),
                        50 * u, 50 * u);
        // Has the same width and height as the letters, so centring both on the same point keeps
        // the enamel in the middle of the gold.
        const auto inner = thinner(letters, 2.6 * u);
        pen.drawCentred(glow(inner, colour.darker(0.85), 0.6 * u, 2), 50 * u, 50 * u);
        pen.drawCentred(emboss(inner, candy(colour), 4 * u), 50 * u, 50 * u);
    });
}

Picture gemSymbol(const Easel& e) {
    const auto kind = e.in.word();
    const auto colour = e.in.colour();
    return e.paint([&](Pen& pen) {
        const double c = e.size / 2;
        pen.cover(radial(c, c, c, {{0, colour.alpha(0.65)}, {0.55, colour.alpha(0.26)}, {1, colour.alpha(0)}}));
        // Four fifths of the cell, so that the light around the gem stays visible.
        stand(pen, gem(kind, colour, e.size * 0.8, e.scale), c, c, e.unit());
    });
}

Picture portraitSymbol(const Easel& e) {
    const auto glyph = e.in.word();
    // Read from left to right: the upper colour comes first in the theme.
    const auto top = e.in.colour(), bottom = e.in.colour();
    const bool staysInside = e.in.says("inside");
    const double u = e.unit();
    // A figure that may rise above the card is made a little larger.
    const auto person = figure(e, glyph, staysInside ? 84 : 90);
    return e.paint([&](Pen& pen) {
        auto card = e.paint([&](Pen& p) { roundRect(p, 6 * u, 7 * u, 88 * u, 87 * u, 11 * u), p.fill(white); });
        pen.draw(glow(card, Colour(0, 0, 0, 0.75), 2.4 * u), 0, 2 * u);
        // The background is clipped one unit inside the card's edge, so that it cannot show beyond
        // the rim. Restoring lifts the clip again before the rim is drawn.
        cairo_save(pen);
        roundRect(pen, 7 * u, 8 * u, 86 * u, 85 * u, 10 * u);
        cairo_clip(pen);
        pen.cover(linear(0, 8 * u, 0, 92 * u, {{0, top}, {1, bottom}}));
        // Centred on (50, 47), as half of 150 is 75 and 75 - 25 and 75 - 28 give that point.
        pen.draw(burst(150 * u, e.scale, top.lighter(0.5), 14), -25 * u, -28 * u, 0.85, CAIRO_OPERATOR_SCREEN);
        pen.cover(linear(0, 60 * u, 0, 95 * u, {{0, bottom.darker(0.5).alpha(0)}, {1, bottom.darker(0.7).alpha(0.8)}}));
        cairo_restore(pen);
        auto rim = card.clone();
        Pen hole(rim);
        // Clearing takes the alpha away too, so the middle of the card becomes a real hole and a
        // frame 4.5 units wide is left for the gold.
        cairo_set_operator(hole, CAIRO_OPERATOR_CLEAR);
        roundRect(hole, 10.5 * u, 11.5 * u, 79 * u, 78 * u, 8 * u);
        cairo_fill(hole);
        pen.draw(emboss(rim, gold, 2.3 * u), 0, 0);
        cairo_save(pen);
        // Inside, the clip follows the hole in the rim with half a unit to spare. Otherwise the
        // figure may cover the rim at the top and sides, but is cut at 89.5, where the lower rim
        // begins.
        if (staysInside)
            roundRect(pen, 10 * u, 11 * u, 80 * u, 79 * u, 8.5 * u);
        else
            cairo_rectangle(pen, 0, 0, 100 * u, 89.5 * u);
        cairo_clip(pen);
        // At the foot of the card; but below what is as flat as a car, that would look empty.
        const bool isFlat = person.height() < 55 * u;
        // Tall figures have their foot at 93, a little below the cut: a height of 80 gives a
        // centre of 93 - 40 = 53. Above a height of 88 the centre stays at 49, so that the head
        // does not move up any further.
        stand(pen, person, 50 * u, isFlat ? 54 * u : std::max(49 * u, 93 * u - person.height() / 2), u);
        cairo_restore(pen);
    });
}

Picture medalSymbol(const Easel& e) {
    const auto glyph = e.in.word();
    const auto colour = e.in.colour();
    const auto text = e.in.word();
    const double u = e.unit();
    return e.paint([&](Pen& pen) {
        // Half of 118 is 59, which puts the centre at (50, 46), the same as that of the star and
        // the disc.
        pen.draw(burst(118 * u, e.scale, colour.lighter(0.4), 16), -9 * u, -13 * u, 0.95, CAIRO_OPERATOR_OVER);
        auto shield = e.paint([&](Pen& p) {
            star(p, 50 * u, 46 * u, 44 * u, 40.5 * u, 16);
            p.fill(white);
        });
        pen.draw(glow(shield, Colour(0, 0, 0, 0.7), 2.4 * u), 0, 2 * u);
        pen.draw(emboss(shield, gold, 3.2 * u), 0, 0);
        circle(pen, 50 * u, 46 * u, 34.5 * u);
        // Keeps the path, so that the stroke after it can follow the same circle. The brightest
        // point lies up and to the left of the disc's centre, as if lit from there.
        pen.fillKeep(
            radial(44 * u, 34 * u, 50 * u, {{0, colour.lighter(0.45)}, {0.5, colour}, {1, colour.darker(0.65)}}));
        pen.stroke(Colour(0x7A3C00), 1.2 * u);
        // Drawn before the sash, which then covers the lower part of the figure.
        stand(pen, figure(e, glyph, 62), 50 * u, 44 * u, u);
        const auto band = colour.mix(Colour(0xD0163A), 0.75);
        auto sash = e.paint([&](Pen& p) { ribbon(p, 0.5 * u, 68 * u, 99 * u, 23 * u, 3.5 * u), p.fill(white); });
        pen.draw(glow(sash, Colour(0, 0, 0, 0.75), 1.6 * u), 0, 1.6 * u);
        pen.draw(emboss(sash, candy(band), 2.4 * u), 0, 0);
        pen.drawCentred(
            sign(lettering(text, fonts::heavy.sized(29 * u), e.scale, 6 * u, 88 * u), {.face = candy(Colour(0xFFD23C)),
                                                                                       .bevel = 1.6 * u,
                                                                                       .outline = band.darker(0.8),
                                                                                       .outlineWidth = 2 * u,
                                                                                       .haloRadius = u,
                                                                                       .drop = u}),
            50 * u, 80.5 * u);
    });
}

Picture sevenSymbol(const Easel& e) {
    const auto hot = e.in.colour(), deep = e.in.colour();
    const double u = e.unit();
    return e.paint([&](Pen& pen) {
        pen.draw(burst(112 * u, e.scale, Colour(0xFFC24A), 14), -6 * u, -6 * u, 0.8, CAIRO_OPERATOR_OVER);
        auto shape = e.paint([&](Pen& p) {
            // The outline runs along the top, down the right side to the foot and back up to the
            // hook on the left. Each curve starts where the last piece ended, so the pieces cannot
            // be reordered.
            cairo_move_to(p, 19 * u, 13 * u), cairo_curve_to(p, 34 * u, 19 * u, 52 * u, 6 * u, 84 * u, 13 * u);
            cairo_line_to(p, 83 * u, 28 * u), cairo_curve_to(p, 68 * u, 46 * u, 59 * u, 64 * u, 58 * u, 89 * u);
            cairo_line_to(p, 32 * u, 89 * u), cairo_curve_to(p, 34 * u, 66 * u, 43 * u, 50 * u, 57 * u, 34 * u);
            cairo_curve_to(p, 46 * u, 31 * u, 34 * u, 33 * u, 25 * u, 41 * u), cairo_line_to(p, 17 * u, 41 * u);
            cairo_close_path(p);
            p.fill(white);
        });
        pen.draw(sign(shape, {.bevel = 3 * u,
                              .outline = Colour(0x4A0008),
                              .outlineWidth = 3.2 * u,
                              .halo = Colour(0, 0, 0, 0.7),
                              .haloRadius = 2.6 * u,
                              .drop = 2 * u}),
                 0, 0);
        const auto inner = thinner(shape, 3 * u);
        // The material is filled by position, so these values depend on the order of the fields in
        // Material.
        pen.draw(emboss(inner, {{{0, hot.lighter(0.35)}, {0.4, hot}, {1, deep}}, {}, 0, 0.7, 0.9}, 5 * u), 0, 0);
        glint(pen, 76 * u, 17 * u, 11 * u, 0.08), pen.fill(white);
    });
}

// Words: the colour and then the text, the other way round than for letters.
Picture barSymbol(const Easel& e) {
    const auto colour = e.in.colour();
    const auto text = e.in.word();
    const double u = e.unit();
    return e.paint([&](Pen& pen) {
        auto plate = e.paint([&](Pen& p) { roundRect(p, 4 * u, 28 * u, 92 * u, 44 * u, 9 * u), p.fill(white); });
        pen.draw(glow(plate, Colour(0, 0, 0, 0.7), 2.4 * u), 0, 2 * u);
        pen.draw(emboss(plate, gold, 3 * u), 0, 0);
        // Lies 4.5 units inside the plate on every side, which leaves the gold as a frame.
        auto inner = e.paint([&](Pen& p) { roundRect(p, 8.5 * u, 32.5 * u, 83 * u, 35 * u, 6 * u), p.fill(white); });
        pen.draw(emboss(inner, candy(colour), 3 * u), 0, 0);
        pen.drawCentred(sign(lettering(text, fonts::heavy.sized(34 * u), e.scale, 6 * u, 76 * u),
                             {.bevel = 2 * u, .outlineWidth = 1.8 * u, .haloRadius = u, .drop = u}),
                        50 * u, 50 * u);
    });
}

Picture tunnelSymbol(const Easel& e) {
    const auto text = e.in.word();
    const auto light = e.in.colour();
    const double u = e.unit();
    const auto mouth = [&](Pen& p, double inset) {
        cairo_new_path(p);
        // An arc would be joined by a line to any point left from an earlier path, hence the new
        // path before it. The inset narrows the arch and its legs but not the foot, which stays at
        // 97 so that the opening reaches the ground.
        cairo_arc(p, 50 * u, 47 * u, (44 - inset) * u, M_PI, 2 * M_PI);
        cairo_line_to(p, (94 - inset) * u, 97 * u), cairo_line_to(p, (6 + inset) * u, 97 * u);
        cairo_close_path(p);
    };
    return e.paint([&](Pen& pen) {
        const auto stones = e.paint([&](Pen& p) { mouth(p, 0), p.fill(white); });
        pen.draw(glow(stones, Colour(0, 0, 0, 0.75), 2.2 * u), 0, 2 * u);
        pen.draw(emboss(stones, candy(Colour(0x8A7A9A)), 3 * u), 0, 0);
        // Nine joints, 22.5 degrees apart, from the left end of the arch to the right. They run
        // from radius 32 to 44, which is the ring left by the inset of 12 below; change them
        // together.
        for (int stone = 0; stone <= 8; ++stone) {
            const double angle = M_PI + stone * M_PI / 8;
            cairo_move_to(pen, (50 + 32 * std::cos(angle)) * u, (47 + 32 * std::sin(angle)) * u);
            cairo_line_to(pen, (50 + 44 * std::cos(angle)) * u, (47 + 44 * std::sin(angle)) * u);
            pen.stroke(Colour(0x2A2038, 0.8), 1.4 * u);
        }
        // Comes after the joints, so that the dark edge of the opening covers their inner ends.
        mouth(pen, 12);
        pen.fillKeep(radial(50 * u, 54 * u, 46 * u,
                            {{0, light.alpha(1)}, {0.35, light.mix(Colour(0x4A2A8A), 0.55)}, {1, Colour(0x0C0620)}}));
        pen.stroke(Colour(0x1A1028), 2 * u);
        pen.drawCentred(
            sign(lettering(text, fonts::heavy.sized(70 * u), e.scale, 10 * u, 60 * u), {.bevel = 3 * u,
                                                                                        .outline = Colour(0x2A1050),
                                                                                        .outlineWidth = 3 * u,
                                                                                        .halo = light.alpha(0.9),
                                                                                        .haloRadius = 4 * u,
                                                                                        .drop = 1.5 * u}),
            50 * u, 56 * u);
    });
}

/// A road sign, blank below: machines write numbers there.
Picture shieldSymbol(const Easel& e) {
    // Words: the figure, the colour of the lower part and that of the crown.
    const auto glyph = e.in.word();
    const auto colour = e.in.colour(), crown = e.in.colour();
    const double u = e.unit();
    const auto outline = [&](Pen& p, double inset) {
        cairo_save(p);
        cairo_translate(p, 50 * u, 50 * u);
        // Shrinks the shape towards the middle: an inset of 5 scales by 0.9, so a point 43 from
        // the centre comes to 38.7. The inset has to stay below 50, where the scale would reach
        // zero.
        cairo_scale(p, u * (1 - inset / 50), u * (1 - inset / 50));
        // The left half mirrors the right one point by point, so a change to one side needs its
        // counterpart on the other.
        cairo_move_to(p, -24, -45), cairo_curve_to(p, -14, -38, 14, -38, 24, -45);
        cairo_curve_to(p, 32, -38, 38, -36, 43, -28), cairo_curve_to(p, 32, -8, 58, 18, 30, 33);
        cairo_curve_to(p, 18, 40, 6, 38, 0, 46), cairo_curve_to(p, -6, 38, -18, 40, -30, 33);
        cairo_curve_to(p, -58, 18, -32, -8, -43, -28), cairo_curve_to(p, -38, -36, -32, -38, -24, -45);
        cairo_close_path(p);
        // This brings back the old scale but keeps the path, so callers can fill or clip it and go
        // on in the cell's own measures.
        cairo_restore(p);
    };
    return e.paint([&](Pen& pen) {
        const auto shape = e.paint([&](Pen& p) { outline(p, 0), p.fill(white); });
        pen.draw(glow(shape, Colour(0, 0, 0, 0.8), 2.4 * u, 1.3), 0, 2 * u);
        pen.draw(emboss(shape, silver, 3 * u), 0, 0);
        cairo_save(pen);
        outline(pen, 5), cairo_clip(pen);
        pen.cover(linear(0, 36 * u, 0, 96 * u, {{0, colour.lighter(0.25)}, {0.5, colour}, {1, colour.darker(0.45)}}));
        cairo_rectangle(pen, 0, 0, 100 * u, 45 * u);
        pen.fill(linear(0, 0, 0, 45 * u, {{0, crown.lighter(0.35)}, {1, crown.darker(0.15)}}));
        // Covers the seam at 45, where the crown ends.
        cairo_rectangle(pen, 0, 43 * u, 100 * u, 3 * u), pen.fill(white);
        cairo_restore(pen);
        // With a height of 38 around 26 it ends at 45, within the crown, and leaves the lower part
        // free.
        stand(pen, figure(e, glyph, 38), 50 * u, 26 * u, u);
    });
}
} // namespace

Picture paintSymbol(const Symbol& symbol, double size, double scale) {
    // The symbol must have a look; it is not checked here.
    const auto& look = *symbol.look;
    Arguments in(look);
    const Easel easel{in, size, scale};
    // In the same order as the names below, as the index of a name picks the painter: "gem" is at
    // 2 in both. A new kind needs its entry at the same place in each.
    constexpr Picture (*kinds[])(const Easel&) = {emojiSymbol, lettersSymbol, gemSymbol,    portraitSymbol, medalSymbol,
                                                  sevenSymbol, barSymbol,     tunnelSymbol, shieldSymbol};
    const auto kind =
        look.choice(in.word(), {"emoji", "letters", "gem", "portrait", "medal", "seven", "bar", "tunnel", "shield"});
    auto picture = kinds[kind](easel);
    // Has to follow the painter, which takes the remaining words.
    in.end();
    return picture;
}

} // namespace zumo::packer
