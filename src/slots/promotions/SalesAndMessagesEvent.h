#pragma once

#include "slots/core/GameEvent.h"

namespace zumo {

/// The operator's sales and messages.
class SalesAndMessagesEvent : public GameEvent {
public:
    /// Carries a CheckAdminPopupEvent.
    static constexpr EventType CHECK_AND_SHOW_ADMIN_POPUP{"SalesAndMessagesEvent.checkAndShowAdminPopup"};
    /// Shows what another maker's service has to offer. Data: the place in the game that it is meant for.
    static constexpr EventType CROSS_PROMOTION{"PlayHavenDataEvent.PlayHaven_event"};

    using GameEvent::GameEvent;
};

/// A moment has come at which the operator may have something to show: "STARTUP", "BIG_WIN", "BACK_TO_LOBBY".
class CheckAdminPopupEvent final : public SalesAndMessagesEvent {
public:
    /// Who pressed a button of the lobby gets what belongs to it only.
    enum Button { none, sale, specialEvent };

    CheckAdminPopupEvent(EventType type, std::string triggerState, bool showImmediate, Button button = none)
        : SalesAndMessagesEvent(type),
          triggerState(std::move(triggerState)),
          showImmediate(showImmediate),
          button(button) {}
    const std::string triggerState;
    const bool showImmediate;
    const Button button;
};

/// Fetches what the operator has to show from now on. The checks that belong to the moment follow with the answer.
class AdminPopupEvent final : public GameEvent {
public:
    static constexpr EventType LOAD_ADMIN_POPUP{"AdminPopupEvent.loadAdminPopup"};

    static constexpr std::string_view STARTUP = "Startup";
    static constexpr std::string_view BACK_TO_LOBBY = "Back_To_Lobby";
    static constexpr std::string_view LEVEL_UP = "Level_Up";
    static constexpr std::string_view INAPP_PURCHASE = "Inapp_Purchase";

    AdminPopupEvent(EventType type, std::string_view from) : GameEvent(type), from(from) {}
    const std::string from;
};

} // namespace zumo
