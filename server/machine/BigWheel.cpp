#include "server/machine/BonusGames.h"

namespace zumo::server {

/// A wheel that turns several times and pays for each.
///
///     bonus 39 big-wheel
///         turns 3 4 5       more for a better win
///         pays 40 100 ...   in bets per line, place by place
///
/// The first turn is drawn when the game is won, and each of the others while the one before it turns.
void bigWheel(BonusDeal& deal) {
    auto& record = deal.record;
    const auto pays = deal.list("pays");
    // A test's `pick` is the place.
    const auto place = deal.settings.has("pick") ? whole(deal.settings["pick"]) : deal.dice.below(pays.size());
    const auto value = whole(pays[static_cast<std::size_t>(place)]), win = value * deal.bet.perLine;
    const auto left = deal.choice.isMissing() ? deal.number("turns") - 1 : whole(record["feature_pending_count"]) - 1;
    record.set("wheel_position", place);
    record.set("wheel_value", value);
    record.set("spin_win", win);
    record.set("feature_earnings", whole(record["feature_earnings"]) + win);
    record.set("feature_pending_count", left);
    record.set("choices_left", left);
}

} // namespace zumo::server
