/*
 * Finds out who plays and leads on to INIT_DEPENDENCIES. start() asks the social network for an
 * earlier session, and a token leads through openSession() to onSession(). What fails or takes too
 * long falls back to offerChoice(), which shows the login buttons or enters through the host.
 * _timeout is first set in askNetwork(), and offerChoice(), authorize() and onSession() cancel it
 * unchecked, so start() has to come before them.
 */
#include "slots/app/LoginHandler.h"

#include "runtime/core/Json.h"
#include "runtime/core/Loop.h"
#include "slots/analytics/AnalyticsEvents.h"
#include "slots/core/SoundEvents.h"

namespace zumo {

namespace {
constexpr double longestSilence = 15; ///< seconds that the social network may take for an answer
}

void LoginHandler::postConstruct() {
    listen(PreloaderEvent::GUEST_LOGIN, &LoginHandler::onGuest);
    listen(PreloaderEvent::FACEBOOK_LOGIN, &LoginHandler::authorize);
    listen(OptionsEvent::SWITCH, &LoginHandler::onSwitch);
}

void LoginHandler::start() {
    dispatch<PreloaderEvent>(PreloaderEvent::SHOW_LOADING_ANIMATION);
    askNetwork([this](FBConnect& network) {
        listeners().listen(network, FBConnect::FB_INIT_EVENT, &LoginHandler::onNetworkReady);
        network.init(_parameters->text("fb_appId"), _settings->getProperty(TOKEN));
    });
}

void LoginHandler::onNetworkReady(NativeStatusEvent& status) {
    // Neither an earlier session of this device nor a way to connect leads away from his tokens.
    if (_player->host.logsIn) return offerChoice();
    std::string token;
    // Text that cannot be parsed leaves the token empty, which counts as having no session.
    log::guarded("LoginHandler",
                 [&] { token = text(parseJson(status.level, "the device's session")["access_token"]); });
    if (!token.empty()) return openSession(token);
    // The lobby's button for connecting restarts the game to get here.
    if (truthy(injector().named("appRestartData")["fbAutoConnect"])) return authorize();
    offerChoice();
}

void LoginHandler::askNetwork(const std::function<void(FBConnect&)>& question) {
    // One timer at a time: if init answers after 10 seconds, the session question that follows
    // gets a full 15 of its own. The timer is set before the question is put, so that an answer
    // arriving within the call finds it there to cancel.
    if (_timeout) _timeout->cancel();
    _timeout = Loop::current().realClock().after(longestSilence, this, &LoginHandler::offerChoice);
    if (!log::guarded("LoginHandler", [&] { question(*FBConnect::getFBConnect()); })) offerChoice();
}

void LoginHandler::offerChoice() {
    _timeout->cancel();
    // Where the host logs the player in, the buttons do not appear, not even after a timeout or a
    // failure.
    if (_player->host.logsIn) return enterFromHost();
    dispatch<PreloaderEvent>(PreloaderEvent::SHOW_LOGIN_BUTTONS);
}

/// The publisher's host has said who plays.
void LoginHandler::enterFromHost() {
    dispatch<PreloaderEvent>(PreloaderEvent::SHOW_LOADING_BAR);
    dispatch<ApplicationEvent>(ApplicationEvent::INIT_DEPENDENCIES);
}

void LoginHandler::authorize() {
    _timeout->cancel(); // the player takes the time he needs
    dispatch<PreloaderEvent>(PreloaderEvent::SHOW_LOADING_ANIMATION);
    auto permissions = _parameters->text("fb_perms");
    // The player leaves for the network's own application; his coming back is no fresh start.
    _isAway = true;
    // If the call itself fails, the player has not gone anywhere, so the mark is taken back. The
    // failure then goes the same way as a refused sign-in.
    try {
        FBConnect::getFBConnect()->openSession(
            {permissions.empty() ? "email" : permissions, "public_profile", "user_friends"},
            SessionCallback(this, &LoginHandler::onSignedIn));
    } catch (const NativeError& error) {
        _isAway = false;
        onSignedIn(false, false, error.what());
    }
}

void LoginHandler::onSignedIn(bool success, bool, const std::string& error) {
    if (!error.empty()) logError(error);
    // Success alone is not enough: without a token the player is asked to choose again.
    auto token = success ? FBConnect::getFBConnect()->accessToken() : "";
    if (token.empty()) return offerChoice();
    _hasSignedIn = true;
    // Saved before the session is opened, so that start() can hand the token to the network next
    // time.
    _settings->setProperty(TOKEN, token);
    openSession(token);
}

void LoginHandler::openSession(const std::string& token) {
    askNetwork([&](FBConnect& network) {
        network.sessionFromToken(token, Callback<const SocialSession&>(this, &LoginHandler::onSession));
    });
}

void LoginHandler::onSession(const SocialSession& session) {
    if (session.accessToken.empty()) return offerChoice();
    _timeout->cancel();
    // Set before INIT_DEPENDENCIES goes out, because loading takes the player's uid from this
    // session.
    _player->fbSession = session;
    _parameters->set("user_id", session.uid);
    dispatch<PreloaderEvent>(PreloaderEvent::SHOW_LOADING_BAR);
    dispatch<ApplicationEvent>(ApplicationEvent::INIT_DEPENDENCIES);
}

void LoginHandler::onSwitch(OptionsEvent& event) {
    dispatch<AnalyticsEvent>(AnalyticsEvent::MAKE_TRACKING_CALLS, "HUD_SETTINGS_SWITCH_USER");
    // The token has to go before the restart, or the next start could sign the same player in
    // again.
    forget();
    _player->currentUser->reset();
    dispatch<SoundChangeEvent>(SoundChangeEvent::STOP_ALL_SOUND, "", true);
    dispatch<RestartEvent>(ApplicationEvent::GAME_RESTARTED, event.data());
}

void LoginHandler::forget() {
    // Guarded, so that a logout that throws does not keep the token from being removed.
    log::guarded("LoginHandler", [] { FBConnect::getFBConnect()->fbLogout(); });
    _settings->unsetProperty(TOKEN);
}

} // namespace zumo
