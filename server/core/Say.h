#pragma once

#include <cstdio>
#include <string>

namespace zumo::server {

/// A line for whoever runs the server. A full disk may swallow it, and ends nothing.
inline void say(const std::string& text) { std::fputs(("server: " + text + '\n').c_str(), stderr); }

} // namespace zumo::server
