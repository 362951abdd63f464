/*
 * Carries a spin from the stops to its wins and bonuses, and a bonus from its start to its end.
 * play() finds the stops and hands them to the virtual land(), where a family may step in;
 * settle() then pays the board and starts a bonus or, in a free spin, adds more spins. A bonus is
 * a record that stands both in the spin and among the seat's debts, and goes on later through
 * choose() or playOut(). Those free spins run through play() again, with the record as `freeOf`.
 * readRules() picks the family by name.
 */
#include "server/machine/Rules.h"

#include "server/machine/BonusGames.h"

namespace zumo::server {

// The new id is one above the highest still owed: 1 and 3 give 4, an empty list gives 1. Once the
// highest has left the list, its number can come again.
Value& Seat::owe(Value bonus) {
    std::int64_t last = 0;
    for (auto& owed : bonuses.items()) last = std::max(last, whole(owed["pending_id"]));
    bonus.set("pending_id", std::to_string(last + 1));
    return bonuses.push(std::move(bonus));
}

bool Spin::hasStarted(std::string_view bonusGameId) const {
    return std::ranges::any_of(started.items(),
                               [&](auto& bonus) { return text(bonus["bonus_game_id"]) == bonusGameId; });
}

Rules::Rules(const Value& machine, std::string_view source)
    : _machine(machine, source),
      _settings(machine["rules"]),
      _bonusGames(machine["bonus_games"]),
      _room(machine["id"]) {
    // Checked here so that a theme with an unknown game fails when it is read, not when a player
    // wins that game: choose() and startBonus() call what bonusGame() finds without asking again.
    for (auto& [id, game] : _bonusGames.members()) {
        if (!bonusGame(text(game["game"])))
            _machine.fail("bonus {} is the unknown game \"{}\"", id, text(game["game"]));
        if (game.has("machine")) _bonusMachines.emplace(id, SlotMachine(game["machine"], source));
    }
}

const SlotMachine& Rules::machineOf(const Value& bonus) const {
    auto own = _bonusMachines.find(text(bonus["bonus_game_id"]));
    return own == _bonusMachines.end() ? _machine : own->second;
}

SlotMachine::SymbolIndex Rules::symbolOf(const char* word) const {
    auto symbol = _machine.find(text(_settings[word]));
    if (symbol == SlotMachine::none) _machine.fail("the rules want a symbol for \"{}\"", word);
    return symbol;
}

std::int64_t Rules::numberOf(const char* word) const {
    auto number = whole(_settings[word]);
    if (number < 1) _machine.fail("the rules want a number for \"{}\"", word);
    return number;
}

// A free spin is booked in its bonus's record and leaves the seat's stops alone; only a paid one
// moves them and ties together the bonuses it started.
void Rules::play(Spin& spin) const {
    const auto& machine = machineOf(spin.freeOf);
    SlotMachine::Stops stops{};
    if (spin.wish.has("stops")) {
        auto wished = machine.stopsFrom(spin.wish["stops"]);
        if (!wished) machine.fail("the stops do not fit the strips");
        stops = *wished;
    } else {
        for (std::size_t reel = 0; reel < machine.reelCount(); ++reel)
            stops[reel] = spin.dice.below(machine.stripLength(reel));
    }
    land(spin, stops);
    if (spin.isFree()) {
        // Read after land(), which may have added spins: with 1 left and 5 won again the count
        // goes to 6, then to 5.
        spin.freeOf.set("feature_pending_count", whole(spin.freeOf["feature_pending_count"]) - 1);
        spin.freeOf.set("feature_earnings", whole(spin.freeOf["feature_earnings"]) + spin.won);
    } else {
        spin.seat.stops = stops;
        // The first game counts in what the spin has won, and each other one what the game before it has come to.
        for (std::size_t i = 0; i < spin.started.size(); ++i)
            if (i == 0)
                spin.started.edit(i).set("current_win", spin.won);
            else
                spin.started.edit(i).set("follows", 1);
    }
}

void Rules::land(Spin& spin, const SlotMachine::Stops& stops) const {
    settle(spin, stops, machineOf(spin.freeOf).board(stops));
}

// Only the first win that gets a bonus counts, so one call starts one game at most, and in free
// spins adds spins once. A symbol for which no game can be drawn leaves the chance to the next
// win.
void Rules::settle(Spin& spin, const SlotMachine::Stops& stops, const SlotMachine::Board& board) const {
    auto& landing = pay(spin, stops, board);
    if (_bonusGames.empty()) return;
    for (auto& win : landing.wins) {
        if (!machineOf(spin.freeOf).symbol(win.symbol).startsBonus) continue;
        if (spin.isFree()) return addFreeSpins(spin);
        const auto id = drawnBonus(spin, win.symbol);
        if (id.empty()) continue;
        spin.startedBy = win.symbol;
        // Three symbols are grade 0, four are 1, five are 2.
        return startBonus(spin, win.count - 3, id);
    }
}

// Both counts rise together, so that the total still covers the spins to come. winsOf() makes its
// message from `added`.
void Rules::addFreeSpins(Spin& spin) const {
    spin.added = whole(_bonusGames[text(spin.freeOf["bonus_game_id"])]["again"]);
    for (auto* count : {"feature_pending_count", "feature_total_count"})
        spin.freeOf.set(count, whole(spin.freeOf[count]) + spin.added);
}

SlotMachine::Terms Rules::termsOf(const Spin& spin) const {
    SlotMachine::Terms terms{.lines = spin.bet.lines};
    if (!spin.isFree()) return terms;
    auto& bonus = spin.freeOf;
    terms.allWays = whole(bonus["is_all_way_wins"]) == 1;
    // Never below 1, or a record without a usable multiplier would wipe out the wins.
    terms.multiplier = static_cast<int>(std::max<std::int64_t>(whole(bonus["multiplier"]), 1));
    if (auto& symbol = bonus["additional_wild_symbol_id"]; !symbol.isMissing())
        terms.alsoWild = _machine.find(text(symbol));
    return terms;
}

// The reference points into `spin.landings` and holds only until the next landing is added. Wins
// are in bets per line, `won` in coins: 25 at 2 coins per line add 50.
const Landing& Rules::pay(Spin& spin, const SlotMachine::Stops& stops, const SlotMachine::Board& board) const {
    auto& landing =
        spin.landings.emplace_back(Landing{stops, board, machineOf(spin.freeOf).wins(board, termsOf(spin))});
    spin.won += landing.pays() * spin.bet.perLine;
    return landing;
}

std::int64_t Landing::pays() const {
    std::int64_t all = 0;
    for (auto& win : wins) all += win.pays;
    return all;
}

// A draw by weight. Chances of 3, 0 and 1 make 4: a draw of 0 to 2 falls below zero at the first
// game, 3 does so at the third, and a chance of 0 is never reached. A wished game weighs 1 and the
// others 0, but `won_by` still has to fit the symbol.
std::string Rules::drawnBonus(Spin& spin, SlotMachine::SymbolIndex symbol) const {
    auto chance = [&](const Value::Member& bonus) -> std::int64_t {
        auto& by = bonus.second["won_by"];
        if (!by.isMissing() && _machine.find(text(by)) != symbol) return 0;
        if (auto& wished = spin.wish["bonus"]; !wished.isMissing()) return text(wished) == bonus.first;
        return bonus.second.has("chance") ? std::max<std::int64_t>(whole(bonus.second["chance"]), 0) : 1;
    };
    std::int64_t all = 0;
    for (auto& bonus : _bonusGames.members()) all += chance(bonus);
    // No game fits, and there is nothing to draw from.
    if (all == 0) return {};
    auto drawn = spin.dice.below(static_cast<std::size_t>(all));
    for (auto& bonus : _bonusGames.members())
        if (drawn -= static_cast<int>(chance(bonus)); drawn < 0) return bonus.first;
    return {};
}

Value Rules::bonusSettings(const std::string& id, const Value& wish) const {
    if (!_bonusGames.has(id)) _machine.fail("there is no bonus \"{}\"", id);
    if (wish.empty()) return _bonusGames[id];
    // The wish is laid over a clone, because the theme's own settings serve every later game as
    // well.
    auto settings = _bonusGames[id].clone();
    for (auto& [key, value] : wish.members()) settings.set(key, value);
    return settings;
}

// Goes on with a game already dealt, at the bet noted in its record, whatever the player bets now.
// The choice must not be missing: the risk wheel, for one, takes a missing choice for the first
// deal and lays out its board anew.
void Rules::choose(Seat& seat, Dice& dice, Value& bonus, const Value& choice, const Value& wish) const {
    const auto settings = bonusSettings(text(bonus["bonus_game_id"]), wish);
    const Bet bet{whole(bonus["bet_per_line"]), static_cast<int>(whole(bonus["lines"]))};
    BonusDeal deal{_machine, _settings, settings, seat.meters, dice, 0, bet, bonus, choice};
    bonusGame(text(settings["game"]))(deal);
    bonus = deal.record;
}

// Choices come before free spins, since a choice may be what gives them. An empty record as the
// choice means that nobody chooses.
void Rules::playOut(Seat& seat, Dice& dice, Value& bonus) const {
    if (!_bonusGames.has(text(bonus["bonus_game_id"]))) payDropped(seat.meters, bonus);
    while (whole(bonus["choices_left"]) > 0) choose(seat, dice, bonus, Value::record());
    const Bet bet{whole(bonus["bet_per_line"]), static_cast<int>(whole(bonus["lines"]))};
    // The loop ends only if what play() takes off `spin.freeOf` shows in `bonus`: both must be the
    // same record.
    while (whole(bonus["feature_pending_count"]) > 0) {
        Spin spin{seat, dice, bet, bonus};
        play(spin);
    }
    bonus.set("settled_at_end", 0);
}

// Plays the game 100 times on clones of the meters and the record, so neither the seat nor the
// bonus is used up. With free spins the note is per spin and leaves out what is already earned: an
// average of 500, less 100, over 8 spins is 50. Without them it is the whole average.
void Rules::noteWorth(const Seat& seat, Dice& dice, Value& bonus) const {
    const auto spins = whole(bonus["feature_total_count"]);
    if (spins == 0 && whole(bonus["choices_left"]) <= 0) return;
    constexpr int games = 100;
    // Takes a single number from the player's dice, however long the trial games run.
    Dice quick(static_cast<std::uint64_t>(dice.below(std::numeric_limits<int>::max())));
    std::int64_t all = 0;
    for (int i = 0; i < games; ++i) {
        Seat other{.meters = seat.meters.clone()};
        auto game = bonus.clone();
        playOut(other, quick, game);
        all += whole(game["feature_earnings"]) - whole(game["jackpot_win"]);
    }
    if (spins > 0)
        bonus.set("spin_worth", (all / games - whole(bonus["feature_earnings"])) / spins);
    else
        bonus.set("worth", all / games);
}

// The fixed seed gives the same answer at each call, and a new seat for each game keeps meters
// from carrying over. On 20 lines, 480000 coins in 2000 games are 240 a game, or 12 bets. The
// answer is at least 1.
double Rules::averageOf(const std::string& bonusGameId) const {
    constexpr int games = 2000;
    Dice dice(1);
    const Bet bet{1, _machine.mostLines()};
    double all = 0;
    for (int i = 0; i < games; ++i) {
        Seat seat;
        auto bonus = deal(seat, dice, bonusGameId, bet, 0);
        playOut(seat, dice, bonus);
        all += static_cast<double>(whole(bonus["feature_earnings"]));
    }
    return std::max(all / games / static_cast<double>(bet.total()), 1.0);
}

Value Rules::deal(Seat& seat, Dice& dice, const std::string& bonusGameId, const Bet& bet, std::int64_t won) const {
    Spin spin{.seat = seat, .dice = dice, .bet = bet};
    startBonus(spin, 0, bonusGameId);
    // Set afterwards, because startBonus() begins each record with 0.
    spin.started.edit(0).set("current_win", won);
    return spin.started[0];
}

// With an id it starts that game, without one it draws; when nothing can be drawn, the spin stays
// as it was.
void Rules::startBonus(Spin& spin, int grade, std::string id) const {
    if (id.empty()) id = drawnBonus(spin, SlotMachine::none);
    if (id.empty()) return;
    // A wish that names a bonus lends its results to that one only. If it names 6 and game 20
    // starts in the same spin, 20 follows the theme.
    const bool isMeant = !spin.wish.has("bonus") || text(spin.wish["bonus"]) == id;
    const auto settings = bonusSettings(id, isMeant ? spin.wish : Value());
    BonusDeal deal{_machine,
                   _settings,
                   settings,
                   spin.seat.meters,
                   spin.dice,
                   grade,
                   spin.bet,
                   Value::record({{"bonus_game_id", id},
                                  {"room_id", _room},
                                  {"current_win", 0},
                                  {"resell_enabled", 0},
                                  {"feature_earnings", 0}})};
    bonusGame(text(settings["game"]))(deal);
    // Written once the game has been dealt, from the deal's own bet. choose() and playOut() read
    // the bet back from here.
    deal.record.set("bet_per_line", deal.bet.perLine);
    deal.record.set("lines", deal.bet.lines);
    spin.started.push(spin.seat.owe(deal.record));
}

Value Rules::winsOf(const Spin& spin, const Landing& landing) const {
    using Kind = SlotMachine::Kind;
    const auto& machine = machineOf(spin.freeOf);
    auto wins = Value::list();
    for (auto& win : landing.wins) {
        auto& symbol = machine.symbol(win.symbol);
        auto& entry = wins.push(Value::record({{"symbol_id", symbol.id},
                                               {"symbol_type", symbol.kind == Kind::wild ? "WILD" : "NORMAL"},
                                               {"mode", "line"},
                                               {"count", win.count},
                                               {"pays", win.pays * spin.bet.perLine}}));
        if (symbol.kind == Kind::scatter) {
            // One list per reel with one entry per row, 1 where the symbol stands.
            auto highlight = Value::list();
            for (std::size_t reel = 0; reel < machine.reelCount(); ++reel) {
                auto& rows = highlight.push(Value::list());
                for (int row = 0; row < machine.rowCount(); ++row)
                    rows.push(landing.board[reel][static_cast<std::size_t>(row)] == win.symbol ? 1 : 0);
            }
            // A game that started without a symbol leaves `startedBy` at none, so no scatter
            // claims it here.
            const bool starts = spin.startedBy == win.symbol;
            entry.set("symbol_type", !starts ? "SCATTER" : symbol.isQuickPay ? "QUICKPAY" : "BONUS");
            entry.set("mode", "scatter");
            entry.set("highlight", highlight);
            if (starts) entry.set("bonus_game_id", spin.started[0]["bonus_game_id"]);
            if (spin.added > 0) entry.set("scroll_message", fmt::format("{} Additional Free Spins", spin.added));
            continue;
        }
        // A win has room for more reels than this machine may have; the client gets only those
        // that exist.
        const auto rows = std::span(win.rows).first(machine.reelCount());
        // Where lines pass reels by, the client knows by their numbers where they lie.
        if (std::ranges::find(rows, SlotMachine::passed) == rows.end())
            entry.set("payline", Value::list(std::vector<Value>(rows.begin(), rows.end())));
        if (win.line > 0) entry.set("payline_number", win.line);
        if (win.wildUsed) entry.set("wild_used", 1);
    }
    return wins;
}

namespace {
std::unique_ptr<Rules> plain(const Value& machine, std::string_view source) {
    return std::make_unique<Rules>(machine, source);
}

// Names must match exactly. The empty one is the plain machine.
constexpr std::pair<std::string_view, std::unique_ptr<Rules> (*)(const Value&, std::string_view)> families[] = {
    {"", plain},
    {"free-spin-meter", freeSpinMeter},
    {"cascades", cascades},
    {"sticky-wilds", stickyWilds},
    {"mystery-symbols", mysterySymbols},
    {"growing-wilds", growingWilds},
    {"shields", shields}};
} // namespace

std::unique_ptr<Rules> readRules(const Value& machine, std::string_view source) {
    auto name = text(machine["rules"]["name"]);
    for (auto& [family, make] : families)
        if (family == name) return make(machine, source);
    throw DataError(fmt::format("{}: there are no rules called \"{}\"", source, name));
}

} // namespace zumo::server
