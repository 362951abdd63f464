#pragma once

#include "runtime/core/Value.h"

namespace zumo::server {

/// The coin packs, as content/settings/game.json lists them, and the sale: every so many hours each pack gives way for
/// a while to one that holds more for the same money.
class Catalogue {
public:
    /// `store` has the members `coinpacks` and `sale`; without them nothing is sold.
    explicit Catalogue(Value store) : _store(std::move(store)) {}

    /// The pack of this product, on offer or not: who has paid during a sale gets what he paid for. Or missing.
    Value pack(std::string_view productId) const;
    /// What the client's store shows now.
    Value offer(std::int64_t now) const;

    /// What so much money buys, at the price of the smallest pack.
    std::int64_t coinsFor(double dollars) const;

    /// One pack as the client's popups offer it.
    Value shownPack(std::string_view productId) const;
    /// The one that is no coins but another bonus game, for those games that can be bought; null when there is none.
    Value replayPack() const;
    bool sellsGame(std::string_view game) const;
    /// 0 when there is no sale.
    std::int64_t saleSecondsLeft(std::int64_t now) const;

private:
    Value _store;
};

} // namespace zumo::server
