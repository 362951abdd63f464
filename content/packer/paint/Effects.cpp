/*
 * Effects on pictures and masks: blur, glow, tint, relief, sharpening, colour and noise. Pixels
 * are 32 bits with alpha on top and colours already multiplied by it, so the functions that change
 * pixels directly have to keep each colour at or below its alpha. The reliefs share one path: the
 * shape's alpha becomes a depth from the edge, this is bent into a rounded height and blurred, and
 * the slope of the height is lit by one fixed light. Lengths given for a picture are in its own
 * units and are multiplied by its scale, while those for a mask are in pixels.
 */
#include "content/packer/paint/Effects.h"

#include <numbers>

namespace zumo::paint {

namespace {
constexpr double pi = std::numbers::pi;

/// Averages along rows and columns in one sweep each; three times is as good as a Gaussian. Outside is nothing.
void average(Mask& mask, int box) {
    const int w = mask.columns, h = mask.rows;
    const float share = 1.0f / static_cast<float>(2 * box + 1);
    Mask across(w, h);
    for (int y = 0; y < h; ++y) {
        const float* from = &mask.values[static_cast<std::size_t>(y) * w];
        float* to = &across.values[static_cast<std::size_t>(y) * w];
        float sum = 0;
        // Starts at -box to fill the window before the first pixel is written. Each step takes in
        // the value at x + box and drops the one at x - box - 1.
        for (int x = -box; x < w; ++x) {
            if (x + box < w) sum += from[x + box];
            if (x - box > 0) sum -= from[x - box - 1];
            // Adding and subtracting floats can leave a sum slightly below zero, so it is cut off
            // there.
            if (x >= 0) to[x] = std::max(0.0f, sum) * share;
        }
    }
    // One sum for each column, all moved down a row at a time, so memory is read row by row here
    // as well.
    std::vector<float> sums(static_cast<std::size_t>(w));
    for (int y = -box; y < h; ++y) {
        if (y + box < h) {
            const float* next = &across.values[static_cast<std::size_t>(y + box) * w];
            for (int x = 0; x < w; ++x) sums[static_cast<std::size_t>(x)] += next[x];
        }
        if (y - box > 0) {
            const float* gone = &across.values[static_cast<std::size_t>(y - box - 1) * w];
            for (int x = 0; x < w; ++x) sums[static_cast<std::size_t>(x)] -= gone[x];
        }
        if (y >= 0) {
            float* to = &mask.values[static_cast<std::size_t>(y) * w];
            for (int x = 0; x < w; ++x) to[x] = std::max(0.0f, sums[static_cast<std::size_t>(x)]) * share;
        }
    }
}

// Needs at least one stop, in rising order, and holds the end colours outside their range. With
// stops at 0 and 0.4, a place of 0.1 mixes in a quarter of the second. The divisor cannot be zero,
// as the place is already known to lie beyond the stop before.
Colour colourAt(const std::vector<Stop>& stops, double at) {
    if (at <= stops.front().at) return stops.front().colour;
    for (std::size_t i = 1; i < stops.size(); ++i)
        if (at <= stops[i].at)
            return stops[i - 1].colour.mix(stops[i].colour, (at - stops[i - 1].at) / (stops[i].at - stops[i - 1].at));
    return stops.back().colour;
}

// Multiplies the colour by the alpha given, not by the colour's own, which callers must work in
// themselves. Values are rounded: full red at alpha 0.5 gives 128 in both bytes.
std::uint32_t pixel(const Colour& c, double alpha) {
    const auto byte = [](double v) { return static_cast<std::uint32_t>(std::clamp(v, 0.0, 1.0) * 255 + 0.5); };
    return byte(alpha) << 24 | byte(c.r * alpha) << 16 | byte(c.g * alpha) << 8 | byte(c.b * alpha);
}

/// How far inside the shape each pixel lies, in pixels, up to `limit`.
Mask depthInside(const Mask& shape, double limit) {
    // Two sweeps that pass on the vector to the nearest outside pixel.
    struct Way {
        float dx, dy;
    };
    const int w = shape.columns, h = shape.rows;
    // Longer than the limit, so a pixel that finds no nearer way still ends at the limit after the
    // cut below.
    const float far = static_cast<float>(limit + 2);
    std::vector<Way> ways(shape.values.size());
    // More than half covered counts as inside. Soft edges thus get a sharp border here, and the
    // reliefs blur the height afterwards.
    for (std::size_t i = 0; i < ways.size(); ++i) ways[i] = shape.values[i] > 0.5f ? Way{far, far} : Way{0, 0};
    const auto length = [](Way v) { return v.dx * v.dx + v.dy * v.dy; };
    const auto ask = [&](Way& way, int x, int y, int dx, int dy) {
        if (x + dx < 0 || x + dx >= w || y + dy < 0 || y + dy >= h) {
            const Way edge{static_cast<float>(dx), static_cast<float>(dy)};
            if (length(edge) < length(way)) way = edge;
            return;
        }
        // The way through a neighbour is the neighbour's own way plus the step to it, and it is
        // taken only if shorter. In a row of one outside pixel and three inside, the depths become
        // 1, 2, 3.
        Way other = ways[static_cast<std::size_t>(y + dy) * w + static_cast<std::size_t>(x + dx)];
        other.dx += static_cast<float>(std::abs(dx)), other.dy += static_cast<float>(std::abs(dy));
        if (length(other) < length(way)) way = other;
    };
    // The order of the sweeps matters, since each pixel builds on neighbours already settled in
    // the same pass. Downwards it asks those above and at the left, then goes back along the row
    // for the right. The second sweep does the same upwards.
    for (int y = 0; y < h; ++y) {
        for (int x = 0; x < w; ++x) {
            auto& way = ways[static_cast<std::size_t>(y) * w + x];
            ask(way, x, y, -1, 0), ask(way, x, y, 0, -1), ask(way, x, y, -1, -1), ask(way, x, y, 1, -1);
        }
        for (int x = w - 1; x >= 0; --x) ask(ways[static_cast<std::size_t>(y) * w + x], x, y, 1, 0);
    }
    for (int y = h - 1; y >= 0; --y) {
        for (int x = w - 1; x >= 0; --x) {
            auto& way = ways[static_cast<std::size_t>(y) * w + x];
            ask(way, x, y, 1, 0), ask(way, x, y, 0, 1), ask(way, x, y, 1, 1), ask(way, x, y, -1, 1);
        }
        for (int x = 0; x < w; ++x) ask(ways[static_cast<std::size_t>(y) * w + x], x, y, -1, 0);
    }
    Mask depth(w, h);
    for (std::size_t i = 0; i < ways.size(); ++i)
        depth.values[i] = std::min(static_cast<float>(limit), std::sqrt(length(ways[i])));
    return depth;
}

struct Normal {
    double x, y, z;
};
// Slope from the neighbours on both sides, turned into a vector of length 1 that leans downhill.
// At the left edge of a raised shape the height grows to the right, so x comes out negative and
// the normal points left.
Normal normalAt(const Mask& height, int x, int y, double steepness) {
    const double dx = (height.near(x + 1, y) - height.near(x - 1, y)) * 0.5 * steepness;
    const double dy = (height.near(x, y + 1) - height.near(x, y - 1)) * 0.5 * steepness;
    const double length = std::sqrt(dx * dx + dy * dy + 1);
    return {-dx / length, -dy / length, 1 / length};
}
// Comes from the upper left and towards the viewer, with a length of about 1. A flat face has the
// normal (0, 0, 1) and so receives exactly light.z, which the reliefs subtract to leave flat parts
// unchanged.
constexpr Normal light{-0.41, -0.66, 0.63};
double towards(const Normal& n, const Normal& o) { return n.x * o.x + n.y * o.y + n.z * o.z; }

// A repeatable value from 0 to 1, both included, for a grid point. The unsigned arithmetic wraps
// by design, so negative coordinates work too.
double hash(int x, int y, std::uint32_t seed) {
    std::uint32_t h =
        static_cast<std::uint32_t>(x) * 374761393u + static_cast<std::uint32_t>(y) * 668265263u + seed * 2246822519u;
    h = (h ^ (h >> 13)) * 1274126177u;
    return (h ^ (h >> 16)) / 4294967295.0;
}
} // namespace

// Takes only the alpha, which is why shapes for glow and emboss can be drawn in any opaque colour.
Mask::Mask(const Picture& picture) : Mask(picture.columns(), picture.rows()) {
    for (int y = 0; y < rows; ++y) {
        const auto from = picture.row(y);
        for (int x = 0; x < columns; ++x) at(x, y) = static_cast<float>(from[x] >> 24) / 255.0f;
    }
}

void blur(Mask& mask, double radius) {
    // The radius is in pixels. 10 gives a box of 6, and the three passes spread a point by at most
    // 18 pixels each way. Below about 0.84 the box rounds to 0 and the mask stays as it is.
    const int box = static_cast<int>(std::lround(radius * 0.6));
    if (box < 1) return;
    for (int pass = 0; pass < 3; ++pass) average(mask, box);
}

// Blurs alpha and the colours alike, one byte at a time. As the colours are already multiplied by
// alpha, transparent pixels add no colour of their own to the edges.
void blur(Picture& picture, double radius) {
    Mask channel(picture.columns(), picture.rows());
    const Picture source = picture.clone();
    for (int shift = 0; shift < 32; shift += 8) {
        for (int y = 0; y < channel.rows; ++y) {
            const auto from = source.row(y);
            for (int x = 0; x < channel.columns; ++x) channel.at(x, y) = static_cast<float>(from[x] >> shift & 255);
        }
        blur(channel, radius * picture.scale());
        for (int y = 0; y < channel.rows; ++y) {
            auto to = picture.row(y);
            for (int x = 0; x < channel.columns; ++x)
                to[x] = (to[x] & ~(255u << shift)) | static_cast<std::uint32_t>(channel.at(x, y) + 0.5f) << shift;
        }
    }
}

// Returns the light alone, so the caller draws the shape over it. It is as large as the shape's
// picture and is cut at its border, so shapes need a margin for it.
Picture glow(const Picture& shape, const Colour& colour, double radius, double strength) {
    Mask mask(shape);
    blur(mask, radius * shape.scale());
    Picture light(shape.width(), shape.height(), shape.scale());
    for (int y = 0; y < mask.rows; ++y) {
        auto to = light.row(y);
        for (int x = 0; x < mask.columns; ++x)
            to[x] = pixel(colour, std::min(1.0, mask.at(x, y) * strength) * colour.a);
    }
    return light;
}

// The operator IN keeps the new colour only as far as the shape covers, so the shape's own colours
// are lost and its soft edges stay.
Picture tinted(const Picture& shape, const Pattern& pattern) {
    Picture result = shape.clone();
    Pen pen(result);
    cairo_set_operator(pen, CAIRO_OPERATOR_IN);
    pen.cover(pattern);
    return result;
}

Picture tinted(const Picture& shape, const Colour& c) {
    // The pattern is created here and handed over together with the function that frees it.
    return tinted(shape, Pattern(cairo_pattern_create_rgba(c.r, c.g, c.b, c.a), cairo_pattern_destroy));
}

// body runs from the top of the shape to its bottom. mirror goes by the slope instead: 0 is for
// edges that face down, 1 for those that face up. The last three weigh the mirror, the light and
// shade, and the highlights.
const Material gold{
    .body = {{0, Colour(0xFFF3B0)}, {0.35, Colour(0xFFC931)}, {0.62, Colour(0xE8920C)}, {1, Colour(0xFFD65C)}},
    .mirror = {{0, Colour(0x6B3304)},
               {0.3, Colour(0xB5650A)},
               {0.46, Colour(0xF0A51E)},
               {0.52, Colour(0xFFD34A)},
               {0.72, Colour(0xFFF2AE)},
               {1, Colour(0xFFFFF2)}},
    .reflection = 0.62,
    .relief = 0.55,
    .shine = 0.9,
};
const Material silver{
    .body = {{0, Colour(0xFFFFFF)}, {0.4, Colour(0xC9D3E2)}, {0.62, Colour(0x8593AB)}, {1, Colour(0xE4EAF4)}},
    .mirror =
        {{0, Colour(0x2B3548)}, {0.35, Colour(0x6F7D95)}, {0.5, Colour(0xB9C5D8)}, {0.7, Colour(0xF4F8FF)}, {1, white}},
    .reflection = 0.6,
    .relief = 0.5,
    .shine = 1,
};
const Material bronze{
    .body = {{0, Colour(0xF3C08A)}, {0.4, Colour(0xC77A3A)}, {0.65, Colour(0x8E4A1C)}, {1, Colour(0xD08B4C)}},
    .mirror =
        {{0, Colour(0x35160A)}, {0.4, Colour(0x8A4519)}, {0.55, Colour(0xD08240)}, {0.8, Colour(0xFFDCB0)}, {1, white}},
    .reflection = 0.55,
    .relief = 0.6,
    .shine = 0.7,
};
// With no stops in its mirror the reflection has to stay 0, because emboss looks up the mirror for
// any reflection above that.
const Material ebony{
    .body = {{0, Colour(0x4A3A5E)}, {0.5, Colour(0x241A33)}, {1, Colour(0x120B1C)}},
    .mirror = {},
    .reflection = 0,
    .relief = 0.5,
    .shine = 0.5,
};

// Filled in by position: body, mirror, reflection, relief, shine. The empty mirror goes with a
// reflection of 0, as in ebony.
Material candy(const Colour& c) {
    return {{{0, c.lighter(0.45)}, {0.45, c}, {0.75, c.darker(0.28)}, {1, c.lighter(0.12)}}, {}, 0, 0.7, 0.8};
}

Material jewel(const Colour& c) {
    return {{{0, c.lighter(0.6)}, {0.3, c.lighter(0.1)}, {0.6, c.darker(0.45)}, {1, c.lighter(0.35)}},
            {{0, c.darker(0.75)}, {0.45, c.darker(0.15)}, {0.6, c.lighter(0.3)}, {1, white}},
            0.4,
            0.6,
            1};
}

// Makes a raised piece of the material from the shape's alpha. The shape's colours play no part,
// and the result has its size and scale.
Picture emboss(const Picture& shape, const Material& material, double bevel) {
    const Mask mask(shape);
    // At least one pixel, since the depth is divided by it.
    const double reach = std::max(1.0, bevel * shape.scale());
    Mask height = depthInside(mask, reach);
    int top = mask.rows, bottom = 0;
    for (int y = 0; y < mask.rows; ++y) {
        for (int x = 0; x < mask.columns; ++x) {
            auto& h = height.at(x, y);
            // A quarter of a sine rounds the bevel: steep at the edge and level where it meets the
            // face. Half of the reach already gives 0.71 of the full height.
            h = static_cast<float>(std::sin(std::min(1.0, h / reach) * pi / 2) * reach);
            // The first and last rows of the shape itself, so the body's colours span the shape
            // and not the empty margin around it. For an empty shape the span below falls back to
            // 1.
            if (mask.at(x, y) > 0.5f) top = std::min(top, y), bottom = std::max(bottom, y);
        }
    }
    blur(height, std::max(2.0, reach * 0.28));

    // Halfway between the light and the viewer, brought to a length of about 1 by the factor 0.55.
    const Normal half{light.x * 0.55, light.y * 0.55, (1 + light.z) * 0.55};
    Picture result(shape.width(), shape.height(), shape.scale());
    const double span = std::max(1, bottom - top);
    for (int y = 0; y < mask.rows; ++y) {
        auto to = result.row(y);
        const Colour body = colourAt(material.body, (y - top) / span);
        for (int x = 0; x < mask.columns; ++x) {
            const double alpha = mask.at(x, y);
            if (alpha == 0) continue;
            const auto n = normalAt(height, x, y, 1.15);
            Colour c = body;
            if (material.reflection > 0) {
                const double slope = 0.5 - 0.5 * n.y - 0.12 * n.x;
                const double flat = std::pow(n.z, 6); // the face keeps its own colour, the edges mirror
                // A flat face gets a quarter of the reflection, for gold 0.62 * 0.25 = 0.155, and
                // steep edges nearly all of it.
                c = c.mix(colourAt(material.mirror, slope), material.reflection * (1 - flat * 0.75));
            }
            // Zero on flat parts, above zero where the slope turns to the light, below where it
            // turns away.
            const double lit = towards(n, light) - light.z;
            c = lit > 0 ? c.lighter(std::min(1.0, lit * material.relief * 1.6))
                        : c.darker(std::min(0.85, -lit * material.relief * 1.1));
            // The high power makes the highlight small and sharp. The last factor is 0 on a flat
            // face, so only slopes can sparkle.
            const double spark =
                std::pow(std::max(0.0, towards(n, half) / 1.0), 42) * material.shine * (1 - std::pow(n.z, 24));
            c = c.lighter(std::min(1.0, spark));
            to[x] = pixel(c, alpha);
        }
    }
    return result;
}

// Gives a finished drawing a soft relief and, unlike emboss, keeps its colours. The strength
// scales both light and shade, so 0 leaves the drawing flat.
Picture rounded(const Picture& drawing, double depth, double strength) {
    const Mask mask(drawing);
    const double reach = std::max(1.0, depth * drawing.scale());
    Mask height = depthInside(mask, reach);
    for (auto& h : height.values) h = static_cast<float>(std::sin(std::min(1.0, h / reach) * pi / 2) * reach);
    blur(height, reach * 0.45);
    Picture result = drawing.clone();
    for (int y = 0; y < mask.rows; ++y) {
        auto to = result.row(y);
        for (int x = 0; x < mask.columns; ++x) {
            const double alpha = (to[x] >> 24) / 255.0;
            // Has to come before the division by alpha that recovers the plain colour.
            if (alpha == 0) continue;
            Colour c((to[x] >> 16 & 255) / 255.0 / alpha, (to[x] >> 8 & 255) / 255.0 / alpha,
                     (to[x] & 255) / 255.0 / alpha);
            const auto n = normalAt(height, x, y, 1.3);
            const double lit = (towards(n, light) - light.z) * strength;
            c = lit > 0 ? c.lighter(std::min(0.7, lit * 1.3))
                        : c.mix({c.r * c.r * 0.5, c.g * c.g * 0.4, c.b * c.b * 0.55}, std::min(1.0, -lit * 1.5));
            to[x] = pixel(c, alpha);
        }
    }
    return result;
}

// Pushes each pixel away from its blurred copy: 200 against 180 with an amount of 0.5 becomes 210.
// The copy is taken first, so pixels already changed do not influence those after them.
void sharpen(Picture& picture, double radius, double amount) {
    Picture soft = picture.clone();
    blur(soft, radius);
    for (int y = 0; y < picture.rows(); ++y) {
        auto to = picture.row(y);
        const auto from = soft.row(y);
        for (int x = 0; x < picture.columns(); ++x) {
            const auto crisp = [&](int shift) {
                const double own = to[x] >> shift & 255, other = from[x] >> shift & 255;
                return std::clamp(own + (own - other) * amount, 0.0, 255.0);
            };
            const double alpha = crisp(24);
            std::uint32_t value = static_cast<std::uint32_t>(alpha + 0.5) << 24;
            for (int shift = 0; shift < 24; shift += 8)
                value |= static_cast<std::uint32_t>(std::min(alpha, crisp(shift)) + 0.5) << shift;
            to[x] = value;
        }
    }
}

void trimEdges(Picture& picture, double steepness) {
    for (int y = 0; y < picture.rows(); ++y) {
        auto to = picture.row(y);
        for (int x = 0; x < picture.columns(); ++x) {
            const double alpha = to[x] >> 24;
            if (alpha == 0) continue;
            // Stretches alpha around its middle. With a steepness of 2, an alpha of 100 falls to
            // 72.5 and one of 200 rises to full, so soft borders become narrower.
            const double now = std::clamp((alpha - 127.5) * steepness + 127.5, 0.0, 255.0);
            std::uint32_t value = static_cast<std::uint32_t>(now + 0.5) << 24;
            for (int shift = 0; shift < 24; shift += 8)
                value |= static_cast<std::uint32_t>(std::min(now, (to[x] >> shift & 255) * now / alpha) + 0.5) << shift;
            to[x] = value;
        }
    }
}

// An amount of 1 keeps the colours, 0 makes them grey and more strengthens them. The weights of
// the grey add up to 1, so it needs no scaling to the alpha, and the clamp keeps the result valid.
void saturate(Picture& picture, double amount) {
    for (int y = 0; y < picture.rows(); ++y) {
        auto to = picture.row(y);
        for (int x = 0; x < picture.columns(); ++x) {
            const double a = to[x] >> 24, r = to[x] >> 16 & 255, g = to[x] >> 8 & 255, b = to[x] & 255;
            const double grey = r * 0.3 + g * 0.59 + b * 0.11;
            const auto byte = [&](double v) {
                return static_cast<std::uint32_t>(std::clamp(grey + (v - grey) * amount, 0.0, a));
            };
            to[x] = static_cast<std::uint32_t>(a) << 24 | byte(r) << 16 | byte(g) << 8 | byte(b);
        }
    }
}

void grain(Picture& picture, double amount, std::uint64_t seed) {
    Chance chance(seed);
    for (int y = 0; y < picture.rows(); ++y) {
        auto to = picture.row(y);
        for (int x = 0; x < picture.columns(); ++x) {
            // Two draws together make small shifts likelier than large ones, within the amount
            // either way. All three colours share the shift, so brightness changes and not the
            // hue. Transparent pixels draw as well, which ties the pattern to the place and not to
            // the picture's content.
            const double shift = (chance.unit() + chance.unit() - 1) * amount * 255, a = to[x] >> 24;
            const auto byte = [&](double v) {
                return static_cast<std::uint32_t>(std::clamp(v + shift * a / 255 + 0.5, 0.0, a));
            };
            to[x] =
                (to[x] & 0xFF000000) | byte(to[x] >> 16 & 255) << 16 | byte(to[x] >> 8 & 255) << 8 | byte(to[x] & 255);
        }
    }
}

// Smooth noise from 0 to 1, summed from layers that get finer and weaker. It needs at least one
// octave, as the sum is divided by the weights: for three they are 0.5 + 0.25 + 0.125 = 0.875.
double noise(double x, double y, int octaves, std::uint32_t seed) {
    double sum = 0, weight = 0.5, total = 0;
    // The factor is slightly more than 2, so the grid points of the layers do not keep falling on
    // each other.
    for (int octave = 0; octave < octaves; ++octave, x *= 2.03, y *= 2.03, weight *= 0.5) {
        // Rounding down and not towards zero keeps the grid even below 0: -0.3 lies in cell -1, at
        // 0.7 of its width.
        const int ix = static_cast<int>(std::floor(x)), iy = static_cast<int>(std::floor(y));
        double fx = x - ix, fy = y - iy;
        // Eases the position so that the slope is 0 at the grid points and the cells join without
        // creases.
        fx = fx * fx * (3 - 2 * fx), fy = fy * fy * (3 - 2 * fy);
        const auto s = seed + static_cast<std::uint32_t>(octave);
        const double upper = std::lerp(hash(ix, iy, s), hash(ix + 1, iy, s), fx);
        const double lower = std::lerp(hash(ix, iy + 1, s), hash(ix + 1, iy + 1, s), fx);
        sum += std::lerp(upper, lower, fy) * weight;
        total += weight;
    }
    return sum / total;
}

} // namespace zumo::paint
