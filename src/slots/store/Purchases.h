#pragma once

#include "runtime/device/Store.h"
#include "slots/core/LocalSettingsStore.h"
#include "slots/core/SlotsCommand.h"
#include "slots/player/User.h"
#include "slots/popups/PopupManager.h"
#include "slots/settings/ConfigManager.h"
#include "slots/store/PurchaseVO.h"

#include <deque>
#include <map>

namespace zumo {

/// What a purchase has brought, in the server's words or in ours. `receipt` is the record of a PurchaseEvent.
std::string purchaseMessage(const ConfigManager& settings, const Value& receipt);

/// Buys in the store of the device. The server checks the receipt and credits what was bought; only then is the
/// purchase finished at the store. One that was not comes back when the store is started again, however the game ended,
/// and when he wants to buy the same once more: he need not pay twice.
class InAppPurchaseHandler final : public SlotsService {
public:
    void makePurchase(const Ref<PurchaseVO>& purchase);
    void cleanUp() override;

private:
    void onInit() override;
    void onSupportStatus(NativeStatusEvent& event);
    void onSucceeded(NativeStatusEvent& event);
    void onFailed();
    void onCancelled();
    void onStateChanged(NativeStatusEvent& event);

    using Purchases = std::deque<Ref<PurchaseVO>>;
    /// `receipt`: the purchase as the store wrote it down, and its signature. `waiting`: those that it may answer.
    void check(const Value& receipt, Purchases& waiting);
    void onChecked(const Ref<PurchaseVO>& purchase, const ServerAnswer& answer);
    void handle(const Ref<PurchaseVO>& purchase, const Value& record, CallPlace call);
    void fail(const Ref<PurchaseVO>& purchase, const Value& why);
    void report(EventType code, const Ref<PurchaseVO>& purchase, const Value& error = "");

    // What goes to the server with a product's receipt, kept until it has answered: that may take another start.
    Value payloads() const;
    void keepPayload(const std::string& productId, const Value& payload);

    Ref<StoreBilling> _billing;
    bool _isSupported = false;
    Purchases _atStore; ///< it answers in turn, and names no product when it says no
    Purchases _refused; ///< by the store: until it has told whether he has paid for them before
    std::map<std::string, Ref<PurchaseVO>> _paid; ///< by product, until the server has answered
    Inject<PopupManager> _popups;
    Inject<SlotsPlayer> _player;
    Inject<LocalSettingsStore> _settings;
    Inject<StartupParams> _parameters;
};

class InitializeInAppPurchaseCommand final : public SlotsCommand {
    void execute() override { handler->initService(); }
    Inject<InAppPurchaseHandler> handler;
};

class MakeInAppPurchaseCommand final : public SlotsCommand {
    void execute() override { handler->makePurchase(event<PurchaseEvent>().purchase); }
    Inject<InAppPurchaseHandler> handler;
};

/// The server has credited a purchase: so does the client.
class InAppTransactionSuccessCommand final : public SlotsCommand {
    void execute() override;
    void track(const Value& record);

    Inject<User> player;
    Inject<ConfigManager> settings;
};

} // namespace zumo
