/*
 * Paints parts of a scene: islands seen from above, a route, a balloon, mountains, a flag and
 * rain. Each painter takes its arguments from `Arguments` one after another, so the order of the
 * reads is the order in which they must be written. Each paints over what the scene already holds,
 * which makes the order of calls the order of depth. The islands go furthest: they replace every
 * pixel of the picture, so whatever is to be seen with them has to come later.
 */
#include "content/packer/Scene.h"

namespace zumo::packer {

using namespace paint;

namespace {
constexpr double width = Scene::width, height = Scene::height;

std::uint32_t pixelOf(const Colour& c) {
    const auto byte = [](double v) { return static_cast<std::uint32_t>(std::clamp(v, 0.0, 1.0) * 255 + 0.5); };
    return 0xFF000000 | byte(c.r) << 16 | byte(c.g) << 8 | byte(c.b);
}

/// The colour at a height, between two of the stops.
Colour at(const std::vector<Stop>& stops, double value) {
    // The stops must rise, and there must be at least one. A value below the first stop is clamped
    // to its colour, one past the end gets the last. Between stops at 0.5 and 0.58, 0.54 is an
    // even mix.
    for (std::size_t i = 1; i < stops.size(); ++i)
        if (value < stops[i].at) {
            const auto& [from, low] = stops[i - 1];
            return low.mix(stops[i].colour, std::clamp((value - from) / (stops[i].at - from), 0.0, 1.0));
        }
    return stops.back().colour;
}
} // namespace

/// Land and sea from above, lit from the upper left.
void islands(Scene& s, Arguments& in) {
    const auto seed = static_cast<std::uint32_t>(in.number());
    const auto sea = in.colour(), land = in.colour();
    const std::vector<Stop> colours{{0, sea.darker(0.42)},
                                    {0.34, sea.darker(0.12)},
                                    {0.43, sea},
                                    {0.462, sea.lighter(0.45)},
                                    {0.472, Colour(0xF6E2A8)},
                                    {0.488, Colour(0xE8CC88)},
                                    {0.5, land.lighter(0.22)},
                                    {0.58, land},
                                    {0.66, land.darker(0.34)},
                                    {0.72, Colour(0x9A8A6A)},
                                    {0.78, Colour(0xB8AA98)},
                                    {0.84, white}};
    auto& map = s.picture;
    const int columns = map.columns(), rows = map.rows();
    std::vector<double> heights(static_cast<std::size_t>(columns) * static_cast<std::size_t>(rows));
    const auto place = [&](int x, int y) {
        return static_cast<std::size_t>(y) * static_cast<std::size_t>(columns) + static_cast<std::size_t>(x);
    };
    for (int y = 0; y < rows; ++y)
        for (int x = 0; x < columns; ++x) {
            // Divided by the scale, so that the same seed gives the same islands at whatever size
            // the picture is painted.
            const double u = x / s.scale / 250, v = y / s.scale / 250;
            heights[place(x, y)] =
                0.5 + (noise(u, v, 7, seed) - 0.5) * 1.5 + (noise(u / 2, v / 2, 2, seed + 3) - 0.5) * 0.5;
        }
    // The pixels are written without cairo from here on: it has to finish its own drawing first,
    // and be told afterwards by mark_dirty, or it may go on with old contents.
    cairo_surface_flush(map.surface());
    for (int y = 0; y < rows; ++y) {
        auto row = map.row(y);
        for (int x = 0; x < columns; ++x) {
            const double here = heights[place(x, y)];
            // Compared with the ground two pixels up and left, where the light comes from: higher
            // than that means lit. Times the scale, because two pixels span less ground in a
            // larger picture. At the corner a point is compared with itself, which gives 0.
            const double slope = (here - heights[place(std::max(x - 2, 0), std::max(y - 2, 0))]) * s.scale;
            auto colour = at(colours, here);
            // Land is shaded by its slope and deep water stays flat. Between 0.44 and 0.472 the
            // sine makes light bands that follow the height, and so the shore; `max` drops its
            // negative half, so nothing gets darker.
            if (here > 0.472)
                colour =
                    slope > 0 ? colour.lighter(std::min(slope * 9, 0.4)) : colour.darker(std::min(-slope * 11, 0.5));
            else if (here > 0.44) // surf
                colour = colour.lighter(0.25 * std::max(0.0, std::sin(here * 900)));
            row[x] = pixelOf(colour);
        }
    }
    cairo_surface_mark_dirty(map.surface());
    // One loop draws both directions, and rows stop once they pass the height. All share one path
    // and one stroke, so the crossings get no brighter than the lines.
    for (double line = 80; line < width; line += 160) {
        cairo_move_to(s.pen, line, 0), cairo_line_to(s.pen, line, height);
        if (line < height) cairo_move_to(s.pen, 0, line), cairo_line_to(s.pen, width, line);
    }
    s.pen.stroke(Colour(1, 1, 1, 0.16), 1.4);
}

/// A dashed way from place to place.
void route(Scene& s, Arguments& in) {
    const auto c = in.colour();
    double x = in.number(), y = in.number();
    const auto way = s.layer([&](Pen& pen) {
        cairo_move_to(pen, x, y);
        for (double bend = 0.16; in.more(); bend = -bend) {
            // The offset stands at right angles to the leg, 0.16 of its length, on alternating
            // sides. From 0, 0 to 300, 0 the first `aside` is 0 and `down` is -48, so both control
            // points lie 48 above the leg.
            const double toX = in.number(), toY = in.number(), aside = bend * (toY - y), down = -bend * (toX - x);
            cairo_curve_to(pen, x + (toX - x) / 3 + aside, y + (toY - y) / 3 + down, x + (toX - x) * 2 / 3 + aside,
                           y + (toY - y) * 2 / 3 + down, toX, toY);
            x = toX, y = toY;
        }
        // Round caps add half the width of 5 at each end, so a dash looks 20 long and a gap 6.
        const double dash[] = {15, 11};
        cairo_set_dash(pen, dash, 2, 0);
        cairo_set_line_cap(pen, CAIRO_LINE_CAP_ROUND);
        pen.stroke(white, 5);
    });
    s.pen.draw(glow(way, Colour(0, 0, 0, 0.7), 3, 1.4), 0, 2);
    s.pen.draw(tinted(way, c), 0, 0);
}

/// One that carries people and letters: its gores in two colours, its basket below.
void balloon(Scene& s, Arguments& in) {
    const double x = in.number(), y = in.number(), size = in.number(), u = size / 100;
    const auto first = in.colour(), second = in.colour();
    const auto hull = [&](Pen& pen, double wide) {
        cairo_move_to(pen, x, y - 50 * u);
        cairo_curve_to(pen, x + wide * 54 * u, y - 50 * u, x + wide * 52 * u, y + 10 * u, x + wide * 9 * u, y + 48 * u);
        cairo_line_to(pen, x - wide * 9 * u, y + 48 * u);
        cairo_curve_to(pen, x - wide * 52 * u, y + 10 * u, x - wide * 54 * u, y - 50 * u, x, y - 50 * u);
        cairo_close_path(pen);
    };
    auto cloth = s.layer([&](Pen& pen) {
        // Widest first: each narrower hull covers the middle of the last and leaves a strip of it
        // at either side. They share one crown, where the strips meet.
        const double edges[] = {1, 0.78, 0.5, 0.18};
        for (std::size_t gore = 0; gore < std::size(edges); ++gore) {
            hull(pen, edges[gore]);
            pen.fill(gore % 2 ? second : first);
        }
    });
    const auto basket = s.layer([&](Pen& pen) {
        for (double side : {-1.0, -0.3, 0.3, 1.0}) {
            cairo_move_to(pen, x + side * 9 * u, y + 48 * u), cairo_line_to(pen, x + side * 7 * u, y + 63 * u);
            pen.stroke(Colour(0x5A3418), 1.1 * u);
        }
        roundRect(pen, x - 9 * u, y + 62 * u, 18 * u, 14 * u, 3 * u);
        pen.fill(linear(0, y + 62 * u, 0, y + 76 * u,
                        {{0, Colour(0xD89A50)}, {0.2, Colour(0xA0642C)}, {1, Colour(0x6A3A18)}}));
    });
    s.pen.draw(glow(cloth, Colour(0, 0, 0, 0.35), 7 * u), 0, 4 * u);
    s.pen.draw(basket, 0, 0);
    s.pen.draw(rounded(cloth, 17 * u, 0.6), 0, 0);
    // The highlight would cover the whole scene, so it is clipped to the cloth. Without the
    // restore, whatever is painted next would be clipped too.
    cairo_save(s.pen);
    hull(s.pen, 1), cairo_clip(s.pen);
    s.pen.cover(radial(x - 18 * u, y - 26 * u, 34 * u, {{0, Colour(1, 1, 1, 0.6)}, {1, Colour(1, 1, 1, 0)}}));
    cairo_restore(s.pen);
}

/// Mountains with snow on them, one side in the sun.
void peaks(Scene& s, Arguments& in) {
    const double y = in.number(), tall = in.number();
    const auto rock = in.colour();
    const auto seed = static_cast<std::uint32_t>(in.number(1));
    Chance chance(seed * 29 + 3);
    // `x` moves on at the end of the body by a part of this peak's width, so `tall` has to be
    // above 0. The limit lies beyond the right edge, from where a left flank can still reach into
    // view.
    for (double x = chance.between(-80, 40); x < width + tall * 0.4;) {
        const double h = tall * chance.between(0.6, 1), half = h * chance.between(0.62, 0.85), top = y - h;
        // Down the flanks, and down the crest between sun and shade.
        const auto edge = [&](double side, double t, double rough) {
            // The noise fades in over the first quarter of the way, so the edges all start at the
            // summit. It hangs only on the edge, the peak and the seed: both faces and the snow
            // ask for the same crest and get the same line.
            return x + side * half * t +
                   rough * h * (noise(t * 9 + side * 3, x / 50, 4, seed) - 0.5) * std::min(1.0, t * 4);
        };
        const auto face = [&](double from, double to, const auto& colour) {
            cairo_move_to(s.pen, x, top);
            // Runs to 1.2, below the ground line, where the rectangle at the end covers it. 0.12
            // is the crest, rougher than the flanks; the comparison is exact, so the calls must
            // pass that very number.
            for (double t = 0; t <= 1.2; t += 0.02)
                cairo_line_to(s.pen, edge(from, t, from == 0.12 ? 0.3 : 0.09), top + h * t);
            for (double t = 1.2; t >= 0; t -= 0.02)
                cairo_line_to(s.pen, edge(to, t, to == 0.12 ? 0.3 : 0.09), top + h * t);
            cairo_close_path(s.pen);
            s.pen.fill(colour);
        };
        face(-1, 0.12,
             linear(0, top, 0, y, {{0, rock.lighter(0.4)}, {0.6, rock.lighter(0.12)}, {1, rock.lighter(0.28)}}));
        face(0.12, 1, linear(0, top, 0, y, {{0, rock.darker(0.25)}, {0.6, rock.darker(0.4)}, {1, rock.lighter(0.1)}}));
        for (double side : {-1.0, 1.0}) { // snow in tongues, longer in the shade
            cairo_move_to(s.pen, x, top - 1);
            const double deep = side < 0 ? 0.42 : 0.52;
            for (double t = 0; t <= deep * 0.8; t += 0.02) cairo_line_to(s.pen, edge(side, t, 0.09), top + h * t - 1);
            // Goes from the flank to the crest in a zigzag: odd points stop short and even ones
            // reach down, which makes the tongues.
            for (int i = 0; i <= 10; ++i) {
                const double share = 1 - i / 10.0,
                             t = deep * (i % 2 ? chance.between(0.5, 0.66) : chance.between(0.8, 1.05));
                cairo_line_to(s.pen, x + (side * share * 0.8 + 0.12 * (1 - share)) * half * t, top + h * t);
            }
            for (double t = deep * 0.6; t >= 0; t -= 0.02) cairo_line_to(s.pen, edge(0.12, t, 0.3), top + h * t);
            cairo_close_path(s.pen);
            s.pen.fill(side < 0 ? Colour(0xFFFFFF) : Colour(0xA8C4EC));
        }
        x += half * chance.between(0.9, 1.5);
    }
    // Begins with the tone that the sunny faces have at `y`, so that they run into the ground
    // without a seam.
    cairo_rectangle(s.pen, 0, y - 2, width, height);
    s.pen.fill(linear(0, y - 2, 0, y + tall * 0.5, {{0, rock.lighter(0.28)}, {1, rock}}));
}

/// Planted in the ground at its foot; the wind comes from the left.
void flag(Scene& s, Arguments& in) {
    const double x = in.number(), y = in.number(), tall = in.number(), u = tall / 100;
    const auto c = in.colour();
    const auto pole = s.layer([&](Pen& pen) {
        roundRect(pen, x - 2 * u, y - 100 * u, 4 * u, 100 * u, 2 * u), pen.fill(white);
        circle(pen, x, y - 101 * u, 4 * u), pen.fill(white);
    });
    const auto cloth = s.layer([&](Pen& pen) {
        cairo_move_to(pen, x + 2 * u, y - 96 * u);
        cairo_curve_to(pen, x + 22 * u, y - 108 * u, x + 38 * u, y - 82 * u, x + 62 * u, y - 94 * u);
        // The point drawn in to 54, between corners at 62 and 63, gives the cloth its notch.
        cairo_line_to(pen, x + 54 * u, y - 76 * u), cairo_line_to(pen, x + 63 * u, y - 56 * u);
        cairo_curve_to(pen, x + 38 * u, y - 44 * u, x + 22 * u, y - 70 * u, x + 2 * u, y - 56 * u);
        cairo_close_path(pen);
        pen.fill(
            linear(x, 0, x + 60 * u, 0, {{0, c.darker(0.2)}, {0.3, c.lighter(0.25)}, {0.62, c.darker(0.25)}, {1, c}}));
    });
    s.pen.draw(glow(cloth, Colour(0, 0, 0, 0.5), 3 * u), 0, 2 * u);
    s.pen.draw(emboss(pole, gold, 2 * u), 0, 0);
    s.pen.draw(rounded(cloth, 4 * u, 0.4), 0, 0);
}

void rain(Scene& s, Arguments& in) {
    // The seed is fixed, so the same number of drops falls in the same places each time.
    Chance chance(61);
    for (int i = static_cast<int>(in.number()); i > 0; --i) {
        // Drops also start beyond the right and upper edges: they lean to the left as they fall,
        // and those edges would otherwise stay thin.
        const double x = chance.between(0, width + 80), y = chance.between(-40, height), long_ = chance.between(14, 46);
        cairo_move_to(s.pen, x, y), cairo_line_to(s.pen, x - long_ * 0.22, y + long_);
        s.pen.stroke(Colour(0.85, 0.92, 1, chance.between(0.08, 0.38)), chance.between(0.8, 2));
    }
}

} // namespace zumo::packer
