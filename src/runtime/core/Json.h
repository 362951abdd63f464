#pragma once

#include "runtime/core/Value.h"

#include <stdexcept>

namespace zumo {

/// Data from outside that cannot be read. The message names the source and the place in it.
class DataError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// Reads a JSON text; keys keep their order. `source` names it in errors: "settings.json:12:7: ...".
Value parseJson(std::string_view text, std::string_view source = "JSON");

/// Compact, or indented for files that people read. What has no JSON form (not-a-number, missing) becomes null.
std::string toJson(const Value& value, bool indented = false);

} // namespace zumo
