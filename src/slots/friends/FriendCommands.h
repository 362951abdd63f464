#pragma once

#include "slots/friends/BSInbox.h"
#include "slots/friends/BuddyCommand.h"

namespace zumo {

/// Fills another player's record from his entry in a list.
class SetFriendDataCommand final : public SlotsCommand {
    void execute() override;
    Inject<GiftItems> gifts;
};

class GetUserFriendsListCommand final : public BuddyCommand {
    void execute() override { ask("Friends.getAllFriends", {}, &GetUserFriendsListCommand::onFriends); }
    void onFriends(const Value& rows) {
        dispatch<BSSet<Friends>>(BSSetDataEvent::GET_USER_FRIENDS_LIST, friendsOf(rows, bus()));
    }
};

/// For the ladder in the lobby, which asks again soon: a failure is no news.
class GetFriendsListCommand final : public BuddyCommand {
    void execute() override { ask("Friends.getUserLadderList", make<AMFDataVO>(), &GetFriendsListCommand::onFriends); }
    void onFriends(const Value& rows);
    void onFailed(const Value&) override {}
};

class UserAddFriendCommand final : public BuddyCommand {
    void execute() override;
    void onAnswer(const Value& agreed);
};

/// Finds a player by his code.
class SearchFriendByCodeCommand final : public BuddyCommand {
    void execute() override;
    void onAnswer(const Value& row);
};

class GetFriendProfileCommand final : public BuddyCommand {
    void execute() override;
    void onProfile(const Value& profile);
    Inject<GiftItems> gifts;
};

class UserReportFriendCommand final : public BuddyCommand {
    void execute() override;
    void onDone(const Value&) {}
    void onFailed(const Value& answer) override;
};

/// The player's own figures, as they are now.
class GetUserProfileCommand final : public BuddyCommand {
    void execute() override { ask("User.getProfileData", {}, &GetUserProfileCommand::onProfile); }
    void onProfile(const ServerAnswer& profile) {
        dispatch<UserModelUpdateEvent>(UserModelUpdateEvent::UPDATE_PROFILE_POPUP_DATA, profile, profile.call);
    }
};

/// The player calls himself something else: shown at once, taken back when the server does not want it.
class UpdateUserProfileCommand final : public BuddyCommand {
    void execute() override;
    void onSaved(const Value& saved);
    void onFailed(const Value& answer) override;
    std::string before;
    Inject<SlotsPlayer> player;
};

// The inbox

/// Only the number on its badge.
class UpdateInboxNotificationCommand final : public BuddyCommand {
    void execute() override { ask("Notifications.getNotificationCount", {}, &UpdateInboxNotificationCommand::onCount); }
    void onCount(const Value& counts) { inbox->setNotificationCount(counts); }
    void onFailed(const Value&) override {}
    Inject<BSInbox> inbox;
};

/// All of it. Whoever asked hears of it when the last list is in.
class GetUserRequestListCommand final : public BuddyCommand {
    void execute() override;
    template<void (BSInbox::*set)(const Value&)>
    void onList(const Value& rows);
    void onFailed(const Value& answer) override;
    int missing = 0;
    Inject<BSInbox> inbox;
};

/// Accepts a friend or does not.
class UserFriendRequestActionCommand final : public BuddyCommand {
    void execute() override;
    void onAnswer(const Value& agreed);
    Inject<BSInbox> inbox;
};

} // namespace zumo
