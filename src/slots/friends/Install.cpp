/*
 * Wires the friends' part of the game into the context: it maps the shared objects, then ties each
 * command to the event that starts it. Views and commands know each other only through these
 * events. It has to run before the player's data arrive, because the gift catalogue waits for the
 * event that tells of them.
 */
#include "slots/friends/Install.h"

#include "runtime/mvc/Context.h"
#include "slots/friends/BuddyPictures.h"
#include "slots/friends/FanPage.h"
#include "slots/friends/FriendCommands.h"
#include "slots/friends/GiftCommands.h"
#include "slots/friends/InviteCommands.h"
#include "slots/friends/SocialCommands.h"

namespace zumo {

void installFriends(Context& context) {
    auto& injector = context.injector();
    injector.mapSingleton<GiftItems>();
    injector.mapSingleton<BSInbox>();
    injector.mapSingleton<BuddyLoadAsset>();
    // The result is dropped on purpose. Mapping alone does not set the catalogue listening; its
    // postConstruct does, and it must be in place before USER_MODEL_INITIALIZED is dispatched.
    injector.get<GiftItems>(); // waits for the player's prices

    auto& commands = context.commands();
    commands.map<SetFriendDataCommand, SetPlayerDataEvent>(SetPlayerDataEvent::FRIEND);
    commands.map<GetUserFriendsListCommand>(BSGetDataEvent::GET_FRIENDS_LIST);
    commands.map<GetFriendsListCommand>(FriendsLadderEvent::GET_FRIENDS_LIST);
    commands.map<SearchFriendByCodeCommand>(BSGetDataEvent::SEARCH_FRIEND);
    commands.map<UserAddFriendCommand>(BSGetDataEvent::ADD_FRIEND);
    commands.map<UserReportFriendCommand>(BSGetDataEvent::REPORT_FRIEND);
    commands.map<GetFriendProfileCommand>(BSSetDataEvent::GET_FRIEND_PROFILE_DATA);
    commands.map<GetUserProfileCommand>(BSSetDataEvent::GET_USER_PROFILE_DATA);
    commands.map<UpdateUserProfileCommand>(BSSetDataEvent::UPDATE_USER_NAME);

    // Question and answer share a name but not an event class. The command starts on the
    // BSGetDataEvent and answers with the BSSetDataEvent of the same name, so mapping it to the
    // latter would start it by its own answer.
    commands.map<GetUserGiftsListCommand>(BSGetDataEvent::GET_USER_GIFTS_LIST);
    commands.map<UserDisplayGiftCommand>(BSGetDataEvent::DISPLAY_GIFT);
    commands.map<SendVirtualGiftCommand>(BSGetDataEvent::SEND_VIRTUAL_GIFTS);
    // Started by SendVirtualGiftCommand after a success, with the same SendGiftVO as payload.
    commands.map<SlotsSocialCommand>(BSSetDataEvent::SEND_GIFTS_SUCCESS);

    commands.map<UpdateInboxNotificationCommand>(BSGetDataEvent::GET_NOTIFICATION_COUNT);
    commands.map<GetUserRequestListCommand>(BSGetDataEvent::GET_USER_REQUEST);
    commands.map<UserFriendRequestActionCommand>(BSGetDataEvent::USER_FRIEND_REQUEST_ACTION);
    commands.map<CollectCoinsPackCommand>(BSGetDataEvent::COLLECT_COINS_GIFT);

    commands.map<UserJoinInvitedRoomCommand>(BSGetDataEvent::JOIN_INVITED_ROOM);
    commands.map<UserJoinFriendRoomCommand>(FriendsLadderEvent::FRIEND_ACTION_JOIN);
    commands.map<InviteFriendsToRoomCommand>(BSGetDataEvent::INVITE_FRIENDS_SELECTED);
    commands.map<EmailBuddyCommand>(BSGetDataEvent::EMAIL_BUDDY);
    commands.map<InviteFacebookFriendsCommand>(BSGetDataEvent::SEND_INVITE_FRIENDS_REQUEST);

    commands.map<FacebookLikeCommand>(FacebookEvent::LIKE);
    context.mediators().map<PopupFanPage, PopupFanPageMediator>();
    commands.map<FetchFacebookFriends>(FacebookEvent::GET_FRIENDS);
    // One command serves all six stories and tells them apart by the event's type. A type added
    // here needs a row in the stories table of SocialCommands.cpp as well; only the reward popup
    // does without, since it brings its own picture and words.
    for (auto story : {FacebookEvent::POST_FEED_BONUS_REQUEST, FacebookEvent::POST_FEED_LEVEL_UP_REQUEST,
                       FacebookEvent::POST_FEED_UNLOCK_LEVEL_REQUEST, FacebookEvent::POST_FEED_FREE_GAME_REQUEST,
                       FacebookEvent::POST_FEED_REWARD_POPUP_REQUEST, FacebookEvent::POST_FEED_TOURNAMENT_REQUEST})
        commands.map<FacebookPostFeedCommand, FacebookEvent>(story);
}

} // namespace zumo
