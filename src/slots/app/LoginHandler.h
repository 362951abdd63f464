#pragma once

#include "runtime/core/Clock.h"
#include "runtime/device/SocialNetwork.h"
#include "slots/core/ApplicationEvent.h"
#include "slots/core/ScreenEvents.h"
#include "slots/core/SlotsPlayer.h"
#include "slots/core/StartupParams.h"
#include "slots/settings/OptionsEvent.h"

namespace zumo {

/// How the player enters: with the social account that he used last, or as he chooses on the first screen. Leaves the
/// social session, if there is one, on the player and dispatches INIT_DEPENDENCIES; the server hears of it later.
class LoginHandler final : public SlotsActor {
public:
    void postConstruct() override;

    /// Goes on with the session that the device still holds, or lets the player choose.
    void start();
    /// The server does not want the social session: the next start offers the choice again.
    void forget();

    /// Whether he has been away to sign in. Told once.
    bool endAbsence() { return std::exchange(_isAway, false); }
    /// In the social network's own application, and not with an older session.
    bool hasSignedIn() const { return _hasSignedIn; }

private:
    static constexpr std::string_view TOKEN = "fb_access_token";

    void onSwitch(OptionsEvent& event);
    void onGuest() { dispatch<ApplicationEvent>(ApplicationEvent::INIT_DEPENDENCIES); }
    void onNetworkReady(NativeStatusEvent& status);
    void authorize();
    void onSignedIn(bool success, bool userCancelled, const std::string& error);
    void openSession(const std::string& token);
    void onSession(const SocialSession& session);
    void offerChoice();
    void enterFromHost();
    /// The player chooses for himself when no answer comes.
    void askNetwork(const std::function<void(FBConnect&)>& question);

    Inject<SlotsPlayer> _player;
    Inject<StartupParams> _parameters;
    Inject<LocalSettingsStore> _settings;
    Ref<Timer> _timeout;
    bool _isAway = false, _hasSignedIn = false;
};

} // namespace zumo
