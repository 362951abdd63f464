#include "server/operator/Moments.h"
#include "server/room/Purse.h"
#include "server/room/Rooms.h"
#include "server/room/Seats.h"
#include "server/rounds/Rounds.h"

namespace zumo::server {

const Room& roomOf(const Call& call) {
    auto id = text(call.request["room_id"]);
    auto* room = call.services.content.room(id);
    if (!room) throw Refusal(Refusal::unknown, fmt::format("there is no room \"{}\"", id));
    if (room->unlockLevel <= 0 || room->unlockLevel > call.player.level)
        throw Refusal(Refusal::notAllowed, fmt::format("room {} opens at level {}", id, room->unlockLevel));
    return *room;
}

std::size_t placeOfBonus(const Call& call, const Seat& seat) {
    // Who names only the kind means the oldest of it.
    const auto* key = text(call.request["pending_id"]).empty() ? "bonus_game_id" : "pending_id";
    auto& owed = seat.bonuses.items();
    auto found = std::ranges::find_if(owed, [&](auto& bonus) { return looselyEqual(bonus[key], call.request[key]); });
    return static_cast<std::size_t>(found - owed.begin());
}

constexpr std::int64_t bigWin = 12, megaWin = 30; // bets

void sizeWin(Value& answer, std::int64_t win, std::int64_t bet) {
    answer.set("isBigWin", win >= bigWin * bet && win < megaWin * bet);
    answer.set("isMegaWin", win >= megaWin * bet);
}

namespace {
/// The bonus whose free spins a call is about, or missing. The second machine is loaded and spun in its name.
Value bonusOf(const Call& call, const Seat& seat) {
    if (whole(call.request["is_freespin"]) != 1) return {};
    const auto place = placeOfBonus(call, seat);
    if (place == seat.bonuses.size()) throw Refusal(Refusal::notAllowed, "no free spins are due");
    return seat.bonuses[place];
}

/// What a test wants of this spin. A developer's game says with the spin itself where the reels are to stop.
Value wishOf(const Call& call, const SlotMachine& machine) {
    auto& stops = call.request["stops"];
    if (!call.services.options.test || stops.empty() || !call.staged.empty()) return call.staged;
    auto wanted = Value::list();
    for (std::size_t reel = 0; reel < machine.reelCount(); ++reel)
        wanted.push(std::max<std::int64_t>(0, whole(stops[reel])) %
                    static_cast<std::int64_t>(machine.stripLength(reel)));
    return Value::record({{"stops", wanted}});
}

/// A wish for a bonus is a wish for reels that win one.
bool isWanted(const Call& call, const Spin& spin) {
    if (call.staged.has("bonus")) return spin.hasStarted(text(call.staged["bonus"]));
    if (!call.services.options.calm || spin.wish.has("stops")) return true;
    return spin.started.empty() && spin.added == 0 && spin.won < bigWin * spin.bet.total();
}

Spin played(Call& call, const Room& room, Seat& seat, const Bet& bet, Value& bonus) {
    constexpr int patience = 100000;
    for (int tries = 1;; ++tries) {
        const auto meters = seat.meters.clone(), bonuses = seat.bonuses.clone();
        Spin spin{seat, call.services.dice, bet, bonus, wishOf(call, room.rules->machineOf(bonus))};
        room.rules->play(spin);
        if (isWanted(call, spin)) return spin;
        if (tries == patience) throw Refusal(Refusal::badRequest, "these reels never stop as a test wants");
        seat.meters = meters;
        seat.bonuses = bonuses;
        bonus = bonusOf(call, seat);
    }
}

/// What the bar below the reels says: of the spin, under 0, and of each bonus game that it has won.
Value messagesOf(const Spin& spin) {
    auto messages =
        Value::record({{"0", spin.added > 0 ? fmt::format("{} Additional Free Spins", spin.added) : std::string()}});
    for (auto& bonus : spin.started.items()) messages.set(text(bonus["bonus_game_id"]), "You triggered the bonus!");
    return messages;
}

/// The place of the bet that he finds here: what he staked last, wherever that was. Above the one that the machine
/// begins with it is never so high that he couldn't pay fifty spins.
std::size_t firstBet(const Player& player, const Room& room, const Value& bets) {
    constexpr std::int64_t spins = 50;
    const auto usual = std::min<std::size_t>(
        static_cast<std::size_t>(whole(room.settings["default_bet_per_line_index"])), bets.size() - 1);
    if (player.lastStake == 0) return usual;
    const auto stake = [&](std::size_t place) { return whole(bets[place]) * room.rules->machine().mostLines(); };
    auto place = bets.size() - 1;
    while (place > 0 && (stake(place) > player.lastStake || (place > usual && stake(place) * spins > player.coins)))
        --place;
    return place;
}

/// A machine beside the room's own has a seat by this name. Only rounds have one.
std::string_view purposeOf(const Call& call, const Room& room) {
    return truthy(call.request["social_game_id"]) && room.settings.has("rounds") ? "round" : "";
}

/// Who never plays his bonus games would let everybody wait for the list of them. He plays them when he comes to the
/// machine, so the client leads him there.
void requirePlayed(const Seat& seat) {
    constexpr std::size_t most = 20;
    if (seat.bonuses.size() >= most)
        throw Refusal(Refusal::notAllowed, "bonus games wait to be played", Value::record({{"bonus_games_wait", 1}}));
}
} // namespace

void noteOwed(Call& call, const Room& room, const Seat& seat, Value bonus, std::string_view purpose) {
    if (!purpose.empty()) bonus.set("seat", purpose);
    room.rules->noteWorth(seat, call.services.dice, bonus);
}

Loaded loadMachine(Call& call) {
    auto& room = roomOf(call);
    const auto purpose = purposeOf(call, room);
    call.player.collectGamble();
    auto purse = purseOf(call, room);
    auto& settings = room.settings;
    auto& machine = room.rules->machine();
    auto seat = call.services.seats.find(call.player.id, room, purpose);
    auto bonus = bonusOf(call, seat);
    auto bets = purse->bets();
    auto allWays = machine.paysAllWays() || whole(bonus["is_all_way_wins"]) == 1;
    const auto& own = settings["bonus_games"][text(bonus["bonus_game_id"])]["machine"]["reels"];
    auto answer = Value::record({{"reels", own.isMissing() ? settings["reels"] : own},
                                 {"payline_template_id", settings["payline_template_id"]},
                                 {"is_all_way_wins", allWays ? "1" : "0"},
                                 {"denominations", bets},
                                 {"default_bet_per_line_index", firstBet(call.player, room, bets)},
                                 {"user_data", Value::record({{"coins", call.player.coins}})}});
    if (seat.stops && own.isMissing()) answer.set("machine_state_stops", machine.listOf(*seat.stops));
    room.rules->tellSeat(seat, answer);
    if (purpose.empty()) {
        answer.set("bonus_pending_data", seat.bonuses);
        purse->enter(answer);
    }
    return {answer, room, std::move(seat), bonus};
}

Played spinMachine(Call& call) {
    auto& room = roomOf(call);
    const auto purpose = purposeOf(call, room);
    call.player.collectGamble();
    auto purse = purseOf(call, room);
    auto seat = std::make_unique<Seat>(call.services.seats.find(call.player.id, room, purpose));
    auto bonus = bonusOf(call, *seat);
    const auto isFree = !bonus.isMissing();
    if (isFree && (whole(bonus["feature_pending_count"]) <= 0 || whole(bonus["choices_left"]) > 0))
        throw Refusal(Refusal::notAllowed, "no free spins are left");
    if (!isFree) requirePlayed(*seat);
    const auto bet =
        isFree ? Bet{whole(bonus["bet_per_line"]), static_cast<int>(whole(bonus["lines"]))} : purse->stake();
    auto spin = played(call, room, *seat, bet, bonus);
    for (auto& started : spin.started.items()) noteOwed(call, room, *seat, started, purpose);

    const auto& machine = room.rules->machineOf(bonus);
    auto& landing = spin.landings.front();
    auto fiveInARow = Value::list();
    for (auto& win : landing.wins)
        if (auto& symbol = machine.symbol(win.symbol); win.count == 5 && symbol.kind != SlotMachine::Kind::scatter)
            fiveInARow.push(symbol.id);
    auto answer = Value::record({{"stops", machine.listOf(landing.stops)},
                                 {"machine_id", room.id},
                                 {"totalWin", spin.won},
                                 {"totalBet", bet.total()},
                                 {"wins", room.rules->winsOf(spin, landing)},
                                 {"five_in_a_row_symbols", fiveInARow},
                                 {"scroll_message", messagesOf(spin)},
                                 {"analytics", Value::record({{"spin_type", "NORMAL"}})}});
    if (isFree) answer.set("free_spin_end", whole(bonus["feature_pending_count"]) <= 0);
    sizeWin(answer, spin.won, bet.total());
    room.rules->tellSpin(spin, answer);
    purse->settle(spin, answer);
    noteMoments(call, answer);
    answer.set("bonus_pending_data", seat->bonuses);
    call.services.seats.save(call.player.id, room, *seat, purpose);
    Played played{answer, room, purpose, std::move(seat), std::move(spin)};
    call.services.rounds.onSpin(call, played);
    return played;
}

namespace {
/// Tournaments are played by calls of their own.
Call& outsideTournaments(Call& call) {
    if (roomOf(call).isTournament()) throw Refusal(Refusal::notAllowed, "this is a tournament's machine");
    return call;
}
Value machineLoad(Call& call) { return loadMachine(outsideTournaments(call)).answer; }
Value machineSpin(Call& call) { return spinMachine(outsideTournaments(call)).answer; }

Value saveMachineState(Call& call) {
    auto& room = roomOf(call);
    if (room.isClassic()) return true; // it tells what it shows, which is known here
    auto seat = call.services.seats.find(call.player.id, room);
    seat.stops = room.rules->machine().stopsFrom(call.request["stops"]);
    if (!seat.stops) throw Refusal(Refusal::badRequest, "the stops do not fit the strips");
    call.services.seats.save(call.player.id, room, seat);
    return true;
}

Value leaveRoom(Call&) { return true; }
} // namespace

std::span<const Api> machineCalls() {
    static constexpr Api calls[] = {{"Game.machineLoad", machineLoad},
                                    {"Game.machineSpin", machineSpin},
                                    {"Game.saveMachineState", saveMachineState},
                                    {"Game.leaveRoom", leaveRoom}};
    return calls;
}

} // namespace zumo::server
