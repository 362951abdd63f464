#pragma once

#include "slots/core/LobbyScreenEvent.h"
#include "slots/lobby/AddonsView.h"
#include "slots/promotions/SalesAndMessagesEvent.h"
#include "slots/promotions/SpecialEvents.h"
#include "slots/settings/ConfigManager.h"

namespace zumo {

/// Which buttons the operator wants beside the lobbies' own, also while the player is in a machine.
class LobbyOffers final : public SlotsActor {
public:
    void postConstruct() override {
        listen(LobbyScreenEvent::SALE_BUTTON_SHOW, &LobbyOffers::onSale);
        listen(LobbyScreenEvent::LOBBY_MORE_GAMES_SHOW, &LobbyOffers::onMoreGames);
        listen(SpecialEventsEvent::ADD_LOBBY_BTN, &LobbyOffers::onEvent);
        listen(SpecialEventsEvent::REMOVE_LOBBY_BTN, &LobbyOffers::onNoEvent);
    }
    /// The parameters that name the events' art.
    const std::set<std::string>& events() const { return _events; }
    bool has(AddonsView::Offer offer) const { return offer == AddonsView::sale ? _hasSale : _hasMoreGames; }

private:
    void onSale(LobbyScreenEvent& event) { _hasSale = truthy(event.data()); }
    void onMoreGames(LobbyScreenEvent& event) { _hasMoreGames = truthy(event.data()); }
    void onEvent(SpecialEventsEvent& event) { _events.insert(text(event.data()["asset_data"])); }
    void onNoEvent(SpecialEventsEvent& event) { _events.erase(text(event.data()["asset_data"])); }

    bool _hasSale = false, _hasMoreGames = false;
    std::set<std::string> _events;
};

/// Shows the buttons that the operator wants beside the lobbies' own, and asks for what is behind them.
class AddonsMediator final : public SlotsMediator<AddonsView> {
    void onRegister() override;
    void onSale(LobbyScreenEvent& event) { show(AddonsView::sale, truthy(event.data())); }
    void onSaleEnabled(LobbyScreenEvent& event) { view().setOfferEnabled(AddonsView::sale, truthy(event.data())); }
    void onMoreGames(LobbyScreenEvent& event) { show(AddonsView::moreGames, truthy(event.data())); }
    void onEvent(SpecialEventsEvent& event) { addEvent(text(event.data()["asset_data"])); }
    void onNoEvent(SpecialEventsEvent& event) { view().removeEvent(text(event.data()["asset_data"])); }

    void addEvent(const std::string& name);
    void show(AddonsView::Offer offer, bool shown);
    void press(std::string trigger, CheckAdminPopupEvent::Button button);

    Inject<LobbyOffers> offers;
    Inject<ConfigManager> config;
};

} // namespace zumo
