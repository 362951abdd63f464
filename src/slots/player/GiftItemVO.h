#pragma once

#include "slots/core/VOBase.h"

namespace zumo {

/// A gift: a virtual good that its receiver can show on his profile for a while, or a pack of coins that he collects.
class GiftItemVO final : public VOBase {
public:
    static constexpr std::string_view VIRTUAL_GOODS_TYPE = "virtual"; ///< contract
    static constexpr std::string_view COINS_PACK_TYPE = "coins";

    std::string id;
    std::string name;
    std::string type;
    std::string imageURL;           ///< these two are ids of assets, whatever they are called
    std::string iconURL;            ///< the small one, for the corner of a player's picture
    std::int64_t timer = 0;         ///< minutes that it can be shown; 0: for ever
    std::int64_t remainingTime = 0; ///< seconds that are left of them

    // What it costs whoever sends it
    bool isPurchasable = false; ///< it is bought in the store, for money; all others are paid in coins
    std::int64_t coinsCost = 0;
    double dollars = 0;
    std::int64_t discount = 0;
    std::string storeItemId;
    std::int64_t coinsCount = 0; ///< what the receiver finds in a pack of coins

    // Of a gift that somebody sent
    std::string giftSQLTableID; ///< names this one delivery
    bool isGiftedBack = false;  ///< it thanks for a gift of the player's own

    bool lastsForEver() const { return timer == 0; }

    void fields(Fields& f) override {
        f("id", id)("name", name)("type", type)("imageURL", imageURL)("iconURL", iconURL)("timer", timer);
        f("remainingTime", remainingTime)("isPurchasable", isPurchasable)("coinsCost", coinsCost)("dollars", dollars);
        f("discount", discount)("storeItemId", storeItemId)("coinsCount", coinsCount);
        f("giftSQLTableID", giftSQLTableID)("isGiftedBack", isGiftedBack);
    }
};

} // namespace zumo
