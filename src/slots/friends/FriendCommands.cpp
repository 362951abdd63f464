/*
 * The commands for friends and the inbox. Each that asks the server takes its subject from the
 * event, sends one or more calls, and lets the handler of the answer change the shared player or
 * the inbox before it dispatches the news to the screens. Two of them change what is shown before
 * the server has answered and take it back on failure.
 */
#include "slots/friends/FriendCommands.h"

namespace zumo {

namespace {
Value idOf(const Friend& player) { return player.id(); }
} // namespace

void SetFriendDataCommand::execute() {
    auto& request = event<SetPlayerDataEvent>();
    auto player = cast<Friend>(request.player);
    // Players that are not a Friend are left alone, as only a Friend has the setters used below.
    if (!player) return;
    player->setListData(request.data());
    // Without a gift in the row the one already on the profile stays.
    if (auto& gift = request.data()["profile_gift_id"]; present(gift))
        player->setGift(text(gift), gifts->getGiftIconURLByID(text(gift)));
}

/// Some who play just now are among them: he may ask them to become friends.
void GetFriendsListCommand::onFriends(const Value& rows) {
    auto players = friendsOf(rows, bus());
    for (auto& player : players) player->showAddBtn = !player->friendVO().isAppFriend;
    dispatch<FriendsLadderEvent>(FriendsLadderEvent::FRIENDS_LIST, std::move(players));
}

void UserAddFriendCommand::execute() {
    ask("Friends.addFriend", {{"friend_id", idOf(*asked<Ref<Friend>>())}}, &UserAddFriendCommand::onAnswer);
}

void UserAddFriendCommand::onAnswer(const Value& agreed) {
    auto& player = asked<Ref<Friend>>();
    // Three outcomes: "requested" is reported as a success but changes neither the friendship nor
    // the total; any other truthy answer makes him a friend and adds 1; a falsy one is reported as
    // a failure.
    const bool mustAgree = text(agreed) == "requested"; // and becomes a friend when he does
    if (truthy(agreed) && !mustAgree) {
        player->becomeFriend();
        dispatch<UserModelUpdateEvent>(UserModelUpdateEvent::UPDATE_TOTAL_FRIENDS, 1);
    }
    dispatch<BSSet<Ref<Friend>>>(BSSetDataEvent::ADD_FRIEND_FEEDBACK, player, truthy(agreed));
}

void SearchFriendByCodeCommand::execute() {
    ask("User.searchUserByCode", {{"user_code", asked<std::string>()}}, &SearchFriendByCodeCommand::onAnswer);
}

void SearchFriendByCodeCommand::onAnswer(const Value& row) {
    Ref<Friend> found;
    // An empty row means that nobody has this code. The feedback then carries a null player and
    // false.
    if (!row.empty()) {
        found = friendOf(row, bus());
        found->setProfileData(row);
        found->showAddBtn = true;
    }
    dispatch<BSSet<Ref<Friend>>>(BSSetDataEvent::SEARCH_FRIEND_FEEDBACK, found, found != nullptr);
}

void GetFriendProfileCommand::execute() {
    auto& player = *asked<Ref<Friend>>();
    // The flag picks the call here and the matching reader in onProfile, so it has to keep its
    // value until the answer is in.
    ask(player.isPlayingWithUser ? "Friends.getFriendSocialProfile" : "Friends.getDetailedFriendData",
        {{"friend_id", idOf(player)}}, &GetFriendProfileCommand::onProfile);
}

void GetFriendProfileCommand::onProfile(const Value& profile) {
    auto& player = asked<Ref<Friend>>();
    if (player->isPlayingWithUser)
        player->setSocialProfileData(profile);
    else
        player->setProfileData(profile);
    if (auto& gift = profile["profile_gift_id"]; present(gift))
        player->setGift(text(gift), gifts->getGiftIconURLByID(text(gift)));
    dispatch<BSSet<Ref<Friend>>>(BSSetDataEvent::FRIEND_PROFILE_DATA, player);
}

void UserReportFriendCommand::execute() {
    auto& player = *asked<Ref<Friend>>();
    ask(player.isReported ? "Reports.revokeReport" : "Reports.reportUser", {{"reported_user_id", idOf(player)}},
        &UserReportFriendCommand::onDone);
    // Flipped only after the call was chosen by the old value, and without waiting for the answer.
    // That is why onDone has nothing to do and onFailed flips it back.
    player.isReported = !player.isReported;
}

void UserReportFriendCommand::onFailed(const Value& answer) {
    auto& player = *asked<Ref<Friend>>();
    player.isReported = !player.isReported;
    BuddyCommand::onFailed(answer);
}

void UpdateUserProfileCommand::execute() {
    // Must be read before the update is dispatched, which is to replace the name. If Ann becomes
    // Bob and the server refuses, Ann returns only while the name is still Bob.
    before = player->vo().name;
    dispatch<UserModelUpdateEvent>(UserModelUpdateEvent::UPDATE_PROFILE_NAME, asked<std::string>());
    ask("User.updateData", {{"name", asked<std::string>()}}, &UpdateUserProfileCommand::onSaved);
}

void UpdateUserProfileCommand::onSaved(const Value&) { dispatch<UserModelEvent>(UserModelEvent::PROFILE_UPDATED); }

void UpdateUserProfileCommand::onFailed(const Value& answer) {
    // He may have thought of a third name meanwhile.
    if (player->vo().name == asked<std::string>())
        dispatch<UserModelUpdateEvent>(UserModelUpdateEvent::UPDATE_PROFILE_NAME, before);
    BuddyCommand::onFailed(answer);
}

void GetUserRequestListCommand::execute() {
    using Self = GetUserRequestListCommand;
    // Each call is paired with its own instance of onList, which differs only in the inbox setter
    // that it runs. The answers may come in any order.
    const std::pair<const char*, void (Self::*)(const Value&)> lists[] = {
        {"Notifications.getNotificationCount", &Self::onList<&BSInbox::setNotificationCount>},
        {"Friends.getPendingRequests", &Self::onList<&BSInbox::setFriendRequsetList>},
        {"Gifts.giftNotifications", &Self::onList<&BSInbox::setGiftRequsetList>},
        {"Invites.getPendingInvites", &Self::onList<&BSInbox::setIvitesRequsetList>},
    };
    // Set before the first call goes out, so that no answer can count down from an unset number.
    // With four lists it runs 4, 3, 2, 1, 0, and the last one reports.
    missing = std::size(lists);
    for (auto& [api, set] : lists) ask(api, {}, set);
}

template<void (BSInbox::*set)(const Value&)>
void GetUserRequestListCommand::onList(const Value& rows) {
    (inbox.get()->*set)(rows);
    if (--missing == 0) dispatch<BSSetDataEvent>(BSSetDataEvent::GET_USER_REQUEST);
}

void GetUserRequestListCommand::onFailed(const Value& answer) {
    // One word is enough, and what the other calls bring is kept all the same.
    if (missing > 0) BuddyCommand::onFailed(answer);
    // From -1 the lists still to come only count further down, to -2 and below, so the zero that
    // reports success is never reached and later failures stay quiet.
    missing = -1;
}

void UserFriendRequestActionCommand::execute() {
    auto& answer = *asked<Ref<RequestAcceptVO>>();
    ask(answer.accept ? "Friends.acceptFriendship" : "Friends.rejectFriendship",
        {{"friend_id", idOf(*answer.request->sender)}}, &UserFriendRequestActionCommand::onAnswer);
}

void UserFriendRequestActionCommand::onAnswer(const Value& agreed) {
    auto& answer = asked<Ref<RequestAcceptVO>>();
    // A refusal that the server confirms leaves the inbox just like an acceptance, but only an
    // acceptance adds to the total. If the server does not agree, the request stays.
    if (truthy(agreed)) inbox->remove(*answer->request);
    if (truthy(agreed) && answer->accept) dispatch<UserModelUpdateEvent>(UserModelUpdateEvent::UPDATE_TOTAL_FRIENDS, 1);
    dispatch<BSSet<Ref<RequestAcceptVO>>>(BSSetDataEvent::USER_REQUEST_ACTION_FEEDBACK, answer, truthy(agreed));
}

} // namespace zumo
