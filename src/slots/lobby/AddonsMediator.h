#pragma once

#include "slots/core/GameState.h"
#include "slots/core/LobbyScreenEvent.h"
#include "slots/lobby/AddonsView.h"
#include "slots/promotions/SpecialEvents.h"
#include "slots/settings/ConfigManager.h"

namespace zumo {

/// Shows the buttons that the operator wants beside the lobbies' own, and asks for what is behind them.
class AddonsMediator final : public SlotsMediator<AddonsView> {
    void onRegister() override;
    void onSale(LobbyScreenEvent& event) { show(AddonsView::sale, truthy(event.data())); }
    void onSaleEnabled(LobbyScreenEvent& event) { view().setOfferEnabled(AddonsView::sale, truthy(event.data())); }
    void onMoreGames(LobbyScreenEvent& event) { show(AddonsView::moreGames, truthy(event.data())); }
    void onEvent(SpecialEventsEvent& event);
    void onNoEvent() { show(AddonsView::specialEvent, false); }

    void show(AddonsView::Offer offer, bool shown);
    void press(AddonsView::Offer offer);

    std::string _eventArt;
    Inject<GameState> state;
    Inject<ConfigManager> config;
};

} // namespace zumo
