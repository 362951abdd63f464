#include "slots/store/Purchases.h"

#include "runtime/core/Digest.h"
#include "runtime/core/Json.h"
#include "runtime/core/Loop.h"
#include "slots/analytics/AnalyticsEvents.h"
#include "slots/promotions/SalesAndMessagesEvent.h"

#include <ctime>

namespace zumo {

namespace {

constexpr auto developerPayload = "slotszumo";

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

std::string today() {
    auto now = static_cast<std::time_t>(Loop::current().wallMilliseconds() / 1000);
    std::tm date{};
    localtime_r(&now, &date);
    return fmt::format("{:04}-{:02}-{:02}", date.tm_year + 1900, date.tm_mon + 1, date.tm_mday);
}

/// "com.varnock.slots.coins_12" is item 12.
std::int64_t itemId(const std::string& productId) {
    auto line = productId.find('_');
    return line == productId.npos ? 0
                                  : whole(Value(productId.substr(line + 1, productId.find('_', line + 1) - line - 1)));
}

} // namespace

void InAppPurchaseHandler::onInit() {
    _billing = StoreBilling::shared();
    auto& store = *_billing;
    listeners().listen(store, StoreBilling::SUPPORT_STATUS, &InAppPurchaseHandler::onSupportStatus);
    listeners().listen(store, StoreBilling::PURCHASE_SUCCEEDED, &InAppPurchaseHandler::onSucceeded);
    listeners().listen(store, StoreBilling::PURCHASE_FAILED, &InAppPurchaseHandler::onFailed);
    listeners().listen(store, StoreBilling::PURCHASE_CANCELLED, &InAppPurchaseHandler::onCancelled);
    listeners().listen(store, StoreBilling::PURCHASE_STATE_CHANGED, &InAppPurchaseHandler::onStateChanged);
    _isSupported = !store.isUnavailable();
}

void InAppPurchaseHandler::cleanUp() {
    SlotsService::cleanUp();
    _billing = nullptr;
    _isSupported = false;
}

void InAppPurchaseHandler::onSupportStatus(NativeStatusEvent& event) {
    _isSupported = whole(Value(event.level)) == 1;
    if (_isSupported) _billing->restoreTransactions();
}

void InAppPurchaseHandler::makePurchase(const Ref<PurchaseVO>& purchase) {
    if (!_isSupported) {
        dispatch<InAppPurchaseEvent>(InAppPurchaseEvent::PURCHASE_TRANSACTION_FAIL);
        return;
    }
    if (present(purchase->payload)) _payloads[purchase->productId] = purchase->payload;
    _current = purchase;
    _billing->startPayment(purchase->productId, developerPayload, purchase->quantity);
    dispatch<VerticaAnalyticsEvent>(VerticaAnalyticsEvent::PURCHASE_BEGIN,
                                    Value::record({{"item_id", itemId(purchase->productId)},
                                                   {"from_where", purchase->from_where},
                                                   {"item_type", "COINS"},
                                                   {"coins_gained", 0},
                                                   {"coin_balance", _player->coins()},
                                                   {"discount", purchase->discount},
                                                   {"cents_paid", purchase->dollars * 100}}));
}

void InAppPurchaseHandler::fail(const Value& why) {
    dispatch<InAppPurchaseEvent>(InAppPurchaseEvent::PURCHASE_TRANSACTION_FAIL);
    report(VerticaAnalyticsEvent::PURCHASE_FAILURE, why);
}

void InAppPurchaseHandler::report(EventType code, const Value& error) {
    dispatch<VerticaAnalyticsEvent>(code, Value::record({{"error_type", truthy(error) ? error : Value("")},
                                                         {"item_id", itemId(_current->productId)},
                                                         {"from_where", _current->from_where},
                                                         {"item_type", "COINS"},
                                                         {"coins_gained", _current->coins},
                                                         {"discount", _current->discount},
                                                         {"cents_paid", _current->dollars * 100}}));
}

void InAppPurchaseHandler::onFailed() {
    fail("onPurchaseResultFail");
    // Nobody can buy what he has paid for already: then it is time to bring it.
    _billing->restoreTransactions();
}

void InAppPurchaseHandler::onSucceeded(NativeStatusEvent& event) { check(parseJson(event.level, "a purchase")); }

void InAppPurchaseHandler::onStateChanged(NativeStatusEvent& event) {
    auto receipts = parseJson(event.level, "the open purchases");
    for (auto& receipt : receipts.items()) log::guarded("InAppPurchaseHandler", [&] { check(receipt); });
}

void InAppPurchaseHandler::check(const Value& receipt) {
    auto request = make<GoogleProcessCreditBuyDataVO>();
    request->receipt = text(receipt[0]);
    request->signature = text(receipt[1]);
    auto product = request->product_id = text(parseJson(request->receipt, "a receipt")["productId"]);

    auto payload = _payloads.extract(product);
    request->data.set("payload", payload ? payload.mapped() : Value(nullptr));
    if (auto& pack = _current->coinPack) {
        auto identity = today() + _player->id() + std::to_string(_current->coins) +
                        _parameters->text("purchase_identifier_key") + product;
        request->data.set("identifier", md5Hex(identity));
        request->data.set("coinpack", pack->fields());
    }
    AMFCallVO::Answer checked(this, [this, product](const ServerAnswer& answer) { onChecked(product, answer); });
    AMFCallVO::Answer refused(this, [this](const Value& answer) { fail(answer["purchase_state"]); });
    dispatch<AMFCallEvent>(ApplicationEvent::MAKE_AMF_CALL,
                           make<AMFCallVO>("GooglePlay.processCreditBuy", request, checked, refused));
}

void InAppPurchaseHandler::onChecked(const std::string& productId, const ServerAnswer& answer) {
    _current->coinPack = nullptr;
    for (auto& record : entriesOf(answer))
        if (record.has("status") && !log::guarded("InAppPurchaseHandler", [&] { handle(record, answer.call); })) break;
    _billing->finishTransaction(productId);
}

void InAppPurchaseHandler::handle(const Value& record, CallPlace call) {
    auto status = whole(record["status"]), state = whole(record["purchase_state"]);
    if (status == 0 || (status == 1 && state != 0)) return fail(record["purchase_state"]);
    if (status != 1) return;
    _player->vo().verticaVO->cents_paid += _current->dollars * 100;
    if (whole(record["store_change_required"]) == 1) {
        dispatch<StoreEvent>(StoreEvent::UPDATE_STORE_MODEL);
        dispatch<AdminPopupEvent>(AdminPopupEvent::LOAD_ADMIN_POPUP, AdminPopupEvent::INAPP_PURCHASE);
    } else {
        dispatch<CheckAdminPopupEvent>(SalesAndMessagesEvent::CHECK_AND_SHOW_ADMIN_POPUP, "PURCHASE_COMPLETE", false);
    }
    dispatch<InAppPurchaseEvent>(InAppPurchaseEvent::PURCHASE_TRANSACTION_SUCCESS, record, call);
    report(VerticaAnalyticsEvent::PURCHASE_SUCCESS);
}

void InAppTransactionSuccessCommand::execute() {
    auto& purchase = event<InAppPurchaseEvent>();
    auto& record = purchase.data();
    auto coins = whole(record["reward"]["coins"]) + whole(record["bonus"]["coins"]);
    if (coins > 0) dispatch<CoinsEvent>(CoinsEvent::CREDIT, purchase.call, coins);
    track(record);
}

void InAppTransactionSuccessCommand::track(const Value& record) {
    constexpr std::int64_t usualConversion = 10000;
    auto packs = entriesOf(settings->settings()["coinpacks"]);
    auto pack =
        std::ranges::find_if(packs, [&](auto& pack) { return looselyEqual(pack["product_id"], record["product_id"]); });
    if (pack == packs.end()) return;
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
