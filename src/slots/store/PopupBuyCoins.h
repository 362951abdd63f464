#pragma once

#include "runtime/vector/Clip.h"
#include "slots/core/SlotsCommand.h"
#include "slots/core/SlotsPlayer.h"
#include "slots/popups/PopupManager.h"
#include "slots/settings/ConfigManager.h"
#include "slots/shell/Popup.h"
#include "slots/store/PurchaseVO.h"
#include "slots/toolkit/MovieclipButton.h"
#include "slots/toolkit/TimerButton.h"

namespace zumo {

/// The coin store: a slot for each pack, of which a tap buys. Its art comes from the server; it shows whatever fields
/// of a pack it has texts for.
class PopupBuyCoins final : public SlotsPopup {
public:
    PopupBuyCoins() { id = "store"; }

    void construct(const Ref<vec::Clip>& background, const std::vector<Ref<CoinsPackVO>>& packs);
    /// Shows other packs.
    void update(const std::vector<Ref<CoinsPackVO>>& packs);
    /// While the player pays, nothing else can be bought, and only the back key leads out.
    void showLoadingIcon(bool loading);
    void cleanUp() override;

    /// In the middle of the slot that was bought from last, as the classic layers measure.
    Point placeOfPurchase() const;

private:
    vec::Clip* slot(std::size_t index) const;
    void fill(std::size_t index);
    void choose(std::size_t index);
    void buyChosen();
    void buy(std::size_t index);

    Ref<vec::Clip> _background;
    vec::Sprite* _slots = nullptr;
    Ref<MovieclipButton> _close, _buy;
    std::vector<Ref<CoinsPackVO>> _packs; ///< no more than there are slots
    std::size_t _bought = 0;
    bool _loading = false;
};

class PopupBuyCoinsMediator final : public SlotsPopupMediator<PopupBuyCoins> {
    void open() override;
    void onArt() override;
    /// And its time. When that is over, the packs are others.
    void showSale();
    void onOffer();
    void onBuy(PurchaseEvent& event);
    void onSuccess(PurchaseEvent& event);
    void onFailure(PurchaseEvent& event);

    Ref<PurchaseVO> _purchase; ///< under way
    Ref<TimerButton> _saleTime;
    Inject<StoreModel> model;
    Inject<PopupManager> popups;
    Inject<ConfigManager> config;
};

/// Opens the store.
class StorePopupOpenCommand final : public SlotsCommand {
    void execute() override;
    Inject<SlotsPlayer> player;
};

} // namespace zumo
