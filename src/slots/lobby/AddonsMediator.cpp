#include "slots/lobby/AddonsMediator.h"

#include "runtime/core/Json.h"
#include "slots/analytics/AnalyticsEvents.h"
#include "slots/core/SoundEvents.h"
#include "slots/core/Sounds.h"
#include "slots/promotions/SalesAndMessagesEvent.h"

namespace zumo {

void AddonsMediator::onRegister() {
    listen(LobbyScreenEvent::SALE_BUTTON_SHOW, &AddonsMediator::onSale);
    listen(LobbyScreenEvent::SALE_BUTTON_ENABLE, &AddonsMediator::onSaleEnabled);
    listen(LobbyScreenEvent::LOBBY_MORE_GAMES_SHOW, &AddonsMediator::onMoreGames);
    listen(SpecialEventsEvent::ADD_LOBBY_BTN, &AddonsMediator::onEvent);
    listen(SpecialEventsEvent::REMOVE_LOBBY_BTN, &AddonsMediator::onNoEvent);
    for (auto offer : {AddonsView::sale, AddonsView::moreGames}) show(offer, offers->has(offer));
}

void AddonsMediator::onEvent(SpecialEventsEvent& event) {
    auto param = config->getParam(text(event.data()["asset_data"]));
    if (param.empty()) return;
    _eventArt = text(parseJson(param, "asset_data")["lobby_asset_data"]["button"]);
    show(AddonsView::specialEvent, true);
}

void AddonsMediator::show(AddonsView::Offer offer, bool shown) {
    if (shown == view().hasOffer(offer)) return;
    const std::string art[] = {_eventArt, "sale_btn", "moreGamesBtn"};
    auto button = shown ? config->getAnimation(art[offer]) : nullptr;
    if (button) button->addListener(Button::TRIGGERED, this, [this, offer](Event&) { press(offer); });
    view().setOffer(offer, button);
}

void AddonsMediator::press(AddonsView::Offer offer) {
    using Check = CheckAdminPopupEvent;
    dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound::TAP, SoundOptions{.key = "click"});
    dispatch<Check>(SalesAndMessagesEvent::CHECK_AND_SHOW_ADMIN_POPUP,
                    offer == AddonsView::moreGames ? "MORE_GAMES" : "STARTUP", true,
                    offer == AddonsView::sale           ? Check::sale
                    : offer == AddonsView::specialEvent ? Check::specialEvent
                                                        : Check::none);
    if (offer == AddonsView::sale) dispatch<VerticaForPopupsEvent>(VerticaForPopupsEvent::POPUP_CLICKED, "Sale button");
}

} // namespace zumo
