#pragma once

#include "runtime/device/NativeExtension.h"

namespace zumo {

/// Buying in the store of the device. A purchase stays open until it is finished here; what was left open, by a crash
/// too, comes back with restoreTransactions().
class StoreBilling final : public NativeExtension {
public:
    static constexpr EventType SUPPORT_STATUS{"billing.supportStatus"}; ///< `level` is "1" when things can be bought
    /// `level` is a JSON list: the purchase as a JSON text, and the store's signature of that text.
    static constexpr EventType PURCHASE_SUCCEEDED{"billing.purchaseSucceeded"};
    static constexpr EventType PURCHASE_FAILED{"billing.purchaseFailed"};
    static constexpr EventType PURCHASE_CANCELLED{"billing.purchaseCancelled"};
    /// `level` is a JSON list of purchases, each as above.
    static constexpr EventType PURCHASE_STATE_CHANGED{"billing.purchaseStateChanged"};
    static constexpr EventType CONFIRMATION_FAILED{"billing.confirmationFailed"};
    static constexpr EventType CONFIRMATION_SUCCEEDED{"billing.confirmationSucceeded"};

    StoreBilling() : NativeExtension("billing") {}
    static Ref<StoreBilling> shared() { return NativeDevice::current().shared<StoreBilling>(); }

    /// SUPPORT_STATUS follows.
    bool isUnavailable() { return !call("isAvailable").asBoolean(); }
    void startPayment(const std::string& productId, const std::string& payload, int quantity) {
        call("startPayment", {productId, payload, quantity});
    }
    /// Uses the purchase up, so that the product can be bought again.
    void finishTransaction(const std::string& productId) { call("finishTransaction", {productId}); }
    /// PURCHASE_STATE_CHANGED follows, also when there is none.
    void restoreTransactions() { call("restoreTransactions"); }
};

} // namespace zumo
