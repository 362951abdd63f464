/*
 * Turns bytes into lower-case hexadecimal texts: random tokens, MD5 digests and HMAC-SHA-256
 * signatures. OpenSSL computes the digests into a local buffer, one shared helper spells them out,
 * and a signature is checked by computing it anew.
 */
#include "runtime/core/Digest.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>

#include <random>

namespace zumo {

std::string hexadecimal(std::string_view bytes) {
    std::string digits;
    for (unsigned char byte : bytes) digits += fmt::format("{:02x}", byte);
    return digits;
}

std::string newToken() {
    std::random_device random("/dev/urandom");
    // Each call gives 32 bits, padded to eight digits, so that a small number does not shorten the
    // token.
    return fmt::format("{:08x}{:08x}{:08x}{:08x}", random(), random(), random(), random());
}

std::string md5Hex(std::string_view bytes) {
    char digest[EVP_MAX_MD_SIZE];
    unsigned length = 0;
    EVP_Digest(bytes.data(), bytes.size(), reinterpret_cast<unsigned char*>(digest), &length, EVP_md5(), nullptr);
    return hexadecimal({digest, length});
}

std::string signatureHex(std::string_view message, std::string_view key) {
    char digest[EVP_MAX_MD_SIZE];
    unsigned length = 0;
    HMAC(EVP_sha256(), key.data(), static_cast<int>(key.size()), reinterpret_cast<const unsigned char*>(message.data()),
         message.size(), reinterpret_cast<unsigned char*>(digest), &length);
    return hexadecimal({digest, length});
}

bool isSignature(std::string_view shown, std::string_view message, std::string_view key) {
    auto right = signatureHex(message, key);
    // The sizes must agree before CRYPTO_memcmp, which reads right.size() bytes, 64 here, from
    // both texts.
    return !key.empty() && shown.size() == right.size() && CRYPTO_memcmp(shown.data(), right.data(), right.size()) == 0;
}

} // namespace zumo
