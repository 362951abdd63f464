#pragma once

#include "slots/store/StoreEvents.h"
#include "slots/store/StoreModel.h"

namespace zumo {

/// Something that the player wants to buy for money.
struct PurchaseVO final : Object {
    std::string productId;
    int quantity = 1;
    std::int64_t coins = 0;                   ///< that it brings, as far as the client knows
    double dollars = 0;                       ///< its price
    Ref<CoinsPackVO> coinPack;                ///< nothing when it is no pack of coins
    std::string from_where{"BUY_COINS_PAGE"}; ///< where he decided to
    std::string discount{"0"};
    Value payload; ///< goes to the server with the receipt, as for whom a gift is
};

class MakePurchaseEvent final : public InAppPurchaseEvent {
public:
    MakePurchaseEvent(EventType type, Ref<PurchaseVO> purchase)
        : InAppPurchaseEvent(type), purchase(std::move(purchase)) {}
    const Ref<PurchaseVO> purchase;
};

} // namespace zumo
