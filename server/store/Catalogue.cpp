/*
 * Decides which coin packs a player sees, what money is worth in coins, and what a product once
 * sold still stands for. There are two sources: `_store` is what is on sale now, and the table
 * `products` also remembers what has left the store. The constructor brings that table up to date;
 * afterwards `sold` reads it, while the other methods work from `_store`. Whether a sale is on
 * follows from the clock alone, and `offer` chooses the packs by it.
 */
#include "server/store/Catalogue.h"

#include "runtime/core/Json.h"
#include "server/player/Players.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

namespace zumo::server {

namespace {
/// A pack as the store shows it. `usual` is the one whose place it takes.
Value shown(const Value& pack, const Value& usual) {
    // How many percent more coins than the usual pack, rounded down: 1500 instead of 1000 gives
    // 1500 * 100 / 1000 - 100 = 50, shown as "+50%" with 1000 as `actual_coins`. The lower bound
    // of 1 keeps a usual pack without coins from dividing by zero.
    auto more =
        usual.isMissing() ? 0 : (whole(pack["coins"]) * 100 / std::max<std::int64_t>(whole(usual["coins"]), 1)) - 100;
    auto entry = Value::record({{"product_id", pack["product_id"]},
                                {"coins", pack["coins"]},
                                {"dollar_value", pack["dollar"]},
                                {"dollar", "$" + text(pack["dollar"])},
                                {"price_discount", more > 0 ? fmt::format("+{}%", more) : "0%"},
                                {"coins_discount", std::to_string(more)},
                                {"description", pack["description"]},
                                {"highlight", pack.has("highlight") ? pack["highlight"] : Value("0")},
                                {"selected", pack.has("selected") ? pack["selected"] : Value("0")}});
    if (more > 0) entry.set("actual_coins", usual["coins"]);
    auto freePlays = whole(pack["free_plays"]);
    entry.set("free_plays", freePlays > 0 ? fmt::format("+ {} FREE PLAYS", freePlays) : "");
    return entry;
}
} // namespace

/// The device's store brings a receipt again and again until it is answered, whatever is sold by then. So the database
/// keeps what each product is worth.
Catalogue::Catalogue(Value store, const Value& gifts, Database& database)
    : _store(std::move(store)), _database(database) {
    // The queries below need the table `credits` with its column `free_plays`, which the
    // constructor of `Credits` makes, so that one has to run first on this database.
    _database.run("CREATE TABLE IF NOT EXISTS products (id TEXT PRIMARY KEY, pack TEXT NOT NULL) WITHOUT ROWID");
    const auto keep = [&](const std::string& id, const Value& pack) {
        _database.run("INSERT OR REPLACE INTO products (id, pack) VALUES (?, ?)", {id, toJson(pack)});
    };
    // A later `keep` replaces an earlier one of the same product, so the sources run from the
    // weakest to the strongest: old credits, and those only for products not yet known, then
    // gifts, then the coin packs of today. Rows of products that none of them names stay as they
    // are.
    Database::Transaction transaction(_database);
    // Earlier versions have noted only what they have credited.
    for (auto& row : _database.run("SELECT product, min(coins) AS coins, min(cents) AS cents FROM credits "
                                   "WHERE coins > 0 AND cents > 0 AND product NOT IN (SELECT id FROM products) "
                                   "GROUP BY product"))
        keep(text(row["product"]), Value::record({{"coins", row["coins"]}, {"dollar", number(row["cents"]) / 100}}));
    // Only gifts whose first cost is in dollars are products of the device's store; prefix and id
    // together make the name that its receipts carry.
    for (auto& gift : gifts.items())
        if (auto& cost = gift["cost"][0]; number(cost["dollar"], 0) > 0)
            keep(text(cost["prefix"]) + text(cost["id"]), cost);
    for (auto& pack : _store["coinpacks"].items()) keep(text(pack["product_id"]), pack);
    // Nor how many free plays those were.
    for (auto& row : _database.run("SELECT DISTINCT product FROM credits WHERE free_plays IS NULL")) {
        // `sold` reads the table that was filled just above, so this step must stay behind the
        // others.
        const auto pack = sold(text(row["product"]));
        const auto cents = std::max<std::int64_t>(std::llround(number(pack["dollar"], 0) * 100), 1);
        // A credit may stand for several packs at once: with 3 free plays for 499 cents, one of
        // 998 cents gets 3 * 2 = 6. One that cost nothing still counts as a single pack and gets
        // 3. Rows that have a number are left alone, so a second start changes nothing.
        _database.run("UPDATE credits SET free_plays = ? * max(cents / ?, 1) WHERE product = ? AND free_plays IS NULL",
                      {whole(pack["free_plays"]), cents, row["product"]});
    }
    transaction.commit();
}

Value Catalogue::sold(std::string_view productId) const {
    auto rows = _database.run("SELECT pack FROM products WHERE id = ?", {productId});
    return rows.empty() ? Value() : parseJson(rows.front()["pack"].asText(), "product");
}

// Looks only among the packs of today, unlike `sold`, and gives a missing value for any other
// product.
Value Catalogue::pack(std::string_view productId) const {
    auto packs = _store["coinpacks"].items();
    auto found = std::ranges::find_if(packs, [&](auto& pack) { return text(pack["product_id"]) == productId; });
    return found == packs.end() ? Value() : *found;
}

// The first pack with coins counts as the smallest, so the list has to begin with the small ones.
// If that is 1000 coins for 2 dollars, 5 dollars are worth 2500. Without such a pack it is 0.
std::int64_t Catalogue::coinsFor(double dollars) const {
    auto& packs = _store["coinpacks"].items();
    auto smallest = std::ranges::find_if(packs, [](auto& pack) { return whole(pack["coins"]) > 0; });
    if (smallest == packs.end()) return 0;
    return std::llround(number((*smallest)["coins"], 0) / number((*smallest)["dollar"], 1) * dollars);
}

// Goes through all packs, also those of a sale or a popup. With 1000 coins for 2 dollars and 6000
// for 10, the second is the better price, and 5 dollars are worth 3000. Packs without a price are
// passed over, since they would divide by zero.
std::int64_t Catalogue::mostCoinsFor(double dollars) const {
    double most = 0;
    for (auto& pack : _store["coinpacks"].items())
        if (const auto price = number(pack["dollar"], 0); price > 0)
            most = std::max(most, number(pack["coins"], 0) / price * dollars);
    return std::llround(most);
}

Value Catalogue::shownPack(std::string_view productId) const {
    auto pack = this->pack(productId);
    return pack.isMissing() ? Value(nullptr) : shown(pack, {});
}

Value Catalogue::replayPack() const { return shownPack(text(_store["replay"]["product_id"])); }

bool Catalogue::sellsGame(std::string_view game) const {
    return std::ranges::any_of(_store["replay"]["games"].items(), [&](auto& sold) { return text(sold) == game; });
}

// Sales begin at whole multiples of the period since 1970, so nothing has to be stored. With 2
// hours in every 24, `now % every` = 3600 leaves 7200 - 3600 = 3600 seconds, and from 7200 on it
// is 0. A period of 0 means no sales and must not reach the remainder.
std::int64_t Catalogue::saleSecondsLeft(const Player& player, std::int64_t now) const {
    if (!player.hostId.empty()) return 0;
    auto every = whole(_store["sale"]["every_hours"]) * 3600;
    return every > 0 ? std::max<std::int64_t>(whole(_store["sale"]["hours"]) * 3600 - now % every, 0) : 0;
}

Value Catalogue::offer(const Player& player, std::int64_t now) const {
    auto left = saleSecondsLeft(player, now);
    auto packs = Value::list();
    for (auto& pack : _store["coinpacks"].items()) {
        auto usual = this->pack(text(pack["instead_of"]));
        // Without a sale this takes the packs that replace no other, during one only those that
        // do; a pack with no counterpart is then not shown. Packs marked `only_in_popup` are left
        // out both times and can be had through `shownPack`.
        if (usual.isMissing() == (left == 0) && !pack.has("only_in_popup")) packs.push(shown(pack, usual));
    }
    // Not "": a client that has once heard that takes no later sale for its countdown.
    return Value::record({{"in_app_asset", "1079"}, {"expires_at", std::to_string(left)}, {"data", packs}});
}

} // namespace zumo::server
