/*
 * Keeps the current offer of coin packs and the end of its sale. An offer arrives with the
 * player's data or from `FetchInAppItemsCommand`, which also runs after a room is left; both ways
 * lead through `storeData`. Events then tell listeners to read the model.
 */
#include "slots/store/StoreModel.h"

#include "runtime/core/Loop.h"
#include "slots/core/Formats.h"
#include "slots/core/ScreenEvents.h"
#include "slots/store/StoreEvents.h"

namespace zumo {

// Works on a clone, so the server's record stays as it was. An amount is kept twice: `coins`
// becomes formatted text for display, `coinsNum` the plain number.
CoinsPackVO::CoinsPackVO(const Value& pack) : _fields(pack.clone()) {
    _coins = whole(pack["coins"]);
    _fields.set("id", pack["product_id"]);
    _fields.set("discount", pack["coins_discount"]);
    for (auto [amount, asNumber] : {std::pair("coins", "coinsNum"), {"actual_coins", "actualCoinsNum"}}) {
        if (!pack.has(amount)) continue;
        _fields.set(asNumber, whole(pack[amount]));
        _fields.set(amount, formatUint(whole(pack[amount])));
    }
}

void StoreModel::postConstruct() {
    listen(UserModelUpdateEvent::UPDATE_USER_MODEL, &StoreModel::onPlayerData);
    listen(GameUIEvent::LEAVE_ROOM, &StoreModel::onRoomLeft);
}

void StoreModel::onRoomLeft() { dispatch<StoreEvent>(StoreEvent::UPDATE_STORE_MODEL); }

void StoreModel::onPlayerData(UserModelUpdateEvent& event) {
    if (event.updateEventType == UserModelUpdateEvent::INITIALIZE_USER_MODEL) storeData(event.data()["in_app_items"]);
}

void StoreModel::storeData(const Value& offer) {
    if (!offer.isRecord()) return;
    if (auto asset = text(offer["in_app_asset"]); !asset.empty()) _parameters->set("in_app_asset", asset);
    // The time left is counted from `_toldAt`, so the two change together. An offer that names no
    // end leaves both as they were.
    if (offer.has("expires_at")) {
        _expiresAt = text(offer["expires_at"]);
        _toldAt = Loop::current().wallMilliseconds();
    }
    _coinPacks.clear();
    for (auto& pack : offer["data"].items()) _coinPacks.push_back(make<CoinsPackVO>(pack));
    loadArt({}); // the store shall open at once
}

// Told 90 seconds and asked 30500 milliseconds later, it gives 90 - 30 = 60. It never falls below
// 0.
std::int64_t StoreModel::saleSecondsLeft() const {
    return std::max<std::int64_t>(whole(_expiresAt) - (Loop::current().wallMilliseconds() - _toldAt) / 1000, 0);
}

void StoreModel::loadArt(AssetLoaded success, Callback<> failure) {
    auto place = _parameters->text("in_app_asset");
    // Nothing but digits, or nothing at all, is passed on as an asset's id; anything else is taken
    // as the address of an SWF.
    if (place.find_first_not_of("0123456789") == place.npos)
        dispatch<LoadAssetEvent>(LoadAssetEvent::LOAD, place, success, failure);
    else {
        auto art = make<AssetVO>();
        art->id = "";
        art->remoteUrl = place;
        art->cache = true;
        art->type = AssetVO::TYPE_SWF;
        dispatch<LoadAssetEvent>(LoadAssetEvent::LOAD, art, success, failure);
    }
}

void FetchInAppItemsCommand::execute() {
    expectAnswer();
    auto params = make<AMFDataVO>();
    params->send_immediate = true;
    dispatch<AMFCallEvent>(ApplicationEvent::MAKE_AMF_CALL,
                           make<AMFCallVO>("Promotions.getInAppItems", params, answer(&FetchInAppItemsCommand::onOffer),
                                           answer(&FetchInAppItemsCommand::onFailure)));
}

void FetchInAppItemsCommand::onOffer(const Value& offer) {
    model->storeData(offer);
    dispatch<StoreEvent>(StoreEvent::RECEIVE_SALE_TIME, model->expiresAt());
    dispatch<StoreEvent>(StoreEvent::UPDATE_STORE_DATA);
}

void GetStoreDataCommand::execute() {
    dispatch<StoreEvent>(StoreEvent::RECEIVE_STORE_DATA);
    // "" means no sale, while "0" means one that has run out.
    auto left = model->expiresAt().empty() ? std::string() : std::to_string(model->saleSecondsLeft());
    dispatch<StoreEvent>(StoreEvent::RECEIVE_SALE_TIME, left);
}

} // namespace zumo
