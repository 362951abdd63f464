#include "content/packer/ServerMachine.h"

namespace zumo::packer {

namespace {
constexpr double leastReturn = 0.94, mostReturn = 0.96;
constexpr double leastSpinsPerBonus = 80, mostSpinsPerBonus = 150;

// Bets per line; every line is always played.
const std::vector<int> denominations{1, 2, 5, 10, 25, 50, 100, 250, 500, 1000, 2500, 5000, 10000};
constexpr int defaultBet = 2;
/// High rollers may place these whatever their level.
const std::vector<int> highDenominations{100, 250, 500, 1000, 2500, 5000, 10000};

Value listOf(const std::vector<int>& numbers) {
    return Value::list(std::vector<Value>(numbers.begin(), numbers.end()));
}
} // namespace

Value serverMachine(const Machine& machine) {
    auto reels = Value::list(), lines = Value::list(), symbols = Value::record();
    for (auto& strip : machine.strips) {
        auto reel = Value::list();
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
        for (std::size_t n = 1; n < symbol.pays.size(); ++n)
            if (symbol.pays[n]) pays.set(fmt::format("{}", n), symbol.pays[n]);
        symbols.set(symbol.id, Value::record({{"name", symbol.name}, {"type", symbol.typeName()}, {"pays", pays}}));
    }
    auto bonuses = Value::record();
    for (auto& bonus : machine.bonuses) bonuses.set(bonus.id, bonus.server);
    return Value::record({{"id", machine.id},
                          {"name", machine.name},
                          {"unlock_level", machine.unlockLevel},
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

Value highRollerTable(const Machine& machine, const Value& file) {
    auto table = file.clone();
    table.set("id", machine.highRollerId());
    table.set("unlock_level", machine.highRollerLevel);
    table.set("is_high_roller", "1");
    table.set("denominations", listOf(highDenominations));
    table.set("default_bet_per_line_index", 0);
    return table;
}

server::Returns returnsOf(const Machine& machine, int spins) {
    if (!machine.theme->find("strips"))
        machine.theme->fail(fmt::format("\"strips\" is missing; slotszumo-pack --strips {} finds some", machine.key));
    const auto& strips = machine.theme->one("strips");
    server::Returns returns;
    try {
        returns = server::measure(*server::readRules(serverMachine(machine), machine.key), spins);
    } catch (const DataError& error) {
        strips.fail(error.what());
    }
    if (returns.total < leastReturn || returns.total > mostReturn)
        strips.fail(fmt::format("the machine returns {:.2f} %, not {:.0f} to {:.0f}", returns.total * 100,
                                leastReturn * 100, mostReturn * 100));
    if (returns.spinsPerBonus > mostSpinsPerBonus ||
        (returns.spinsPerBonus > 0 && returns.spinsPerBonus < leastSpinsPerBonus))
        strips.fail(fmt::format("a bonus comes in {:.0f} spins, not in {:.0f} to {:.0f}", returns.spinsPerBonus,
                                leastSpinsPerBonus, mostSpinsPerBonus));
    return returns;
}

} // namespace zumo::packer
