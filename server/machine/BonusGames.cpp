/*
 * Finds the function that plays a bonus game by its name, closes games that can no longer be
 * played, and gives the games their common tools. A game reads its settings through list, number
 * and pick, which let a theme write one value or several, and writes its outcome into the record.
 * Free spins, the plainest game, stand here too and show the pattern.
 */
#include "server/machine/BonusGames.h"

#include <algorithm>

namespace zumo::server {

namespace {
// Several names may lead to one function, as the first three do. The search stops at the first
// match, so a name should stand here once.
constexpr std::pair<std::string_view, BonusGame> games[] = {{"free-spins", freeSpins},
                                                            {"respins", freeSpins},
                                                            {"nine-reels", freeSpins},
                                                            {"meter-spins", meterSpins},
                                                            {"coin-pick", coinPick},
                                                            {"wild-pick", wildPick},
                                                            {"ways-pick", waysPick},
                                                            {"multiplier-pick", multiplierPick},
                                                            {"hi-lo", hiLo},
                                                            {"reel-wheel", reelWheel},
                                                            {"race", race},
                                                            {"map-picks", mapPicks},
                                                            {"stone-pairs", stonePairs},
                                                            {"dice-board", diceBoard},
                                                            {"postcards", postcards},
                                                            {"watches", watches},
                                                            {"big-wheel", bigWheel},
                                                            {"alien-shots", alienShots},
                                                            {"coins", coins},
                                                            {"tile-match", tileMatch},
                                                            {"quick-pay", quickPay},
                                                            {"risk-wheel", riskWheel}};
} // namespace

BonusGame bonusGame(std::string_view name) {
    auto game = std::ranges::find(games, name, &std::pair<std::string_view, BonusGame>::first);
    return game == std::end(games) ? nullptr : game->second;
}

// With a bet of 2 on 20 lines a game is usually worth 25 * 2 * 20 = 1000. If 4 of 10 free spins
// are left and 300 is earned, that makes 300 + 4 * 100 = 700. A game without spins that has earned
// 300 comes to 1000.
void payDropped(Value& meters, Value& bonus) {
    const auto spins = whole(bonus["feature_total_count"]), left = whole(bonus["feature_pending_count"]);
    // Nothing is open any more, so the earnings stand as they are.
    if (whole(bonus["choices_left"]) <= 0 && (spins == 0 || left <= 0)) return;
    // The jackpot is set aside and added again below, so that it cannot hide how little the game
    // itself has earned when the larger amount is chosen.
    const auto jackpot = whole(bonus["jackpot_win"]), earned = whole(bonus["feature_earnings"]) - jackpot;
    // Earlier versions have not noted what it is worth.
    const auto usual = betsOfAGame * whole(bonus["bet_per_line"]) * whole(bonus["lines"]);
    const auto noted = [&](const char* worth, std::int64_t other) {
        return bonus.has(worth) ? whole(bonus[worth]) : other;
    };
    // The division by spins is reached only when there are some.
    const auto won =
        spins > 0 ? earned + left * noted("spin_worth", usual / spins) : std::max(earned, noted("worth", usual));
    bonus.set("feature_earnings", won + jackpot);
    bonus.set("choices_left", 0);
    bonus.set("feature_pending_count", 0); // some count turns of their own there
    bonus.erase("bonus_wins");
    // Only the part still held goes back; a jackpot already won stays in the earnings.
    returnJackpot(meters, bonus);
}

// A single value comes back as a list of one, so callers can index it and take the last place
// without a check.
Value BonusDeal::list(const char* word) const {
    auto& said = settings[word];
    if (said.isList() && !said.empty()) return said;
    if (said.isMissing()) machine.fail("a bonus game wants the word \"{}\"", word);
    return Value::list({said});
}

// With `spins 7 10 15`, grade 1 gives 10, and grade 4 gives 15.
std::int64_t BonusDeal::number(const char* word) const {
    auto all = list(word);
    return whole(all[std::min(static_cast<std::size_t>(grade), all.size() - 1)]);
}

// A test's wish must be among the theme's values, or the machine fails; it cannot bring in a value
// of its own.
Value BonusDeal::pick(const char* word) const {
    auto all = list(word);
    auto& wished = settings["pick"];
    for (auto& item : all.items())
        if (looselyEqual(item, wished)) return item;
    if (!wished.isMissing()) machine.fail("\"{}\" has no {}", word, text(wished));
    return all[dice.below(all.size())];
}

// Swaps the last open place with any open one, itself included, and closes it. Leaving itself out
// would make some orders impossible. The work is done on a clone, so the given list keeps its
// order.
Value BonusDeal::shuffled(Value list) const {
    auto mixed = list.clone();
    for (auto left = mixed.size(); left > 1; --left) {
        auto other = static_cast<std::size_t>(dice.below(left));
        auto last = mixed[left - 1];
        mixed.edit(left - 1) = mixed[other];
        mixed.edit(other) = last;
    }
    return mixed;
}

// Both counts start equal; the pending one tells what is left, and payDropped needs the total to
// value a single spin.
void BonusDeal::giveFreeSpins(std::int64_t count) {
    record.set("feature_pending_count", count);
    record.set("feature_total_count", count);
}

// Fewer coins than lines means fewer lines: 8 coins on 20 lines play 8 lines at 1. With 103 coins
// each of the 20 lines gets 5, and the odd 3 are not played. The lower bound of 1 avoids dividing
// by zero when there are no coins.
void BonusDeal::stake(std::int64_t coins) {
    bet.lines = static_cast<int>(std::min<std::int64_t>(bet.lines, coins));
    bet.perLine = coins / std::max(bet.lines, 1);
}

/// As many as the theme gives, more for a better win.
///
///     bonus 25 free-spins
///         spins 7 10 15
///         again 5           more for bonus symbols in free spins; none when left out
///         multiplier 2      for all of their wins; 1 when left out
void freeSpins(BonusDeal& deal) {
    if (deal.settings.has("multiplier")) deal.record.set("multiplier", deal.settings["multiplier"]);
    deal.giveFreeSpins(deal.number("spins"));
}

} // namespace zumo::server
