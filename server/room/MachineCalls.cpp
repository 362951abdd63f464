#include "server/operator/SpecialEvents.h"
#include "server/player/Levels.h"
#include "server/room/Rooms.h"

namespace zumo::server {

const Room& roomOf(const Call& call) {
    auto id = text(call.request["room_id"]);
    auto* room = call.services.content.room(id);
    if (!room) throw Refusal(Refusal::unknown, fmt::format("there is no room \"{}\"", id));
    if (room->unlockLevel <= 0 || room->unlockLevel > call.player.level)
        throw Refusal(Refusal::notAllowed, fmt::format("room {} opens at level {}", id, room->unlockLevel));
    return *room;
}

void sizeWin(Value& answer, std::int64_t win, std::int64_t bet) {
    constexpr std::int64_t bigWin = 12, megaWin = 30;
    answer.set("isBigWin", win >= bigWin * bet && win < megaWin * bet);
    answer.set("isMegaWin", win >= megaWin * bet);
}

Value countFreePlay(Call& call, FreePlayRun& run, std::int64_t won, const Bet& bet, bool goesOn) {
    auto& freePlays = call.services.freePlays;
    run.won += won;
    if (run.remaining > 0 || goesOn) {
        freePlays.save(call.player.id, run);
        return freePlays.told(call.player.id, run);
    }
    freePlays.endRun(call.player.id);
    // Half of what they would have cost. The answer's balance does not hold it yet: the client adds it at the end.
    const auto consolation = run.won == 0 ? run.played * bet.total() / 2 : 0;
    call.player.give(consolation);
    return freePlays.told(call.player.id, run, consolation);
}

namespace {
/// The bonus whose free spins a call is about, or missing. The second machine is loaded and spun in its name.
Value bonusOf(const Call& call, const Seat& seat) {
    if (whole(call.request["is_freespin"]) != 1) return {};
    for (auto& bonus : seat.bonuses.items())
        if (looselyEqual(bonus["bonus_game_id"], call.request["bonus_game_id"])) return bonus;
    throw Refusal(Refusal::notAllowed, "no free spins are due");
}

/// He has brought free plays, or has left some here.
void tellFreePlays(const Call& call, const Room& room, std::int64_t bet, Value& answer) {
    if (whole(room.settings["is_high_roller"]) == 1) return;
    std::optional<std::string_view> chosen;
    if (whole(call.request["inventory_required"]) == 1)
        chosen = whole(call.request["is_general_inventory"]) == 1 ? FreePlays::anywhere : std::string_view(room.id);
    auto& freePlays = call.services.freePlays;
    if (auto run = freePlays.enter(call.player.id, room.id, chosen, bet))
        answer.set("inventory", freePlays.told(call.player.id, *run));
}

Value machineLoad(Call& call) {
    auto& room = roomOf(call);
    call.player.collectGamble();
    auto& settings = room.settings;
    auto& machine = room.rules->machine();
    auto seat = call.services.seats.find(call.player.id, room);
    auto bonus = bonusOf(call, seat);
    auto bets = allowedBets(settings, call.player.level);
    auto usual =
        std::min<std::size_t>(static_cast<std::size_t>(whole(settings["default_bet_per_line_index"])), bets.size() - 1);
    auto allWays = machine.paysAllWays() || whole(bonus["is_all_way_wins"]) == 1;
    const auto& own = settings["bonus_games"][text(bonus["bonus_game_id"])]["machine"]["reels"];
    auto answer = Value::record({{"reels", own.isMissing() ? settings["reels"] : own},
                                 {"payline_template_id", settings["payline_template_id"]},
                                 {"is_all_way_wins", allWays ? "1" : "0"},
                                 {"denominations", bets},
                                 {"default_bet_per_line_index", usual},
                                 {"user_data", Value::record({{"coins", call.player.coins}})},
                                 {"bonus_pending_data", seat.bonuses},
                                 {"special_data", eventsOf(call)}});
    if (seat.stops && own.isMissing()) answer.set("machine_state_stops", machine.listOf(*seat.stops));
    room.rules->tellSeat(seat, answer);
    if (bonus.isMissing()) tellFreePlays(call, room, whole(bets[bets.size() - 1]), answer);
    return answer;
}

/// What the player stakes, once it is sure that he may.
Bet betOf(const Call& call, const Room& room) {
    auto& machine = room.rules->machine();
    auto lines = number(call.request["lines"]), perLine = number(call.request["bet_per_line"]);
    const auto most = machine.mostLines(), fewest = machine.paysAllWays() ? most : 1;
    if (!(lines >= fewest && lines <= most && lines == std::floor(lines)))
        throw Refusal(Refusal::badRequest, "this machine does not have so many lines");
    auto bets = allowedBets(room.settings, call.player.level);
    if (std::ranges::none_of(bets.items(), [&](const Value& allowed) { return number(allowed) == perLine; }))
        throw Refusal(Refusal::badRequest, "no such bet");
    Bet bet{static_cast<std::int64_t>(perLine), static_cast<int>(lines)};
    if (call.player.coins < bet.total()) throw Refusal(Refusal::tooPoor, "not enough coins");
    return bet;
}

/// A wish for a bonus is a wish for reels that win one.
Spin played(Call& call, const Room& room, Seat& seat, const Bet& bet, const Value& bonus) {
    constexpr int patience = 100000;
    for (int tries = 1;; ++tries) {
        const auto before = seat.meters.clone();
        Spin spin{seat, call.services.dice, bet, bonus, call.staged};
        room.rules->play(spin);
        if (!call.staged.has("bonus") || !spin.started.isMissing()) return spin;
        if (tries == patience) throw Refusal(Refusal::badRequest, "these reels never win a bonus");
        seat.meters = before;
    }
}

/// Some of the games can be bought again when they are over.
void offerReplay(const Call& call, const Room& room, Value& bonus) {
    auto& game = room.settings["bonus_games"][text(bonus["bonus_game_id"])]["game"];
    bonus.set("resell_enabled", call.services.catalogue.sellsGame(text(game)) ? 1 : 0);
}

/// The run that pays for this spin, or nothing.
std::optional<FreePlayRun> freePlaysOf(const Call& call, const Room& room) {
    if (whole(call.request["inventory_free_spin"]) != 1) return {};
    auto run = call.services.freePlays.runIn(call.player.id, room.id);
    if (!run || run->remaining <= 0) throw Refusal(Refusal::notAllowed, "no free plays are due");
    return run;
}

Value machineSpin(Call& call) {
    auto& player = call.player;
    auto& room = roomOf(call);
    player.collectGamble();
    auto freePlays = freePlaysOf(call, room);
    auto seat = call.services.seats.find(player.id, room);
    auto bonus = bonusOf(call, seat);
    const auto isFree = !bonus.isMissing();
    if (isFree && (whole(bonus["feature_pending_count"]) <= 0 || whole(bonus["choices_left"]) > 0))
        throw Refusal(Refusal::notAllowed, "no free spins are left");
    const auto bet = isFree      ? Bet{whole(bonus["bet_per_line"]), static_cast<int>(whole(bonus["lines"]))}
                     : freePlays ? Bet{freePlays->bet, room.rules->machine().mostLines()}
                                 : betOf(call, room);
    const auto& machine = room.rules->machineOf(bonus);
    const auto spin = played(call, room, seat, bet, bonus);
    if (!spin.started.isMissing()) offerReplay(call, room, seat.bonuses.edit(seat.bonuses.size() - 1));
    call.services.seats.save(player.id, room, seat);

    const auto spinsBefore = player.spins;
    if (!isFree) { // what free spins win is paid when their bonus ends
        const auto stake = freePlays ? 0 : bet.total();
        ++player.spins;
        player.coins += spin.won - stake;
        player.coinsWon += spin.won;
        player.xp += stake;
    }
    // A bonus game that follows counts the win in.
    const bool mayGamble = !isFree && !freePlays && player.offerGamble(spin.started.isMissing() ? spin.won : 0);
    auto& landing = spin.landings.front();
    auto fiveInARow = Value::list();
    for (auto& win : landing.wins)
        if (auto& symbol = machine.symbol(win.symbol); win.count == 5 && symbol.kind != SlotMachine::Kind::scatter)
            fiveInARow.push(symbol.id);
    auto answer = Value::record({{"stops", machine.listOf(landing.stops)},
                                 {"machine_id", room.id},
                                 {"coins", player.coins},
                                 {"xp", player.xp},
                                 {"totalWin", spin.won},
                                 {"totalBet", bet.total()},
                                 {"wins", room.rules->winsOf(spin, landing)},
                                 {"allow_to_gamble", mayGamble ? 1 : 0},
                                 {"bonus_pending_data", seat.bonuses},
                                 {"five_in_a_row_symbols", fiveInARow},
                                 {"lifetime_spin_count", spinsBefore},
                                 {"analytics", Value::record({{"spin_type", "NORMAL"}})}});
    if (isFree) answer.set("free_spin_end", whole(bonus["feature_pending_count"]) <= 0);
    sizeWin(answer, spin.won, bet.total());
    room.rules->tellSpin(spin, answer);
    if (freePlays) {
        call.services.freePlays.spend(player.id, *freePlays);
        answer.set("inventory", countFreePlay(call, *freePlays, spin.won, bet, !spin.started.isMissing()));
    } else if (!isFree)
        countForEvents(call,
                       {.won = spin.won,
                        .isBig = truthy(answer["isBigWin"]) || truthy(answer["isMegaWin"]),
                        .isFiveInARow = !fiveInARow.empty()},
                       answer);
    return answer;
}

Value saveMachineState(Call& call) {
    auto& room = roomOf(call);
    auto seat = call.services.seats.find(call.player.id, room);
    seat.stops = room.rules->machine().stopsFrom(call.request["stops"]);
    if (!seat.stops) throw Refusal(Refusal::badRequest, "the stops do not fit the strips");
    call.services.seats.save(call.player.id, room, seat);
    return true;
}

Value leaveRoom(Call&) { return true; }

constexpr Api calls[] = {{"Game.machineLoad", machineLoad},
                         {"Game.machineSpin", machineSpin},
                         {"Game.saveMachineState", saveMachineState},
                         {"Game.leaveRoom", leaveRoom}};
} // namespace

std::span<const Api> machineCalls() { return calls; }

} // namespace zumo::server
