/*
 * Fills the lobby's row of extra buttons and keeps it in step with the operator's events.
 * LobbyOffers hears the same events on its own and remembers them, so a mediator that registers
 * later catches up from it. Buttons are built from the config's art, handed to AddonsView, and
 * report back through press(), which plays the sound and asks for the popup.
 */
#include "slots/lobby/AddonsMediator.h"

#include "slots/analytics/AnalyticsEvents.h"
#include "slots/core/SoundEvents.h"
#include "slots/core/Sounds.h"
#include "slots/shell/Layout.h"
#include "slots/toolkit/AnimationsPool.h"
#include "spriter/SpriterMCFactory.h"

namespace zumo {

void AddonsMediator::onRegister() {
    listen(LobbyScreenEvent::SALE_BUTTON_SHOW, &AddonsMediator::onSale);
    listen(LobbyScreenEvent::SALE_BUTTON_ENABLE, &AddonsMediator::onSaleEnabled);
    listen(LobbyScreenEvent::LOBBY_MORE_GAMES_SHOW, &AddonsMediator::onMoreGames);
    listen(SpecialEventsEvent::ADD_LOBBY_BTN, &AddonsMediator::onEvent);
    listen(SpecialEventsEvent::REMOVE_LOBBY_BTN, &AddonsMediator::onNoEvent);
    for (auto offer : {AddonsView::sale, AddonsView::moreGames}) show(offer, offers->has(offer));
    for (auto& event : offers->events()) addEvent(event);
}

void AddonsMediator::addEvent(const std::string& name) {
    // A name may come both from the remembered offers and from a fresh event; the second is
    // ignored, so there is one button per name.
    if (name.empty() || view().hasEvent(name)) return;
    const auto art = config->getRecord(name)["lobby_asset_data"];
    // The art is found in steps: the event's record names a parameter, and the parameter names the
    // asset. If that is missing, the event is logged and gets no button.
    auto file = config->getAsset(config->getParam(text(art["assetParam"])));
    if (!file) return logError(fmt::format("the event \"{}\" has no button", name));
    auto rig = SpriterMCFactory::createSpriterMC(file->id, file->remoteUrl,
                                                 {config->animationsPool->getAtlasPool(text(art["atlasRef"]))},
                                                 SlotViewConfig::value(SlotViewConfigGlobalKeys::SPRITER_SCALE));
    view().addEvent(name, rig)->addListener(VistrelInteractiveObject::TRIGGERED, this,
                                            [this](Event&) { press("STARTUP", CheckAdminPopupEvent::specialEvent); });
}

void AddonsMediator::show(AddonsView::Offer offer, bool shown) {
    // Repeated events change nothing. If the art was missing, the view still has no offer, so the
    // next request to show it tries again.
    if (shown == view().hasOffer(offer)) return;
    const bool isSale = offer == AddonsView::sale;
    auto button = shown ? config->getAnimation(isSale ? "sale_btn" : "moreGamesBtn") : nullptr;
    if (button)
        button->addListener(Button::TRIGGERED, this, [this, isSale](Event&) {
            isSale ? press("STARTUP", CheckAdminPopupEvent::sale) : press("MORE_GAMES", CheckAdminPopupEvent::none);
        });
    view().setOffer(offer, button);
}

void AddonsMediator::press(std::string trigger, CheckAdminPopupEvent::Button button) {
    dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound::TAP, SoundOptions{.key = "click"});
    dispatch<CheckAdminPopupEvent>(SalesAndMessagesEvent::CHECK_AND_SHOW_ADMIN_POPUP, std::move(trigger), true, button);
    // Only the sale button is also reported as clicked; events share its "STARTUP" trigger and
    // differ by `button`.
    if (button == CheckAdminPopupEvent::sale)
        dispatch<VerticaForPopupsEvent>(VerticaForPopupsEvent::POPUP_CLICKED, "Sale button");
}

} // namespace zumo
