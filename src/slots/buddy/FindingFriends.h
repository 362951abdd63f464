#pragma once

#include "slots/buddy/BSContainerMediator.h"
#include "slots/player/User.h"
#include "slots/room/SlotRoom.h"

namespace zumo {

/// The ways to new friends: an invitation through the social network or by e-mail, and the search by code.
class BSAddBuddiesMediator final : public BSContainerMediator {
    void initView() override;
    void inviteFacebookFriends();
    void onInvited(BSSet<InviteOutcome>& event);
    void track(std::string_view way);
};

/// Finds a player by the code on his profile, and shows that.
class BSAddFriendMediator final : public BSContainerMediator {
    void initView() override;
    void onTyped();
    void search();
    void onFound(BSSet<Ref<Friend>>& event);
    void onFailed(EventType) override { onTyped(); }
    Inject<User> user;
};

/// Calls friends into the player's machine: those who are online and elsewhere, and those who are not online.
class BSInviteFriendsMediator final : public BSContainerMediator {
    void initView() override;
    void initSections(int index) override;
    void onFriends(BSSet<Friends>& event);
    void enableButton() const;
    void invite();
    void onInvited(BSSet<std::vector<std::string>>& event);

    struct Section {
        Friends friends;
        Ref<BuddySpriteList> list;
    };
    Section _sections[2]; ///< one a tab
    Inject<SlotRoom> room;
};

} // namespace zumo
