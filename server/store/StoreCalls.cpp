#include "runtime/core/Digest.h"
#include "runtime/core/Json.h"
#include "server/core/Call.h"

#include <cmath>

namespace zumo::server {

namespace {
enum PurchaseState { purchased = 0 }; // others: cancelled, refunded

Value getInAppItems(Call& call) { return call.services.catalogue.offer(call.services.seconds()); }

/// Credits what the device's store says that the player has paid for. A receipt that is refused stays open there and
/// comes again; one that is answered is used up.
Value processCreditBuy(Call& call) {
    auto& services = call.services;
    auto receipt = text(call.request["receipt"]);
    if (!isSignature(text(call.request["signature"]), receipt, services.options.storeKey))
        throw Refusal(Refusal::notAllowed, "this is no receipt of the store");
    auto purchase = parseJson(receipt, "receipt");
    Credit credit{.id = text(purchase["orderId"]),
                  .player = call.player.id,
                  .product = text(purchase["productId"]),
                  .at = services.seconds()};
    auto pack = services.catalogue.pack(credit.product);
    if (credit.id.empty() || pack.isMissing()) throw Refusal(Refusal::unknown, "there is no such pack");

    auto state = whole(purchase["purchaseState"]);
    auto owner = services.credits.ownerOf(credit.id);
    if (owner.empty() && state == purchased) {
        auto quantity = std::max<std::int64_t>(whole(purchase["quantity"]), 1);
        credit.coins = whole(pack["coins"]) * quantity;
        credit.cents = std::llround(number(pack["dollar"], 0) * 100) * quantity;
        call.player.coins += credit.coins;
        services.credits.add(credit);
    }
    // Reported again, because the first answer was lost: his balance has the coins already.
    bool isHis = owner.empty() || owner == call.player.id;
    auto paid = services.credits.paidBy(call.player.id);
    return Value::list({Value::record({{"status", isHis ? 1 : 0},
                                       {"purchase_state", state},
                                       {"product_id", credit.product},
                                       {"order_id", credit.id},
                                       {"reward", Value::record({{"coins", credit.coins}, {"freeplay_count", 0}})},
                                       {"bonus", Value::record({{"coins", 0}})},
                                       {"tx_count", paid.purchases},
                                       {"tx_total", static_cast<double>(paid.cents) / 100},
                                       {"store_change_required", 0}})});
}

constexpr Api calls[] = {{"Promotions.getInAppItems", getInAppItems},
                         {"GooglePlay.processCreditBuy", processCreditBuy}};
} // namespace

std::span<const Api> storeCalls() { return calls; }

} // namespace zumo::server
