/*
 * Keeps the gift entries of the settings in raw form and turns one into a GiftItemVO whenever it
 * is asked for. Callers may therefore write a remaining time into what they get without touching
 * the catalogue. The entries arrive with the player's data, and until then the list is empty and
 * every lookup finds nothing.
 */
#include "slots/friends/GiftItems.h"

namespace zumo {

namespace {
constexpr double dollarsOfNoPrice = 999;
} // namespace

/// With his data come his prices, and the id of the gift on his profile.
void GiftItems::initialize() {
    _entries = entriesOf(_settings->settings()["gifts"]);
    auto& shown = _player->userVO().gift;
    if (!shown) return;
    auto gift = getGiftItemByID(shown->id);
    if (gift) gift->remainingTime = shown->remainingTime;
    // A shown gift whose id is not in the settings is sent on as an empty Value.
    dispatch<UserModelUpdateEvent>(UserModelUpdateEvent::UPDATE_GIFT, gift ? gift->toAssociativeArray() : Value());
}

Gifts GiftItems::gifts() const {
    Gifts all;
    for (auto& entry : _entries) all.push_back(read(entry));
    return all;
}

Ref<GiftItemVO> GiftItems::getGiftItemByID(std::string_view id) const {
    auto entry = std::ranges::find_if(_entries, [&](auto& entry) { return text(entry["id"]) == id; });
    return id.empty() || entry == _entries.end() ? nullptr : read(*entry);
}

std::string GiftItems::getGiftIconURLByID(std::string_view id) const {
    auto gift = getGiftItemByID(id);
    return gift ? gift->iconURL : "";
}

Ref<GiftItemVO> GiftItems::read(const Value& entry) const {
    auto gift = make<GiftItemVO>();
    gift->id = text(entry["id"]);
    gift->name = _settings->getMessageByID(text(entry["message_id"]));
    gift->type = text(entry["type"]);
    gift->timer = whole(entry["expires_in_mins"]);
    gift->imageURL = text(entry["image_asset_id"]);
    gift->iconURL = text(entry["icon_asset_id"]);
    gift->isPurchasable = looselyEqual(entry["is_purchasable"], 1);
    // What is not for sale has a price in coins and none of the fields below, so the tiers are not
    // looked at.
    if (!gift->isPurchasable) {
        gift->coinsCost = whole(entry["cost_coins"]);
        return gift;
    }
    auto tier = _player->userVO().giftCoinsDiscount;
    auto& costs = entry["cost"];
    // The tiers come as a list or as a record with the number as key: tier 2 is costs[2] in the
    // one and costs["2"] in the other.
    auto& cost = costs.isList() ? costs[tier] : costs[std::to_string(tier)];
    // A missing tier and a tier without a dollar price both end at 999.
    gift->dollars = present(cost) ? number(cost["dollar"], dollarsOfNoPrice) : dollarsOfNoPrice;
    gift->coinsCount = whole(cost["coins"]);
    gift->discount = whole(cost["gift_coin_discount"]);
    // Without a prefix storeItemId stays as it was made; with prefix "a." and id "7" it becomes
    // "a.7".
    if (auto prefix = text(cost["prefix"]); !prefix.empty()) gift->storeItemId = prefix + text(cost["id"]);
    return gift;
}

} // namespace zumo
