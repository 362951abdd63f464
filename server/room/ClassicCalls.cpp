/*
 * Answers "Game.instantiate" and "Game.spin" for classic rooms by running the common loadMachine
 * and spinMachine and putting their answers into other words. Each call checks the room first,
 * lets the common code do its work, adds the board and the order of the owed games, and hands the
 * result to classic::loadFrom or classic::spinFrom. The seat's board links the two calls: a spin
 * stores where it came to rest, and a later load shows it.
 */
#include "rules/ClassicAnswer.h"
#include "server/room/Rooms.h"
#include "server/room/Seats.h"

namespace zumo::server {

namespace {
// Comes before anything is staked, so a call for the wrong kind of machine costs no coins.
const Room& classicRoomOf(const Call& call) {
    auto& room = roomOf(call);
    if (!room.isClassic()) throw Refusal(Refusal::notAllowed, "this machine is played by other calls");
    return room;
}

/// Around a bonus game the client names that one, also when it has no free spins or is already over.
bool hasFreeSpins(const Call& call, const Room& room) {
    const auto seat = call.services.seats.find(call.player.id, room);
    const auto& bonus = seat.bonuses[placeOfBonus(call, seat)];
    // The same two conditions as in spinMachine: with 10 spins pending and 1 choice left, the
    // choice has to be made first.
    return whole(bonus["feature_pending_count"]) > 0 && whole(bonus["choices_left"]) <= 0;
}

/// These games go before others that he is owed: the client begins with the first one.
void listFirst(Value& answer, const Value& games) {
    auto owed = answer["bonus_pending_data"].items();
    // Stable, so both groups keep their order: A, B, C with C named becomes C, A, B.
    std::stable_partition(owed.begin(), owed.end(), [&](auto& one) {
        return std::ranges::any_of(games.items(), [&](auto& game) { return game["pending_id"] == one["pending_id"]; });
    });
    if (!owed.empty()) answer.set("bonus_pending_data", Value::list(std::move(owed)));
}

Value instantiate(Call& call) {
    auto& room = classicRoomOf(call);
    auto request = call.request.clone();
    // loadMachine goes by this field, and with 1 it refuses when no bonus matches. So it is worked
    // out here, on a copy of the request.
    request.set("is_freespin", hasFreeSpins(call, room) ? 1 : 0);
    Call asked{call.services, request, call.player, call.staged};
    auto [answer, _, seat, bonus] = loadMachine(asked);
    listFirst(answer, Value::list({bonus}));
    answer.set("board", seat.board);
    answer.set("scroll_message", room.settings["description"]);
    return classic::loadFrom(answer);
}

/// What the bar below the reels says of a spin.
std::string messageOf(const Value& answer, const Spin& spin) {
    // Added spins go before a won game when a spin brings both.
    if (spin.added > 0) return fmt::format("{} Additional Free Spins", spin.added);
    const bool hasWonGame =
        std::ranges::any_of(spin.started.items(), [](auto& game) { return !classic::isWheel(game); });
    if (!hasWonGame) return {};
    return answer.has("winning_objects") ? "YOU TRIGGERED THE BONUS!" : "You triggered the bonus!";
}

Value spinReels(Call& call) {
    auto& room = classicRoomOf(call);
    auto played = spinMachine(call);
    auto& answer = played.answer;
    auto& spin = played.spin;
    auto& rules = *room.rules;
    if (answer["feature_data"]["bonus_data"].isRecord()) // the meter has a word of its own there
        answer.edit("feature_data").edit("bonus_data").set("free_spins_msg", spin.told);
    auto& machine = rules.machineOf(spin.freeOf);
    // A step is the index of a landing. The loop below uses it for "winning_objects" too, so there
    // must be a landing for each of those.
    const auto shown = [&](std::size_t step) { return machine.listOf(rules.shown(spin.landings[step])); };
    listFirst(answer, spin.isFree() ? Value::list({spin.freeOf}) : spin.started);
    answer.set("board", shown(0));
    for (std::size_t step = 0; step < answer["winning_objects"].size(); ++step) {
        auto& board = answer.edit("winning_objects").edit(step);
        board.set("board", shown(step));
        board.set("totalBet", spin.bet.total());
    }
    spin.seat.board = machine.listOf(spin.landings.back().board);
    // spinMachine has saved this seat already, but before the board was known. The purpose has to
    // be the same, or another seat would be written.
    call.services.seats.save(call.player.id, room, spin.seat, played.purpose);

    if (spin.isFree()) {
        if (auto& wild = spin.freeOf["additional_wild_symbol_id"]; !wild.isMissing())
            answer.set("additional_wild_symbol_id", wild);
        // The meter of free spins counts those that are left.
        auto meter = Value::record();
        // Filled only to learn whether this machine has such a meter; the number sent comes from
        // the bonus itself.
        rules.tellSeat(spin.seat, meter);
        if (meter.has("go_wild_bonus_data"))
            answer.set("go_wild_bonus_data",
                       Value::record({{"feature_pending_count", spin.freeOf["feature_pending_count"]}}));
    }
    const auto wild = machine.wild();
    auto said = classic::spinFrom(answer, wild == SlotMachine::none ? std::string() : machine.symbol(wild).id);
    // Needs the reworded answer, since messageOf looks for "winning_objects" in it.
    said.set("scroll_message", messageOf(said, spin));
    said.set("scroll_message_color", "0xFFD12E");
    return said;
}
} // namespace

std::span<const Api> classicCalls() {
    static constexpr Api calls[] = {{"Game.instantiate", instantiate}, {"Game.spin", spinReels}};
    return calls;
}

} // namespace zumo::server
