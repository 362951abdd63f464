/*
 * Carries a purchase from the player's request through the device's store and the server's check
 * to the credit. Its record waits in `_atStore` until the store answers, passes through `_refused`
 * when the store says no, and lies in `_paid` while the server looks at the receipt. The server's
 * answer ends in `handle` or `fail`, whose events tell the rest of the game. Payloads lie in the
 * local settings by product, so that a receipt which turns up after a restart still finds its own.
 * The store is told to finish a product only once the server has answered.
 */
#include "slots/store/Purchases.h"

#include "runtime/core/Digest.h"
#include "runtime/core/Json.h"
#include "runtime/core/Loop.h"
#include "slots/analytics/AnalyticsEvents.h"
#include "slots/core/Formats.h"
#include "slots/promotions/SalesAndMessagesEvent.h"

#include <ctime>

namespace zumo {

namespace {

constexpr auto developerPayload = "slotszumo";
// The local setting that holds all payloads as one JSON record, with product ids as its keys.
constexpr auto payloadsKey = "purchase_payloads";

struct GoogleProcessCreditBuyDataVO final : AMFDataVOBase {
    std::string receipt;
    std::string signature;
    std::string product_id;
    Value data = Value::record();

    GoogleProcessCreditBuyDataVO() { send_immediate = true; }
    void fields(Fields& f) override {
        AMFDataVOBase::fields(f);
        f("receipt", receipt)("signature", signature)("product_id", product_id)("data", data);
    }
};

// Null for an empty queue is how `onCancelled` learns that nobody waits, and how the loop in
// `onStateChanged` ends.
Ref<PurchaseVO> takeFirst(std::deque<Ref<PurchaseVO>>& purchases) {
    if (purchases.empty()) return nullptr;
    auto first = purchases.front();
    purchases.pop_front();
    return first;
}

// The date where the device is, not UTC. `tm_year` counts from 1900 and `tm_mon` from 0, so 99 and
// 2 become "1999-03". It is part of the identifier that `check` hashes, so its form matters.
std::string today() {
    auto now = static_cast<std::time_t>(Loop::current().wallMilliseconds() / 1000);
    std::tm date{};
    localtime_r(&now, &date);
    return fmt::format("{:04}-{:02}-{:02}", date.tm_year + 1900, date.tm_mon + 1, date.tm_mday);
}

/// "com.varnock.slots.coins_12" is item 12.
std::int64_t itemId(const std::string& productId) {
    auto line = productId.find('_');
    // Takes what stands between the first underscore and the next: in "coins_12_x" these are at 5
    // and 8, and 8 - 5 - 1 = 2 characters give "12". Without a second one the length is huge, and
    // `substr` stops at the end of the text.
    return line == productId.npos ? 0
                                  : whole(Value(productId.substr(line + 1, productId.find('_', line + 1) - line - 1)));
}

} // namespace

// Words configured under "M_" and the record's message id come first. Otherwise the text is made
// from the reward, and free plays are named only when there are some.
std::string purchaseMessage(const ConfigManager& settings, const Value& receipt) {
    if (auto words = settings.getMessageByID("M_" + text(receipt["message_id"])); !words.empty()) return words;
    const auto coins = whole(receipt["reward"]["coins"]), freePlays = whole(receipt["reward"]["freeplay_count"]);
    if (coins + freePlays == 0) return "It is already in your account. Have fun!";
    return fmt::format("You got {} Coins{}. Have fun!", formatUint(coins),
                       freePlays > 0 ? fmt::format(" and {} Free Plays", formatUint(freePlays)) : "");
}

void InAppPurchaseHandler::onInit() {
    _billing = StoreBilling::shared();
    auto& store = *_billing;
    listeners().listen(store, StoreBilling::SUPPORT_STATUS, &InAppPurchaseHandler::onSupportStatus);
    listeners().listen(store, StoreBilling::PURCHASE_SUCCEEDED, &InAppPurchaseHandler::onSucceeded);
    listeners().listen(store, StoreBilling::PURCHASE_FAILED, &InAppPurchaseHandler::onFailed);
    listeners().listen(store, StoreBilling::PURCHASE_CANCELLED, &InAppPurchaseHandler::onCancelled);
    listeners().listen(store, StoreBilling::PURCHASE_STATE_CHANGED, &InAppPurchaseHandler::onStateChanged);
    // Only a starting value: each SUPPORT_STATUS event sets it anew.
    _isSupported = !store.isUnavailable();
}

void InAppPurchaseHandler::cleanUp() {
    SlotsService::cleanUp();
    _billing = nullptr;
    // `makePurchase` looks at this before it touches `_billing`, which is null from here until
    // `onInit` runs again.
    _isSupported = false;
}

void InAppPurchaseHandler::onSupportStatus(NativeStatusEvent& event) {
    _isSupported = whole(Value(event.level)) == 1;
    // Asks for purchases that were never finished; `onStateChanged` takes the list.
    if (_isSupported) _billing->restoreTransactions();
}

void InAppPurchaseHandler::makePurchase(const Ref<PurchaseVO>& purchase) {
    purchase->isMistaken = _popups->wasPressBlind();
    if (!_isSupported || purchase->isMistaken) {
        // Not through `fail`, which would also report a failure to analytics for a purchase whose
        // beginning was never reported.
        dispatch<PurchaseEvent>(InAppPurchaseEvent::PURCHASE_TRANSACTION_FAIL, purchase);
        return;
    }
    // Has to be read before the next line overwrites it, since `onCancelled` puts it back. A
    // purchase without a payload leaves the kept one alone.
    purchase->payloadBefore = payloads()[purchase->productId];
    if (present(purchase->payload)) keepPayload(purchase->productId, purchase->payload);
    // Queued before the payment starts, so that an answer finds it there. The order of this queue
    // is all that ties a refusal to its purchase.
    _atStore.push_back(purchase);
    _billing->startPayment(purchase->productId, developerPayload, purchase->quantity);
    dispatch<VerticaAnalyticsEvent>(VerticaAnalyticsEvent::PURCHASE_BEGIN,
                                    Value::record({{"item_id", itemId(purchase->productId)},
                                                   {"from_where", purchase->from_where},
                                                   {"item_type", "COINS"},
                                                   {"coins_gained", 0},
                                                   {"coin_balance", _player->coins()},
                                                   {"discount", purchase->discount},
                                                   {"cents_paid", purchase->cents()}}));
}

// Ends a purchase for those who wait for it and for analytics. It leaves `_paid` and the payloads
// as they are; the caller clears what has to go.
void InAppPurchaseHandler::fail(const Ref<PurchaseVO>& purchase, const Value& why) {
    dispatch<PurchaseEvent>(InAppPurchaseEvent::PURCHASE_TRANSACTION_FAIL, purchase);
    report(VerticaAnalyticsEvent::PURCHASE_FAILURE, purchase, why);
}

// An empty error is sent as "", so `error_type` is there for successes too. The price goes out in
// whole cents: 4.99 dollars are 499.
void InAppPurchaseHandler::report(EventType code, const Ref<PurchaseVO>& purchase, const Value& error) {
    dispatch<VerticaAnalyticsEvent>(code, Value::record({{"error_type", truthy(error) ? error : Value("")},
                                                         {"item_id", itemId(purchase->productId)},
                                                         {"from_where", purchase->from_where},
                                                         {"item_type", "COINS"},
                                                         {"coins_gained", purchase->coins},
                                                         {"discount", purchase->discount},
                                                         {"cents_paid", purchase->cents()}}));
}

// The event names no product, so the purchase that has waited longest is the one meant. Its
// payload gives way to the one before it, which a receipt still on its way may need.
void InAppPurchaseHandler::onCancelled() {
    auto purchase = takeFirst(_atStore);
    if (!purchase) return;
    keepPayload(purchase->productId, purchase->payloadBefore);
    fail(purchase, "onPurchaseResultCancel");
}

void InAppPurchaseHandler::onFailed() {
    // Nobody can buy what he has paid for already. Then it is time to bring it; only when nothing comes has it failed.
    if (auto purchase = takeFirst(_atStore)) _refused.push_back(purchase);
    // Asked even if nothing was waiting. The refused purchase stays undecided until
    // `onStateChanged` has seen the list.
    _billing->restoreTransactions();
}

void InAppPurchaseHandler::onSucceeded(NativeStatusEvent& event) {
    check(parseJson(event.level, "a purchase"), _atStore);
}

// `check` takes each purchase that has a receipt out of `_refused`; what is left then was never
// paid for and fails. Draining the queue first would fail purchases that are about to be credited.
void InAppPurchaseHandler::onStateChanged(NativeStatusEvent& event) {
    log::guarded("InAppPurchaseHandler", [&] {
        auto receipts = parseJson(event.level, "the open purchases");
        // Each receipt has a guard of its own, so that a bad one does not keep the others from
        // being checked. The outer guard lets the loop below run even when the list cannot be
        // read.
        for (auto& receipt : receipts.items()) log::guarded("InAppPurchaseHandler", [&] { check(receipt, _refused); });
    });
    while (auto purchase = takeFirst(_refused)) fail(purchase, "onPurchaseResultFail");
}

// Sends one receipt to the server, together with the purchase it belongs to. `receipt` is a pair:
// the store's text at 0, the signature at 1.
void InAppPurchaseHandler::check(const Value& receipt, Purchases& waiting) {
    auto request = make<GoogleProcessCreditBuyDataVO>();
    request->receipt = text(receipt[0]);
    request->signature = text(receipt[1]);
    auto product = request->product_id = text(parseJson(request->receipt, "a receipt")["productId"]);

    // A reference into the map, so the assignments below also store the record. If nobody in
    // `waiting` wants this product, a record from an earlier receipt for it stays in use.
    auto& purchase = _paid[product];
    if (auto his = std::ranges::find_if(waiting, [&](auto& one) { return one->productId == product; });
        his != waiting.end()) {
        purchase = *his;
        waiting.erase(his);
    }
    if (!purchase) { // of an earlier visit
        purchase = make<PurchaseVO>();
        purchase->productId = product;
    }
    // Read from the settings and not from the purchase, because a record made just above knows
    // nothing but its product.
    auto payload = payloads()[product];
    request->data.set("payload", present(payload) ? payload : Value(nullptr));
    if (auto& pack = purchase->coinPack) {
        // The parts are joined without separators, in this order; any change to one of them gives
        // another hash. Purchases without a pack, such as those of an earlier visit, send neither
        // identifier nor pack.
        auto identity = today() + _player->id() + std::to_string(purchase->coins) +
                        _parameters->text("purchase_identifier_key") + product;
        request->data.set("identifier", md5Hex(identity));
        request->data.set("coinpack", pack->fields());
    }
    // Both answers hold their own reference to the purchase, so it outlives its entry in `_paid`,
    // which `onChecked` erases while still using it.
    AMFCallVO::Answer checked(this, [this, purchase](const ServerAnswer& answer) { onChecked(purchase, answer); });
    // Here the payload is kept and the transaction is not finished, so the receipt can be checked
    // again later.
    AMFCallVO::Answer refused(this,
                              [this, purchase](const Value& answer) { fail(purchase, answer["purchase_state"]); });
    dispatch<AMFCallEvent>(ApplicationEvent::MAKE_AMF_CALL,
                           make<AMFCallVO>("GooglePlay.processCreditBuy", request, checked, refused));
}

void InAppPurchaseHandler::onChecked(const Ref<PurchaseVO>& purchase, const ServerAnswer& answer) {
    const auto product = purchase->productId;
    _paid.erase(product);
    keepPayload(product, nullptr);
    // Entries without a status are passed over, and the first one whose handling breaks ends the
    // loop. The transaction is finished in either case, as the server has given its answer.
    for (auto& record : entriesOf(answer))
        if (record.has("status") &&
            !log::guarded("InAppPurchaseHandler", [&] { handle(purchase, record, answer.call); }))
            break;
    _billing->finishTransaction(product);
}

void InAppPurchaseHandler::handle(const Ref<PurchaseVO>& purchase, const Value& record, CallPlace call) {
    auto status = whole(record["status"]), state = whole(record["purchase_state"]);
    // Status 1 with state 0 is a success, status 1 with state 2 a failure, and status 0 a failure
    // whatever the state. Any other status is passed over without an event.
    if (status == 0 || (status == 1 && state != 0)) return fail(purchase, record["purchase_state"]);
    if (status != 1) return;
    _player->vo().verticaVO->cents_paid += purchase->cents();
    if (whole(record["store_change_required"]) == 1) {
        dispatch<StoreEvent>(StoreEvent::UPDATE_STORE_MODEL);
        dispatch<AdminPopupEvent>(AdminPopupEvent::LOAD_ADMIN_POPUP, AdminPopupEvent::INAPP_PURCHASE);
    } else {
        dispatch<CheckAdminPopupEvent>(SalesAndMessagesEvent::CHECK_AND_SHOW_ADMIN_POPUP, "PURCHASE_COMPLETE", false);
    }
    // `InAppTransactionSuccessCommand` is mapped to this event and credits the coins from the
    // record.
    dispatch<PurchaseEvent>(InAppPurchaseEvent::PURCHASE_TRANSACTION_SUCCESS, purchase, record, call);
    report(VerticaAnalyticsEvent::PURCHASE_SUCCESS, purchase);
}

Value InAppPurchaseHandler::payloads() const {
    auto kept = Value::record();
    if (auto words = _settings->getProperty(payloadsKey); !words.empty())
        log::guarded("InAppPurchaseHandler", [&] { kept = parseJson(words, payloadsKey); });
    // Still the empty record when nothing was kept or the text could not be read.
    return kept;
}

// Rewrites the whole record with one entry changed. A null payload clears the product's entry; if
// there was none, nothing is written.
void InAppPurchaseHandler::keepPayload(const std::string& productId, const Value& payload) {
    auto all = payloads();
    if (!present(payload) && !present(all[productId])) return;
    all.set(productId, payload);
    _settings->setProperty(payloadsKey, toJson(all));
}

void InAppTransactionSuccessCommand::execute() {
    auto& purchase = event<InAppPurchaseEvent>();
    auto& record = purchase.data();
    // A reward of 5000 and a bonus of 500 are credited as 5500. When the record names a balance,
    // that is set instead and nothing is added, so the same coins do not count twice.
    auto coins = whole(record["reward"]["coins"]) + whole(record["bonus"]["coins"]);
    if (present(record["coins"])) // which he has got before, in an answer that was lost
        dispatch<CoinsEvent>(CoinsEvent::BALANCE, purchase.call, whole(record["coins"]));
    else if (coins > 0)
        dispatch<CoinsEvent>(CoinsEvent::CREDIT, purchase.call, coins);
    track(record);
}

// Tells the trackers of the sale with the figures of the configured pack; a product that is not
// among the packs is not tracked.
void InAppTransactionSuccessCommand::track(const Value& record) {
    constexpr std::int64_t usualConversion = 10000;
    auto packs = entriesOf(settings->settings()["coinpacks"]);
    auto pack =
        std::ranges::find_if(packs, [&](auto& pack) { return looselyEqual(pack["product_id"], record["product_id"]); });
    if (pack == packs.end()) return;
    // The dollars are rounded up before they are multiplied: 4.99 at the usual conversion gives 5
    // * 10000 = 50000 as credit.
    auto conversion = pack->has("conversion") ? whole((*pack)["conversion"]) : usualConversion;
    dispatch<AnalyticsEvent>(
        AnalyticsEvent::MAKE_TRACKING_CALLS, "INAPP_SUCCESS",
        Value::record({{"orderId", record["order_id"]},
                       {"itemId", (*pack)["id"]},
                       {"amount", (*pack)["dollar"]},
                       {"itemName", "Coins"},
                       {"unit", whole((*pack)["coins"])},
                       {"credit", std::ceil(number((*pack)["dollar"], 0)) * static_cast<double>(conversion)},
                       {"discount", player->userVO().coinsDiscount}}));
}

} // namespace zumo
