#pragma once

#include "content/packer/paint/Shapes.h"

namespace zumo::paint {

/// White signs for buttons: home, gear, letter, friends, lock, spin, stop, plus, minus, list, cards, play, back, cross,
/// gift, basket.
Picture icon(std::string_view name, double size, double scale);
/// The same with depth and a shadow, in cream or in `metal`.
Picture raisedIcon(std::string_view name, double size, double scale, const Material* metal = nullptr);

} // namespace zumo::paint
