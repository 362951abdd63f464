#pragma once

#include "runtime/device/MobileDevice.h"
#include "slots/core/LocalSettingsStore.h"
#include "slots/core/RemoteCall.h"
#include "slots/core/StartupParams.h"
#include "slots/player/User.h"
#include "slots/settings/ConfigManager.h"
#include "slots/sound/Options.h"

namespace zumo {

class Context;

/// What the device does to bring players back: notifications for those who stay away and for the next bonus, push
/// messages, the badge, and now and then the question for a rating.
class NativeApiFeatures final : public SlotsActor {
public:
    void postConstruct() override;

    /// Once the player and his switches are known.
    void begin();

private:
    void showRatingsDialog() { askForRating(&MobileDevice::AR_appLaunched); }
    void appEnteredForeground() { askForRating(&MobileDevice::AR_appEnteredForeground); }
    void updateNotificationBadge();

    void processLocalNotificationPermisions();
    void onTexts(const Value& answer);
    void setCustomLocalNotification();
    bool mayNotify() const;

    void processPushNotificationPermisions();
    void onPushToken(const std::string& token);

    using Rating = void (MobileDevice::*)(const std::string&, const std::string&, const std::string&);
    void askForRating(Rating how);
    std::string application() const { return _settings->getAppData("IBUNDLE_ID"); }

    Ref<MobileDevice> _push = make<MobileDevice>(); ///< the one that hears push messages
    Inject<StartupParams> _parameters;
    Inject<User> _player;
    Inject<Options> _options;
    Inject<LocalSettingsStore> _store;
    Inject<ConfigManager> _settings;
};

void installReminders(Context& context);

} // namespace zumo
