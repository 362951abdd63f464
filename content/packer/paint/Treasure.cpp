/*
 * Paints a heap of gold in layers: a shadow on the ground, what lies on top, rows of coins from
 * back to front, then shading, jewels and glints. `heaps` gives the proportions for each degree of
 * riches, `dome` the outline, and `Lying` coins drawn beforehand that are scattered with small
 * random shifts. The random numbers come from one `Chance` used in sequence, so one draw more or
 * less changes everything placed after it.
 */
#include "content/packer/paint/Treasure.h"

#include <array>

namespace zumo::paint {

namespace {
// An empty `crown` means that nothing lies on top.
struct Heap {
    double coin, width, height; ///< shares of the picture
    int jewels;
    const char* crown; ///< what lies on top
};
constexpr std::array<Heap, 6> heaps{{{0.34, 0.66, 0.14, 0, ""},
                                     {0.29, 0.78, 0.26, 0, ""},
                                     {0.25, 0.86, 0.38, 2, ""},
                                     {0.22, 0.94, 0.48, 5, ""},
                                     {0.2, 0.98, 0.5, 7, "👑"},
                                     {0.185, 1, 0.58, 11, "🐲"}}};

/// How wide a heap is so far below its top.
double dome(double down) { return 0.4 * down + 0.6 * std::sqrt(down * (2 - down)); }

/// A coin that lies on others: seen from the side, turned any way.
struct Lying {
    Lying(double size, double scale) {
        // The coins are costly, so four are made once and reused. Their turns squeeze them to
        // between 0.73 and 0.31 of their width.
        for (double turn : {0.12, 0.15, 0.175, 0.2}) looks.push_back(coin(size, scale, turn).turnedLeft());
    }
    void put(Pen& pen, double x, double y, Chance& chance) const {
        auto& look = looks[chance.next() % looks.size()];
        cairo_save(pen);
        cairo_translate(pen, x, y);
        cairo_rotate(pen, chance.between(-0.45, 0.45));
        // A dark copy, slightly lower, sets the coin off from those beneath it.
        pen.drawCentred(tinted(look, Colour(0x3A1400, 0.55)), 0, look.height() * 0.045);
        pen.drawCentred(look, 0, 0);
        cairo_restore(pen);
    }
    std::vector<Picture> looks;
};
} // namespace

Picture heap(double size, double scale, int riches) {
    const auto& style = heaps[static_cast<std::size_t>(std::clamp(riches, 1, 6) - 1)];
    // `half` is how far coin centres may go from the middle, so half a coin is taken off each
    // side. At size 100 and riches 6, `piece` is 18.5 and `half` 40.75.
    const double piece = size * style.coin, half = (size * style.width - piece) / 2, height = size * style.height;
    const double ground = size - piece * 0.62;
    const Lying lying(piece, scale);
    // The seed depends on `riches` alone, not on size or scale.
    Chance chance(static_cast<std::uint64_t>(riches) + 40);
    return drawn(size, size, scale, [&](Pen& pen) {
        cairo_save(pen);
        cairo_translate(pen, size / 2, ground + piece * 0.25);
        cairo_scale(pen, 1, 0.2);
        circle(pen, 0, 0, half + piece * 0.6);
        // Filled while still squeezed, so that the gradient is flattened along with the circle.
        pen.fill(radial(0, 0, half + piece * 0.6,
                        {{0, Colour(0, 0, 0, 0.75)}, {0.7, Colour(0, 0, 0, 0.5)}, {1, Colour(0, 0, 0, 0)}}));
        cairo_restore(pen);
        // Comes before the coins so that they bury its foot: its centre is 0.26 of its height
        // above the heap's top, and the rest of its lower half reaches below.
        if (*style.crown) {
            const double high = size * 0.36;
            pen.drawCentred(rounded(emoji(style.crown, high, scale, 3), high * 0.1, 0.5), size / 2,
                            ground - height - high * 0.26);
        }
        // From the back to the front, which is from the top to the ground.
        const int rows = std::max(2, static_cast<int>(height / (piece * 0.22)));
        for (int row = 0; row <= rows; ++row) {
            // `dome` goes from 0 at the top to 1 at the ground. Riches 6 gives 14 `rows`, hence 15
            // passes; the minimum of 2 also prevents a division by 0.
            const double down = static_cast<double>(row) / rows, reach = half * dome(down);
            // Neighbours lie about 0.6 of a coin apart and so overlap. The row has `count` + 1
            // coins, at least two.
            const int count = std::max(1, static_cast<int>(std::lround(reach * 2 / (piece * 0.6))));
            for (int i = 0; i <= count; ++i) {
                const double across = count ? 2.0 * i / count - 1 : 0;
                // The ground line bends towards who looks at it.
                const double bend = (1 - across * across) * piece * 0.3 * down;
                lying.put(pen, size / 2 + across * reach + chance.between(-0.1, 0.1) * piece,
                          ground - height * (1 - down) + bend + chance.between(-0.08, 0.08) * piece, chance);
            }
        }
        // Light from above, shade at the foot.
        cairo_set_operator(pen, CAIRO_OPERATOR_ATOP);
        pen.cover(
            linear(0, ground - height, 0, ground + piece * 0.5,
                   {{0, Colour(1, 0.95, 0.6, 0.16)}, {0.45, Colour(0, 0, 0, 0)}, {1, Colour(0.35, 0.1, 0, 0.42)}}));
        // Jewels and glints follow the shading and keep their full colours.
        cairo_set_operator(pen, CAIRO_OPERATOR_OVER);
        const Colour colours[] = {Colour(0xE8213C), Colour(0x18B85A), Colour(0x2F7CF6), Colour(0xB04AF0)};
        const char* const kinds[] = {"round", "drop", "hexagon", "square"};
        for (int i = 0; i < style.jewels; ++i) {
            const double down = chance.between(0.25, 0.95), reach = half * dome(down) * 0.8;
            const double wide = piece * chance.between(0.55, 0.8);
            // Within a heap a kind keeps one colour, as both repeat after four; `riches` shifts
            // the pairing.
            pen.drawCentred(gem(kinds[i % 4], colours[(i * 3 + riches) % 4], wide, scale),
                            size / 2 + chance.between(-1, 1) * reach, ground - height * (1 - down));
        }
        for (int i = 0; i < 2 + riches; ++i) {
            const double down = chance.between(0.1, 0.9), reach = half * dome(down);
            glint(pen, size / 2 + chance.between(-1, 1) * reach, ground - height * (1 - down),
                  piece * chance.between(0.25, 0.5), 0.09);
            pen.fill(Colour(1, 1, 0.92, 0.95));
        }
    });
}

} // namespace zumo::paint
