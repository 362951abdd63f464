/*
 * Plays one step of a guessing game per call and keeps its state between calls in the deal's
 * record. The first call has no choice yet, so it draws a number and sets the counters; each later
 * one judges a guess and puts the next number in place. Both then share the code that turns the
 * rung into winnings.
 */
#include "server/machine/BonusGames.h"

namespace zumo::server {

/// Is the next number higher or lower? Who guesses right climbs a rung.
///
///     bonus 10 hi-lo
///         rounds 6
///         numbers 1 2 3 4 5 6 7 8 9
///         pays 1 3 6 10 16 25 40    rungs, in whole bets
void hiLo(BonusDeal& deal) {
    auto& record = deal.record;
    const auto numbers = deal.list("numbers");
    if (deal.choice.isMissing()) {
        record.set("number_to_show", deal.pick("numbers"));
        record.set("rounds_left", deal.number("rounds"));
        record.set("pays_index", 0);
    } else {
        const auto shown = whole(record["number_to_show"]);
        auto others = Value::list();
        std::size_t higher = 0;
        for (auto& number : numbers.items())
            if (whole(number) != shown) {
                others.push(number);
                higher += whole(number) > shown;
            }
        // Who says nothing guesses as well as one can.
        const auto guess = text(deal.choice["guess_type"]);
        // Silence means high on a tie too: with 1 to 9 and 5 shown, four of eight are higher, and
        // 8 >= 8.
        const bool high = guess.empty() ? 2 * higher >= others.size() : guess == "high";
        const auto next = deal.settings.has("pick") ? deal.settings["pick"] : others[deal.dice.below(others.size())];
        const bool right = high == (whole(next) > shown);
        record.set("number_to_show", next);
        record.set("success", right ? 1 : 0);
        record.set("rounds_left", whole(record["rounds_left"]) - 1);
        record.set("pays_index", whole(record["pays_index"]) + right);
    }
    const auto rungs = deal.list("pays");
    const auto rung = std::min(static_cast<std::size_t>(whole(record["pays_index"])), rungs.size() - 1);
    record.set("pays_index", rung);
    // Set afresh, not added up: rung 2 pays 6 whole bets, not 1 + 3 + 6.
    record.set("bonus_wins", whole(rungs[rung]) * deal.bet.total());
    record.set("feature_earnings", record["bonus_wins"]);
    record.set("choices_left", record["rounds_left"]);
}

} // namespace zumo::server
