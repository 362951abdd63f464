#pragma once

#include "content/packer/paint/Picture.h"

namespace zumo::paint {

/// One number a pixel, from 0 to 1 when it says how much of a shape is there.
struct Mask {
    int columns = 0, rows = 0;
    std::vector<float> values;

    Mask(int width, int height) : columns(width), rows(height), values(static_cast<std::size_t>(width) * height) {}
    explicit Mask(const Picture& picture);
    float& at(int x, int y) { return values[static_cast<std::size_t>(y) * columns + x]; }
    float at(int x, int y) const { return values[static_cast<std::size_t>(y) * columns + x]; }
    /// Outside, the nearest pixel counts.
    float near(int x, int y) const { return at(std::clamp(x, 0, columns - 1), std::clamp(y, 0, rows - 1)); }
};

/// All radii are in design units of the picture, those of masks in pixels.
void blur(Mask& mask, double radius);
void blur(Picture& picture, double radius);

/// The shape's light or shadow around it: a picture of the same size, to be drawn below the shape. `strength` above 1
/// makes it fuller.
Picture glow(const Picture& shape, const Colour& colour, double radius, double strength = 1);
/// The same shape in one colour or pattern.
Picture tinted(const Picture& shape, const Colour& colour);
Picture tinted(const Picture& shape, const Pattern& pattern);

/// What a raised shape is made of.
struct Material {
    std::vector<Stop> body;   ///< colours from the top to the bottom of the shape
    std::vector<Stop> mirror; ///< what a polished surface shows, by its slope: 0 looks down, 1 looks up
    double reflection = 0;    ///< how much of it
    double relief = 0.6;      ///< how strongly slopes are lit and shaded
    double shine = 0.5;       ///< the small bright lights
};
extern const Material gold, silver, bronze, ebony;
Material candy(const Colour& colour); ///< glossy sweets, plastic, enamel
Material jewel(const Colour& colour); ///< deep and clear

/// Raises a flat shape: its edges round over `bevel` units, lit from the upper left.
Picture emboss(const Picture& shape, const Material& material, double bevel);

/// Gives a flat drawing a body: soft light from above, shade below, a thin bright rim.
Picture rounded(const Picture& drawing, double depth, double strength = 0.5);

/// Makes edges and details crisper after enlarging.
void sharpen(Picture& picture, double radius, double amount);
/// Draws a clear line where a soft edge is half there.
void trimEdges(Picture& picture, double steepness);
/// Stronger or weaker colours; 1 leaves them.
void saturate(Picture& picture, double amount);
/// Fine grain, against the plastic look of large gradients (and their bands).
void grain(Picture& picture, double amount, std::uint64_t seed = 7);

/// Smooth noise from 0 to 1; `octaves` add detail.
double noise(double x, double y, int octaves = 4, std::uint32_t seed = 0);

} // namespace zumo::paint
