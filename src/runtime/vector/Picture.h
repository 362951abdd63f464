#pragma once

#include "runtime/display/Texture.h"

namespace zumo::vec {

/// Draws pixels with their left upper corner at `at`, so many of them for a unit.
void drawBitmap(cairo_t* cairo, const Bitmap& bitmap, Point at, double densityX, double densityY, bool smooth = true);

/// A part of a drawing, painted in pixels.
struct PaintedBox {
    /// Paints the box with room for soft edges, at so many pixels for a unit; at fewer if it would be huge.
    PaintedBox(const Rectangle& box, double densityX, double densityY, const std::function<void(cairo_t*)>& painting);
    /// Where it was painted from.
    void draw(cairo_t* cairo) const { drawBitmap(cairo, bitmap, {box.x, box.y}, densityX, densityY); }

    Bitmap bitmap;
    Rectangle box;
    double densityX, densityY;
};

/// The same, ready for the screen.
struct Picture final : Object {
    Picture(const PaintedBox& painted, double densityX, double densityY)
        : texture(Texture::packed(painted.bitmap)), box(painted.box), densityX(densityX), densityY(densityY) {}
    const Ref<Texture> texture;
    const Rectangle box;
    const double densityX, densityY; ///< as wanted; a huge one has less
};

} // namespace zumo::vec
