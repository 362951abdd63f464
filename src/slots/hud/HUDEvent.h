#pragma once

#include "slots/core/GameEvent.h"

namespace zumo {

/// What goes on in the top bar. All of them are dispatched as HUD_EVENTS and told apart by their action.
class HUDEvent final : public GameEvent {
public:
    static constexpr EventType HUD_EVENTS{"HUDEvent.hudEvents"};

    static constexpr EventType TRIGGER_COLLECT_BONUS_SUCCEEDED{"HUDEvent.triggerCollectBonusSucceeded"};
    static constexpr EventType TRIGGER_COLLECT_BONUS_FAILED{"HUDEvent.triggerCollectBonusFailed"};

    HUDEvent(EventType type, EventType hudEventType, Value data = {})
        : GameEvent(type, std::move(data)), hudEventType(hudEventType) {}
    const EventType hudEventType;
};

} // namespace zumo
