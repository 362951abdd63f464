#pragma once

#include <string>
#include <string_view>

namespace zumo {

/// What somebody is called in the local social network. It follows from his id there, and there are thousands of names:
/// friends hardly ever share one.
std::string socialNameOf(std::string_view uid);

} // namespace zumo
