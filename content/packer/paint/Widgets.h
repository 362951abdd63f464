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

} // namespace zumo::paint
