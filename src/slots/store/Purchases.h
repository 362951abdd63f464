#pragma once

#include "runtime/device/Store.h"
#include "slots/core/SlotsCommand.h"
#include "slots/player/User.h"
#include "slots/settings/ConfigManager.h"
#include "slots/store/PurchaseVO.h"

#include <map>

namespace zumo {

/// Buys in the store of the device. The server checks the receipt and credits what was bought; only then is the
/// purchase finished at the store. One that was not comes back when the store is started again, however the game ended.
class InAppPurchaseHandler final : public SlotsService {
public:
    void makePurchase(const Ref<PurchaseVO>& purchase);
    void cleanUp() override;

private:
    void onInit() override;
    void onSupportStatus(NativeStatusEvent& event);
    void onSucceeded(NativeStatusEvent& event);
    void onFailed();
    void onCancelled() { fail("onPurchaseResultCancel"); }
    void onStateChanged(NativeStatusEvent& event);

    /// `receipt`: the purchase as the store wrote it down, and its signature.
    void check(const Value& receipt);
    void onChecked(const std::string& productId, const ServerAnswer& answer);
    void handle(const Value& record, CallPlace call);
    void fail(const Value& why);
    void report(EventType code, const Value& error = "");

    Ref<StoreBilling> _billing;
    bool _isSupported = false;
    Ref<PurchaseVO> _current = make<PurchaseVO>();
    std::map<std::string, Value> _payloads; ///< by product
    Inject<SlotsPlayer> _player;
    Inject<StartupParams> _parameters;
};

class InitializeInAppPurchaseCommand final : public SlotsCommand {
    void execute() override { handler->initService(); }
    Inject<InAppPurchaseHandler> handler;
};

class MakeInAppPurchaseCommand final : public SlotsCommand {
    void execute() override { handler->makePurchase(event<MakePurchaseEvent>().purchase); }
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
