#pragma once

#include "runtime/display/Bitmap.h"

#include <array>
#include <variant>

namespace zumo::vec {

/// A light or a dark edge around everything drawn, or inside it.
struct Glow {
    Color color = 0xFF0000;
    double alpha = 1;
    double blurX = 6, blurY = 6;
    double strength = 2;
    int quality = 1; ///< how often it is softened
    bool inner = false;
    bool knockout = false; ///< only the glow is left
};

struct DropShadow {
    double x = 3, y = 3;
    Color color = 0;
    double alpha = 1;
    double blur = 4;
};

struct Blur {
    double x = 4, y = 4;
    int quality = 1;
};

/// New red, green, blue and alpha, one row of five each: shares of the old four, and a constant from 0 to 255.
struct ColorMatrix {
    std::array<double, 20> rows;

    /// The look of things that are out of play.
    static ColorMatrix gray();
    /// Each from -100 to 100; the hue in degrees.
    static ColorMatrix adjusted(double brightness, double contrast, double hue, double saturation);
};

using Filter = std::variant<Glow, DropShadow, Blur, ColorMatrix>;

/// How far the filter reaches beyond the drawing, in units.
double reach(const Filter& filter);
/// At so many pixels for a unit.
void apply(const Filter& filter, Bitmap& bitmap, double densityX, double densityY);

} // namespace zumo::vec
