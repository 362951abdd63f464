#include "server/store/Catalogue.h"

#include <algorithm>
#include <cmath>

namespace zumo::server {

namespace {
/// A pack as the store shows it. `usual` is the one whose place it takes.
Value shown(const Value& pack, const Value& usual) {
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

Value Catalogue::pack(std::string_view productId) const {
    auto packs = _store["coinpacks"].items();
    auto found = std::ranges::find_if(packs, [&](auto& pack) { return text(pack["product_id"]) == productId; });
    return found == packs.end() ? Value() : *found;
}

std::int64_t Catalogue::coinsFor(double dollars) const {
    auto& packs = _store["coinpacks"].items();
    auto smallest = std::ranges::find_if(packs, [](auto& pack) { return whole(pack["coins"]) > 0; });
    if (smallest == packs.end()) return 0;
    return std::llround(number((*smallest)["coins"], 0) / number((*smallest)["dollar"], 1) * dollars);
}

Value Catalogue::shownPack(std::string_view productId) const {
    auto pack = this->pack(productId);
    return pack.isMissing() ? Value(nullptr) : shown(pack, {});
}

Value Catalogue::replayPack() const { return shownPack(text(_store["replay"]["product_id"])); }

bool Catalogue::sellsGame(std::string_view game) const {
    return std::ranges::any_of(_store["replay"]["games"].items(), [&](auto& sold) { return text(sold) == game; });
}

std::int64_t Catalogue::saleSecondsLeft(std::int64_t now) const {
    auto every = whole(_store["sale"]["every_hours"]) * 3600;
    return every > 0 ? std::max<std::int64_t>(whole(_store["sale"]["hours"]) * 3600 - now % every, 0) : 0;
}

Value Catalogue::offer(std::int64_t now) const {
    auto left = saleSecondsLeft(now);
    auto packs = Value::list();
    for (auto& pack : _store["coinpacks"].items()) {
        auto usual = this->pack(text(pack["instead_of"]));
        if (usual.isMissing() == (left == 0) && !pack.has("only_in_popup")) packs.push(shown(pack, usual));
    }
    // Not "": a client that has once heard that takes no later sale for its countdown.
    return Value::record({{"in_app_asset", "1079"}, {"expires_at", std::to_string(left)}, {"data", packs}});
}

} // namespace zumo::server
