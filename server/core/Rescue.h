#pragma once

#include <filesystem>

namespace zumo::server {

/// What a damaged database has cost its players.
enum class Loss { nothing, some, everything };

/// Looks through the database, if there is one, before the server opens it. Where parts of the file are damaged, a new
/// one takes its place, with all that can still be read. The damaged one stays beside it, as "NAME.broken",
/// "NAME.broken-2" ...
///
/// Unless players may lose something, it throws where they would, and leaves everything as it is. It tells who misses
/// what.
Loss rescue(const std::filesystem::path& file, bool mayLose);

} // namespace zumo::server
