#pragma once

#include "rules/HostTicket.h"
#include "runtime/core/Event.h"
#include "slots/host/ProgressionMap.h"

namespace zumo {

/// A player as the social network shows him.
struct FBPlayerProfileModel {
    std::string lname, squarePic, gender, largePic;
    double fbid = 0;
    std::string fname;

    void fields(Fields& f) {
        f("lname", lname)("squarePic", squarePic)("gender", gender)("largePic", largePic)("fbid", fbid)("fname", fname);
    }
};

struct InventoryItemModel {
    bool shareable = false;
    std::int32_t ownedCount = 0;
    std::string thumbnailUrl, name;
    double type = 0, itemId = 0, cost = 0;

    void fields(Fields& f) {
        f("shareable", shareable)("ownedCount", ownedCount)("thumbnailUrl", thumbnailUrl)("name", name);
        f("type", type)("itemId", itemId)("cost", cost);
    }
};

struct GameGiftMessageVO {
    std::int32_t gameId = 0;
    double quantity = 0, itemId = 0;

    void fields(Fields& f) { f("gameId", gameId)("quantity", quantity)("itemId", itemId); }
};

struct LuckyCharmItemModel {
    std::int32_t id = 0;
    std::string name, description, imageUrl;
    std::string swfUrl; ///< of its animation
    double luckIncreaseChance = 0, minorReactionChance = 0, majorReactionChance = 0;

    void fields(Fields& f) {
        f("id", id)("name", name)("description", description)("SmallImageUrl", imageUrl)("swfUrl", swfUrl);
        f("luckIncreaseChance", luckIncreaseChance)("minorReactionChance", minorReactionChance);
        f("majorReactionChance", majorReactionChance);
    }
};

class CharmItemModel : public HALResourceModel {
public:
    CharmItemModel() = default;
    explicit CharmItemModel(const HALResourceModel& resource);

    std::int32_t id = 0, itemId = 0, charges = 0;
    /// What the charm is, or nothing until its resource tells.
    const LuckyCharmItemModel* luckyCharmItem();
    void fields(Fields& f) { f("id", id)("itemId", itemId)("charges", charges); }

private:
    std::optional<LuckyCharmItemModel> _luckyCharm;
};

/// What the host's page knows of its player from the start.
class PlayerSettingsModel final : public Object {
public:
    PlayerSettingsModel();

    std::int32_t gamerLevel = 0;
    double facebookUserId = 0;
    std::string encryptedFacebookUserId, birthYear, gender, countryCode, fbUserProfilePic;
    double userId; ///< until the page tells it, the time of this moment
    Ref<PMapModel> progressionMap;

    void setRawflashVarsData(const Value& parameters);
    /// A copy that shares the map.
    Ref<PlayerSettingsModel> clone() const;
    void dispose() { _parameters = {}; }
    void fields(Fields& f) {
        f("gamerLevel", gamerLevel)("facebookUserId", facebookUserId);
        f("encryptedFacebookUserId", encryptedFacebookUserId)("birthYear", birthYear)("gender", gender);
        f("countryCode", countryCode)("fbUserProfilePic", fbUserProfilePic)("userId", userId);
    }

private:
    Value _parameters;
};

/// The host's own keeper of its player. Games read of it who he is and what he has; the rest is the host's. How its
/// doings end is told by PlayerManagerEvents.
class IPlayerManager : public Object {
public:
    virtual Ref<PlayerSettingsModel> settings() const = 0;
    virtual void setSettings(Ref<PlayerSettingsModel> settings) = 0;
    virtual Value gameState() const = 0;
    virtual void setGameState(const Value& state) = 0;
    virtual std::int64_t tokens() const = 0;
    virtual void setTokens(std::int64_t tokens) = 0;

    virtual const FBPlayerProfileModel& profile() const = 0;
    virtual const std::vector<FBPlayerProfileModel>& playerFriends() const = 0;
    virtual const std::vector<InventoryItemModel>& inventory() const = 0;
    virtual const InventoryItemModel* getInventoryItem(std::int32_t id) const = 0;
    virtual const std::vector<GameGiftMessageVO>& giftMessages() const = 0;
    virtual Ref<PMapModel> progressionMap() const = 0;
    virtual CharmItemModel& currentCharm() = 0;

    // As the host's services tell it
    virtual void setRawflashVarsData(const Value& parameters) = 0;
    virtual void setRawProfileData(const Value& profile) = 0;
    virtual void setRawFriendData(const Value& friends) = 0;
    virtual void setRawInventory(const Value& items) = 0;
    virtual void setRawGiftMessages(const Value& messages) = 0;
    virtual void setRawPMapConfigData(const Value& map) = 0;
    virtual void setRawPMapPlayerData(const Value& map) = 0;
    virtual void setRawCurrentCharm(const HALResourceModel& charm) = 0;

    virtual void refreshTokenBalance() = 0;
    virtual void requestFriendsList(bool flag = true) = 0;
    virtual void localGameState(const Value& state) = 0;
    virtual void saveGameState() = 0;
    virtual void requestInventory() = 0;
    virtual void requestGiftMessages() = 0;
    virtual void refreshPMapUserData() = 0;
    virtual void refreshCurrentCharm() = 0;
};

/// What the host hands to the game that it starts.
struct HostStartData final : Object {
    Ref<EventDispatcher> eventDispatcher; ///< on which both speak
    Ref<IPlayerManager> playerManager;
    std::string roomId; ///< where the player wants to begin; "" for the lobby

    struct Ticket {
        HostTicket said;
        std::string text; ///< the same with the host's signature
    };
    /// Says anew what the player has.
    std::function<Ticket()> ticket;
};

} // namespace zumo
