#pragma once

#include "slots/core/GameEvent.h"

namespace zumo {

/// From the settings dialog and the top bar's sound button. The first four carry an OptionSwitchEvent.
class OptionsEvent : public GameEvent {
public:
    static constexpr EventType GAME_SOUNDS{"OptionsEvent.gameSounds"};
    static constexpr EventType LOCAL_NOTIFICATIONS{"OptionsEvent.localNotifications"};
    static constexpr EventType EMAIL_NOTIFICATIONS{"OptionsEvent.emailNotifications"};
    static constexpr EventType SHARE_WITH_FRIENDS{"OptionsEvent.shareWithFriends"};
    /// Leaves the player's account and starts anew. With the data {fbAutoConnect: true} the social sign-in comes first.
    static constexpr EventType SWITCH{"OptionsEvent.switch"};

    using GameEvent::GameEvent;
};

class OptionSwitchEvent final : public OptionsEvent {
public:
    OptionSwitchEvent(EventType type, bool enable) : OptionsEvent(type), enable(enable) {}
    const bool enable;
};

} // namespace zumo
