#pragma once

#include "slots/buddy/BSContainerMediator.h"
#include "slots/friends/GiftItems.h"
#include "slots/popups/PopupManager.h"
#include "slots/server/SocketEvents.h"
#include "slots/store/PurchaseVO.h"

namespace zumo {

/// Gifts for another player: things that cost coins, and packs of coins that are bought in the store. The things can
/// also be sent to everybody in the same machine.
class BSSendGiftsMediator final : public BSContainerMediator {
    void initView() override;
    void initSections(int index) override;

    void fillGift(BuddyRow& row, const GiftItemVO& gift) const;
    Ref<GiftItemVO> chosenGift() const;
    /// The chosen one, on its way.
    Ref<SendGiftVO> parcel(bool toAll) const;
    void enableButtons() const;
    void onRoom(SFSExtResponseEvent& message);

    void send(bool toAll);
    void onSent(BSSet<Ref<SendGiftVO>>& event);
    void buy(const Ref<SendGiftVO>& pack);
    void onBought(PurchaseEvent& event);

    struct Shelf {
        Gifts gifts;
        Ref<BuddySpriteList> list;
    };
    Shelf _shelves[2];                ///< one a tab
    std::vector<std::string> _others; ///< who else is in the player's machine
    Ref<SendGiftVO> _bought;          ///< while the store is busy with it
    Ref<PurchaseVO> _purchase;
    Inject<GiftItems> catalogue;
    Inject<PopupManager> popups;
};

} // namespace zumo
