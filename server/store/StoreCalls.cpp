/*
 * Tells the client what the store offers and turns signed receipts of the device's store into
 * coins, free plays, gifts or a bonus game. The order id decides what happens: a purchased receipt
 * is credited and entered under its id the first time, and when it comes again its owner is found
 * there and it is answered without a second payment. The player's coins change in the call and are
 * not saved here, whereas gifts, free plays and the credit go straight to their services.
 */
#include "runtime/core/Digest.h"
#include "runtime/core/Json.h"
#include "server/core/Call.h"
#include "server/freeplays/FreePlays.h"
#include "server/friends/Company.h"
#include "server/friends/People.h"
#include "server/friends/Regulars.h"
#include "server/store/Catalogue.h"
#include "server/store/Credits.h"
#include "server/store/Replays.h"

#include <cmath>

namespace zumo::server {

namespace {
enum PurchaseState { purchased = 0 }; // others: cancelled, refunded

Value getInAppItems(Call& call) { return call.services.catalogue.offer(call.player, call.services.seconds()); }

/// Coins that were bought for a friend. Where nobody knows any more for whom, they are the buyer's.
std::int64_t giveCoins(Call& call, const Value& gift, std::int64_t quantity) {
    auto& services = call.services;
    auto receiver = personOf(services, PlayerId(call.request["data"]["payload"]["friend_id"]));
    // A gift to himself, or to somebody who cannot be found, turns into the coins of its first
    // price: 1000 coins with a quantity of 3 bring him 3000.
    if (!receiver || receiver->id == call.player.id) return whole(gift["cost"][0]["coins"]) * quantity;
    for (; quantity > 0; --quantity) deliver(services, call.player.id, receiver->id, text(gift["id"]), false);
    if (auto* regular = services.regulars.find(receiver->id))
        services.company.onGift(services, call.player, *regular, text(gift["id"]));
    // The buyer gets no coins himself, so his credit and the reward in his answer say 0, though
    // the price still counts as paid.
    return 0;
}

/// Credits what the device's store says that the player has paid for. A receipt that is refused stays open there and
/// comes again; one that is answered is used up.
Value processCreditBuy(Call& call) {
    auto& services = call.services;
    auto receipt = text(call.request["receipt"]);
    // The signature covers the receipt's text just as it was sent, so it is checked before
    // anything is read out of that text.
    if (!isSignature(text(call.request["signature"]), receipt, services.options.storeKey))
        throw Refusal(Refusal::notAllowed, "this is no receipt of the store");
    auto purchase = parseJson(receipt, "receipt");
    Credit credit{.id = text(purchase["orderId"]),
                  .player = call.player.id,
                  .product = text(purchase["productId"]),
                  .at = services.seconds()};
    auto pack = services.catalogue.sold(credit.product);
    auto& gift = giftSoldAs(services, credit.product);
    if (credit.id.empty() || (pack.isMissing() && gift.isMissing()))
        throw Refusal(Refusal::unknown, "there is no such pack");

    auto state = whole(purchase["purchaseState"]);
    // Empty until the order has been credited. A cancelled or refunded one is not entered below,
    // so it is answered with a reward of 0.
    auto owner = services.credits.ownerOf(credit.id);
    Value replay;
    if (owner.empty() && state == purchased) {
        auto quantity = std::max<std::int64_t>(whole(purchase["quantity"]), 1);
        credit.coins = gift.isMissing() ? whole(pack["coins"]) * quantity : giveCoins(call, gift, quantity);
        auto& price = gift.isMissing() ? pack["dollar"] : gift["cost"][0]["dollar"];
        // Rounded to whole cents before it is multiplied: 4.99 with a quantity of 3 gives 499 * 3
        // = 1497.
        credit.cents = std::llround(number(price, 0) * 100) * quantity;
        if (pack.has("replay")) {
            // This uses up his choice, so it has to stay in the branch for new orders: a repeated
            // receipt would take the next one.
            const auto chosen = services.replays.takeChosen(call.player.id, call.request["data"]["payload"]);
            replay = dealReplay(call, chosen, pack);
            if (replay.isMissing()) credit.coins = worthOfReplay(call, chosen, pack);
        }
        call.player.coins += credit.coins;
        credit.freePlays = whole(pack["free_plays"]) * quantity;
        if (credit.freePlays > 0) services.freePlays.give(call.player.id, FreePlays::anywhere, credit.freePlays);
        services.credits.add(credit);
    }
    bool isHis = owner.empty() || owner == call.player.id;
    // Asked after the credit has been added, so that the totals can include the purchase of this
    // very call.
    auto paid = services.credits.paidBy(call.player.id);
    auto record =
        Value::record({{"status", isHis ? 1 : 0},
                       {"purchase_state", state},
                       {"product_id", credit.product},
                       {"order_id", credit.id},
                       {"reward", Value::record({{"coins", credit.coins}, {"freeplay_count", credit.freePlays}})},
                       {"bonus", Value::record({{"coins", 0}})},
                       {"tx_count", paid.purchases},
                       {"tx_total", static_cast<double>(paid.cents) / 100},
                       {"store_change_required", 0}});
    // Reported again, because the first answer was lost: his balance has the coins already.
    if (isHis && !owner.empty()) record.set("coins", call.player.coins);
    if (!replay.isMissing()) record.set("bonus_pending_data", replay);
    return Value::list({record});
}
} // namespace

std::span<const Api> storeCalls() {
    static constexpr Api calls[] = {{"Promotions.getInAppItems", getInAppItems},
                                    {"GooglePlay.processCreditBuy", processCreditBuy, Api::lasting}};
    return calls;
}

} // namespace zumo::server
