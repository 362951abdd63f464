/*
 * Packs a user's id, name and session into a signed record and unpacks it again; both methods must
 * use the same three keys.
 */
#include "runtime/device/SocialToken.h"

#include "runtime/device/SignedRecord.h"

namespace zumo {

std::string SocialToken::signedWith(std::string_view key) const {
    return signedRecord(Value::record({{"id", uid}, {"name", name}, {"session", session}}), key);
}

std::optional<SocialToken> SocialToken::verified(std::string_view token, std::string_view key) {
    auto user = verifiedRecord(token, key);
    // Covers a failed signature as well as signed content that is not a record.
    if (!user.isRecord()) return {};
    return SocialToken{text(user["id"]), text(user["name"]), text(user["session"])};
}

} // namespace zumo
