#pragma once

#include "slots/friends/BuddyRecords.h"

namespace zumo {

// Friends, gifts and invitations, by event: what a screen asks with a BSGetDataEvent, and the BSSetDataEvent that
// answers it. What stands in brackets travels along.
//
//   Friends     GET_FRIENDS_LIST                                  GET_USER_FRIENDS_LIST <Friends>
//               SEARCH_FRIEND <std::string>, his code             SEARCH_FRIEND_FEEDBACK <Ref<Friend>>, null for nobody
//               ADD_FRIEND <Ref<Friend>>                          ADD_FRIEND_FEEDBACK <Ref<Friend>>
//               REPORT_FRIEND <Ref<Friend>>, or takes it back
//   Profiles    GET_FRIEND_PROFILE_DATA <Ref<Friend>> *           FRIEND_PROFILE_DATA <Ref<Friend>>
//               GET_USER_PROFILE_DATA *                           UserModelUpdatedEvent::PROFILE_POPUP_DATA_UPDATED
//               UPDATE_USER_NAME <std::string> *                  UserModelUpdatedEvent::PROFILE_NAME_UPDATED
//   Gifts       GET_USER_GIFTS_LIST, those he can show            GET_USER_GIFTS_LIST <Gifts>
//               DISPLAY_GIFT <Ref<GiftItemVO>>                    DISPLAY_GIFT_FEEDBACK <Ref<GiftItemVO>>
//               SEND_VIRTUAL_GIFTS <Ref<SendGiftVO>>              SEND_VIRTUAL_GIFTS_FEEDBACK <Ref<SendGiftVO>>
//   Inbox       GET_USER_REQUEST                                  GET_USER_REQUEST; BSInbox has it all
//               USER_FRIEND_REQUEST_ACTION <Ref<RequestAcceptVO>> USER_REQUEST_ACTION_FEEDBACK <Ref<RequestAcceptVO>>
//               COLLECT_COINS_GIFT <Ref<GiftRequestVO>>           COLLECT_COINS_GIFT_FEEDBACK <Ref<GiftRequestVO>>
//               JOIN_INVITED_ROOM <Ref<RequestAcceptVO>>          none: he is in the machine, or the request is gone
//               GET_NOTIFICATION_COUNT, for its badge             UserModelUpdatedEvent::EMAIL_NOTIFCATION_COUNT..
//   Invitations INVITE_FRIENDS_SELECTED <std::vector<std::string>>  INVITE_FRIENDS_SELECTED_FEEDBACK, the same
//               ids, into his machine
//               SEND_INVITE_FRIENDS_REQUEST, to the game          INVITE_FRIEND_FEEDBACK <InviteOutcome>
//               EMAIL_BUDDY, the same by e-mail
//
// The requests with a star are BSSetDataEvents. Where the server refuses or cannot be reached, BSSetDataEvent::FAILED
// <EventType> comes instead of the answer and says what was asked.

/// Asks for something. `dispatch<BSGet<Ref<Friend>>>(BSGetDataEvent::ADD_FRIEND, player)`
class BSGetDataEvent : public GameEvent {
public:
    static constexpr EventType GET_FRIENDS_LIST{"BSGetDataEvent.getFriendsList"};
    static constexpr EventType SEARCH_FRIEND{"BSGetDataEvent.searchFriend"};
    static constexpr EventType ADD_FRIEND{"BSGetDataEvent.addFriend"};
    static constexpr EventType REPORT_FRIEND{"BSGetDataEvent.reportFriend"};

    static constexpr EventType GET_USER_GIFTS_LIST{"BSGetDataEvent.getUserGiftsList"};
    static constexpr EventType DISPLAY_GIFT{"BSGetDataEvent.displayGift"};
    static constexpr EventType SEND_VIRTUAL_GIFTS{"BSGetDataEvent.sendVirtualGifts"};

    static constexpr EventType GET_USER_REQUEST{"BSGetDataEvent.getUserRequest"};
    static constexpr EventType USER_FRIEND_REQUEST_ACTION{"BSGetDataEvent.userFriendRequestAction"};
    static constexpr EventType COLLECT_COINS_GIFT{"BSGetDataEvent.collectCoinsGift"};
    static constexpr EventType JOIN_INVITED_ROOM{"BSGetDataEvent.joinRoom"};
    static constexpr EventType GET_NOTIFICATION_COUNT{"BSGetDataEvent.getNotificationCount"};
    /// While he reads his inbox, nobody asks for its badge. <bool>
    static constexpr EventType STOP_NOTIFICATION_TIMER{"BSGetDataEvent.stopNotificationTimer"};

    static constexpr EventType INVITE_FRIENDS_SELECTED{"BSGetDataEvent.inviteFriendsSelected"};
    static constexpr EventType SEND_INVITE_FRIENDS_REQUEST{"BSGetDataEvent.sendInviteFriendsRequest"};
    static constexpr EventType EMAIL_BUDDY{"BSGetDataEvent.emailBuddy"};

    using GameEvent::GameEvent;
};

/// Answers. `void onAdded(BSSet<Ref<Friend>>& event)`
class BSSetDataEvent : public GameEvent {
public:
    static constexpr EventType GET_USER_FRIENDS_LIST{"BSSetDataEvent.getUserFriendsList"};
    static constexpr EventType SEARCH_FRIEND_FEEDBACK{"BSSetDataEvent.searchFriendFeedback"};
    static constexpr EventType ADD_FRIEND_FEEDBACK{"BSSetDataEvent.addFriendFeedback"};

    static constexpr EventType GET_FRIEND_PROFILE_DATA{"BSSetDataEvent.getFriendProfileData"};
    static constexpr EventType FRIEND_PROFILE_DATA{"BSSetDataEvent.friendProfileData"};
    static constexpr EventType GET_USER_PROFILE_DATA{"BSSetDataEvent.getUserProfileData"};
    static constexpr EventType UPDATE_USER_NAME{"BSSetDataEvent.updateUserName"};

    static constexpr EventType GET_USER_GIFTS_LIST{"BSSetDataEvent.getUserGiftsList"};
    static constexpr EventType DISPLAY_GIFT_FEEDBACK{"BSSetDataEvent.displayGiftFeedback"};
    static constexpr EventType SEND_VIRTUAL_GIFTS_FEEDBACK{"BSSetDataEvent.sendVirtualGiftsFeedback"};
    /// A gift has left, also one that was bought in the store: tells the room. <Ref<SendGiftVO>>
    static constexpr EventType SEND_GIFTS_SUCCESS{"BSSetDataEvent.sendGiftsSuccess"};

    static constexpr EventType GET_USER_REQUEST{"BSSetDataEvent.getUserRequest"};
    static constexpr EventType USER_REQUEST_ACTION_FEEDBACK{"BSSetDataEvent.userRequestActionFeedback"};
    static constexpr EventType COLLECT_COINS_GIFT_FEEDBACK{"BSSetDataEvent.collectCoinsGiftFeedback"};
    static constexpr EventType INVITE_FRIEND_FEEDBACK{"BSSetDataEvent.inviteFriendFeedback"};
    static constexpr EventType INVITE_FRIENDS_SELECTED_FEEDBACK{"BSSetDataEvent.inviteFriendsSelectedFeedback"};

    static constexpr EventType FAILED{"BSSetDataEvent.failed"};

    using GameEvent::GameEvent;
};

/// One of the above with what travels along.
template<class Base, class T>
class BuddyEvent final : public Base {
public:
    explicit BuddyEvent(EventType type, T what, bool res = true) : Base(type), what(std::move(what)), res(res) {}
    const T what;
    const bool res; ///< in an answer: whether the server agreed
};
template<class T>
using BSGet = BuddyEvent<BSGetDataEvent, T>;
template<class T>
using BSSet = BuddyEvent<BSSetDataEvent, T>;

/// How the social network's invitation dialog ended.
enum class InviteOutcome { failed, cancelled, sent };

/// Opens the screens for friends.
///
///     dispatch<BuddyPopupEvent>(BuddyPopupEvent::SHOW, make<BuddyPopupParamVO>(BuddyPopupParamVO::USER_INBOX));
class BuddyPopupEvent final : public SlotGameEvent {
public:
    static constexpr EventType SHOW{"BuddyPopupEvent.show"};

    BuddyPopupEvent(EventType type, Ref<BuddyPopupParamVO> param, bool showImmediate = true)
        : SlotGameEvent(type), param(std::move(param)), showImmediate(showImmediate) {}
    const Ref<BuddyPopupParamVO> param;
    const bool showImmediate; ///< over everything else, instead of waiting for its turn
};

/// The lobby's row of friends, and the way into a friend's machine.
class FriendsLadderEvent final : public SlotGameEvent {
public:
    static constexpr EventType GET_FRIENDS_LIST{"FriendsLadderEvent.getFriendsList"};
    static constexpr EventType FRIENDS_LIST{"FriendsLadderEvent.friendsList"}; ///< `friends`
    /// A tile was tapped; said on the ladder's own channel. `player`, or nobody for the way to new friends.
    static constexpr EventType FRIEND_ACTION_PROFILE_VIEW{"FriendsLadderEvent.friendActionProfileView"}; ///< contract
    /// Into the machine where `player` is: close the popup first.
    static constexpr EventType FRIEND_ACTION_JOIN{"FriendsLadderEvent.friendActionJoin"};
    static constexpr EventType LADDER_ARROW_CLICK_LEFT{"FriendsLadderEvent.ladder_arrow_click_left"};   ///< contract
    static constexpr EventType LADDER_ARROW_CLICK_RIGHT{"FriendsLadderEvent.ladder_arrow_click_right"}; ///< contract

    explicit FriendsLadderEvent(EventType type, Ref<Friend> player = {}, std::string roomName = {})
        : SlotGameEvent(type), player(std::move(player)), roomName(std::move(roomName)) {}
    FriendsLadderEvent(EventType type, Friends friends) : SlotGameEvent(type), friends(std::move(friends)) {}
    const Ref<Friend> player;
    const std::string roomName; ///< how his machine is called
    const Friends friends;
};

} // namespace zumo
