#pragma once

#include "runtime/core/Value.h"

namespace zumo {

/// A record that everybody can read and only the holder of a key can make. It travels through addresses and files, so
/// it is written in digits, letters and one dot.
std::string signedRecord(const Value& record, std::string_view key);
/// Missing for a text that was made with another key, or altered since. An empty key opens nothing.
Value verifiedRecord(std::string_view text, std::string_view key);

} // namespace zumo
