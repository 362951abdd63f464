#pragma once

#include "slots/friends/BuddyEvents.h"
#include "slots/friends/GiftItems.h"

namespace zumo {

/// What other players want of this one. Keeps the lists, the number of new requests in each and the number on the top
/// bar's badge together: whoever has dealt with a request says so here and nowhere else.
class BSInbox final : public SlotsActor {
public:
    // Newest first
    const std::vector<Ref<FriendRequestVO>>& friendRequests() const { return _friends.requests; }
    const std::vector<Ref<GiftRequestVO>>& giftRequests() const { return _gifts.requests; }
    const std::vector<Ref<InviteRequestVO>>& inviteRequests() const { return _invites.requests; }
    // How many of them the player has not seen yet
    std::int64_t newFriendRequests() const { return _friends.unseen; }
    std::int64_t newGiftRequests() const { return _gifts.unseen; }
    std::int64_t newInviteRequests() const { return _invites.unseen; }

    /// The request is answered and leaves its list.
    void remove(const BuddyBaseVO& request);

    /// The player opens his inbox. He may leave it before its lists are there.
    void open() { _isOpen = true; }
    /// What he has seen is no news any more, but for friend requests, which still want something of him.
    void close(bool isSeen);

    // The server's answers
    void setNotificationCount(const Value& counts);
    void setFriendRequsetList(const Value& rows);
    void setGiftRequsetList(const Value& rows);
    void setIvitesRequsetList(const Value& rows);

private:
    template<class Request>
    struct Part {
        std::vector<Ref<Request>> requests;
        std::int64_t unseen = 0;

        void remove(const BuddyBaseVO& request);
    };
    void tellCount();
    /// Whether the top bar may ask for the badge's number.
    void letCount(bool allowed) { dispatch<BSGet<bool>>(BSGetDataEvent::STOP_NOTIFICATION_TIMER, !allowed); }

    Part<FriendRequestVO> _friends;
    Part<GiftRequestVO> _gifts;
    Part<InviteRequestVO> _invites;
    std::int64_t _told = -1;
    bool _isOpen = false;
    Inject<GiftItems> _catalogue;
    Inject<ConfigManager> _settings;
};

} // namespace zumo
