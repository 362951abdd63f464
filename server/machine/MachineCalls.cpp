/*
 * Answers the client's calls for a slot machine room: entering it, spinning, saving how the reels
 * stand and leaving. A spin goes from the room check to the bet check, then to the stops, the wins
 * on them and the player's account. Whatever can refuse a spin comes before the first change to
 * the player. The stops are saved per player and room, and the next load gives them back if they
 * still fit the strips.
 */
#include "server/core/Call.h"
#include "server/player/Levels.h"

namespace zumo::server {

namespace {
// Smaller wins have graded sounds up to this; from here on the win gets its own show.
constexpr std::int64_t bigWin = 12, megaWin = 30;

// Finds the requested room or throws, so callers can use the result unchecked. An unlock level of
// zero or less keeps a room shut for players of any level.
const Room& roomOf(const Call& call) {
    auto id = text(call.request["room_id"]);
    auto* room = call.services.content.room(id);
    if (!room) throw Refusal(Refusal::unknown, fmt::format("there is no room \"{}\"", id));
    if (room->unlockLevel <= 0 || room->unlockLevel > call.player.level)
        throw Refusal(Refusal::notAllowed, fmt::format("room {} opens at level {}", id, room->unlockLevel));
    return *room;
}

/// A strip position a reel, or nothing.
std::optional<std::vector<int>> stopsOf(const Value& list, const SlotMachine& machine) {
    if (list.size() != machine.reelCount()) return {};
    std::vector<int> stops;
    for (auto& item : list.items()) {
        auto stop = number(item);
        // Written as a negation so that NaN, which fails both comparisons, is turned down before
        // the cast. The stops gathered so far give the index of the reel being read.
        if (!(stop >= 0 && stop < static_cast<double>(machine.stripLength(stops.size())))) return {};
        stops.push_back(static_cast<int>(stop));
    }
    return stops;
}

Value listOf(const std::vector<int>& numbers) {
    return Value::list(std::vector<Value>(numbers.begin(), numbers.end()));
}

Value machineLoad(Call& call) {
    auto& room = roomOf(call);
    auto& settings = room.settings;
    auto bets = allowedBets(settings, call.player.level);
    // The list of bets depends on the level and may be shorter than the room's default index
    // expects: index 4 with three bets becomes 2.
    auto usual =
        std::min<std::size_t>(static_cast<std::size_t>(whole(settings["default_bet_per_line_index"])), bets.size() - 1);
    auto answer = Value::record({{"reels", settings["reels"]},
                                 {"payline_template_id", settings["payline_template_id"]},
                                 {"is_all_way_wins", room.machine.paysAllWays() ? "1" : "0"},
                                 {"denominations", bets},
                                 {"default_bet_per_line_index", usual},
                                 {"user_data", Value::record({{"coins", call.player.coins}})},
                                 {"bonus_pending_data", Value::list()},
                                 {"special_data", Value::list()}});
    // The pack may have got new strips since he was here.
    if (auto stops = stopsOf(call.services.machineStates.stops(call.player.id, room.id), room.machine))
        answer.set("machine_state_stops", listOf(*stops));
    return answer;
}

// Describes one win for the client. The pays of a win count in bets per line, so 50 at a bet of 5
// is told as 250.
Value winEntry(const SlotMachine& machine, const SlotMachine::Win& win, const std::vector<int>& stops,
               std::int64_t bet) {
    using Kind = SlotMachine::Kind;
    auto kind = win.symbol->kind;
    auto entry = Value::record({{"symbol_id", win.symbol->id},
                                {"symbol_type", kind == Kind::wild      ? "WILD"
                                                : kind == Kind::scatter ? "SCATTER"
                                                                        : "NORMAL"},
                                {"mode", kind == Kind::scatter ? "scatter" : "line"},
                                {"count", win.count},
                                {"pays", win.pays * bet}});
    if (kind == Kind::scatter) {
        // A scatter win has no path to show, so it gets a grid instead: for each reel a list of
        // its visible rows, with 1 where the symbol stands and 0 elsewhere.
        auto highlight = Value::list();
        for (std::size_t reel = 0; reel < machine.reelCount(); ++reel) {
            auto& rows = highlight.push(Value::list());
            // Symbols are compared by address, so the win must point at the same symbol objects
            // that the machine hands out here.
            for (int row = 0; row < SlotMachine::visibleRows; ++row)
                rows.push(&machine.symbolAt(reel, stops[reel], row) == win.symbol ? 1 : 0);
        }
        entry.set("highlight", highlight);
        return entry;
    }
    // Only the first entries, one for each reel, are meaningful to the client, so the rest of the
    // rows are cut off.
    entry.set("payline", Value::list(std::vector<Value>(win.rows.begin(), win.rows.begin() + machine.reelCount())));
    if (win.line > 0) entry.set("payline_number", win.line);
    if (win.wildUsed) entry.set("wild_used", 1);
    return entry;
}

struct Bet {
    std::int64_t perLine;
    int lines;
    std::int64_t total() const { return perLine * lines; }
};

/// What the player stakes, once it is sure that he may.
Bet betOf(const Call& call, const Room& room) {
    auto lines = number(call.request["lines"]), perLine = number(call.request["bet_per_line"]);
    const auto most = room.machine.mostLines(), fewest = room.machine.paysAllWays() ? most : 1;
    // The negation also refuses NaN, and the comparison with floor refuses fractions such as 2.5.
    // Where all ways pay, fewest equals most, so just one number of lines passes.
    if (!(lines >= fewest && lines <= most && lines == std::floor(lines)))
        throw Refusal(Refusal::badRequest, "this machine does not have so many lines");
    auto bets = allowedBets(room.settings, call.player.level);
    // The bet must equal one on the list for the player's level. This has to come before the cast
    // below, which would cut a fraction off unnoticed.
    if (std::ranges::none_of(bets.items(), [&](const Value& allowed) { return number(allowed) == perLine; }))
        throw Refusal(Refusal::badRequest, "no such bet");
    Bet bet{static_cast<std::int64_t>(perLine), static_cast<int>(lines)};
    if (call.player.coins < bet.total()) throw Refusal(Refusal::tooPoor, "not enough coins");
    return bet;
}

/// Where the reels come to rest: by chance, unless a test has its wish.
std::vector<int> drawnStops(Call& call, const SlotMachine& machine) {
    // Staged stops that do not fit are refused instead of being replaced by a draw, so a mistaken
    // wish cannot pass for a random spin.
    if (call.staged.has("stops")) {
        if (auto staged = stopsOf(call.staged["stops"], machine)) return *staged;
        throw Refusal(Refusal::badRequest, "the staged stops do not fit the strips");
    }
    std::vector<int> stops;
    for (std::size_t reel = 0; reel < machine.reelCount(); ++reel)
        stops.push_back(call.services.dice.below(machine.stripLength(reel)));
    return stops;
}

Value machineSpin(Call& call) {
    auto& player = call.player;
    auto& room = roomOf(call);
    auto& machine = room.machine;
    // Each spin here takes its stake from the player, so a request that claims to be free is
    // turned away before anything is drawn or charged.
    if (whole(call.request["is_freespin"]) == 1 || whole(call.request["inventory_free_spin"]) == 1)
        throw Refusal(Refusal::notAllowed, "no free spins are due");
    const auto bet = betOf(call, room);
    const auto totalBet = bet.total();
    const auto stops = drawnStops(call, machine);

    auto wins = Value::list(), fiveInARow = Value::list();
    std::int64_t totalWin = 0;
    for (auto& win : machine.wins(stops, bet.lines)) {
        totalWin += win.pays * bet.perLine;
        wins.push(winEntry(machine, win, stops, bet.perLine));
        // Scatters are left out because they count wherever they land, so five of them need not
        // form a row.
        if (win.count == 5 && win.symbol->kind != SlotMachine::Kind::scatter) fiveInARow.push(win.symbol->id);
    }
    // The answer carries the count from before this spin, while the player keeps the raised one.
    const auto spinsBefore = player.spins++;
    // Stake and win are booked in one step: a bet of 100 that wins 250 adds 150 coins. The
    // lifetime winnings take the full 250, and experience grows by the stake, win or lose.
    player.coins += totalWin - totalBet;
    player.coinsWon += totalWin;
    player.xp += totalBet;
    call.services.machineStates.saveStops(player.id, room.id, listOf(stops));

    // The two flags exclude each other: at a total bet of 100, a win of 1200 to 2999 is big, and
    // from 3000 on it is mega.
    return Value::record({{"stops", listOf(stops)},
                          {"machine_id", room.id},
                          {"coins", player.coins},
                          {"xp", player.xp},
                          {"totalWin", totalWin},
                          {"totalBet", totalBet},
                          {"wins", wins},
                          {"isBigWin", totalWin >= bigWin * totalBet && totalWin < megaWin * totalBet},
                          {"isMegaWin", totalWin >= megaWin * totalBet},
                          {"allow_to_gamble", 0},
                          {"bonus_pending_data", Value::list()},
                          {"five_in_a_row_symbols", fiveInARow},
                          {"lifetime_spin_count", spinsBefore},
                          {"analytics", Value::record({{"spin_type", "NORMAL"}})}});
}

// Stores the stops that the client reports, under the same key as a spin does, so the later of the
// two is what the next load shows. They are rebuilt from the checked numbers, not stored as they
// were sent.
Value saveMachineState(Call& call) {
    auto& room = roomOf(call);
    auto stops = stopsOf(call.request["stops"], room.machine);
    if (!stops) throw Refusal(Refusal::badRequest, "the stops do not fit the strips");
    call.services.machineStates.saveStops(call.player.id, room.id, listOf(*stops));
    return true;
}

// Nothing to put away here, since a spin has already saved its stops.
Value leaveRoom(Call&) { return true; }

constexpr Api calls[] = {{"Game.machineLoad", machineLoad},
                         {"Game.machineSpin", machineSpin},
                         {"Game.saveMachineState", saveMachineState},
                         {"Game.leaveRoom", leaveRoom}};
} // namespace

// The table lives as long as the program, so the span stays valid for whoever keeps it.
std::span<const Api> machineCalls() { return calls; }

} // namespace zumo::server
