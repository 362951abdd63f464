#pragma once

#include "slots/core/RemoteCall.h"

namespace zumo {

/// Asks for a change of the player's record. Only UserModelUpdateCommand makes it; when it is done, and also when it
/// changed nothing, the UserModelUpdatedEvent of the same name follows.
///
///     dispatch<UserModelUpdateEvent>(UserModelUpdateEvent::UPDATE_XP, xp);
class UserModelUpdateEvent : public GameEvent {
public:
    static constexpr EventType UPDATE_USER_MODEL{"UserModel.updateEvent"}; ///< what all of them are dispatched as

    static constexpr EventType INITIALIZE_USER_MODEL{"UserModel.initialize"};
    static constexpr EventType UPDATE_PROFILE_POPUP_DATA{"UserModel.profilePopupData.updateEvent"};
    static constexpr EventType UPDATE_PROFILE_NAME{"UserModel.profileName.updateEvent"};
    static constexpr EventType UPDATE_GAME_DATA{"UserModel.gameData.updateEvent"};
    static constexpr EventType UPDATE_GEMS{"UserModel.gems.updateEvent"}; ///< contract
    static constexpr EventType UPDATE_XP{"UserModel.xp.updateEvent"};
    static constexpr EventType UPDATE_BONUS_RECEIVED{"UserModel.bonusReceived.updateEvent"}; ///< contract
    static constexpr EventType UPDATE_LAST_BONUS_COLLECTED{"UserModel.lastBonusCollected.updateEvent"};
    static constexpr EventType UPDATE_GIFT{"UserModel.gift.updateEvent"};
    static constexpr EventType UPDATE_EMAIL_NOTIFCATION_COUNT{"UserModel.emailNotificationCount.updateEvent"};
    static constexpr EventType UPDATE_TOTAL_FRIENDS{"UserModel.totalFriends.updateEvent"};

    explicit UserModelUpdateEvent(EventType updateEventType, Value data = {}, CallPlace call = {})
        : GameEvent(UPDATE_USER_MODEL, std::move(data)), updateEventType(updateEventType), call(call) {}
    const EventType updateEventType;
    const CallPlace call; ///< whose answer told the data; a balance in them is no newer than that
};

/// The one way to change the player's coins. It names the call that the coins belong to, since answers are often shown
/// long after they came: what the server had already reckoned in is neither lost nor counted twice.
///
///     void Gifts::onOpened(const ServerAnswer& answer) {
///         dispatch<CoinsEvent>(CoinsEvent::CREDIT, answer.call, whole(answer["coins"]));
///     }
class CoinsEvent final : public UserModelUpdateEvent {
public:
    /// The call brought him so many coins, or took them when there is a minus. CallPlace::next() stands for a call that
    /// is still to be made, or for coins that no call brings. A refused call gives back with its own place.
    static constexpr EventType CREDIT{"UserModel.coins.creditEvent"};
    /// So many he had when the call was answered.
    static constexpr EventType BALANCE{"UserModel.coins.updateEvent"};

    CoinsEvent(EventType type, CallPlace call, std::int64_t coins) : UserModelUpdateEvent(type, coins, call) {}
};

/// The player's record has changed; read it for what it says now.
class UserModelUpdatedEvent final : public GameEvent {
public:
    static constexpr EventType USER_MODEL_INITIALIZED{"UserModel.initialized"};
    static constexpr EventType PROFILE_POPUP_DATA_UPDATED{"UserModel.profilePopupData.updatedEvent"};
    static constexpr EventType PROFILE_NAME_UPDATED{"UserModel.profileName.updatedEvent"}; ///< contract
    static constexpr EventType GAME_DATA_UPDATED{"UserModel.gameData.updatedEvent"};
    static constexpr EventType COINS_UPDATED{"UserModel.coins.updatedEvent"};
    static constexpr EventType GEMS_UPDATED{"UserModel.gems.updatedEvent"}; ///< contract
    static constexpr EventType XP_UPDATED{"UserModel.xp.updatedEvent"};
    static constexpr EventType LEVEL_UPDATED{"UserModel.level.updatedEvent"};
    static constexpr EventType BONUS_RECEIVED_UPDATED{"UserModel.bonusReceived.updatedEvent"}; ///< contract
    static constexpr EventType LAST_BONUS_COLLECTED_UPDATED{"UserModel.lastBonusCollected.updatedEvent"};
    static constexpr EventType GIFT_UPDATED{"UserModel.gift.updatedEvent"};
    static constexpr EventType EMAIL_NOTIFCATION_COUNT_UPDATED{"UserModel.emailNotificationCount.updatedEvent"};
    static constexpr EventType TOTAL_FRIENDS_UPDATED{"UserModel.totalFriends.updatedEvent"};

    /// What follows a request: "UserModel.xp.updateEvent" is answered by "UserModel.xp.updatedEvent".
    static EventType answering(EventType updateEventType);

    using GameEvent::GameEvent;
};

} // namespace zumo
