#pragma once

#include <string>
#include <string_view>

namespace zumo {

/// Two lower-case digits for each byte.
std::string hexadecimal(std::string_view bytes);

/// 32 hexadecimal digits that nobody guesses, and that never come again.
std::string newToken();

/// MD5 in hexadecimal. Names files and marks messages; protects nothing.
std::string md5Hex(std::string_view bytes);

/// HMAC with SHA-256 in hexadecimal: only who has the key can make it.
std::string signatureHex(std::string_view message, std::string_view key);
/// Whether `shown` is that signature. With an empty key nothing is. Takes as long for a near miss as for any other.
bool isSignature(std::string_view shown, std::string_view message, std::string_view key);

} // namespace zumo
