#pragma once

#include "slots/buddy/BSContainerMediator.h"
#include "slots/friends/BSInbox.h"

namespace zumo {

/// What other players want of this one: friend requests, gifts and invitations, a tab each. What is answered leaves its
/// list; what could not be answered stays and can be tried again.
class BSInboxMediator final : public BSContainerMediator {
public:
    void onRemove() override;

private:
    void initView() override;
    void onFailed(EventType question) override;
    void setRequestItems();
    void refresh();

    void fillRow(BuddyRow& row, const BuddyBaseVO& request, const std::string& message) const;
    void fillGift(BuddyRow& row, const GiftRequestVO& request) const;
    void answerFriend(const Ref<FriendRequestVO>& request, const std::string& button);
    void answerGift(const Ref<GiftRequestVO>& request, const std::string& button);
    void answerInvitation(const Ref<InviteRequestVO>& request, const std::string& button);
    void onFriendAnswered(BSSet<Ref<RequestAcceptVO>>& event);
    void onCollected(BSSet<Ref<GiftRequestVO>>& event);
    void onGiftedBack(BSSet<Ref<SendGiftVO>>& event);

    std::vector<Ref<BuddySpriteList>> _lists; ///< one a tab
    bool _isFilled = false;
    Inject<BSInbox> inbox;
    Inject<ConfigManager> config;
};

} // namespace zumo
