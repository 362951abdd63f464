/*
 * Keeps a record of named texts in one encrypted file and its key in a second file beside it.
 * Nothing is held in memory between calls: get, set and remove each read and decrypt the whole
 * record, and a change encrypts it anew as a whole. AES-256 in GCM mode gives a tag with the text,
 * by which decrypted() notices a wrong key or altered data.
 */
#include "runtime/storage/SecretStore.h"

#include "runtime/core/Json.h"
#include "runtime/core/Log.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

namespace zumo {

namespace {
constexpr const char* keyFile = "secrets.key";
constexpr const char* secretsFile = "secrets";
// The file is nonce, tag, then text, so anything shorter than 12 + 16 = 28 bytes cannot be one.
constexpr std::size_t keySize = 32, nonceSize = 12, tagSize = 16;

unsigned char* bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }
const unsigned char* bytes(const std::string& text) { return reinterpret_cast<const unsigned char*>(text.data()); }

std::string randomBytes(std::size_t count) {
    std::string random(count, '\0');
    if (RAND_bytes(bytes(random), static_cast<int>(count)) != 1) throw std::runtime_error("no random numbers");
    return random;
}

using Cipher = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

std::string encrypted(const std::string& key, const std::string& text) {
    // A new nonce for each writing: GCM protects nothing once a nonce is used twice with the same
    // key.
    auto nonce = randomBytes(nonceSize);
    std::string out(text.size(), '\0'), tag(tagSize, '\0');
    int size = 0;
    Cipher cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    if (EVP_EncryptInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, bytes(key), bytes(nonce)) != 1 ||
        EVP_EncryptUpdate(cipher.get(), bytes(out), &size, bytes(text), static_cast<int>(text.size())) != 1 ||
        EVP_EncryptFinal_ex(cipher.get(), bytes(out) + size, &size) != 1 ||
        EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_GET_TAG, tagSize, tag.data()) != 1)
        throw std::runtime_error("the secrets cannot be encrypted");
    return nonce + tag + out;
}

/// Nothing when the key is another, or the data is not as it was written.
std::optional<std::string> decrypted(const std::string& key, const std::string& data) {
    if (key.size() != keySize || data.size() < nonceSize + tagSize) return {};
    auto nonce = data.substr(0, nonceSize), tag = data.substr(nonceSize, tagSize),
         text = data.substr(nonceSize + tagSize);
    std::string out(text.size(), '\0');
    int size = 0;
    Cipher cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    // The tag must be set before the final step, which compares it; until that has succeeded,
    // `out` is unproven and must not be given out.
    if (EVP_DecryptInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, bytes(key), bytes(nonce)) != 1 ||
        EVP_DecryptUpdate(cipher.get(), bytes(out), &size, bytes(text), static_cast<int>(text.size())) != 1 ||
        EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_SET_TAG, tagSize, tag.data()) != 1 ||
        EVP_DecryptFinal_ex(cipher.get(), bytes(out) + size, &size) != 1)
        return {};
    return out;
}
} // namespace

Value SecretStore::read() const {
    auto data = _folder.read(secretsFile);
    // No file yet is the normal first start and gives no warning, unlike a file that cannot be
    // read.
    if (!data) return Value::record();
    if (auto text = decrypted(_folder.read(keyFile).value_or(""), *data)) {
        Value secrets = parseJson(*text, secretsFile);
        if (secrets.isRecord()) return secrets;
    }
    log::warn("SecretStore", "the stored secrets cannot be read, and are forgotten");
    return Value::record();
}

bool SecretStore::write(const Value& secrets) {
    auto key = _folder.read(keyFile).value_or("");
    if (key.size() != keySize) {
        key = randomBytes(keySize);
        // The key is stored before the secrets, since a text encrypted with a key that never
        // reached the disk could not be read again.
        if (!_folder.write(keyFile, key)) return false;
    }
    return _folder.write(secretsFile, encrypted(key, toJson(secrets)));
}

std::string SecretStore::get(std::string_view name) const { return read()[name].asText(); }

bool SecretStore::set(std::string_view name, std::string_view text) {
    Value secrets = read();
    secrets.set(name, text);
    return write(secrets);
}

bool SecretStore::remove(std::string_view name) {
    Value secrets = read();
    // When nothing was erased, the files stay untouched and the answer is true.
    return !secrets.erase(name) || write(secrets);
}

} // namespace zumo
