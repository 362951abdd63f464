#pragma once

#include "slots/core/SlotsPlayer.h"

namespace zumo {

/// What the server tells of another player.
class FriendVO final : public PlayerProfileVO {
public:
    static constexpr std::string_view SOURCE_FB = "FB";
    static constexpr std::string_view SOURCE_GAME = "GAME"; ///< contract

    std::string source;       ///< where he is known from
    bool isAppFriend = false; ///< he is a friend of the player's
    bool isOnline = false;

    // Where he plays; "" when he does not
    std::string roomId;
    std::string sfsRoomId; ///< at the socket server
    std::string serverIp;
    std::string configURL;

    std::string giftID;      ///< the gift on his profile
    std::string giftIconURL; ///< the asset of its icon
};

/// Another player: a friend, somebody met in a machine, found by his code, or who has sent something. A list and the
/// profile that was opened from it share the same object.
class Friend final : public SlotsPlayer {
public:
    Friend() : SlotsPlayer(make<FriendVO>()) {}
    /// Somebody of whom only the id is known yet: a player in the same room.
    static Ref<Friend> createFriendByID(const std::string& id);

    const FriendVO& friendVO() const { return static_cast<const FriendVO&>(vo()); }

    // What the server's answers tell. A member that is missing reads as nothing.
    /// As an entry of any list.
    void setListData(const Value& row);
    /// His profile.
    void setProfileData(const Value& profile);
    /// The profile of somebody who plays in the same room.
    void setSocialProfileData(const Value& profile);
    void setGift(const std::string& id, const std::string& iconAsset);
    void becomeFriend() { record().isAppFriend = true; }

    // Kept here for all to see by those whose business it is
    bool showAddBtn = false;        ///< he may be asked to become a friend
    bool isPlayingWithUser = false; ///< in the same room
    bool isReported = false;        ///< by this player

private:
    FriendVO& record();
    void setFigures(const Value& profile);
};

using Friends = std::vector<Ref<Friend>>;

} // namespace zumo
