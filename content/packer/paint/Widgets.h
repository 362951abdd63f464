#pragma once

#include "content/packer/paint/Shapes.h"

namespace zumo::paint {

/// A field with a golden rim, for numbers and bars.
struct Plate {
    Colour top{0x3B1466}, bottom{0x170528};
    double radius = 16;
    double rim = 4;
    const Material* metal = &gold;
};
void plate(Pen& pen, double x, double y, double width, double height, const Plate& style, double scale);

/// The looks of a button: up, pressed, disabled. `label` is drawn in its middle.
std::vector<Picture> button(double width, double height, double scale, const Colour& colour, const Picture& label,
                            double radius = 18);
/// White letters with a soft shadow, for buttons.
Picture label(std::string_view text, double size, double scale, double widest = 1000);

/// The board that dialogs are written on: a golden frame with studs, and light behind it.
Picture board(double width, double height, double scale, const Colour& colour = Colour(0x4A1A86));
/// Beams around a bright middle, to turn slowly behind something good.
Picture burst(double size, double scale, const Colour& colour = Colour(0xFFD97A), int beams = 18);
/// A folded ribbon with a title on it.
Picture banner(std::string_view text, double width, double height, double scale,
               const Colour& colour = Colour(0xD8264F));
/// The game's name in lights.
Picture logo(double width, double scale);

} // namespace zumo::paint
