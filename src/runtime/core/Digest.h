#pragma once

#include <string>
#include <string_view>

namespace zumo {

/// MD5 as 32 lower-case hexadecimal digits. Names files and marks messages; protects nothing.
std::string md5Hex(std::string_view bytes);

} // namespace zumo
