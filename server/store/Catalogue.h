#pragma once

#include "server/core/Database.h"

namespace zumo::server {

struct Player;

/// The coin packs, as content/settings/game.json lists them, and the sale: every so many hours each pack gives way for
/// a while to one that holds more for the same money.
class Catalogue {
public:
    /// `store` has the members `coinpacks` and `sale`; without them nothing is sold. `gifts` are those that players buy
    /// for each other.
    Catalogue(Value store, const Value& gifts, Database& database);

    /// The pack of this product, on offer or not: who has paid gets what he paid for, also after a sale, and when the
    /// store has the product no more. Missing when it was never sold.
    Value sold(std::string_view productId) const;
    /// What the client's store shows now.
    Value offer(const Player& player, std::int64_t now) const;

    /// What so much money buys, at the price of the smallest pack.
    std::int64_t coinsFor(double dollars) const;
    /// And at the best price of all.
    std::int64_t mostCoinsFor(double dollars) const;

    /// One pack as the client's popups offer it.
    Value shownPack(std::string_view productId) const;
    /// The one that is no coins but another bonus game, for those games that can be bought; null when there is none.
    Value replayPack() const;
    bool sellsGame(std::string_view game) const;
    /// 0 when there is no sale, or none for him: a publisher's host sells its players coins of its own.
    std::int64_t saleSecondsLeft(const Player& player, std::int64_t now) const;

private:
    Value pack(std::string_view productId) const;

    Value _store;
    Database& _database;
};

} // namespace zumo::server
