/*
 * Sorts the catalogue into two shelves, one a tab, and sends the chosen gift to one player or to
 * everybody in the machine. Things go to the server as a question and cost the player's coins;
 * packs of coins go through the store, and the popup is locked until the store has answered. The
 * choice lives in the list of the open tab, and the buttons are set anew whenever the tab, the
 * choice or the room changes.
 */
#include "slots/buddy/BSSendGiftsMediator.h"

#include "slots/buddy/BSUserMediator.h"
#include "slots/buddy/GenericPlaques.h"
#include "slots/core/Formats.h"

namespace zumo {

namespace {
enum { things, coins }; // the tabs
constexpr std::size_t lettersOfName = 10;
} // namespace

void BSSendGiftsMediator::initView() {
    _others = data().roomUsers;
    // With nobody else there at the start the room is not watched: _others stays empty and the
    // button for everybody stays off.
    if (!_others.empty()) listen(SFSExtResponseEvent::SFS_EXT_RESPONSE, &BSSendGiftsMediator::onRoom);
    listen(BSSetDataEvent::SEND_VIRTUAL_GIFTS_FEEDBACK, &BSSendGiftsMediator::onSent);
    listen(InAppPurchaseEvent::PURCHASE_TRANSACTION_SUCCESS, &BSSendGiftsMediator::onBought);
    listen(InAppPurchaseEvent::PURCHASE_TRANSACTION_FAIL, &BSSendGiftsMediator::onBought);
    write("sendBtn", "SEND TO " + firstLetters(data().player->vo().name, lettersOfName));
    bind("sendBtn", [this] { send(false); });
    bind("sendToAllBtn", [this] { send(true); });

    for (auto& gift : catalogue->gifts()) {
        if (gift->isPurchasable && gift->storeItemId.empty()) continue; // only others give it
        _shelves[gift->type == GiftItemVO::COINS_PACK_TYPE ? coins : things].gifts.push_back(gift);
    }
    // The fill function keeps a reference to its shelf; that holds after the loop because _shelves
    // is a member.
    for (int i : {things, coins}) {
        auto& shelf = _shelves[i];
        shelf.list = makeList(section(i), {.fill = [&](auto& row, auto index) { fillGift(row, *shelf.gifts[index]); },
                                           .pressed = [this](auto, auto&) { enableButtons(); },
                                           .choice = BuddySpriteList::Choice::one});
        shelf.list->initSwipeList(shelf.gifts.size());
    }
    if (player->host.sellsCoins) // and nobody else: packs for friends come from the game's own store
        for (auto* part : {"tab2", "tab2Label"}) art().find(part)->setVisible(false);
    // Comes last, since enabling the buttons reads the list of the open tab, and that list must
    // exist by then.
    setTab(things);
}

void BSSendGiftsMediator::initSections(int) { enableButtons(); }

void BSSendGiftsMediator::fillGift(BuddyRow& row, const GiftItemVO& gift) const {
    row.write("giftName", gift.name);
    row.show("giftHolder", gift.imageURL);
    if (gift.type == GiftItemVO::COINS_PACK_TYPE) {
        // A cent below the stored price: 5 dollars are shown as $4.99.
        row.write("cost", fmt::format("${:.2f}", gift.dollars - 0.01));
        row.write("coins", formatUint(gift.coinsCount) + " coins");
    } else {
        row.write("cost", gift.coinsCost > 0 ? fmt::format("{} coins", formatUint(gift.coinsCost)) : "free");
        // The timer is in minutes and lastingText takes seconds: 90 becomes 5400 and reads
        // "01:30", 1440 reads "1 day", and 0 reads "unlimited".
        row.write("time", lastingText(60 * gift.timer));
    }
}

// Looks at the open tab alone; a choice left in the other one does not count. Null when nothing is
// chosen.
Ref<GiftItemVO> BSSendGiftsMediator::chosenGift() const {
    auto& shelf = _shelves[tab()];
    return shelf.list->chosen().empty() ? nullptr : shelf.gifts[*shelf.list->chosen().begin()];
}

// Also made just to learn the price for everybody. Callers check first that a gift is chosen,
// because the parcel takes it as it is, even null.
Ref<SendGiftVO> BSSendGiftsMediator::parcel(bool toAll) const {
    auto parcel = make<SendGiftVO>();
    parcel->gift = chosenGift();
    parcel->friendIDs = toAll ? _others : std::vector{data().player->id()};
    parcel->name = data().player->vo().name;
    parcel->isForEverybody = toAll;
    return parcel;
}

void BSSendGiftsMediator::enableButtons() const {
    // Coin packs go to one player at a time, so the button for everybody needs the tab of things
    // and at least one other player.
    const bool isChosen = chosenGift() != nullptr, isForAll = isChosen && tab() == things && !_others.empty();
    enableBtn("sendBtn", isChosen);
    enableBtn("sendToAllBtn", isForAll);
    write("sendToAllBtn",
          isForAll ? fmt::format("TO EVERYBODY: {} COINS", formatUint(parcel(true)->cost())) : "SEND TO EVERYBODY");
}

/// Who comes or goes changes the price.
void BSSendGiftsMediator::onRoom(SFSExtResponseEvent& message) {
    if (message.command != "SocialBar") return;
    // Takes the old count and empties the list in one step, ready to be filled again.
    const auto before = std::exchange(_others, {}).size();
    // The player is in the room's list too and must not be sent his own gift.
    for (auto& one : message.data()["PlayerList"].items())
        if (auto id = text(one["ID"]); id != player->id()) _others.push_back(id);
    // From 3 others to 4 the price has gone up under the player's finger; from 4 to 3 it has not,
    // and no new offer is announced.
    if (_others.size() > before) popups->onNewOffer();
    enableButtons();
}

void BSSendGiftsMediator::send(bool toAll) {
    // The blind press is asked about for the button for everybody alone, whose price can change
    // while it is in sight.
    if (!chosenGift() || (toAll && popups->wasPressBlind())) return;
    auto gift = parcel(toAll);
    // Packs are paid for in the store, so they leave before the check of the player's coins.
    if (tab() == coins) return buy(gift);
    if (gift->cost() > player->coins()) return push(GenericPlaques::buyCoins());
    ask<BSGet<Ref<SendGiftVO>>>(BSGetDataEvent::SEND_VIRTUAL_GIFTS, BSSetDataEvent::SEND_VIRTUAL_GIFTS_FEEDBACK, gift);
}

void BSSendGiftsMediator::onSent(BSSet<Ref<SendGiftVO>>& event) {
    // The choice goes whatever the server said; event.res decides just which plaque follows.
    _shelves[things].list->clearChoice();
    enableButtons();
    track(event.what->isForEverybody ? "GIFTS_SEND_ROOM" : "GIFTS_SEND",
          Value::record({{"giftID", event.what->gift->id}}));
    push(GenericPlaques::sendGiftSuccess(event.res, *event.what));
}

void BSSendGiftsMediator::buy(const Ref<SendGiftVO>& pack) {
    // Set before the purchase is dispatched, so that onBought finds both the pack and the purchase
    // even if the answer comes at once.
    _bought = pack;
    popup().enableContainer(false);
    _purchase = make<PurchaseVO>();
    _purchase->productId = pack->gift->storeItemId;
    _purchase->dollars = pack->gift->dollars;
    _purchase->discount = std::to_string(pack->gift->discount);
    _purchase->from_where = "PROFILE_GIFT_PAGE";
    _purchase->payload = Value::record({{"friend_id", data().player->id()}});
    dispatch<PurchaseEvent>(InAppPurchaseEvent::MAKE_PURCHASE, _purchase);
}

void BSSendGiftsMediator::onBought(PurchaseEvent& event) {
    // The store's events are heard here for other purchases as well; this one is known by its
    // object.
    if (event.purchase != _purchase) return;
    const bool success = event.type() == InAppPurchaseEvent::PURCHASE_TRANSACTION_SUCCESS;
    _purchase = nullptr; // one that failed may still be taken at another time
    // Taken out into a local, which keeps the pack for the lines below while the member is free
    // again.
    auto pack = std::exchange(_bought, nullptr);
    popup().enableContainer(true);
    // A mistaken purchase merely unlocks the popup: the choice stands and no plaque comes.
    if (event.purchase->isMistaken) return;
    _shelves[coins].list->clearChoice();
    enableButtons();
    if (success) {
        dispatch<BSSet<Ref<SendGiftVO>>>(BSSetDataEvent::SEND_GIFTS_SUCCESS, pack);
        track("GIFTS_SEND", Value::record({{"giftID", pack->gift->id}}));
    }
    push(success ? GenericPlaques::buyGiftsSuccess() : GenericPlaques::buyGiftsFailed());
}

} // namespace zumo
