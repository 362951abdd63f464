/*
 * Turns a machine into the record of rules that the server plays by, and checks by simulated play
 * that the result pays within bounds. serverMachine builds the full table from strips, paylines,
 * symbols and bonus games. The high roller, classic and tournament tables are made from a copy of
 * such a table, with some entries replaced. returnsOf builds the table itself, lets the server's
 * own code measure it, and reports a bad result at the line of the theme to blame.
 */
#include "content/packer/ServerMachine.h"

#include <random>

namespace zumo::packer {

namespace {
// Shares of the stakes, not percentages; both ends are still allowed.
constexpr double leastReturn = 0.94, mostReturn = 0.96;

// Bets per line; every line is always played.
const std::vector<int> denominations{1, 2, 5, 10, 25, 50, 100, 250, 500, 1000, 2500, 5000, 10000};
// A position in `denominations`, counted from 0, not a bet: 2 stands for a bet of 5. Adding a
// smaller bet to the list shifts it.
constexpr int defaultBet = 2;
/// High rollers may place these whatever their level.
const std::vector<int> highDenominations{100, 250, 500, 1000, 2500, 5000, 10000};

Value listOf(const std::vector<int>& numbers) {
    return Value::list(std::vector<Value>(numbers.begin(), numbers.end()));
}
/// A machine of nine reels with one symbol in sight each, for bonus games. All reels have the same symbols, each in an
/// order of its own.
Value nineReels(const Machine& machine, const Bonus& bonus) {
    auto symbols = Value::record(), reels = Value::list(), lines = Value::list();
    std::vector<std::string> strip;
    for (auto* line : bonus.line->all("cell")) {
        // fail() must not return, here and below: the code after it takes the three words and the
        // symbol as given.
        if (line->words().size() != 3) line->fail("a cell is a symbol, what it pays, and how often a reel has it");
        const auto symbol = std::ranges::find(machine.symbols, line->words()[0], &Symbol::name);
        if (symbol == machine.symbols.end()) line->fail("there is no such symbol");
        // A line crosses three reels, so there is a pay for three alike and for no other count.
        symbols.set(symbol->id, Value::record({{"name", symbol->name},
                                               {"type", symbol->typeName()},
                                               {"pays", Value::record({{"3", line->amountAt(1)}})}}));
        // The symbol goes in as many times as the cell says, which sets its chance: with counts of
        // 2, 3 and 5 the strip has 10 places and the first symbol comes up on 2 of 10.
        strip.insert(strip.end(), static_cast<std::size_t>(line->amountAt(2)), symbol->id);
    }
    constexpr int reelsInBox = 9;
    for (int reel = 0; reel < reelsInBox; ++reel) {
        // Fixed seeds, 1 to 9, give the same reels on each run with the same standard library.
        // Each shuffle starts from the order the last one left, so the order of the loop matters
        // too.
        std::shuffle(strip.begin(), strip.end(), std::minstd_rand(static_cast<unsigned>(reel) + 1));
        reels.push(Value::list(std::vector<Value>(strip.begin(), strip.end())));
    }
    for (auto& cells : boxLines()) {
        // One entry per reel: -1 where the line doesn't pass, 0 for the only row where it does.
        // The line {0, 4, 8} becomes 0, -1, -1, -1, 0, -1, -1, -1, 0. The round brackets matter,
        // as braces would make a list of two values.
        auto rows = std::vector<Value>(reelsInBox, -1);
        for (int cell : cells) rows[static_cast<std::size_t>(cell)] = 0;
        lines.push(Value::list(rows));
    }
    return Value::record({{"rows", 1}, {"symbols", symbols}, {"reels", reels}, {"lines", lines}});
}
} // namespace

// The eight lines of three in a box of nine cells, numbered 0 to 8: three in each direction and
// the two diagonals. Built once and shared, so the reference stays valid.
const std::vector<std::array<int, 3>>& boxLines() {
    static const std::vector<std::array<int, 3>> lines{{1, 4, 7}, {0, 3, 6}, {2, 5, 8}, {0, 4, 8},
                                                       {2, 4, 6}, {0, 1, 2}, {3, 4, 5}, {6, 7, 8}};
    return lines;
}

Value serverMachine(const Machine& machine) {
    auto reels = Value::list(), lines = Value::list(), symbols = Value::record();
    for (auto& strip : machine.strips) {
        auto reel = Value::list();
        // Strips hold positions in the machine's list of symbols, while the server's table names
        // symbols by id.
        for (int symbol : strip) reel.push(machine.symbols[static_cast<std::size_t>(symbol)].id);
        reels.push(reel);
    }
    for (auto& rows : paylines()) {
        auto line = Value::list();
        for (int row : rows) line.push(row);
        lines.push(line);
    }
    for (auto& symbol : machine.symbols) {
        auto pays = Value::record();
        // The position in `pays` is the number of symbols that it pays for. Zeros are left out:
        // {0, 0, 0, 5, 20} becomes "3": 5 and "4": 20.
        for (std::size_t n = 1; n < symbol.pays.size(); ++n)
            if (symbol.pays[n]) pays.set(fmt::format("{}", n), symbol.pays[n]);
        symbols.set(symbol.id, Value::record({{"name", symbol.name}, {"type", symbol.typeName()}, {"pays", pays}}));
    }
    auto bonuses = Value::record();
    for (auto& bonus : machine.bonuses) {
        // Works on a clone, so adding the inner machine leaves the bonus of the theme as it was.
        auto& settings = bonuses.set(bonus.id, bonus.server.clone());
        if (bonus.game() == "nine-reels") settings.set("machine", nineReels(machine, bonus));
    }
    return Value::record({{"id", machine.id},
                          {"name", machine.name},
                          {"unlock_level", machine.unlockLevel},
                          {"is_new_code", "1"},
                          {"rows", machine.rows},
                          {"is_all_way_wins", machine.ways ? "1" : "0"},
                          {"total_bet_multiplier", machine.ways},
                          {"payline_template_id", lineTemplate},
                          {"denominations", listOf(denominations)},
                          {"default_bet_per_line_index", defaultBet},
                          {"symbols", symbols},
                          {"lines", lines},
                          {"reels", reels},
                          {"rules", machine.rules},
                          {"bonus_games", bonuses}});
}

// The same reels and pays as in `file`, with another id, level and set of bets.
Value highRollerTable(const Machine& machine, const Value& file) {
    auto table = file.clone();
    table.set("id", machine.highRollerId());
    table.set("unlock_level", machine.highRollerLevel);
    table.set("is_high_roller", "1");
    table.set("denominations", listOf(highDenominations));
    // The position has to be set anew along with the list: 0 is a bet of 100 here, while the 2
    // from the copy would mean 500.
    table.set("default_bet_per_line_index", 0);
    return table;
}

Value classicTable(const Machine& machine, const Value& file, const Value& classic) {
    auto table = file.clone();
    table.set("id", classicId(machine));
    table.set("unlock_level", whole(classic["unlock_level"]));
    table.set("description", machine.description); // for the bar below its reels
    table.set("is_new_code", "0");
    // If the classic brings bonus games of its own, only those remain in the table. Each starts as
    // a copy of the game with the same id and has single settings replaced, so the classic need
    // only name what differs. Without them the copied games stay.
    if (auto& own = classic["bonus_games"]; own.isRecord()) {
        auto games = Value::record();
        for (auto& [id, words] : own.members()) {
            auto& game = games.set(id, file["bonus_games"][id].clone());
            for (auto& [word, value] : words.members()) game.set(word, value);
        }
        table.set("bonus_games", games);
    }
    return table;
}

Value tournamentTable(const Machine& machine, const Value& file, const Value& tournament) {
    const auto perSpin = whole(tournament["credits_per_spin"]);
    // The test for zero stands first because the remainder that follows would divide by it. 1000
    // credits at 10 a spin are 100 spins and pass; at 30 a spin 10 would be left over, and that is
    // refused.
    if (perSpin <= 0 || whole(tournament["credits_given"]) % perSpin != 0 || whole(tournament["time_limit"]) <= 0)
        throw DataError("the tournament of " + machine.name + " has no time, or credits that do not come out even");
    auto table = file.clone();
    // All settings of the tournament go in first, and the entries below come after them, so these
    // win if both name the same key. The level is written a second time as a whole number.
    for (auto& [key, value] : tournament.members()) table.set(key, value);
    table.erase("machine");
    table.set("id", tournamentId(machine));
    table.set("sfs_group_id", tournamentId(machine));
    table.set("unlock_level", whole(tournament["unlock_level"]));
    return table;
}

// Measures the machine over the given number of spins and returns the figures only if all checks
// pass.
server::Returns returnsOf(const Machine& machine, int spins) {
    if (machine.strips[0].empty())
        machine.theme->fail(fmt::format("\"strips\" is missing; slotszumo-pack --strips {} finds some", machine.key));
    const auto* line = machine.theme->find("strips");
    const auto& strips = line ? *line : *machine.theme; // they may just have been found
    server::Returns returns;
    try {
        // The measured rules are read from the very table that serverMachine makes, so a mistake
        // in the table shows up here as well. An error in it is reported again at the strips.
        returns = server::measure(*server::readRules(serverMachine(machine), machine.key), spins);
    } catch (const DataError& error) {
        strips.fail(error.what());
    }
    if (returns.total < leastReturn || returns.total > mostReturn)
        strips.fail(fmt::format("the machine returns {:.2f} %, not {:.0f} to {:.0f}", returns.total * 100,
                                leastReturn * 100, mostReturn * 100));
    const double least = leastSpinsPerBonus(machine);
    // Few spins per bonus means that it comes often, so the lower limit is against too many and
    // the upper one against too few. Zero passes here.
    if (returns.spinsPerBonus > mostSpinsPerBonus || (returns.spinsPerBonus > 0 && returns.spinsPerBonus < least))
        strips.fail(fmt::format("a bonus comes in {:.0f} spins, not in {:.0f} to {:.0f}", returns.spinsPerBonus, least,
                                mostSpinsPerBonus));
    // Every bonus game has to come at least once. The outcome depends on the number of spins: a
    // rare game may fail in a short run and pass in a long one.
    for (auto& bonus : machine.bonuses)
        if (!returns.won.contains(bonus.id))
            bonus.line->fail(fmt::format("nobody can win this bonus game: it never came in {} spins", spins));
    return returns;
}

} // namespace zumo::packer
