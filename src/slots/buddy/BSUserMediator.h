#pragma once

#include "slots/buddy/BSContainerMediator.h"
#include "slots/buddy/PlayerProfileView.h"
#include "slots/core/StartupParams.h"
#include "slots/player/User.h"
#include "slots/room/SlotRoom.h"

namespace zumo {

class KeyEvent;

/// How long a gift can be shown: "3 days", "04:30"; 0 is for ever.
std::string lastingText(std::int64_t seconds);

/// The player's own profile: his figures and his name, which he can change; his friends; and the gifts that he was
/// given, of which he shows one.
class BSUserMediator final : public BSContainerMediator {
    void initView() override;
    void initSections(int index) override;
    void onLeave() override;
    void onBack(Event& event) override;

    void initName();
    void onKey(KeyEvent& event);
    void showProfile();
    std::string gameStatus() const;

    void onFriends(BSSet<Friends>& event);
    void onFriendAdded(BSSet<Ref<Friend>>& event);
    void fillFriend(BuddyRow& row, std::size_t index) const;
    void openFriend(std::size_t index);

    void onGifts(BSSet<Gifts>& event);
    void fillGift(BuddyRow& row, std::size_t index) const;
    void displayGift(std::size_t index);
    void onDisplayed(BSSet<Ref<GiftItemVO>>& event);
    void onFailed(EventType question) override;
    void onGiftChanged();
    void removeGift(const GiftItemVO* gift);

    Ref<PlayerProfileView> _profile;
    std::string _name;                  ///< as it was saved last
    std::optional<std::string> _before; ///< what stood there when he began to type
    Ref<BuddySpriteList> _friendsList, _giftsList;
    std::optional<Friends> _friends;
    std::optional<Gifts> _gifts;
    // Of the gifts in the list
    Ref<GiftItemVO> _displayed;
    Ref<GiftItemVO> _displayedBefore; ///< until the server agrees to the new one
    Inject<User> user;
    Inject<SlotRoom> room;
    Inject<ConfigManager> config;
    Inject<StartupParams> parameters;
};

} // namespace zumo
