#include "server/operator/Moments.h"
#include "server/room/Purse.h"
#include "server/room/Rooms.h"
#include "server/room/Seats.h"

namespace zumo::server {

namespace {
/// The bonus game that a call is about, and the seat that won it: its meters are those that the game goes on with.
struct Due {
    std::string purpose;
    Seat seat;
    std::size_t place;
};

Due dueTo(const Call& call, const Room& room) {
    auto& seats = call.services.seats;
    Due due{{}, seats.find(call.player.id, room), 0};
    due.place = placeOfBonus(call, due.seat);
    if (due.place == due.seat.bonuses.size())
        throw Refusal(Refusal::unknown, fmt::format("no bonus \"{}\" is due", text(call.request["bonus_game_id"])));
    due.purpose = text(due.seat.bonuses[due.place]["seat"]);
    if (!due.purpose.empty()) due.seat = seats.find(call.player.id, room, due.purpose);
    return due;
}

/// What a test wants of this move. A developer's game says with the move itself what a die is to show.
Value wishOf(const Call& call) {
    const auto die = whole(call.request["game_start_data"]["spin"]);
    if (!call.services.options.test || die == 0 || !call.staged.empty()) return call.staged;
    return Value::record({{"pick", die}});
}

/// Most games were drawn when they were won. Others wait for the player's choice, which comes with this call.
Value gameStart(Call& call) {
    auto& room = roomOf(call);
    auto [purpose, seat, place] = dueTo(call, room);
    auto& bonus = seat.bonuses.edit(place);
    if (whole(bonus["choices_left"]) > 0) {
        auto& said = call.request["game_start_data"];
        room.rules->choose(seat, call.services.dice, bonus, said.isRecord() ? said : Value::record(), wishOf(call));
        call.services.seats.save(call.player.id, room, seat, purpose);
    }
    return bonus;
}

/// Pays what the server has noted, whatever the client says that it was.
Value gameEnd(Call& call) {
    auto& room = roomOf(call);
    auto [purpose, seat, place] = dueTo(call, room);
    auto bonus = seat.bonuses[place];
    if (truthy(call.request["game_end_data"]["play_out"])) room.rules->playOut(seat, call.services.dice, bonus);
    if (whole(bonus["feature_pending_count"]) > 0) throw Refusal(Refusal::notAllowed, "free spins are left");
    if (whole(bonus["settled_at_end"]) == 1) {
        auto& said = call.request["game_end_data"];
        room.rules->choose(seat, call.services.dice, bonus, said.isRecord() ? said : Value::record(), call.staged);
    }
    seat.bonuses.eraseItem(place);
    const auto earned = whole(bonus["feature_earnings"]), total = whole(bonus["current_win"]) + earned;
    // Another one that the same spin has won goes on from here.
    if (seat.bonuses[place].has("follows")) {
        seat.bonuses.edit(place).set("current_win", total);
        seat.bonuses.edit(place).erase("follows");
    }
    call.services.seats.save(call.player.id, room, seat, purpose);

    const auto jackpot = whole(bonus["jackpot_win"]); // told apart from the rest
    auto answer = Value::record({{"totalWin", total},
                                 {"bonusActualWins", earned - jackpot},
                                 {"bonusWins", bonus.has("bonus_wins") ? bonus["bonus_wins"] : Value(earned - jackpot)},
                                 {"bet_per_line", bonus["bet_per_line"]},
                                 {"lines", bonus["lines"]}});
    if (jackpot > 0) answer.set("jackpotWins", jackpot);
    sizeWin(answer, total, whole(bonus["bet_per_line"]) * whole(bonus["lines"]));
    purseOf(call, room)->settleBonus(bonus, !seat.bonuses.empty(), answer);
    noteMoments(call, answer);
    return answer;
}
} // namespace

std::span<const Api> bonusCalls() {
    static constexpr Api calls[] = {{"BonusGame.gameStart", gameStart}, {"BonusGame.gameEnd", gameEnd}};
    return calls;
}

} // namespace zumo::server
