#pragma once

#include "slots/core/GameEvent.h"

namespace zumo {

/// What goes on in the top bar. All of them are dispatched as HUD_EVENTS and told apart by their action.
class HUDEvent final : public GameEvent {
public:
    static constexpr EventType HUD_EVENTS{"HUDEvent.hudEvents"};

    // What was pressed; said on a component's own channel
    static constexpr EventType BACK_LOBBY_CLICKED{"HUDEvent.backLobbyClicked"};
    static constexpr EventType PROFILE_CLICKED{"HUDEvent.profileClicked"};
    static constexpr EventType EMAIL_CLICKED{"HUDEvent.emailClicked"};
    static constexpr EventType SETTINGS_CLICKED{"HUDEvent.settingsClicked"};
    static constexpr EventType TRIGGER_COLLECT_BONUS{"HUDEvent.triggerCollectBonus"};
    static constexpr EventType COINS_BUY_CLICKED{"HUDEvent.coinsBuyClicked"};
    static constexpr EventType SPECIAL_SALE_CLICKED{"HUDEvent.specialSaleClicked"};
    static constexpr EventType FREE_GAME_CLICKED{"HUDEvent.freeGameClicked"};
    static constexpr EventType SOUNDS_ON_CLICKED{"HUDEvent.soundsOnClicked"}; ///< while they were on
    static constexpr EventType SOUNDS_OFF_CLICKED{"HUDEvent.soundsOffClicked"};
    static constexpr EventType NON_PLAYER_COLLECT_BONUS{"HUDEvent.nonPlayerCollectBonus"};

    // In the window of free coins
    static constexpr EventType NON_PLAYER_COLLECT_BONUS_CLOSE{"HUDEvent.nonPlayerCollectBonusClose"};
    static constexpr EventType TRIGGER_ADS{"HUDEvent.triggerAds"};
    static constexpr EventType ON_CLOSE_REWARD_POPUP{"HUDEvent.onCloseRewardPopup"};

    static constexpr EventType TRIGGER_COLLECT_BONUS_SUCCEEDED{"HUDEvent.triggerCollectBonusSucceeded"};
    static constexpr EventType TRIGGER_COLLECT_BONUS_FAILED{"HUDEvent.triggerCollectBonusFailed"};

    HUDEvent(EventType type, EventType hudEventType, Value data = {})
        : GameEvent(type, std::move(data)), hudEventType(hudEventType) {}
    const EventType hudEventType;
};

} // namespace zumo
