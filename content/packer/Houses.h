#pragma once

#include "content/packer/Scenery.h"

namespace zumo::packer {

/// A wooden house on a prairie's main street:
///
///     house BANK 🪙 COLOUR
struct House {
    std::string sign, figure;
    paint::Colour colour;

    explicit House(Arguments& in) : sign(in.word()), figure(in.word()), colour(in.colour()) {}
};

constexpr double houseShape = 0.82; ///< its width, for a height of 1

/// `open`: somebody has come in, and all lamps are lit.
paint::Picture paintHouse(const House& house, double height, double scale, bool open);

} // namespace zumo::packer
