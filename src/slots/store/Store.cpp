/*
 * Wires the store into a context: its model and purchase handler as singletons, the mediator of
 * its dialog, and a command for each event that asks for the offer, the dialog or a purchase.
 */
#include "slots/store/Store.h"

#include "runtime/mvc/Context.h"
#include "slots/store/PopupBuyCoins.h"
#include "slots/store/Purchases.h"

namespace zumo {

void installStore(Context& context) {
    auto& injector = context.injector();
    injector.mapSingleton<StoreModel>();
    injector.get<StoreModel>(); // hears the player's data
    // Only mapped here; the commands for INITIALIZE and MAKE_PURCHASE have it injected, and
    // INITIALIZE has to come first, as it starts the service.
    injector.mapSingleton<InAppPurchaseHandler>();
    context.mediators().map<PopupBuyCoins, PopupBuyCoinsMediator>();

    auto& commands = context.commands();
    commands.map<FetchInAppItemsCommand>(StoreEvent::UPDATE_STORE_MODEL);
    commands.map<GetStoreDataCommand>(StoreEvent::GET_STORE_DATA);
    commands.map<StorePopupOpenCommand, StorePopupOpenEvent>(StorePopupOpenEvent::OPEN);
    commands.map<InitializeInAppPurchaseCommand>(InAppPurchaseEvent::INITIALIZE);
    commands.map<MakeInAppPurchaseCommand, PurchaseEvent>(InAppPurchaseEvent::MAKE_PURCHASE);
    commands.map<InAppTransactionSuccessCommand, InAppPurchaseEvent>(InAppPurchaseEvent::PURCHASE_TRANSACTION_SUCCESS);
}

} // namespace zumo
