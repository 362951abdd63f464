#pragma once

#include "content/packer/paint/Effects.h"

namespace zumo::paint {

/// Paths, added to the pen's own.
void roundRect(cairo_t* pen, double x, double y, double width, double height, double radius);
void circle(cairo_t* pen, double x, double y, double radius);
void polygon(cairo_t* pen, const std::vector<std::pair<double, double>>& points);
void star(cairo_t* pen, double x, double y, double outer, double inner, int points = 5, double turn = 0);
/// A four-pointed glint.
void glint(cairo_t* pen, double x, double y, double radius, double waist = 0.12);
void heart(cairo_t* pen, double x, double y, double size);
/// A ribbon that bends down at its ends, which are cut like swallowtails.
void ribbon(cairo_t* pen, double x, double y, double width, double height, double bend);

/// A picture of what `draw` puts into it.
template<class Draw>
Picture drawn(double width, double height, double scale, Draw&& draw) {
    Picture picture(width, height, scale);
    Pen pen(picture);
    draw(pen);
    return picture;
}

struct Font {
    const char* family;
    const char* weight = "Bold"; ///< as Pango spells weights and slants
    double size = 40;
    double spacing = 0;

    Font sized(double units) const { return {family, weight, units, spacing}; }
};
namespace fonts {
inline constexpr Font heavy{"League Spartan", "Heavy"}; ///< numbers, buttons, shouts
inline constexpr Font plain{"Lato", "Bold"};            ///< small print
inline constexpr Font script{"Leckerli One", ""};       ///< titles that swing
inline constexpr Font narrow{"Bebas Neue", "Bold"};     ///< labels
} // namespace fonts

/// The letters in white, just as large as they are, with `margin` around them.
Picture lettering(std::string_view text, const Font& font, double scale, double margin = 0);
/// The same, made smaller if it is wider than `widest`.
Picture lettering(std::string_view text, const Font& font, double scale, double margin, double widest);
/// A colour emoji, `size` units high. With a "~" behind it, what is yellow turns blue.
Picture emoji(std::string_view text, double size, double scale, double margin = 0);

/// Letters as signs are made of: raised, outlined, with a shadow below.
struct Sign {
    Material face = gold;
    double bevel = 4;
    Colour outline = Colour(0x3A1200);
    double outlineWidth = 5;
    Colour halo = Colour(0, 0, 0, 0.55);
    double haloRadius = 6, drop = 4;
};
/// `shape` needs a margin for outline and halo.
Picture sign(const Picture& shape, const Sign& style);

/// A cut stone that fills the square from (0, 0) to (size, size). Kinds: round, square, drop, heart, hexagon, star.
Picture gem(std::string_view kind, const Colour& colour, double size, double scale);
/// A struck coin seen at an angle: `turn` 0 shows its face, 0.5 its edge.
Picture coin(double size, double scale, double turn = 0, std::string_view stamp = "Z");

} // namespace zumo::paint
