#pragma once

#include "content/packer/paint/Shapes.h"

namespace zumo::paint {

/// A heap of gold that fills a square of `size`: 1 is a handful of coins, 6 more than anybody can carry.
Picture heap(double size, double scale, int riches);

} // namespace zumo::paint
