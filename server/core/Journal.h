#pragma once

#include "runtime/core/Value.h"

#include <filesystem>
#include <fstream>

namespace zumo::server {

/// The log that `--log` asks for: a line for every request and its answer, with everything secret left out. While the
/// disk is full, lines are missing.
class Journal {
public:
    /// An empty path writes nothing.
    explicit Journal(std::filesystem::path file);

    /// `via` is the road: "http", "amf" or "socket".
    void write(std::int64_t at, std::string_view via, std::string_view name, const Value& request, const Value& answer);

private:
    std::filesystem::path _path;
    std::ofstream _file;
};

} // namespace zumo::server
