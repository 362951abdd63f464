/*
 * Carries the gift traffic between the player, the server and the inbox. A command sends its
 * question with ask, and the handler named there changes the payload or the catalogue's copy and
 * dispatches the outcome as a BSSetDataEvent. The payload behind asked is shared, so what a
 * handler writes into it is what the receivers of that event see. Sending is a chain of two
 * commands: SEND_GIFTS_SUCCESS, dispatched once the server agrees, is also what starts
 * SlotsSocialCommand.
 */
#include "slots/friends/GiftCommands.h"

#include "slots/core/SoundEvents.h"
#include "slots/core/Sounds.h"
#include "slots/server/SocketEvents.h"

namespace zumo {

// The rows give only an id and the time left; the rest comes from the catalogue. A row whose id
// the catalogue does not have is dropped, so the list can be shorter than the answer, and it is
// dispatched even when empty.
void GetUserGiftsListCommand::onGifts(const Value& rows) {
    Gifts gifts;
    for (auto& row : entriesOf(rows)) {
        auto gift = catalogue->getGiftItemByID(text(row["gift_id"]));
        if (!gift) continue;
        gift->remainingTime = whole(row["expires_in_secs"]);
        gifts.push_back(gift);
    }
    dispatch<BSSet<Gifts>>(BSSetDataEvent::GET_USER_GIFTS_LIST, std::move(gifts));
}

void UserDisplayGiftCommand::execute() {
    ask("Gifts.useGift", {{"gift_id", asked<Ref<GiftItemVO>>()->id}}, &UserDisplayGiftCommand::onAnswer);
}

void UserDisplayGiftCommand::onAnswer(const Value& answer) {
    auto& gift = asked<Ref<GiftItemVO>>();
    auto seconds = whole(answer["expires_in_secs"]);
    // Zero seconds mean two things: the time is over for a gift with a limit, but nothing for one
    // that lasts for ever. So 0 shows only the second kind, and 60 shows either.
    bool isShown = seconds != 0 || gift->lastsForEver();
    if (isShown) {
        gift->remainingTime = seconds;
        dispatch<UserModelUpdateEvent>(UserModelUpdateEvent::UPDATE_GIFT, gift->toAssociativeArray());
    }
    dispatch<BSSet<Ref<GiftItemVO>>>(BSSetDataEvent::DISPLAY_GIFT_FEEDBACK, gift, isShown);
}

void SendVirtualGiftCommand::execute() {
    auto& sent = *asked<Ref<SendGiftVO>>();
    Parameters parameters{{"gift_id", sent.gift->id},
                          {"friend_ids", Value::list({sent.friendIDs.begin(), sent.friendIDs.end()})}};
    if (sent.isForEverybody) parameters.emplace_back("in_room", 1); // who has left it is left out
    // Set only for an answer to another gift, and only when that gift has a table id to be named
    // by.
    if (sent.answered && !sent.answered->gift->giftSQLTableID.empty())
        parameters.emplace_back("user_gift_id", sent.answered->gift->giftSQLTableID);
    ask("Gifts.sendGift", std::move(parameters), &SendVirtualGiftCommand::onAnswer);
}

// The server answers with a plain value or with a record. A record's list replaces friendIDs
// before anything else happens, so that cost() and the listeners of both events work on the
// friends who really got the gift.
void SendVirtualGiftCommand::onAnswer(const ServerAnswer& agreed) {
    auto& sent = asked<Ref<SendGiftVO>>();
    if (agreed.isRecord()) { // some could not get it, and he has not paid for them
        sent->friendIDs.clear();
        for (auto& id : agreed["friend_ids"].items()) sent->friendIDs.push_back(text(id));
        sent->notice = text(agreed["notice"]);
    }
    if (truthy(agreed)) {
        if (sent->answered) inbox->remove(*sent->answered);
        // Paying is a credit of a negative amount: a cost of 500 goes out as -500.
        dispatch<CoinsEvent>(CoinsEvent::CREDIT, agreed.call, -sent->cost());
        dispatch<BSSet<Ref<SendGiftVO>>>(BSSetDataEvent::SEND_GIFTS_SUCCESS, sent);
    }
    dispatch<BSSet<Ref<SendGiftVO>>>(BSSetDataEvent::SEND_VIRTUAL_GIFTS_FEEDBACK, sent, truthy(agreed));
}

void SendVirtualGiftCommand::onFailed(const Value& answer) {
    auto& sent = asked<Ref<SendGiftVO>>();
    sent->notice = text(answer["notice"]);
    // Only a failure that brings a notice is told through the feedback event; without one the base
    // class handles it.
    if (sent->notice.empty()) return BuddyCommand::onFailed(answer);
    dispatch<BSSet<Ref<SendGiftVO>>>(BSSetDataEvent::SEND_VIRTUAL_GIFTS_FEEDBACK, sent, false);
}

void CollectCoinsPackCommand::execute() {
    auto& request = *asked<Ref<GiftRequestVO>>();
    ask("Gifts.acceptGift", {{"user_gift_id", request.gift->giftSQLTableID}, {"sender_user_id", request.sender->id()}},
        &CollectCoinsPackCommand::onAnswer);
}

void CollectCoinsPackCommand::onAnswer(const ServerAnswer& agreed) {
    auto& request = asked<Ref<GiftRequestVO>>();
    if (truthy(agreed)) {
        inbox->remove(*request);
        dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound::COINS, SoundOptions{.key = "collectBonus"});
        // The coins come from the request's own gift, and only after the server has agreed; a
        // refusal leaves the inbox and the coins alone and sends just the feedback.
        dispatch<CoinsEvent>(CoinsEvent::CREDIT, agreed.call, request->gift->coinsCount);
    }
    dispatch<BSSet<Ref<GiftRequestVO>>>(BSSetDataEvent::COLLECT_COINS_GIFT_FEEDBACK, request, truthy(agreed));
}

void SlotsSocialCommand::execute() {
    auto& sent = *asked<Ref<SendGiftVO>>();
    // One message stands for the whole room. Otherwise each friend is looked up and gets a message
    // of his own; a lookup that fails sends none and does not hold up the others.
    if (sent.isForEverybody) return show("Everyone", "Everyone");
    for (auto& id : sent.friendIDs)
        ask("Friends.getDetailedFriendData", {{"friend_id", id}}, &SlotsSocialCommand::onReceiver);
}

void SlotsSocialCommand::show(const std::string& name, const std::string& picture) {
    dispatch<SFSExtRequestEvent>(SFSExtRequestEvent::MAKE_SFS_EXT_CALL, "UserSendGift",
                                 Value::record({{"ReceiverName", name},
                                                {"ReceiverPicURL", picture},
                                                {"GiftImage", asked<Ref<SendGiftVO>>()->gift->imageURL}}));
}

} // namespace zumo
