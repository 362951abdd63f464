#pragma once

#include "runtime/core/Callback.h"
#include "runtime/device/NativeExtension.h"

namespace zumo {

/// How a sign-in went. `error` is empty unless it failed.
using SessionCallback = Callback<bool /*success*/, bool /*userCancelled*/, const std::string& /*error*/>;
/// The answer's data, or nothing when there is none that can be read.
using GraphCallback = Callback<const Value&>;

/// A user of the social network. Both are empty when a token was no longer good.
struct SocialSession {
    std::string uid, accessToken;
};

/// The social network as the device offers it: signing in leaves the game for the network's own application.
///
/// Dialogs and posts end in one of three events that do not say which of them is meant.
class FBConnect final : public NativeExtension {
public:
    /// `level` is JSON with the "access_token" of the session that the device holds, empty when it holds none.
    static constexpr EventType FB_INIT_EVENT{"FB_INIT_EVENT"};
    /// `level` is empty when nothing was sent after all.
    static constexpr EventType REQUEST_SENT{"REQUEST_SENT"};
    static constexpr EventType REQUEST_CANCELLED{"REQUEST_CANCELLED"};
    static constexpr EventType REQUEST_FAILED{"REQUEST_FAILED"};

    FBConnect() : NativeExtension("com.varnock.FacebookExt") {}
    static Ref<FBConnect> getFBConnect() { return NativeDevice::current().shared<FBConnect>(); }

    void init(const std::string& appId, const std::string& accessToken, const std::string& urlSchemeSuffix = {}) {
        call("init", {appId, accessToken, urlSchemeSuffix});
    }
    bool isSessionOpen() { return call("isSessionOpen").asBoolean(); }
    std::string accessToken() { return call("getAccessToken").asText(); }
    std::string expirationTimestamp() { return call("getExpirationTimestamp").asText(); }
    std::vector<std::string> permissions();

    enum class Access { read, publish };
    void openSession(const std::vector<std::string>& permissions, SessionCallback done, Access access = Access::read,
                     bool systemFlow = true);
    void reauthorizeSession(const std::vector<std::string>& permissions, SessionCallback done, Access access);
    void fbLogout() { call("fbLogout"); }

    void openFBInviteRequestDialog(const std::string& message, const std::string& notificationText,
                                   const std::string& title, const std::string& data) {
        call("openInviteRequestDialog", {accessToken(), message, notificationText, title, data});
    }
    void postFBFeedWithoutDialog(const std::string& appName, const std::string& caption, const std::string& description,
                                 const std::string& message, const std::string& link, const std::string& picture) {
        call("postFeedWithoutDialog", {appName, caption, description, message, link, picture});
    }
    void pixelConversionUpdate(const std::string& clientToken, const std::string& pixel, const std::string& value) {
        call("pixelConversionUpdate", {clientToken, pixel, value});
    }
    void publishInstall(const std::string& appId) { call("publishInstall", {appId}); }

    /// Asks the network whose token this is.
    void sessionFromToken(const std::string& accessToken, Callback<const SocialSession&> done);
    /// Only GET, POST and DELETE are sent, and of the parameters only texts with something in them.
    void requestWithGraphPath(const std::string& path, const Value& parameters, const std::string& method,
                              GraphCallback done);
    void dialog(const std::string& method, const Value& parameters, GraphCallback done, bool allowNativeUI = true);

private:
    void onStatus(const std::string& code, const std::string& level) override;
    void onSession(const std::string& code, const std::string& level);
    std::string keep(GraphCallback done);

    SessionCallback _opened, _reauthorized;
    std::vector<std::pair<std::string, GraphCallback>> _asked;
    int _requests = 0;
};

} // namespace zumo
