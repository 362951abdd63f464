#include "runtime/device/SocialToken.h"

#include "runtime/core/Digest.h"
#include "runtime/core/Json.h"

#include <openssl/crypto.h>

namespace zumo {

namespace {
std::string fromHex(const std::string& digits) {
    std::string text(digits.size() / 2, '\0');
    std::size_t length = 0;
    auto* bytes = reinterpret_cast<unsigned char*>(text.data());
    return OPENSSL_hexstr2buf_ex(bytes, text.size(), &length, digits.c_str(), '\0') == 1 ? text : "";
}
} // namespace

std::string SocialToken::signedWith(std::string_view key) const {
    // Tokens travel through addresses and files: digits and letters only.
    auto said = hexadecimal(toJson(Value::record({{"id", uid}, {"name", name}, {"session", session}})));
    return said + "." + signatureHex(said, key);
}

std::optional<SocialToken> SocialToken::verified(std::string_view token, std::string_view key) {
    auto dot = token.find('.');
    if (dot == token.npos) return {};
    std::string said(token.substr(0, dot));
    if (!isSignature(token.substr(dot + 1), said, key)) return {};
    auto user = parseJson(fromHex(said), "a social token");
    return SocialToken{text(user["id"]), text(user["name"]), text(user["session"])};
}

} // namespace zumo
