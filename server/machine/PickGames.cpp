#include "server/machine/BonusGames.h"

namespace zumo::server {

// The player picks a thing, and whichever it is shows what was drawn here; the others show what he might have got.

/// Coins at once. 0 takes everything.
///
///     bonus 6 coin-pick
///         pays 5 8 12 20 0  in whole bets
void coinPick(BonusDeal& deal) {
    auto values = Value::list();
    std::int64_t all = 0;
    const auto pays = deal.list("pays");
    for (auto& bets : pays.items()) {
        values.push(whole(bets) * deal.bet.total());
        all += whole(values[values.size() - 1]);
    }
    auto pick = whole(deal.pick("pays")) * deal.bet.total();
    auto coins = pick == 0 ? all : pick;
    deal.record.set("pick", pick);
    deal.record.set("list", deal.shuffled(values));
    deal.record.set("winning", coins);
    deal.record.set("feature_earnings", coins);
}

/// Coins at once, without anything to pick.
///
///     bonus 28 coins
///         pays 5 8 12 20    in whole bets
void coins(BonusDeal& deal) {
    auto coins = whole(deal.pick("pays")) * deal.bet.total();
    deal.record.set("coins", coins);
    deal.record.set("feature_earnings", coins);
}

/// Coins at once, of which the tapped symbol tells; the others show what they might have been.
///
///     bonus 4 quick-pay
///         won_by cannon
///         pays 5 8 10 15 20 in whole bets, as many as there may be symbols
void quickPay(BonusDeal& deal) {
    auto prizes = Value::list();
    const auto pays = deal.list("pays");
    for (auto& bets : pays.items()) prizes.push(whole(bets) * deal.bet.total());
    auto coins = whole(deal.pick("pays")) * deal.bet.total();
    deal.record.set("quickpay_prize_denominations", deal.shuffled(prizes));
    deal.record.set("quickpay_winnings", coins);
    deal.record.set("feature_earnings", coins);
}

/// Free spins in which one more symbol is wild.
///
///     bonus 7 wild-pick
///         spins 5
///         symbols pearl crab turtle
void wildPick(BonusDeal& deal) {
    auto idOf = [&](const Value& name) {
        const auto symbol = deal.machine.find(text(name));
        if (symbol == SlotMachine::none) deal.machine.fail("no symbol \"{}\" can become wild", text(name));
        return deal.machine.symbol(symbol).id;
    };
    auto symbols = Value::list();
    const auto names = deal.list("symbols");
    for (auto& name : names.items()) symbols.push(idOf(name));
    auto pick = idOf(deal.pick("symbols"));
    deal.record.set("pick", pick);
    deal.record.set("list", deal.shuffled(symbols));
    deal.record.set("additional_wild_symbol_id", pick);
    deal.giveFreeSpins(deal.number("spins"));
}

/// Free spins in which every way pays.
///
///     bonus 8 ways-pick
///         spins 2 3 4 5     one of these
void waysPick(BonusDeal& deal) {
    deal.machine.requireWays();
    auto pick = deal.pick("spins");
    auto others = Value::list();
    const auto all = deal.list("spins");
    for (auto& spins : all.items())
        if (!looselyEqual(spins, pick)) others.push(spins);
    deal.record.set("pick", pick);
    deal.record.set("map", deal.shuffled(others));
    deal.record.set("is_all_way_wins", "1");
    deal.giveFreeSpins(whole(pick));
}

/// Free spins that pay so many times as much.
///
///     bonus 9 multiplier-pick
///         spins 5
///         multipliers 2 3 4 5
void multiplierPick(BonusDeal& deal) {
    auto pick = deal.pick("multipliers");
    deal.record.set("pick", pick);
    deal.record.set("list", deal.list("multipliers"));
    deal.record.set("multiplier", pick);
    deal.giveFreeSpins(deal.number("spins"));
}

} // namespace zumo::server
