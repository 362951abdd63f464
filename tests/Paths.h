#pragma once

#include <filesystem>

namespace zumo::tests {

/// The project's folder, and the packed content of this build.
extern const std::filesystem::path root, pack;

} // namespace zumo::tests
