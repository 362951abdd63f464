/*
 * Writes a record as the hexadecimal digits of its JSON, a dot and a signature, and reads it back
 * only if the signature fits. The signature covers the digits, not the JSON, so checking it needs
 * no parsing.
 */
#include "runtime/device/SignedRecord.h"

#include "runtime/core/Digest.h"
#include "runtime/core/Json.h"

#include <openssl/crypto.h>

namespace zumo {

namespace {
// Two digits make one byte; if OpenSSL rejects the digits, the result is empty.
std::string fromHex(const std::string& digits) {
    std::string text(digits.size() / 2, '\0');
    std::size_t length = 0;
    auto* bytes = reinterpret_cast<unsigned char*>(text.data());
    return OPENSSL_hexstr2buf_ex(bytes, text.size(), &length, digits.c_str(), '\0') == 1 ? text : "";
}
} // namespace

std::string signedRecord(const Value& record, std::string_view key) {
    auto said = hexadecimal(toJson(record));
    return said + "." + signatureHex(said, key);
}

Value verifiedRecord(std::string_view text, std::string_view key) {
    // Hexadecimal digits contain no dot, so the first one is the separator.
    auto dot = text.find('.');
    if (dot == text.npos) return {};
    std::string said(text.substr(0, dot));
    return isSignature(text.substr(dot + 1), said, key) ? parseJson(fromHex(said), "a signed record") : Value();
}

} // namespace zumo
