/*
 * Shows friend requests, gifts and invitations in three tabs, one list each, and sends the
 * player's answers to the server. initView builds the lists over the inbox's own collections and
 * then asks for the requests; setRequestItems takes the answer and chooses the tab. A press in a
 * row goes to one of the answer methods. Friend and gift answers come back as feedback events,
 * whose handlers call refresh to bring lists, texts and badges in line with the inbox.
 */
#include "slots/buddy/BSInboxMediator.h"

#include "slots/buddy/BSUserMediator.h"
#include "slots/buddy/GenericPlaques.h"
#include "slots/core/Formats.h"

namespace zumo {

namespace {
// The values serve as tab index, as index into _lists and as row of the table in refresh, so these
// must keep one order: gifts is 1 and belongs to tab2, sect2 and msg2.
enum Tab { friends, gifts, invitations };
}

void BSInboxMediator::initView() {
    listen(BSSetDataEvent::GET_USER_REQUEST, &BSInboxMediator::setRequestItems);
    listen(BSSetDataEvent::USER_REQUEST_ACTION_FEEDBACK, &BSInboxMediator::onFriendAnswered);
    listen(BSSetDataEvent::COLLECT_COINS_GIFT_FEEDBACK, &BSInboxMediator::onCollected);
    listen(BSSetDataEvent::SEND_VIRTUAL_GIFTS_FEEDBACK, &BSInboxMediator::onGiftedBack);

    // Builds a tab's list and appends it to _lists, so the calls below must follow the order of
    // Tab. The callbacks outlive initView: fill and pressed are copied into them, while requests
    // stays a reference, so that a row number is looked up in the inbox's present collection.
    auto list = [this](Tab tab, auto& requests, auto fill, auto pressed) {
        _lists.push_back(makeList(section(tab), {.fill = [=, &requests](auto& row, auto i) { fill(row, *requests[i]); },
                                                 .pressed =
                                                     [=, this, &requests](auto i, auto& button) {
                                                         auto request =
                                                             requests[i]; // the answer may take it off the list
                                                         // The three lists treat this button alike; any other
                                                         // one goes to the tab's own method.
                                                         if (button == "viewBtn")
                                                             push(BuddyPopupParamVO::OTHERS_PROFILE, request->sender);
                                                         else
                                                             (this->*pressed)(request, button);
                                                     }}));
    };
    list(
        friends, inbox->friendRequests(),
        [this](auto& row, auto& request) { fillRow(row, request, "wants to be your friend."); },
        &BSInboxMediator::answerFriend);
    list(
        gifts, inbox->giftRequests(), [this](auto& row, auto& request) { fillGift(row, request); },
        &BSInboxMediator::answerGift);
    list(
        invitations, inbox->inviteRequests(),
        [this](auto& row, auto& request) { fillRow(row, request, "has invited you to play\n" + request.roomName); },
        &BSInboxMediator::answerInvitation);

    // No counts have come yet, so the badges stay hidden until refresh sets them.
    for (int i = 1; i <= 3; ++i) art().find(fmt::format("msg{}", i))->setVisible(false);
    setTab(friends);
    inbox->open();
    ask<BSGetDataEvent>(BSGetDataEvent::GET_USER_REQUEST, BSSetDataEvent::GET_USER_REQUEST);
}

void BSInboxMediator::onRemove() {
    BSContainerMediator::onRemove();
    // _isFilled turns true in setRequestItems, so the inbox learns whether the requests arrived
    // while the screen was there.
    inbox->close(_isFilled);
}

void BSInboxMediator::onFailed(EventType question) {
    if (question == BSGetDataEvent::GET_USER_REQUEST) popup().closeContainer(); // there is nothing to see
}

/// Opens the first tab with something new in it, or at least with gifts.
void BSInboxMediator::setRequestItems() {
    _isFilled = true;
    refresh();
    // initView has already opened the friends tab, so new friend requests need no switch.
    if (inbox->newFriendRequests() > 0) return;
    // Gifts seen before still win over new invitations: with no new friend requests, two old gifts
    // and three new invitations, the gifts tab opens.
    if (inbox->newGiftRequests() > 0 || !inbox->giftRequests().empty()) return setTab(gifts);
    if (inbox->newInviteRequests() > 0) setTab(invitations);
}

// Reads the counts afresh at each call, as an answer may have taken a request away. The list is
// told only the new count; its fill callback fetches the requests by index.
void BSInboxMediator::refresh() {
    const struct {
        std::size_t count;
        std::int64_t unseen;
        const char *emptyText, *message;
    } tabs[] = {
        {inbox->friendRequests().size(), inbox->newFriendRequests(), "no_requests_txt", "no_game_invites"},
        {inbox->giftRequests().size(), inbox->newGiftRequests(), "gift_txt", "no_gifts_message"},
        {inbox->inviteRequests().size(), inbox->newInviteRequests(), "no_invites_txt", "no_game_invites"},
    };
    for (std::size_t i = 0; i < _lists.size(); ++i) {
        auto& tab = tabs[i];
        _lists[i]->onDataEdited(tab.count);
        write(tab.emptyText, tab.count == 0 ? config->getMessageByID(tab.message) : "");
        auto* badge = art().find<vec::Sprite>(fmt::format("msg{}", i + 1));
        // The badge counts what is unseen, not what is there: five gifts, two of them unseen, give
        // 2.
        badge->setVisible(tab.unseen > 0);
        writeOn(*badge, "label", std::to_string(tab.unseen));
    }
}

void BSInboxMediator::fillRow(BuddyRow& row, const BuddyBaseVO& request, const std::string& message) const {
    auto& sender = request.sender->friendVO();
    row.write("body", sender.name + "\n" + message);
    row.write("level", "Level " + text(sender.level));
    row.show("holder", sender.imageUrl);
    row.show("giftIconHolder", sender.giftIconURL);
}

void BSInboxMediator::fillGift(BuddyRow& row, const GiftRequestVO& request) const {
    auto& gift = *request.gift;
    const bool isCoins = gift.type == GiftItemVO::COINS_PACK_TYPE;
    fillRow(row, request, gift.isGiftedBack ? "sent you a Gift back!" : "sent you a Gift!");
    row.write("itemName", gift.name);
    row.write("itemValue", isCoins ? formatUint(gift.coinsCount) : lastingText(60 * gift.timer));
    // Coins are collected, other gifts can be returned, but a gift that is itself a return cannot
    // be answered again: its button gets a label below and is then hidden. An answerable gift with
    // a coinsCost of 500 shows that price along with GIFT BACK; at 0 the price stays blank.
    const bool canAnswer = !isCoins && !gift.isGiftedBack;
    row.write("giftBtn", isCoins ? "COLLECT" : "GIFT BACK");
    row.write("backCost", canAnswer && gift.coinsCost > 0 ? fmt::format("{} coins", formatUint(gift.coinsCost)) : "");
    row.art.find("giftBtn")->setVisible(isCoins || canAnswer);
    row.show("giftHolder", gift.imageURL);
}

void BSInboxMediator::answerFriend(const Ref<FriendRequestVO>& request, const std::string& button) {
    // Whatever is not acceptBtn counts as a refusal; viewBtn does not get this far, as the list
    // handles it.
    const bool accept = button == "acceptBtn";
    track(accept ? "INBOX_FRIEND_REQUEST_ACCEPT" : "INBOX_FRIEND_REQUEST_DENY");
    ask<BSGet<Ref<RequestAcceptVO>>>(BSGetDataEvent::USER_FRIEND_REQUEST_ACTION,
                                     BSSetDataEvent::USER_REQUEST_ACTION_FEEDBACK,
                                     make<RequestAcceptVO>(request, accept));
}

void BSInboxMediator::onFriendAnswered(BSSet<Ref<RequestAcceptVO>>& event) {
    refresh();
    push(GenericPlaques::friendRequsetFeedback(event.res, event.what->accept));
}

// A coin gift is collected through its request; any other is answered by sending the same gift to
// its sender.
void BSInboxMediator::answerGift(const Ref<GiftRequestVO>& request, const std::string&) {
    if (request->gift->type == GiftItemVO::COINS_PACK_TYPE)
        return ask<BSGet<Ref<GiftRequestVO>>>(BSGetDataEvent::COLLECT_COINS_GIFT,
                                              BSSetDataEvent::COLLECT_COINS_GIFT_FEEDBACK, request);
    auto thanks = make<SendGiftVO>();
    thanks->gift = request->gift;
    // Ties the gift to the request it answers; onGiftedBack tells by this whether the feedback
    // concerns the inbox.
    thanks->answered = request;
    thanks->friendIDs = {request->sender->id()};
    thanks->name = request->sender->vo().name;
    // Compared before the server is asked. The exact sum is enough: at a cost of 500, a player
    // with 500 coins goes on, one with 499 gets the plaque.
    if (thanks->cost() > player->coins()) return push(GenericPlaques::buyCoinsGiftBack());
    ask<BSGet<Ref<SendGiftVO>>>(BSGetDataEvent::SEND_VIRTUAL_GIFTS, BSSetDataEvent::SEND_VIRTUAL_GIFTS_FEEDBACK,
                                thanks);
}

void BSInboxMediator::onCollected(BSSet<Ref<GiftRequestVO>>& event) {
    refresh();
    track("GIFTS_COLLECT", Value::record({{"giftID", event.what->gift->id}}));
    push(GenericPlaques::coinsGiftRequsetFeedback(event.res));
}

void BSInboxMediator::onGiftedBack(BSSet<Ref<SendGiftVO>>& event) {
    // Stands before the test below, so that the lists are renewed even when the gift was no answer
    // to a request.
    refresh();
    if (!event.what->answered) return; // sent from a profile that lies above
    track("GIFTS_GIFT_BACK", Value::record({{"giftID", event.what->gift->id}}));
    push(GenericPlaques::sendGiftSuccess(event.res, *event.what));
}

// Uses dispatch instead of ask, so the popup is not locked and no feedback is awaited. Joining
// closes the popup first and needs no refresh; a refusal leaves it open, so the lists are renewed
// right after the dispatch.
void BSInboxMediator::answerInvitation(const Ref<InviteRequestVO>& request, const std::string& button) {
    const bool join = button == "joinBtn";
    auto answer = make<RequestAcceptVO>(request, join);
    if (join) popup().closePopup();
    dispatch<BSGet<Ref<RequestAcceptVO>>>(BSGetDataEvent::JOIN_INVITED_ROOM, answer);
    if (!join) refresh();
}

} // namespace zumo
