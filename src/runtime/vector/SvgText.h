#pragma once

#include "runtime/display/Geometry.h"

#include <optional>
#include <string_view>
#include <vector>

namespace zumo::vec {

// The notations that SVG files share with our own attributes in them.

/// Blanks and commas at both ends left out.
std::string_view trimmed(std::string_view text);
/// What stands between any of the separators.
std::vector<std::string_view> split(std::string_view text, std::string_view separators);

/// The number that the text begins with; units after it are passed over.
double toNumber(std::string_view text, double otherwise = 0);
std::vector<double> toNumbers(std::string_view text);
/// "translate(10 20) rotate(45)"
Matrix toMatrix(std::string_view transform);
/// "#fa0", "#ffaa00", "rgb(255, 170, 0)" or one of the common names.
std::optional<Color> toColor(std::string_view text);

} // namespace zumo::vec
