#pragma once

#include "slots/core/RemoteCall.h"

namespace zumo {

/// What is on offer. Whoever hears that something has come finds it in the StoreModel.
class StoreEvent final : public GameEvent {
public:
    /// Asks the server for the present offer.
    static constexpr EventType UPDATE_STORE_MODEL{"StoreEvent.updateStoreModel"};
    /// Asks for the offer as it stands: RECEIVE_STORE_DATA and RECEIVE_SALE_TIME follow at once.
    static constexpr EventType GET_STORE_DATA{"StoreEvent.getStoreData"};
    static constexpr EventType RECEIVE_STORE_DATA{"StoreEvent.receiveStoreData"}; ///< contract
    /// Data: the seconds until the sale ends, as a text; "" when there is none.
    static constexpr EventType RECEIVE_SALE_TIME{"StoreEvent.receiveSaleTime"};
    /// The server has told of a new offer.
    static constexpr EventType UPDATE_STORE_DATA{"StoreEvent.updateStoreData"};

    using GameEvent::GameEvent;
};

/// Opens the coin store over everything else; that of the publisher's host, where the game runs in one.
class StorePopupOpenEvent final : public GameEvent {
public:
    static constexpr EventType OPEN{"StorePopupOpenEvent.open"};

    explicit StorePopupOpenEvent(EventType type, std::int64_t coinsNeeded = 0)
        : GameEvent(type), coinsNeeded(coinsNeeded) {}
    const std::int64_t coinsNeeded; ///< by who cannot go on without them; 0 where that is not known
};

/// How a purchase goes.
class InAppPurchaseEvent : public GameEvent {
public:
    /// Starts the store of the device, and takes up purchases that were never finished.
    static constexpr EventType INITIALIZE{"InAppPurchaseEvent.initialize"};
    /// A PurchaseEvent, as are the two that answer it.
    static constexpr EventType MAKE_PURCHASE{"InAppPurchaseEvent.makePurchase"};
    /// Data: the server's record of it: {reward: {coins, freeplay_count}, bonus: {coins}, product_id, order_id ...}
    static constexpr EventType PURCHASE_TRANSACTION_SUCCESS{"InAppPurchaseEvent.purchaseTransactionSuccess"};
    /// It failed, or the player changed his mind.
    static constexpr EventType PURCHASE_TRANSACTION_FAIL{"InAppPurchaseEvent.purchaseTransactionFail"};

    explicit InAppPurchaseEvent(EventType type, Value data = {}, CallPlace call = {})
        : GameEvent(type, std::move(data)), call(call) {}
    const CallPlace call; ///< that credited what was bought
};

} // namespace zumo
