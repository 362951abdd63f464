#pragma once

#include "slots/core/PopupRequests.h"
#include "slots/friends/Friend.h"
#include "slots/player/GiftItemVO.h"

namespace zumo {

using Gifts = std::vector<Ref<GiftItemVO>>;

/// Something in the inbox: another player wants an answer.
class BuddyBaseVO : public VOBase {
public:
    explicit BuddyBaseVO(Ref<Friend> sender) : sender(std::move(sender)) {}
    const Ref<Friend> sender;
};

/// He wants to be a friend.
class FriendRequestVO final : public BuddyBaseVO {
public:
    using BuddyBaseVO::BuddyBaseVO;
};

/// He has sent a gift: a pack of coins is collected, a virtual good can be answered with one.
class GiftRequestVO final : public BuddyBaseVO {
public:
    GiftRequestVO(Ref<Friend> sender, Ref<GiftItemVO> gift) : BuddyBaseVO(std::move(sender)), gift(std::move(gift)) {}
    const Ref<GiftItemVO> gift;
};

/// He invites into his machine.
class InviteRequestVO final : public BuddyBaseVO {
public:
    using BuddyBaseVO::BuddyBaseVO;
    std::string roomID;
    std::string sfsRoomID; ///< his own room at the socket server
    std::string roomName;
};

/// The player's answer to a friend request or an invitation.
class RequestAcceptVO final : public VOBase {
public:
    RequestAcceptVO(Ref<BuddyBaseVO> request, bool accept) : request(std::move(request)), accept(accept) {}
    const Ref<BuddyBaseVO> request;
    const bool accept;
};

/// A gift on its way.
class SendGiftVO final : public VOBase {
public:
    Ref<GiftItemVO> gift;
    Ref<GiftRequestVO> answered; ///< the one that it thanks for, which then leaves the inbox
    std::vector<std::string> friendIDs;
    std::string name;            ///< of the receiver, for what the player is told
    bool isForEverybody = false; ///< in the player's room
    std::string notice;          ///< why it was not sent, or not to all, where the server says so

    std::int64_t cost() const { return gift->coinsCost * static_cast<std::int64_t>(friendIDs.size()); }
};

/// What the screens for friends open with.
class BuddyPopupParamVO : public PopupParamVO {
public:
    static constexpr std::string_view USER_PROFILE = "Buddy.userProfile";
    static constexpr std::string_view USER_INBOX = "Buddy.userInbox";
    static constexpr std::string_view OTHERS_PROFILE = "Buddy.othersProfile"; ///< of `player`
    static constexpr std::string_view ADD_BUDDIES = "Buddy.addBuddies";
    static constexpr std::string_view ADD_FRIEND = "Buddy.addFriend";         ///< by his code
    static constexpr std::string_view INVITE_FRIENDS = "Buddy.inviteFriends"; ///< all but `roomUsers`
    static constexpr std::string_view SEND_GIFTS = "Buddy.sendGifts";
    static constexpr std::string_view GENERIC_POPUP = "Buddy.genericPopup"; ///< contract

    explicit BuddyPopupParamVO(std::string_view type, Ref<Friend> player = {}, std::vector<std::string> roomUsers = {})
        : type(type), player(std::move(player)), roomUsers(std::move(roomUsers)) {}
    const std::string type;
    const Ref<Friend> player;
    const std::vector<std::string> roomUsers; ///< the ids of who is in the player's room
};

} // namespace zumo
