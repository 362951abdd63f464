/*
 * Estimates by simulation what a set of rules pays back. measure() splits its spins into runs with
 * a seed each, plays them through play() as separate tasks, then adds up their Sums and turns them
 * into shares of the bets; measureContests() does the same with many short runs. The tasks share
 * the const Rules and nothing that they write to: dice, seat and sums belong to one run.
 */
#include "server/machine/Returns.h"

#include <future>

namespace zumo::server {

namespace {
struct Sums {
    double paid = 0, byBonuses = 0;
    std::int64_t bonuses = 0, winning = 0, large = 0, largest = 0;
    std::set<std::string> won;
};

// One run is one player: his seat lasts through all its spins, so what the meters collect carries
// over from one to the next.
Sums play(const Rules& rules, int spins, std::uint64_t seed) {
    Dice dice(seed);
    Seat seat;
    // At one coin per line, coins divided by the number of lines are whole bets.
    const Bet bet{1, rules.machine().mostLines()};
    Sums sums;
    for (; spins > 0; --spins) {
        Spin spin{seat, dice, bet};
        rules.play(spin);
        auto won = spin.won;
        sums.paid += static_cast<double>(won);
        for (auto bonus : spin.started.items()) {
            rules.playOut(seat, dice, bonus);
            auto earned = whole(bonus["feature_earnings"]);
            sums.byBonuses += static_cast<double>(earned);
            ++sums.bonuses;
            sums.won.insert(text(bonus["bonus_game_id"]));
            won += earned;
        }
        // They have just been played out. Left here, the list would grow with each bonus won, and
        // owe() walks through it.
        seat.bonuses = Value::list();
        // By now `won` holds the bonus earnings too.
        sums.winning += won > 0;
        sums.large += won >= 10 * bet.total();
        sums.largest = std::max(sums.largest, won);
    }
    return sums;
}
} // namespace

constexpr int parts = 16; // played side by side

Returns measure(const Rules& rules, int spins) {
    std::vector<std::future<Sums>> played;
    for (int part = 1; part <= parts; ++part)
        played.push_back(
            std::async([&, part] { return play(rules, spins / parts, static_cast<std::uint64_t>(part)); }));
    Sums all;
    for (auto& part : played) {
        auto sums = part.get();
        all.paid += sums.paid, all.byBonuses += sums.byBonuses;
        all.bonuses += sums.bonuses, all.winning += sums.winning, all.large += sums.large;
        all.largest = std::max(all.largest, sums.largest);
        all.won.merge(sums.won);
    }
    // Counts the spins really played: 1000 asked for make 62 in each of 16 parts, so 992.
    const double count = spins / parts * parts, bets = count * rules.machine().mostLines();
    Returns returns;
    returns.byBonuses = all.byBonuses / bets;
    returns.total = rules.returned().value_or(all.paid / bets) + returns.byBonuses;
    returns.spinsPerBonus = all.bonuses ? count / static_cast<double>(all.bonuses) : 0;
    returns.winning = static_cast<double>(all.winning) / count;
    returns.large = static_cast<double>(all.large) / count;
    returns.largest = static_cast<double>(all.largest) / rules.machine().mostLines();
    returns.won = std::move(all.won);
    return returns;
}

double measureContests(const Rules& rules) {
    constexpr int contests = 1000, spins = 40;
    std::vector<std::future<double>> played;
    for (int part = 0; part < parts; ++part)
        played.push_back(std::async([&, part] {
            double won = 0;
            for (int i = 0; i < contests; ++i) {
                // Part 0 takes the seeds 1 to 1000, part 1 goes on at 1001, so no two contests
                // share one.
                const auto sums = play(rules, spins, static_cast<std::uint64_t>(part * contests + i + 1));
                won += sums.paid + sums.byBonuses;
            }
            return won;
        }));
    double won = 0;
    for (auto& part : played) won += part.get();
    return won / (static_cast<double>(parts) * contests * spins * rules.machine().mostLines());
}

} // namespace zumo::server
