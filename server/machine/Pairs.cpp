#include "server/machine/BonusGames.h"

namespace zumo::server {

namespace {
/// Pictures lie face down, two of each. The player turns one after the other, until a picture comes for the second
/// time; that one pays. Which he touches does not matter: `pick` is what he turns next, `rest` what then remains.
void turnPairs(BonusDeal& deal, const char* pick, const char* rest) {
    auto& record = deal.record;
    if (deal.choice.isMissing()) {
        auto deck = Value::list();
        const auto pays = deal.list("pays");
        for (std::size_t i = 0; i < 2 * pays.size(); ++i)
            deck.push(Value::record({{"image", i / 2 + 1}, {"value", whole(pays[i / 2]) * deal.bet.total()}}));
        record.set("deck", deal.shuffled(deck));
    }
    // What has been turned already comes first, for a game that was cut off.
    const auto deck = record["deck"];
    const auto turned = deal.choice.isMissing() ? 0 : static_cast<std::size_t>(whole(record["turned"])) + 1;
    auto remaining = Value::list();
    for (auto i = turned + 1; i < deck.size(); ++i) remaining.push(deck[i]);
    const auto& next = deck[turned];
    bool isSecond = false;
    for (std::size_t i = 0; i < turned; ++i) isSecond |= looselyEqual(deck[i]["image"], next["image"]);
    record.set("turned", turned);
    record.set(pick, next);
    record.set(rest, remaining);
    record.set("match_status", isSecond ? "true" : "false");
    record.set("choices_left", isSecond ? 0 : 1);
    if (isSecond) record.set("feature_earnings", next["value"]);
}
} // namespace

///     bonus 22 postcards
///         pays 6 10 15 25 40    in whole bets, a number for each picture
void postcards(BonusDeal& deal) { turnPairs(deal, "pick_card", "remainning_cards"); }

///     bonus 24 watches
///         pays 10 20 40
void watches(BonusDeal& deal) { turnPairs(deal, "pick_watch", "remainning_watches"); }

} // namespace zumo::server
