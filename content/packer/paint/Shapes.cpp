/*
 * Builds outlines and finished pictures on Cairo: paths added to a caller's pen, letters and emoji
 * laid out by Pango, and signs, gems and coins put together in layers. The path functions leave
 * filling and stroking to the caller. The picture functions mostly draw a plain shape through
 * `drawn`, then tint, emboss or blur it and lay the results over each other from back to front.
 * Lettering and emoji share one lock that is held as long as a `Layout` lives, so a thread must
 * let one layout go before it makes the next.
 */
#include "content/packer/paint/Shapes.h"

#include <fmt/format.h>
#include <pango/pangocairo.h>

#include <mutex>
#include <numbers>

namespace zumo::paint {

namespace {
constexpr double pi = std::numbers::pi;

/// One at a time: with more than ten fonts in use, Cairo may close one that another thread is drawing with.
struct Layout {
    static inline std::mutex fonts;
    // Declared before `layout`, so it is taken before the constructor makes one and freed after
    // the destructor has given it back. The mutex is not recursive: a second `Layout` in the same
    // thread while one is alive would wait for itself.
    std::scoped_lock<std::mutex> turn{fonts};
    PangoLayout* layout;
    PangoRectangle ink;

    /// `place` belongs to a small picture whose scale the letters will have.
    Layout(cairo_t* place, std::string_view text, const Font& font) : layout(pango_cairo_create_layout(place)) {
        auto face = pango_font_description_from_string(fmt::format("{} {}", font.family, font.weight).c_str());
        // An absolute size counts in units of the drawing, not in points, and Pango wants it in
        // steps of 1/PANGO_SCALE.
        pango_font_description_set_absolute_size(face, font.size * PANGO_SCALE);
        pango_layout_set_font_description(layout, face);
        pango_font_description_free(face);
        pango_layout_set_alignment(layout, PANGO_ALIGN_CENTER);
        auto list = pango_attr_list_new();
        // The list takes over the attributes put into it, so they are not freed here.
        pango_attr_list_insert(list, pango_attr_letter_spacing_new(static_cast<int>(font.spacing * PANGO_SCALE)));
        // Some fonts have figures that rise and fall like small letters, if one lets them.
        pango_attr_list_insert(list, pango_attr_font_features_new("lnum=1"));
        pango_layout_set_attributes(layout, list);
        pango_attr_list_unref(list);
        // The length goes along because a `string_view` need not end in a zero byte.
        pango_layout_set_text(layout, text.data(), static_cast<int>(text.size()));
        // Ink is the box around what is really painted, in whole units. Its x and y may differ
        // from 0, so whoever places the text by its ink has to subtract them.
        pango_layout_get_pixel_extents(layout, &ink, nullptr);
    }
    ~Layout() { g_object_unref(layout); }
    // A copy would give the same layout back twice.
    Layout(const Layout&) = delete;
};
} // namespace

void roundRect(cairo_t* pen, double x, double y, double w, double h, double r) {
    // A corner can take no more than half a side: 100 x 20 with radius 34 gets 10, which makes a
    // pill.
    r = std::min({r, w / 2, h / 2});
    // Without a new sub-path, Cairo would join the pen's current point to the first arc by a line.
    // The arcs run clockwise from the top right, as y grows downwards, and Cairo adds the straight
    // sides between them.
    cairo_new_sub_path(pen);
    cairo_arc(pen, x + w - r, y + r, r, -pi / 2, 0);
    cairo_arc(pen, x + w - r, y + h - r, r, 0, pi / 2);
    cairo_arc(pen, x + r, y + h - r, r, pi / 2, pi);
    cairo_arc(pen, x + r, y + r, r, pi, 1.5 * pi);
    cairo_close_path(pen);
}

void circle(cairo_t* pen, double x, double y, double radius) {
    cairo_new_sub_path(pen);
    cairo_arc(pen, x, y, radius, 0, 2 * pi);
    cairo_close_path(pen);
}

void polygon(cairo_t* pen, const std::vector<std::pair<double, double>>& points) {
    for (std::size_t i = 0; i < points.size(); ++i)
        i ? cairo_line_to(pen, points[i].first, points[i].second)
          : cairo_move_to(pen, points[i].first, points[i].second);
    cairo_close_path(pen);
}

void star(cairo_t* pen, double x, double y, double outer, double inner, int points, double turn) {
    for (int i = 0; i < points * 2; ++i) {
        // Corners alternate between tips (even) and hollows (odd), and the quarter turn taken off
        // puts the first tip on top. With 5 points they are 36 degrees apart. `turn` is in
        // radians.
        const double angle = pi * i / points - pi / 2 + turn, r = i % 2 ? inner : outer;
        (i ? cairo_line_to : cairo_move_to)(pen, x + r * std::cos(angle), y + r * std::sin(angle));
    }
    cairo_close_path(pen);
}

void glint(cairo_t* pen, double x, double y, double r, double waist) {
    cairo_move_to(pen, x, y - r);
    const double w = r * waist;
    // For each quarter, the inner corner that bends the curve, then the tip where it ends, both
    // seen from the centre. With r 10 and waist 0.12, w is 1.2: the first curve leaves (0, -10),
    // is pulled by (0.6, -1.8) and (1.8, -0.6), and ends at (10, 0).
    const double corners[4][4] = {{w, -w, r, 0}, {w, w, 0, r}, {-w, w, -r, 0}, {-w, -w, 0, -r}};
    for (auto& c : corners)
        cairo_curve_to(pen, x + c[0] * 0.5, y + c[1] * 1.5, x + c[0] * 1.5, y + c[1] * 0.5, x + c[2], y + c[3]);
    cairo_close_path(pen);
}

void heart(cairo_t* pen, double x, double y, double s) {
    // From the lower tip up the left side to the notch, then down the right side, which mirrors
    // it.
    cairo_move_to(pen, x, y + s * 0.48);
    cairo_curve_to(pen, x - s * 0.75, y - s * 0.02, x - s * 0.5, y - s * 0.55, x, y - s * 0.2);
    cairo_curve_to(pen, x + s * 0.5, y - s * 0.55, x + s * 0.75, y - s * 0.02, x, y + s * 0.48);
    cairo_close_path(pen);
}

void ribbon(cairo_t* pen, double x, double y, double w, double h, double bend) {
    const double notch = h * 0.4;
    cairo_move_to(pen, x, y + bend);
    // The control points lie at y, but the curve does not reach them: its middle is at y + bend /
    // 4. With a bend of 8 the middle hangs 2 below y and the ends 8, so the ribbon needs room down
    // to y + h + bend.
    cairo_curve_to(pen, x + w * 0.3, y, x + w * 0.7, y, x + w, y + bend);
    cairo_line_to(pen, x + w - notch, y + bend + h / 2);
    cairo_line_to(pen, x + w, y + bend + h);
    cairo_curve_to(pen, x + w * 0.7, y + h, x + w * 0.3, y + h, x, y + bend + h);
    cairo_line_to(pen, x + notch, y + bend + h / 2);
    cairo_close_path(pen);
}

Picture lettering(std::string_view text, const Font& font, double scale, double margin) {
    const Picture place(1, 1, scale);
    Pen measure(place);
    const Layout letters(measure, text, font);
    return drawn(letters.ink.width + 2 * margin, letters.ink.height + 2 * margin, scale, [&](Pen& pen) {
        // Puts the corner of the ink, not the origin of the text, at the margin: with ink.x 2 and
        // margin 6 the text starts at 4.
        cairo_move_to(pen, margin - letters.ink.x, margin - letters.ink.y);
        pen.use(white);
        pango_cairo_show_layout(pen, letters.layout);
    });
}

Picture lettering(std::string_view text, const Font& font, double scale, double margin, double widest) {
    const Picture place(1, 1, scale);
    Pen measure(place);
    // This temporary `Layout` ends with the statement and frees the lock, which the call below
    // takes again. Kept in a variable, it would block that call for good.
    const double width = Layout(measure, text, font).ink.width;
    // `widest` bounds the letters without their margin. Ink 300 wide with a `widest` of 200 turns
    // size 60 into 40. Empty text has width 0, which does not exceed a `widest` of 0 or more, so
    // nothing is divided by 0.
    return lettering(text, width > widest ? font.sized(font.size * widest / width) : font, scale, margin);
}

/// As the font has it: 136 x 128 pixels.
static Picture ownEmoji(std::string_view text) {
    constexpr double own = 109;
    const Picture place(1, 1);
    Pen measure(place);
    const Layout letters(measure, text, {"Noto Color Emoji", "", own, 0});
    PangoRectangle logical;
    pango_layout_get_pixel_extents(letters.layout, nullptr, &logical);
    // Two pixels stay free on each side. At scale 1 a unit is a pixel, which `emoji` relies on
    // when it uses pixel counts as lengths.
    return drawn(logical.width + 4, logical.height + 4, 1, [&](Pen& pen) {
        cairo_move_to(pen, 2 - logical.x, 2 - logical.y);
        pango_cairo_show_layout(pen, letters.layout);
    });
}

Picture emoji(std::string_view text, double size, double scale, double margin) {
    const bool isBlue = text.ends_with('~');
    if (isBlue) text.remove_suffix(1);
    auto small = ownEmoji(text); // enlarged and sharpened by us
    for (int y = 0; isBlue && y < small.rows(); ++y)
        for (int x = 0; x < small.columns(); ++x) {
            auto& pixel = small.row(y)[x];
            // Swaps red and blue and keeps alpha and green: the yellow 0xFFFFCC00 becomes
            // 0xFF00CCFF.
            pixel = (pixel & 0xFF00FF00) | (pixel & 0xFF) << 16 | (pixel >> 16 & 0xFF);
        }
    // Only what is drawn counts for the size.
    int left = small.columns(), right = 0, top = small.rows(), bottom = 0;
    // The box starts inside out, so the first pixel found sets all four sides. `right` and
    // `bottom` lie one past the last pixel, and alpha up to 24 of 255 counts as empty.
    for (int y = 0; y < small.rows(); ++y)
        for (int x = 0; x < small.columns(); ++x)
            if (std::as_const(small).row(y)[x] >> 24 > 24)
                left = std::min(left, x), right = std::max(right, x + 1), top = std::min(top, y),
                bottom = std::max(bottom, y + 1);
    // If nothing was found the box is still inside out, and the factor below would come out
    // negative.
    if (right <= left) return Picture(size + 2 * margin, size + 2 * margin, scale);

    // The longer side gets `size`: 120 x 100 pixels at size 60 give the factor 0.5 and become 60 x
    // 50 units.
    const double factor = size / std::max(bottom - top, right - left);
    const double width = (right - left) * factor, height = (bottom - top) * factor;
    auto large = drawn(width + 2 * margin, height + 2 * margin, scale, [&](Pen& pen) {
        // The shift comes before the scaling, so it is in units of the result. With left 10,
        // factor 0.5 and margin 3 it is -2, and pixel column 10 lands at -2 + 5 = 3.
        cairo_translate(pen, margin - left * factor, margin - top * factor);
        cairo_scale(pen, factor, factor);
        cairo_set_source_surface(pen, small.surface(), 0, 0);
        // The filter belongs to the source pattern, and setting a source makes a new one, so this
        // has to follow it.
        cairo_pattern_set_filter(cairo_get_source(pen), CAIRO_FILTER_BEST);
        cairo_paint(pen);
    });
    // Pixels of the result for one pixel of the font: factor 0.5 at scale 4 gives 2. The radii
    // below are multiples of it, divided by `scale` to be in units again.
    const double grown = factor * scale;
    if (grown > 1.6) { // so large that the steps between the font's own pixels show, first along the outline
        auto smooth = large.clone();
        blur(smooth, grown * 0.9 / scale);
        trimEdges(smooth, grown);
        // Mixes the unblurred picture back in, fully at 1.6, by half at 2.3 and no more from 3, so
        // that the look does not jump at the threshold. ATOP keeps the smoothed outline.
        if (grown < 3) Pen(smooth).draw(large, 0, 0, (3 - grown) / 1.4, CAIRO_OPERATOR_ATOP);
        large = std::move(smooth);
    }
    if (grown > 1.15) sharpen(large, grown * 0.9 / scale, std::min(1.6, grown * 0.7));
    return large;
}

Picture sign(const Picture& shape, const Sign& style) {
    // The outline is the shape itself, drawn around in a circle.
    Picture outline(shape.width(), shape.height(), shape.scale());
    {
        Pen pen(outline);
        const auto dark = tinted(shape, style.outline);
        // 24 copies, 15 degrees apart, on a circle as wide as the outline.
        for (int i = 0; i < 24; ++i)
            pen.draw(dark, style.outlineWidth * std::cos(i * pi / 12), style.outlineWidth * std::sin(i * pi / 12));
        // Fills the middle, which the ring of copies leaves open where a stroke is thin against
        // the outline.
        pen.draw(dark, 0, 0);
    }
    return drawn(shape.width(), shape.height(), shape.scale(), [&](Pen& pen) {
        pen.draw(glow(outline, style.halo, style.haloRadius, 1.4), 0, style.drop);
        if (style.outlineWidth > 0) {
            // A second outline, lower by part of the drop, gives the sign its thickness. With the
            // default style it reaches 5 + 2.4 = 7.4 units below the shape, and what passes the
            // shape's margin is cut off.
            pen.draw(outline, 0, style.drop * 0.6);
            pen.draw(outline, 0, 0);
        }
        pen.draw(emboss(shape, style.face, style.bevel), 0, 0);
    });
}

Picture gem(std::string_view kind, const Colour& colour, double size, double scale) {
    // The girdle, as a list of corners; the table is the same, smaller. Facets between them catch the light by their
    // turn.
    std::vector<std::pair<double, double>> girdle;
    // Corners are given as shares of r from the centre. At size 100, r is 47, which leaves 3 units
    // on each side for the dark line around the stone.
    const double c = size / 2, r = size * 0.47;
    const auto add = [&](double x, double y) { girdle.emplace_back(c + x * r, c + y * r); };
    if (kind == "square") {
        // The first pair is spelled out to give the list its type; the others follow it.
        for (auto [x, y] : {std::pair{-0.62, -0.92},
                            {0.0, -0.95},
                            {0.62, -0.92},
                            {0.92, -0.62},
                            {0.95, 0.0},
                            {0.92, 0.62},
                            {0.62, 0.92},
                            {0.0, 0.95},
                            {-0.62, 0.92},
                            {-0.92, 0.62},
                            {-0.95, 0.0},
                            {-0.92, -0.62}})
            add(x, y);
    } else if (kind == "drop") {
        for (auto [x, y] : {std::pair{0.0, -1.0},
                            {0.3, -0.52},
                            {0.62, -0.05},
                            {0.76, 0.38},
                            {0.56, 0.78},
                            {0.2, 0.97},
                            {-0.2, 0.97},
                            {-0.56, 0.78},
                            {-0.76, 0.38},
                            {-0.62, -0.05},
                            {-0.3, -0.52}})
            add(x, y);
    } else if (kind == "heart") {
        for (auto [x, y] : {std::pair{0.0, -0.5},
                            {0.25, -0.82},
                            {0.6, -0.85},
                            {0.93, -0.55},
                            {0.96, -0.12},
                            {0.62, 0.38},
                            {0.0, 0.95},
                            {-0.62, 0.38},
                            {-0.96, -0.12},
                            {-0.93, -0.55},
                            {-0.6, -0.85},
                            {-0.25, -0.82}})
            add(x, y);
    } else {
        // Any kind not handled so far gets 12 corners. The half step lays a flat side on top
        // instead of a corner.
        const int corners = kind == "hexagon" ? 6 : 12;
        for (int i = 0; i < corners; ++i)
            add(std::cos(2 * pi * (i + 0.5) / corners - pi / 2), std::sin(2 * pi * (i + 0.5) / corners - pi / 2));
    }
    // Keeps the share `t` of the distance from the centre and lifts the point a little the nearer
    // it comes. At size 100 and t 0.6, (97, 50) goes to (78.2, 49.4).
    const auto towardsCentre = [&](std::pair<double, double> p, double t) {
        return std::pair{c + (p.first - c) * t, c + (p.second - c) * t - size * 0.015 * (1 - t)};
    };
    // Brightest at -2.1 radians and darkest opposite. A facet facing straight up has cos(0.53) =
    // 0.86, so strength 0.62 lightens it by 0.54.
    const auto lit = [&](double angle, double strength) {
        const double light = std::cos(angle + 2.1) * strength; // from the upper left
        return light > 0 ? colour.lighter(light) : colour.darker(-light);
    };
    const auto n = girdle.size();
    auto stone = drawn(size, size, scale, [&](Pen& pen) {
        polygon(pen, girdle);
        pen.fill(radial(c - r * 0.2, c - r * 0.3, r * 1.6, {{0, colour.lighter(0.25)}, {1, colour.darker(0.5)}}));
        for (std::size_t i = 0; i < n; ++i) {
            const auto a = girdle[i], b = girdle[(i + 1) % n];
            const std::pair middle{(a.first + b.first) / 2, (a.second + b.second) / 2};
            const double angle = std::atan2(middle.second - c, middle.first - c);
            const auto innerA = towardsCentre(a, 0.6), innerB = towardsCentre(b, 0.6);
            // Four facets fill the strip between this side and the table. They meet at 0.72,
            // between the table's 0.6 and the girdle's 1, and their shifted angles keep neighbours
            // from looking alike.
            polygon(pen, {a, b, towardsCentre(middle, 0.72)});
            pen.fill(lit(angle + 0.25, 0.62));
            polygon(pen, {a, towardsCentre(middle, 0.72), innerA});
            pen.fill(lit(angle - 0.5, 0.5));
            polygon(pen, {b, towardsCentre(middle, 0.72), innerB});
            pen.fill(lit(angle + 0.9, 0.42));
            polygon(pen, {innerA, towardsCentre(middle, 0.72), innerB});
            pen.fill(lit(angle + pi, 0.35)); // the far side shines through
        }
        std::vector<std::pair<double, double>> table;
        // Must be the same 0.6 as the inner corners of the facets, or gaps or overlaps appear
        // around the table.
        for (auto& p : girdle) table.push_back(towardsCentre(p, 0.6));
        polygon(pen, table);
        pen.fill(linear(c - r * 0.5, c - r * 0.6, c + r * 0.4, c + r * 0.6,
                        {{0, colour.lighter(0.75)},
                         {0.32, colour.lighter(0.2)},
                         {0.55, colour.darker(0.25)},
                         {1, colour.lighter(0.3)}}));
        for (std::size_t i = 0; i < n; ++i) { // light inside, broken by the lower facets
            polygon(pen, {table[i], table[(i + 1) % n], {c + r * 0.05, c + r * 0.1}});
            pen.fill(Colour(1, 1, 1, i % 3 == 0 ? 0.16 : i % 3 == 1 ? 0.03 : 0.09));
        }
        polygon(pen, table);
        pen.stroke(Colour(1, 1, 1, 0.5), size * 0.008);
        polygon(pen, girdle);
        pen.stroke(colour.darker(0.55).alpha(0.9), size * 0.018);
    });
    Pen pen(stone);
    cairo_set_operator(pen, CAIRO_OPERATOR_ATOP);
    // The squeezed and tilted circle is already part of the path when the old matrix comes back,
    // so the gradient below runs in the picture's own coordinates. ATOP keeps both highlights
    // inside the stone.
    cairo_save(pen);
    cairo_translate(pen, c - r * 0.26, c - r * 0.42);
    cairo_rotate(pen, -0.5);
    cairo_scale(pen, 1, 0.42);
    circle(pen, 0, 0, r * 0.36);
    cairo_restore(pen);
    pen.fill(linear(0, c - r * 0.65, 0, c - r * 0.1, {{0, Colour(1, 1, 1, 0.85)}, {1, Colour(1, 1, 1, 0)}}));
    glint(pen, c + r * 0.42, c - r * 0.5, r * 0.3);
    pen.fill(Colour(1, 1, 1, 0.95));
    return stone;
}

Picture coin(double size, double scale, double turn, std::string_view stamp) {
    // `across` is 1 at turn 0, 0 at 0.25 and -1 at 0.5, so the coin is narrowest at a quarter
    // turn. The floor of 0.1 keeps something to see there, and Cairo refuses to scale by 0.
    const double c = size / 2, r = size * 0.46, across = std::cos(turn * 2 * pi),
                 width = std::max(0.1, std::abs(across));
    // Half the visible thickness, signed by the side the face leans to. At size 100 and turn 0.125
    // it is 7 * 0.71 = 4.9.
    const double edge = size * 0.07 * std::sqrt(1 - across * across) * (across * std::sin(turn * 2 * pi) > 0 ? 1 : -1);
    auto disc = drawn(size, size, scale, [&](Pen& pen) { circle(pen, c, c, r), pen.fill(white); });
    auto face = emboss(disc, gold, size * 0.05);
    {
        Pen pen(face);
        circle(pen, c, c, r * 0.8);
        pen.stroke(linear(0, c - r, 0, c + r, {{0, Colour(0x9A5200)}, {1, Colour(0xFFF0A8)}}), size * 0.022);
        auto letter = lettering(stamp, fonts::heavy.sized(size * 0.5), scale, size * 0.04);
        auto raised = emboss(letter, gold, size * 0.035);
        pen.drawCentred(tinted(letter, Colour(0x7A3E00)), c + size * 0.012, c + size * 0.02);
        pen.drawCentred(raised, c, c);
        for (int i = 0; i < 24; ++i) {
            circle(pen, c + r * 0.89 * std::cos(i * pi / 12), c + r * 0.89 * std::sin(i * pi / 12), size * 0.012);
            pen.fill(Colour(0xFFF6C8, 0.8));
        }
    }
    return drawn(size, size, scale, [&](Pen& pen) {
        // Squeezes the picture about its own middle, then moves that middle by `shift`, which the
        // squeeze does not touch.
        const auto disk = [&](const Picture& of, double shift) {
            cairo_save(pen);
            cairo_translate(pen, c + shift, 0);
            cairo_scale(pen, width, 1);
            pen.draw(of, -c, 0);
            cairo_restore(pen);
        };
        if (std::abs(edge) > 0.3) {
            const auto rim =
                tinted(disc, linear(0, c - r, 0, c + r,
                                    {{0, Colour(0xFFD45A)}, {0.5, Colour(0xB06A08)}, {1, Colour(0x6A3500)}}));
            // Nine copies from -edge to +edge make a solid rim. Steps of 0.25 are exact in binary,
            // so the last copy is reached and lies under the face.
            for (double at = -1; at <= 1; at += 0.25) disk(rim, at * edge);
        }
        disk(face, edge);
    });
}

} // namespace zumo::paint
