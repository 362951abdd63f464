/*
 * Turns vector drawing into pixels and puts pixels back into a drawing. The box constructor picks
 * a density, rounds the wanted box outwards to whole pixels and runs the caller's painting in a
 * bitmap of that size. It stores the enlarged box and the density really used, so that drawing the
 * bitmap later puts it back in the same place at the same size.
 */
#include "runtime/vector/Picture.h"

#include <cairo.h>

namespace zumo::vec {

namespace {
// In pixels, before the margin: a box 8192 units wide wanted at density 1 is painted at 0.5.
constexpr double largestSide = 4096;
}

PaintedBox::PaintedBox(const Rectangle& wanted, double densityX, double densityY,
                       const std::function<void(cairo_t*)>& painting)
    : densityX(std::clamp(densityX, 1e-3, largestSide / wanted.width)),
      densityY(std::clamp(densityY, 1e-3, largestSide / wanted.height)) {
    // Whole pixels, and one more on each side.
    double left = std::floor(wanted.x * this->densityX) - 1, top = std::floor(wanted.y * this->densityY) - 1;
    double right = std::ceil(wanted.right() * this->densityX) + 1;
    double bottom = std::ceil(wanted.bottom() * this->densityY) + 1;
    box = {left / this->densityX, top / this->densityY, (right - left) / this->densityX,
           (bottom - top) / this->densityY};
    bitmap = Bitmap(static_cast<int>(right - left), static_cast<int>(bottom - top));
    bitmap.paint([&](cairo_t* cairo) {
        // The shift is in whole pixels, so it must come before the scaling.
        cairo_translate(cairo, -left, -top);
        cairo_scale(cairo, this->densityX, this->densityY);
        painting(cairo);
    });
}

void drawBitmap(cairo_t* cairo, const Bitmap& bitmap, Point at, double densityX, double densityY, bool smooth) {
    auto* pixels = reinterpret_cast<unsigned char*>(const_cast<std::uint32_t*>(bitmap.pixels.data()));
    auto* surface =
        cairo_image_surface_create_for_data(pixels, CAIRO_FORMAT_ARGB32, bitmap.width, bitmap.height, bitmap.width * 4);
    cairo_save(cairo);
    cairo_translate(cairo, at.x, at.y);
    cairo_scale(cairo, 1 / densityX, 1 / densityY);
    cairo_set_source_surface(cairo, surface, 0, 0);
    cairo_pattern_set_filter(cairo_get_source(cairo), smooth ? CAIRO_FILTER_GOOD : CAIRO_FILTER_NEAREST);
    cairo_paint(cairo);
    cairo_restore(cairo);
    cairo_surface_destroy(surface);
}

} // namespace zumo::vec
