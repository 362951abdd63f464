#pragma once

#include "runtime/device/SocialNetwork.h"
#include "slots/core/LocalSettingsStore.h"
#include "slots/core/PlayerEvents.h"
#include "slots/core/SlotsActor.h"
#include "slots/core/VOBase.h"

#include <optional>

namespace zumo {

/// The key to writing players' records. Everybody reads them; only these commands and models write, so that there is
/// one place to look when a balance is wrong. Views and mediators ask with a UserModelUpdateEvent.
class PlayerWriteKey {
    PlayerWriteKey() = default;
    friend class User;
    friend class Friend;
    friend class UserLoginCommand;
    friend class QelLoginCommand;
    friend class UserModelUpdateCommand;
    friend class SetPlayerDataCommand;
};

/// What the server's analytics know of a player. Passed on with every event that the client reports.
class UserVerticaVO final : public VOBase {
public:
    double install_days = 0;
    std::string session_country;
    std::string first_installed_at;
    double cents_paid = 0;
    std::string first_platform;
    double paid_with_real_money = 0;
    double mobile_sessions = 0;
    double max_periodic_bonus = 0;
    double mobile_session_days = 0;
    double mobile_lapsed_days = 0;
    double payments_made = 0;
    double is_test_user = 0;
    std::string local_time_zone_offset;
    std::string platforms;
    double is_fan = 0;
    double pc_lapsed_days = 0;
    double pc_sessions = 0;
    double pc_session_days = 0;
    double facebook_bonus = 0;
    std::string user_device_id;
    std::string recent_cents_paid;
    bool recently_paid_with_real_money = false;
    double recent_payments_made = 0;

    void fields(Fields& f) override;
    /// Takes over what is neither missing nor null; what has no field here is left out.
    void setData(const Value& data);
};

/// A player as the server describes him: the one at this device, or another.
class SlotsPlayerDataVO : public VOBase {
public:
    std::string id;
    std::string name;
    std::string imageUrl;
    bool isFacebookUser = false;

    std::string level;
    std::string levelTitle;
    std::int64_t coins = 0;
    std::int64_t gems = 0;
    std::int64_t xp = 0;
    std::int64_t minXP = 0;         ///< where the level began
    std::int64_t maxXP = 0;         ///< where it ends
    std::int64_t bonusReceived = 0; ///< a level-up bonus that is not yet in the coins
    std::vector<std::int64_t> bets; ///< what may be staked on a line

    std::int64_t lifetimeBonusGamesPlayed = 0;
    std::int64_t lifetimeCoinsWon = 0;
    std::int64_t lifetimeSpinsCount = 0;

    double serverTime = 0;
    double last_logged_in = 0;
    double last_bonus_collected = 0;
    double login_bonus_interval = 0; ///< seconds between two timed bonuses
    double login_bonus_ttl = 0;      ///< seconds until the next

    std::int64_t emailNotificationCount = 0;
    std::int64_t playerDefaultRoom = 0;
    Value ads; ///< {is_eligible_for_ads, reward, custom_id}
    Ref<UserVerticaVO> verticaVO = make<UserVerticaVO>();
};

/// What players see of each other.
class PlayerProfileVO : public SlotsPlayerDataVO {
public:
    std::string firstname;
    std::string friendCode; ///< by which others find him
    std::int64_t totalFriends = 0;
    std::string gender;
};

/// An account that this device remembers under one key of its settings.
class StoredAccount final : public Object {
public:
    /// The account of the last login.
    static constexpr std::string_view CURRENT_USER_SESSION = "current_user_session";
    /// The device's own guest account.
    static constexpr std::string_view DEVICE_USER_COOKIE = "device_user_cookie";

    StoredAccount(Ref<LocalSettingsStore> store, std::string_view key);

    std::string zumoId;
    std::string facebookId; ///< "" when it is no social account

    void save();
    /// Forgets the account for the next start; this one goes on with it.
    void reset();

private:
    void write(std::string_view zumoId, std::string_view facebookId);
    Ref<LocalSettingsStore> _store;
    std::string _key;
};

/// What a publisher's host does for its players itself, or wants in another way. Nothing, where there is no host.
struct HostDuties {
    bool logsIn = false;      ///< says who plays; he connects to nobody else
    bool showsPlayer = false; ///< and his friends, what he has reached and what waits for him
    bool sellsCoins = false;
    bool endsGame = false;
    bool stopsBets = false; ///< at the lowest and the highest; otherwise the one follows the other
    // In rooms that are all of the game that it shows
    bool tellsLevels = false;
    bool hidesGamble = false;
};

/// The player at this device. Injected under this class everywhere; `User` is what stands behind it.
class SlotsPlayer : public SlotsActor {
public:
    explicit SlotsPlayer(Ref<SlotsPlayerDataVO> vo = make<SlotsPlayerDataVO>()) : _vo(std::move(vo)) {}

    const std::string& id() const { return _vo->id; }
    const SlotsPlayerDataVO& vo() const { return *_vo; }
    SlotsPlayerDataVO& edit(PlayerWriteKey) { return *_vo; }

    std::int64_t coins() const { return _vo->coins; }
    int level() const { return static_cast<int>(whole(_vo->level)); }

    Ref<StoredAccount> deviceUser;
    Ref<StoredAccount> currentUser;
    std::optional<SocialSession> fbSession;
    std::string sessionHash; ///< by which the game's servers know him; never to be logged

    HostDuties host;
    bool newUser = false;
    std::int64_t fb_bonus = 0; ///< what this login paid for connecting to the social network
    Value adminPopupData;      ///< what the operators have to show him

    // His friends in the social network who play, too
    Value fbFriends = Value::list();
    std::vector<std::int64_t> fbFriendIds;

    bool isFacebookUser() const { return fbSession && !fbSession->accessToken.empty(); }
    /// A publisher's player may not: his tokens would stay behind in his account there.
    bool mayConnect() const { return !isFacebookUser() && !host.logsIn; }
    bool canShare() const;

private:
    Ref<SlotsPlayerDataVO> _vo;
    Inject<LocalSettingsStore> _settings;
};

/// Fills a record from the server's answer in data().
class SetPlayerDataEvent final : public SlotGameEvent {
public:
    static constexpr EventType PLAYER{"SetPlayerDataEvent.player"};
    /// Another player, from his entry in a list.
    static constexpr EventType FRIEND{"SetPlayerDataEvent.friend"};

    SetPlayerDataEvent(EventType type, Ref<SlotsPlayer> player, Value data, CallPlace call)
        : SlotGameEvent(type, std::move(data)), player(std::move(player)), call(call) {}
    const Ref<SlotsPlayer> player;
    const CallPlace call;
};

} // namespace zumo
