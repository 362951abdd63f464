#pragma once

#include "slots/store/StoreEvents.h"
#include "slots/store/StoreModel.h"

namespace zumo {

/// Something that the player wants to buy for money. The same record goes along from his tap to the receipt.
struct PurchaseVO final : Object {
    std::string productId;
    int quantity = 1;
    std::int64_t coins = 0;                   ///< that it brings, as far as the client knows
    double dollars = 0;                       ///< its price
    Ref<CoinsPackVO> coinPack;                ///< nothing when it is no pack of coins
    std::string from_where{"BUY_COINS_PAGE"}; ///< where he decided to
    std::string discount{"0"};
    Value payload = nullptr; ///< goes to the server with the receipt, as for whom a gift is
    Value payloadBefore;     ///< that of a receipt for the same product, which may still be on its way
    /// It was never begun: the tap may have been meant for what lay there before. Whoever asked for it is where he was.
    bool isMistaken = false;

    double cents() const { return std::round(dollars * 100); }
};

/// Asks for a purchase, or tells what became of one. Others may end meanwhile, of an earlier visit too: whoever waits
/// looks whether it is his own.
class PurchaseEvent final : public InAppPurchaseEvent {
public:
    PurchaseEvent(EventType type, Ref<PurchaseVO> purchase, const Value& data = {}, CallPlace call = {})
        : InAppPurchaseEvent(type, data, call), purchase(std::move(purchase)) {}
    const Ref<PurchaseVO> purchase;
};

} // namespace zumo
