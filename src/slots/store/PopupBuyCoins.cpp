/*
 * Shows the coin packs of the store in ready-made art and carries a purchase from the click to its
 * outcome. The popup fills the slots and sends a purchase event; its mediator loads the art,
 * passes that event on to the game and waits for success or failure. Both compare the purchase
 * with the one remembered from this popup, so the answer to another purchase changes nothing here.
 * While one is under way, the loading flag keeps further clicks from buying.
 */
#include "slots/store/PopupBuyCoins.h"

#include "runtime/vector/Stage.h"
#include "runtime/vector/TextField.h"
#include "slots/analytics/AnalyticsEvents.h"
#include "slots/core/Formats.h"
#include "slots/core/Plaque.h"
#include "slots/core/ScreenEvents.h"
#include "slots/core/SoundEvents.h"
#include "slots/core/Sounds.h"
#include "slots/host/QelEvents.h"
#include "slots/store/Purchases.h"

namespace zumo {

namespace {
constexpr std::size_t MAX_SLOTS = 6;
constexpr std::string_view chosen = "selected";
} // namespace

void PopupBuyCoins::construct(const Ref<vec::Clip>& background, const std::vector<Ref<CoinsPackVO>>& packs) {
    _background = background;
    _slots = background->find<vec::Sprite>("slots_box");
    if (auto* close = background->find<vec::Clip>("mc_close"))
        _close = make<MovieclipButton>(Ref(close), [this] { this->close(); });
    if (auto* buy = background->find<vec::Clip>("mc_buy"))
        _buy = make<MovieclipButton>(Ref(buy), [this] { buyChosen(); });
    showLoadingIcon(false);
    // The listeners are added once and hold the slot's index, not its pack, so they stay right
    // when a later update brings other packs.
    for (std::size_t i = 0; i < MAX_SLOTS; ++i) {
        auto* clip = slot(i);
        if (!clip) continue;
        // Without this the parts inside a slot would be targets of the mouse themselves; now the
        // slot answers as a whole.
        clip->setMouseChildren(false);
        clip->setButtonMode(true);
        clip->addListener(vec::MouseEvent::CLICK, this, [this, i](Event&) {
            if (_loading) return;
            choose(i);
            buy(i);
        });
    }
    update(packs);
}

// Null when the art has no such slot or is already gone, so callers have to check.
vec::Clip* PopupBuyCoins::slot(std::size_t index) const {
    return _slots ? _slots->childNamed<vec::Clip>(fmt::format("slot_{}", index)) : nullptr;
}

// Runs at the start and again with each new offer. All slots are hidden first, as a shorter list
// would otherwise leave old packs on show; fill brings back those in use. Packs beyond the sixth
// are dropped, and if several are marked as selected the first is chosen, if none, slot 0.
void PopupBuyCoins::update(const std::vector<Ref<CoinsPackVO>>& packs) {
    _packs = packs;
    _packs.resize(std::min(_packs.size(), MAX_SLOTS));
    if (!_slots) return;
    for (auto& child : _slots->children()) child->setVisible(false);
    auto first = std::ranges::find_if(_packs, [](auto& pack) { return pack->text("selected") == "1"; });
    for (std::size_t i = 0; i < _packs.size(); ++i) fill(i);
    if (!_packs.empty()) choose(first == _packs.end() ? 0 : static_cast<std::size_t>(first - _packs.begin()));
}

// The art decides what is shown: a text field gets the pack's entry of the same name. Renaming a
// field in the art therefore changes what it displays.
void PopupBuyCoins::fill(std::size_t index) {
    auto* clip = slot(index);
    if (!clip) return;
    auto& pack = *_packs[index];
    clip->setVisible(true);
    clip->forEachBelow([&](vec::DisplayObject& part) {
        auto* field = dynamic_cast<vec::TextField*>(&part);
        const bool isNamed = field && !field->name().starts_with("instance"); // others are the art's own words
        if (isNamed)
            field->setText(pack.text(field->name())); // what this pack doesn't tell, the last one may have told
    });
    bool isCheaper = pack.text("price_discount") != "0%";
    for (auto* name : {"strike_container", "usd"})
        if (auto* part = clip->find(name)) part->setVisible(isCheaper);
    if (auto* plays = clip->find("free_plays_mc")) plays->setVisible(!pack.text("free_plays").empty());
    if (auto* badge = clip->find<vec::Clip>("highlight")) {
        auto kind = pack.text("highlight");
        // The badge needs a frame labelled like the pack's highlight; without one it is hidden
        // rather than sent to a label that isn't there.
        badge->setVisible(badge->frameNamed(kind) > 0);
        if (badge->visible()) badge->gotoAndStop(kind);
    }
}

// The choice is stored nowhere but in the clip's frame label, which buyChosen reads back. The
// others alternate by index: with slot 1 chosen, slots 0 to 3 show normal0, selected, normal0 and
// normal1.
void PopupBuyCoins::choose(std::size_t index) {
    for (std::size_t i = 0; i < _packs.size(); ++i)
        if (auto* clip = slot(i)) clip->gotoAndStop(i == index ? chosen : i % 2 ? "normal1" : "normal0");
}

void PopupBuyCoins::buyChosen() {
    for (std::size_t i = 0; i < _packs.size() && !_loading; ++i)
        if (auto* clip = slot(i); clip && clip->currentLabel() == chosen) return buy(i);
}

// The index is checked because all six slots have listeners, even when there are fewer packs. It
// is kept for placeOfPurchase, and loading begins before the event goes out, so an outcome that
// arrives during the dispatch can still end it.
void PopupBuyCoins::buy(std::size_t index) {
    if (index >= _packs.size()) return;
    _bought = index;
    showLoadingIcon(true);
    auto& pack = _packs[index];
    auto purchase = make<PurchaseVO>();
    purchase->productId = pack->id();
    purchase->coins = pack->coins();
    purchase->dollars = number(pack->fields()["dollar_value"], 0);
    purchase->coinPack = pack;
    purchase->discount = pack->text("coins_discount");
    dispatchNativeEvent<PurchaseEvent>(InAppPurchaseEvent::MAKE_PURCHASE, purchase);
}

// The flag is set before the art is looked for, so buying stays blocked or free as asked even when
// there is no animation to show.
void PopupBuyCoins::showLoadingIcon(bool loading) {
    _loading = loading;
    if (!_background) return;
    if (auto* animation = _background->find<vec::Clip>("loading_anim")) {
        animation->setVisible(loading);
        loading ? animation->play() : animation->stop();
    }
    for (auto& button : {_close, _buy})
        if (button) loading ? button->selectedMode() : button->resetMode();
}

// The centre of the bought slot, measured in the parent of the popup's content. A missing slot or
// parent gives a default point.
Point PopupBuyCoins::placeOfPurchase() const {
    auto* clip = slot(_bought);
    return clip && flashContent()->parent() ? clip->boundsIn(*flashContent()->parent()).center() : Point{};
}

void PopupBuyCoins::cleanUp() {
    _close = _buy = nullptr;
    _slots = nullptr;
    _background = nullptr;
    SlotsPopup::cleanUp();
}

// The purchase events are heard from the start, but new offers only once the art is there, since
// they write into it. A file without children is treated like a failed load: both hand over null.
void PopupBuyCoinsMediator::open() {
    listenToView(InAppPurchaseEvent::MAKE_PURCHASE, &PopupBuyCoinsMediator::onBuy);
    listen(InAppPurchaseEvent::PURCHASE_TRANSACTION_SUCCESS, &PopupBuyCoinsMediator::onSuccess);
    listen(InAppPurchaseEvent::PURCHASE_TRANSACTION_FAIL, &PopupBuyCoinsMediator::onFailure);
    auto loaded = [this](const AssetContent& content) {
        auto file = content.as<vec::Clip>();
        useArt(file && !file->children().empty() ? cast<vec::Clip>(file->children().front()) : nullptr);
    };
    model->loadArt(AssetLoaded(this, loaded), Callback<>(this, [this] { useArt(nullptr); }));
}

void PopupBuyCoinsMediator::onArt() {
    view().construct(Ref(&art()), model->coinPacks());
    listen(StoreEvent::UPDATE_STORE_DATA, &PopupBuyCoinsMediator::onOffer);
    showSale();
}

// Called at the start, with each offer and when the timer runs out. The old timer is cleaned up
// first, so that two never write the time at once. When no seconds are left and the model says the
// sale is over, a new store model is asked for.
void PopupBuyCoinsMediator::showSale() {
    if (auto last = std::exchange(_saleTime, nullptr)) last->cleanUp();
    const auto left = model->saleSecondsLeft();
    if (auto* sale = art().find("sale_mc")) sale->setVisible(left > 0);
    if (left > 0) {
        _saleTime = make<TimerButton>([this](const std::string& time) { write("time_txt", time); }, left);
        _saleTime->addListener(TimerButton::TIME_EXPIRES, this, &PopupBuyCoinsMediator::showSale);
        view().addChild(_saleTime);
    } else if (model->isSaleOver()) {
        dispatch<StoreEvent>(StoreEvent::UPDATE_STORE_MODEL);
    }
}

void PopupBuyCoinsMediator::onOffer() {
    view().update(model->coinPacks());
    popups->onNewOffer();
    showSale();
}

void PopupBuyCoinsMediator::onBuy(PurchaseEvent& event) {
    // Remembered before the event is passed on, because the outcome is matched against it.
    _purchase = event.purchase;
    dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound::TAP, SoundOptions{.key = "click"});
    dispatch<PurchaseEvent>(InAppPurchaseEvent::MAKE_PURCHASE, event.purchase);
    dispatch<VerticaForPopupsEvent>(VerticaForPopupsEvent::POPUP_CLICKED, "Buy Coins button inside store");
}

// Loading ends for any success of this purchase, but the message, the sound and the flying coins
// need a reward in coins.
void PopupBuyCoinsMediator::onSuccess(PurchaseEvent& event) {
    if (event.purchase != _purchase) return;
    view().showLoadingIcon(false);
    auto& record = event.data();
    if (!present(record["reward"]["coins"])) return;
    dispatch<PlaqueEvent>(PlaqueEvent::SHOW,
                          PlaqueParamVO::message("Purchase Success!", purchaseMessage(*config, record)), true);
    dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound::COINS, SoundOptions{.key = "collectBonus"});
    dispatch<FlyCoinsEvent>(FlyCoinsEvent::FLY, view().placeOfPurchase(), 24);
}

// A mistaken purchase just frees the popup. Otherwise the loading state lasts until the player
// closes the error plaque, so nothing can be bought beneath it.
void PopupBuyCoinsMediator::onFailure(PurchaseEvent& event) {
    if (event.purchase != _purchase) return;
    if (_purchase->isMistaken) return view().showLoadingIcon(false);
    auto plaque = make<PlaqueParamVO>("purchase_error");
    plaque->closed = Callback<const std::string&>(this, [this](const std::string&) { view().showLoadingIcon(false); });
    dispatch<PlaqueEvent>(PlaqueEvent::SHOW, plaque, true);
}

// Where the host sells coins, its own store opens and is told how many are needed; otherwise this
// popup is requested.
void StorePopupOpenCommand::execute() {
    if (player->host.sellsCoins)
        dispatch<QelGameEvent>(QelGameEvent::OPEN_QEL_STORE, event<StorePopupOpenEvent>().coinsNeeded);
    else
        dispatch<PopupRequest<PopupBuyCoins>>(PopupCreateEvent::CREATE, make<PopupParamVO>(), true);
}

} // namespace zumo
