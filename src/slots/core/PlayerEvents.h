#pragma once

#include "slots/core/GameEvent.h"

namespace zumo {

/// Asks for a change of the player's record. Only UserModelUpdateCommand makes it; when it is done, and also when it
/// changed nothing, the UserModelUpdatedEvent of the same name follows.
///
///     dispatch<UserModelUpdateEvent>(UserModelUpdateEvent::UPDATE_COINS, balance);
class UserModelUpdateEvent final : public GameEvent {
public:
    static constexpr EventType UPDATE_USER_MODEL{"UserModel.updateEvent"}; ///< what all of them are dispatched as

    static constexpr EventType INITIALIZE_USER_MODEL{"UserModel.initialize"};
    static constexpr EventType UPDATE_PROFILE_POPUP_DATA{"UserModel.profilePopupData.updateEvent"};
    static constexpr EventType UPDATE_PROFILE_NAME{"UserModel.profileName.updateEvent"};
    static constexpr EventType UPDATE_GAME_DATA{"UserModel.gameData.updateEvent"};
    static constexpr EventType UPDATE_COINS{"UserModel.coins.updateEvent"};
    static constexpr EventType UPDATE_GEMS{"UserModel.gems.updateEvent"};
    static constexpr EventType UPDATE_XP{"UserModel.xp.updateEvent"};
    static constexpr EventType UPDATE_BONUS_RECEIVED{"UserModel.bonusReceived.updateEvent"};
    static constexpr EventType UPDATE_LAST_BONUS_COLLECTED{"UserModel.lastBonusCollected.updateEvent"};
    static constexpr EventType UPDATE_GIFT{"UserModel.gift.updateEvent"};
    static constexpr EventType UPDATE_EMAIL_NOTIFCATION_COUNT{"UserModel.emailNotificationCount.updateEvent"};
    static constexpr EventType UPDATE_TOTAL_FRIENDS{"UserModel.totalFriends.updateEvent"};

    explicit UserModelUpdateEvent(EventType updateEventType, Value data = {})
        : GameEvent(UPDATE_USER_MODEL, std::move(data)), updateEventType(updateEventType) {}
    const EventType updateEventType;
};

/// The player's record has changed; read it for what it says now.
class UserModelUpdatedEvent final : public GameEvent {
public:
    static constexpr EventType USER_MODEL_INITIALIZED{"UserModel.initialized"};
    static constexpr EventType PROFILE_POPUP_DATA_UPDATED{"UserModel.profilePopupData.updatedEvent"};
    static constexpr EventType PROFILE_NAME_UPDATED{"UserModel.profileName.updatedEvent"};
    static constexpr EventType GAME_DATA_UPDATED{"UserModel.gameData.updatedEvent"};
    static constexpr EventType COINS_UPDATED{"UserModel.coins.updatedEvent"};
    static constexpr EventType GEMS_UPDATED{"UserModel.gems.updatedEvent"};
    static constexpr EventType XP_UPDATED{"UserModel.xp.updatedEvent"};
    static constexpr EventType LEVEL_UPDATED{"UserModel.level.updatedEvent"};
    static constexpr EventType BONUS_RECEIVED_UPDATED{"UserModel.bonusReceived.updatedEvent"};
    static constexpr EventType LAST_BONUS_COLLECTED_UPDATED{"UserModel.lastBonusCollected.updatedEvent"};
    static constexpr EventType GIFT_UPDATED{"UserModel.gift.updatedEvent"};
    static constexpr EventType EMAIL_NOTIFCATION_COUNT_UPDATED{"UserModel.emailNotificationCount.updatedEvent"};
    static constexpr EventType TOTAL_FRIENDS_UPDATED{"UserModel.totalFriends.updatedEvent"};

    /// What follows a request: "UserModel.coins.updateEvent" is answered by "UserModel.coins.updatedEvent".
    static EventType answering(EventType updateEventType);

    using GameEvent::GameEvent;
};

} // namespace zumo
