/*
 * Sends sign-ins, requests and dialogs to the native side and brings each answer back to the
 * callback that waits for it. Sign-ins wait in two slots, _opened and _reauthorized; requests wait
 * in _asked under a name made by keep(), which the device sends back as the status code.
 * onStatus() sorts what arrives: session codes first, then the listed events, then the names in
 * _asked.
 */
#include "runtime/device/SocialNetwork.h"

#include "runtime/core/Json.h"
#include "runtime/core/Loop.h"

namespace zumo {

namespace {
/// The codes that are passed on as events; "SESSION" codes and answers to requests go to their callbacks.
constexpr std::string_view events[] = {
    "REQUEST_SENT",
    "LOGGING",
    "REQUEST_CANCELLED",
    "REQUEST_FAILED",
    "LIKE_COUNT",
    "FB_INIT_EVENT",
    "FB_NETWORK_ERROR_EVENT",
    "GET_ALL_FRIENDS_EVENT",
    "GET_INVITABLE_FRIENDS_EVENT",
    "GET_ME_INFO_EVENT",
    "FRIENDS_PERMISSION_DECLINED_EVENT",
};

Value listOf(const std::vector<std::string>& texts) { return Value::list({texts.begin(), texts.end()}); }
const char* nameOf(FBConnect::Access access) { return access == FBConnect::Access::read ? "read" : "publish"; }

// Splits a record into two lists where equal indexes belong together. An entry with an empty text
// is left out of both, so they stay the same length.
struct KeysAndValues {
    Value keys = Value::list(), values = Value::list();
    explicit KeysAndValues(const Value& parameters) {
        for (auto& [key, value] : parameters.members()) {
            if (value.asText().empty()) continue;
            keys.push(key);
            values.push(value);
        }
    }
};
} // namespace

// Splits at commas: "a,b" gives two entries, an empty text none. At the last entry find() returns
// npos, which min() turns into the text's length, so that the next start ends the loop.
std::vector<std::string> FBConnect::permissions() {
    std::vector<std::string> all;
    auto text = call("getPermissions").asText();
    for (std::size_t start = 0; start < text.size();) {
        auto end = std::min(text.find(',', start), text.size());
        all.push_back(text.substr(start, end - start));
        start = end + 1;
    }
    return all;
}

// There is one slot, so a second call before the first has succeeded replaces its callback.
void FBConnect::openSession(const std::vector<std::string>& permissions, SessionCallback done, Access access,
                            bool systemFlow) {
    _opened = std::move(done);
    call("openSessionWithPermissions", {listOf(permissions), nameOf(access), systemFlow});
}
void FBConnect::reauthorizeSession(const std::vector<std::string>& permissions, SessionCallback done, Access access) {
    _reauthorized = std::move(done);
    call("reauthorizeSessionWithPermissions", {listOf(permissions), nameOf(access)});
}

void FBConnect::sessionFromToken(const std::string& accessToken, Callback<const SocialSession&> done) {
    requestWithGraphPath("me", Value::record({{"access_token", accessToken}}), "GET",
                         GraphCallback(this, [accessToken, done](const Value& user) {
                             // An answer without an id counts as a token that is no longer good,
                             // and gives an empty session.
                             auto uid = zumo::text(user["id"]);
                             done(uid.empty() ? SocialSession{} : SocialSession{uid, accessToken});
                         }));
}

std::string FBConnect::keep(GraphCallback done) {
    // The time alone would give two requests of one moment the same name.
    auto name = fmt::format("{}-{}", Loop::current().wallMilliseconds(), ++_requests);
    _asked.emplace_back(name, std::move(done));
    return name;
}

void FBConnect::requestWithGraphPath(const std::string& path, const Value& parameters, const std::string& method,
                                     GraphCallback done) {
    // Checked before keep(), so that a request which is not sent leaves no entry in _asked.
    if (method != "GET" && method != "POST" && method != "DELETE") return;
    KeysAndValues sent(parameters);
    call("requestWithGraphPath", {path, sent.keys, sent.values, method, keep(std::move(done))});
}
void FBConnect::dialog(const std::string& method, const Value& parameters, GraphCallback done, bool allowNativeUI) {
    KeysAndValues sent(parameters);
    call("dialog", {method, sent.keys, sent.values, keep(std::move(done)), allowNativeUI});
}

void FBConnect::onSession(const std::string& code, const std::string& level) {
    auto says = [&](const char* word) { return code.find(word) != code.npos; };
    // A copy, because the slots may be emptied before it is called; a callback can then fill them
    // again with a new sign-in.
    auto done = says("OPEN") ? _opened : says("REAUTHORIZE") ? _reauthorized : SessionCallback();
    // After a cancelled or failed attempt the player may still succeed in the network's application.
    if (says("SUCCESS")) _opened = _reauthorized = {};
    done(says("SUCCESS"), says("CANCEL"), says("ERROR") ? level : "");
}

void FBConnect::onStatus(const std::string& code, const std::string& level) {
    if (code != "REQUEST_SENT" && code.find("SESSION") != code.npos) return onSession(code, level);
    if (std::ranges::find(events, code) != std::end(events)) return NativeExtension::onStatus(code, level);

    auto asked = std::ranges::find(_asked, code, [](auto& request) { return request.first; });
    if (asked == _asked.end()) return;
    // Taken out and erased before the call: the callback may send another request, which changes
    // _asked and would invalidate the iterator.
    auto done = std::move(asked->second);
    _asked.erase(asked);
    Value data;
    try {
        data = parseJson(level, "the social network's answer");
        // A record also gets the current token. If asking for it throws, the data parsed so far is
        // still delivered; if parsing throws, data stays missing.
        if (auto token = accessToken(); data.isRecord() && !token.empty()) data.set("accessToken", token);
    } catch (const std::exception&) {
        // Whoever asked gets what there is.
    }
    done(data);
}

} // namespace zumo
