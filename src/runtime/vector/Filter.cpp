/*
 * Changes the pixels of a bitmap in place; they are premultiplied, with alpha in the top byte. The
 * public apply() picks the overload for the kind of filter, where sizes in units are multiplied by
 * the densities to become pixels. Blur, glow and shadow rest on the same moving average; glow and
 * shadow first make a halo of one colour from the alpha, then blend it with the drawing. No filter
 * enlarges the bitmap, so the margin that reach() measures must be there beforehand, or soft edges
 * are cut off.
 */
#include "runtime/vector/Filter.h"

#include <bit>
#include <numbers>

namespace zumo::vec {

namespace {

using Channels = std::array<std::uint8_t, 4>;

/// Every pixel becomes the average of those within `radius`, along one line of pixels.
void soften(std::uint32_t* pixels, std::size_t stride, int count, int radius, std::vector<std::uint32_t>& line) {
    // The results overwrite the pixels while the window still needs the old values, so it reads
    // from a copy.
    for (int i = 0; i < count; ++i) line[std::size_t(i)] = pixels[std::size_t(i) * stride];
    std::array<std::uint32_t, 4> sum{};
    // Pixels beyond the ends count as transparent, yet the divisor stays the full window, so edges
    // fade. With radius 1, a channel of 0 0 90 0 0 becomes 0 30 30 30 0.
    auto add = [&](int i, std::uint32_t sign) {
        if (i < 0 || i >= count) return;
        auto channels = std::bit_cast<Channels>(line[std::size_t(i)]);
        for (std::size_t c = 0; c < 4; ++c) sum[c] += sign * channels[c];
    };
    auto size = static_cast<std::uint32_t>(2 * radius + 1);
    for (int i = 0; i < radius; ++i) add(i, 1);
    for (int i = 0; i < count; ++i) {
        add(i + radius, 1);
        // A factor of all ones acts as -1 in unsigned arithmetic, so this takes away the pixel
        // that leaves the window.
        add(i - radius - 1, ~std::uint32_t{0});
        Channels average;
        for (std::size_t c = 0; c < 4; ++c) average[c] = static_cast<std::uint8_t>((sum[c] + size / 2) / size);
        pixels[std::size_t(i) * stride] = std::bit_cast<std::uint32_t>(average);
    }
}

void soften(Bitmap& bitmap, double x, double y, int quality) {
    // The widths are in pixels: 5.7 gives radius 2, a window of 5. A width under 2 gives radius 0
    // and leaves that direction as it is.
    int radiusX = static_cast<int>(std::lround(std::max(x - 1, 0.0) / 2));
    int radiusY = static_cast<int>(std::lround(std::max(y - 1, 0.0) / 2));
    std::vector<std::uint32_t> line(std::size_t(std::max(bitmap.width, bitmap.height)));
    auto width = std::size_t(bitmap.width);
    for (int pass = 0; pass < std::clamp(quality, 1, 3); ++pass) {
        if (radiusX > 0)
            for (int row = 0; row < bitmap.height; ++row)
                soften(&bitmap.pixels[std::size_t(row) * width], 1, bitmap.width, radiusX, line);
        if (radiusY > 0)
            for (std::size_t column = 0; column < width; ++column)
                soften(&bitmap.pixels[column], width, bitmap.height, radiusY, line);
    }
}

// Multiplies all four channels alike, so a premultiplied pixel stays one. The factor must not
// exceed 255, or the bytes overflow.
std::uint32_t scaled(std::uint32_t pixel, std::uint32_t alpha) {
    auto channels = std::bit_cast<Channels>(pixel);
    for (auto& channel : channels) channel = static_cast<std::uint8_t>((channel * alpha + 127) / 255);
    return std::bit_cast<std::uint32_t>(channels);
}
std::uint32_t alphaOf(std::uint32_t pixel) { return pixel >> 24; }

/// The drawing's shape in one colour, softened.
Bitmap halo(const Bitmap& bitmap, Color color, double alpha, double blurX, double blurY, double strength, int quality,
            bool inverted) {
    Bitmap shape = bitmap;
    for (auto& pixel : shape.pixels) pixel = (inverted ? 255 - alphaOf(pixel) : alphaOf(pixel)) << 24;
    soften(shape, blurX, blurY, quality);
    for (auto& pixel : shape.pixels) {
        // Strength is capped before alpha is applied: a softened 100 at strength 3 is held at 255,
        // and alpha 0.5 then gives 128.
        double opacity = std::min(alphaOf(pixel) * strength, 255.0) * std::clamp(alpha, 0.0, 1.0);
        pixel = scaled(0xFF000000u | color, static_cast<std::uint32_t>(opacity + 0.5));
    }
    return shape;
}

void apply(const Glow& glow, Bitmap& bitmap, double densityX, double densityY) {
    Bitmap light = halo(bitmap, glow.color, glow.alpha, glow.blurX * densityX, glow.blurY * densityY, glow.strength,
                        glow.quality, glow.inner);
    for (std::size_t i = 0; i < bitmap.pixels.size(); ++i) {
        auto& pixel = bitmap.pixels[i];
        auto own = alphaOf(pixel);
        // Outside the light lies below the drawing, inside above it and never beyond its edge.
        if (glow.inner) {
            auto through = 255 - alphaOf(light.pixels[i]);
            // Without knockout the two shares add up to the old alpha, so no byte carries into the
            // next: 200 under a light of 51 gives 40 + 160.
            pixel = scaled(light.pixels[i], own) + (glow.knockout ? 0 : scaled(pixel, through));
        } else {
            pixel = (glow.knockout ? 0 : pixel) + scaled(light.pixels[i], 255 - own);
        }
    }
}

void apply(const DropShadow& shadow, Bitmap& bitmap, double densityX, double densityY) {
    Bitmap dark = halo(bitmap, shadow.color, shadow.alpha, shadow.blur * densityX, shadow.blur * densityY, 1, 3, false);
    int shiftX = static_cast<int>(std::lround(shadow.x * densityX));
    int shiftY = static_cast<int>(std::lround(shadow.y * densityY));
    for (int y = 0; y < bitmap.height; ++y)
        for (int x = 0; x < bitmap.width; ++x) {
            int fromX = x - shiftX, fromY = y - shiftY;
            if (fromX < 0 || fromY < 0 || fromX >= bitmap.width || fromY >= bitmap.height) continue;
            auto& pixel = bitmap.pixels[std::size_t(y) * std::size_t(bitmap.width) + std::size_t(x)];
            auto below = dark.pixels[std::size_t(fromY) * std::size_t(bitmap.width) + std::size_t(fromX)];
            pixel += scaled(below, 255 - alphaOf(pixel));
        }
}

void apply(const Blur& blur, Bitmap& bitmap, double densityX, double densityY) {
    soften(bitmap, blur.x * densityX, blur.y * densityY, blur.quality);
}

void apply(const ColorMatrix& matrix, Bitmap& bitmap, double, double) {
    for (auto& pixel : bitmap.pixels) {
        double alpha = alphaOf(pixel);
        // Alpha 0 leaves no colour to recover and would be a division by zero; such pixels stay as
        // they are, whatever the matrix adds.
        if (alpha == 0) continue;
        double old[4] = {(pixel >> 16 & 0xFF) * 255 / alpha, (pixel >> 8 & 0xFF) * 255 / alpha,
                         (pixel & 0xFF) * 255 / alpha, alpha};
        std::uint32_t changed[4];
        for (std::size_t row = 0; row < 4; ++row) {
            double value = matrix.rows[row * 5 + 4];
            for (std::size_t i = 0; i < 4; ++i) value += matrix.rows[row * 5 + i] * old[i];
            changed[row] = static_cast<std::uint32_t>(std::clamp(value, 0.0, 255.0) + 0.5);
        }
        pixel = scaled(0xFF000000u | changed[0] << 16 | changed[1] << 8 | changed[2], changed[3]);
    }
}

// They add up to 1, so grays keep their values under gray() and at any saturation.
constexpr double red = 0.2225, green = 0.7169, blue = 0.0606; ///< how bright each looks

// Applying the product is like applying `first` and then `later`, but without clamping in between.
// An offset of 10 in `first`, doubled by a `later` that adds 5, becomes 25.
ColorMatrix operator*(const ColorMatrix& later, const ColorMatrix& first) {
    ColorMatrix product{};
    for (std::size_t row = 0; row < 4; ++row)
        for (std::size_t column = 0; column < 5; ++column) {
            double& cell = product.rows[row * 5 + column];
            for (std::size_t i = 0; i < 4; ++i) cell += later.rows[row * 5 + i] * first.rows[i * 5 + column];
            if (column == 4) cell += later.rows[row * 5 + 4];
        }
    return product;
}

} // namespace

ColorMatrix ColorMatrix::gray() {
    return {{red, green, blue, 0, 0, red, green, blue, 0, 0, red, green, blue, 0, 0, 0, 0, 0, 1, 0}};
}

ColorMatrix ColorMatrix::adjusted(double brightness, double contrast, double hue, double saturation) {
    double s = 1 + saturation / 100;
    double r = (1 - s) * red, g = (1 - s) * green, b = (1 - s) * blue;
    ColorMatrix saturated{{r + s, g, b, 0, 0, r, g + s, b, 0, 0, r, g, b + s, 0, 0, 0, 0, 0, 1, 0}};
    // This turns the colours about the gray axis: each row adds up to 1, so grays stay.
    double angle = hue * std::numbers::pi / 180, cosine = std::cos(angle), third = (1 - cosine) / 3,
           root = std::sin(angle) * std::numbers::inv_sqrt3;
    ColorMatrix turned{{cosine + third,
                        third - root,
                        third + root,
                        0,
                        0,
                        third + root,
                        cosine + third,
                        third - root,
                        0,
                        0,
                        third - root,
                        third + root,
                        cosine + third,
                        0,
                        0,
                        0,
                        0,
                        0,
                        1,
                        0}};
    // Contrast pulls towards the middle, brightness then moves all alike.
    double c = 1 + contrast / 100, shift = 127.5 * (1 - c) + brightness;
    // A contrast of 50 gives c = 1.5 and, without brightness, a shift of -63.75: 127.5 stays where
    // it is, 200 becomes 236.25.
    ColorMatrix lit{{c, 0, 0, 0, shift, 0, c, 0, 0, shift, 0, 0, c, 0, shift, 0, 0, 0, 1, 0}};
    // Read from the right: hue, then saturation, then contrast and brightness. With all four at 0,
    // each factor changes nothing.
    return lit * saturated * turned;
}

// One margin in units for all sides, taken from the larger axis. Each round spreads by half the
// width: a blur of 10 in 3 rounds needs 15.
double reach(const Filter& filter) {
    if (auto* glow = std::get_if<Glow>(&filter))
        return std::max(glow->blurX, glow->blurY) * std::clamp(glow->quality, 1, 3) / 2;
    if (auto* shadow = std::get_if<DropShadow>(&filter))
        return std::max(std::abs(shadow->x), std::abs(shadow->y)) + shadow->blur * 1.5;
    if (auto* blur = std::get_if<Blur>(&filter))
        return std::max(blur->x, blur->y) * std::clamp(blur->quality, 1, 3) / 2;
    return 0;
}

void apply(const Filter& filter, Bitmap& bitmap, double densityX, double densityY) {
    // A new kind of filter needs its own overload above; without one it would convert back to
    // Filter, and this function would call itself.
    std::visit([&](auto& one) { apply(one, bitmap, densityX, densityY); }, filter);
}

} // namespace zumo::vec
