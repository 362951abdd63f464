#pragma once

#include "slots/core/SlotsPlayer.h"
#include "slots/player/GiftItemVO.h"
#include "slots/player/Purse.h"

namespace zumo {

/// What the server tells of the player himself, beyond what it tells of anybody.
class UserVO final : public PlayerProfileVO {
public:
    Purse purse;                    ///< what `coins` are reckoned from
    std::string promo;              ///< what brought him to the game
    std::int64_t coinsDiscount = 0; ///< his price tier in the coin store
    std::int64_t giftCoinsDiscount = 0;
    Ref<GiftItemVO> gift;      ///< the gift on his profile, if there is one
    std::string expiredGiftID; ///< the one that it took the place of
    Value urchin = Value::record();
};

/// The player at this device, as the injector gives him to everyone who asks for SlotsPlayer. Until he has logged in he
/// has the account id of the last time.
class User final : public SlotsPlayer {
public:
    User() : SlotsPlayer(make<UserVO>()) {}
    void postConstruct() override;

    const UserVO& userVO() const { return static_cast<const UserVO&>(vo()); }
    UserVO& editUser(PlayerWriteKey key) { return static_cast<UserVO&>(edit(key)); }

    // Kept here for all to see by those whose business it is
    std::string serverIp;                         ///< the socket server's address
    std::string sfsRoomId;                        ///< and the room that he is in there
    std::int64_t inventoryFreeGameCount = 0;      ///< free plays that he may choose to use
    Value inventoryFreeGameArray = Value::list(); ///< as the server lists them
    Value pushNotifyInfo = Value::record();       ///< {enabled, token}

private:
    Inject<LocalSettingsStore> _settings;
};

/// What the player does to his own record.
class UserModelEvent final : public GameEvent {
public:
    /// He taps the timed bonus.
    static constexpr EventType COLLECT_BONUS{"UserModelEvent.collectBonus"};
    /// The server has taken his new name or picture.
    static constexpr EventType PROFILE_UPDATED{"UpdateUserProfileCommand.userProfileUpdated"};

    using GameEvent::GameEvent;
};

} // namespace zumo
