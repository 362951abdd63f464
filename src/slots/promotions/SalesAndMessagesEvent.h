#pragma once

#include "slots/core/GameEvent.h"

namespace zumo {

/// The operator's sales and messages.
class SalesAndMessagesEvent : public GameEvent {
public:
    /// Carries a CheckAdminPopupEvent.
    static constexpr EventType CHECK_AND_SHOW_ADMIN_POPUP{"SalesAndMessagesEvent.checkAndShowAdminPopup"};

    using GameEvent::GameEvent;
};

/// A moment has come at which the operator may have something to show: "STARTUP", "BIG_WIN", "BACK_TO_LOBBY".
class CheckAdminPopupEvent final : public SalesAndMessagesEvent {
public:
    CheckAdminPopupEvent(EventType type, std::string triggerState, bool showImmediate)
        : SalesAndMessagesEvent(type), triggerState(std::move(triggerState)), showImmediate(showImmediate) {}
    const std::string triggerState;
    const bool showImmediate;
};

} // namespace zumo
