#include "slots/app/LoginHandler.h"

#include "slots/core/SoundEvents.h"

namespace zumo {

void LoginHandler::postConstruct() {
    listen(PreloaderEvent::GUEST_LOGIN, &LoginHandler::onGuest);
    listen(PreloaderEvent::FACEBOOK_LOGIN, &LoginHandler::authorize);
    listen(OptionsEvent::SWITCH, &LoginHandler::onSwitch);
}

void LoginHandler::start() {
    dispatch<PreloaderEvent>(PreloaderEvent::SHOW_LOADING_ANIMATION);
    if (auto token = _settings->getProperty(TOKEN); !token.empty()) return openSession(token);
    // The lobby's button for connecting restarts the game to get here.
    if (truthy(injector().named("appRestartData")["fbAutoConnect"])) return authorize();
    offerChoice();
}

void LoginHandler::offerChoice() { dispatch<PreloaderEvent>(PreloaderEvent::SHOW_LOGIN_BUTTONS); }

void LoginHandler::authorize() {
    dispatch<PreloaderEvent>(PreloaderEvent::SHOW_LOADING_ANIMATION);
    auto permissions = _parameters->text("fb_perms");
    // The player leaves for the network's own application; his coming back is no fresh start.
    _state->fbExternalSigningIn = true;
    try {
        FBConnect::getFBConnect()->openSession(
            {permissions.empty() ? "email" : permissions, "public_profile", "user_friends"},
            SessionCallback(this, &LoginHandler::onSignedIn));
    } catch (const NativeError& error) {
        _state->fbExternalSigningIn = false;
        onSignedIn(false, false, error.what());
    }
}

void LoginHandler::onSignedIn(bool success, bool, const std::string& error) {
    if (!error.empty()) logError(error);
    auto token = success ? FBConnect::getFBConnect()->accessToken() : "";
    if (token.empty()) return offerChoice();
    _state->loginThroughFacebookApp = true;
    _settings->setProperty(TOKEN, token);
    openSession(token);
}

void LoginHandler::openSession(const std::string& token) {
    try {
        FBConnect::getFBConnect()->sessionFromToken(token,
                                                    Callback<const SocialSession&>(this, &LoginHandler::onSession));
    } catch (const NativeError& error) {
        logError(error.what());
        offerChoice();
    }
}

void LoginHandler::onSession(const SocialSession& session) {
    if (session.accessToken.empty()) return offerChoice();
    _player->fbSession = session;
    _parameters->set("user_id", session.uid);
    dispatch<PreloaderEvent>(PreloaderEvent::SHOW_LOADING_BAR);
    dispatch<ApplicationEvent>(ApplicationEvent::INIT_DEPENDENCIES);
}

void LoginHandler::onSwitch(OptionsEvent& event) {
    if (_player->isFacebookUser()) log::guarded("LoginHandler", [] { FBConnect::getFBConnect()->fbLogout(); });
    forget();
    _player->currentUser->reset();
    dispatch<SoundChangeEvent>(SoundChangeEvent::STOP_ALL_SOUND, "", true);
    dispatch<RestartEvent>(ApplicationEvent::GAME_RESTARTED, event.data());
}

void LoginHandler::forget() { _settings->unsetProperty(TOKEN); }

} // namespace zumo
