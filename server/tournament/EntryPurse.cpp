#include "server/room/Purse.h"
#include "server/tournament/Tournaments.h"

namespace zumo::server {

namespace {
/// He has had his coins back, which his game does not know yet.
Refusal comesTooLate(const Player& player, Refusal::Reason reason) {
    return {reason, "his place has lapsed", Value::record({{"paid_back_to", player.coins}})};
}

/// Credits are staked and the score wins. The player's coins, his level and his challenges know nothing of it.
class EntryPurse final : public Purse {
public:
    EntryPurse(Call& call, const Room& room, Entry entry) : _call(call), _room(room), _entry(std::move(entry)) {}

    Value bets() const override { return Value::list({_room.settings["bet_per_line"]}); }
    void enter(Value& answer) override {
        if (_entry.hasPlayed) return;
        if (_entry.hasLapsed()) payAgain(answer);
        _call.services.tournaments.sitDown(_entry, _room, _call.services.seconds());
    }
    Bet stake() override {
        // Who never gets to the machine has his coins back: nobody may find out first how he plays.
        if (!_entry.hasPlayed) throw Refusal(Refusal::notAllowed, "he has not come to the machine");
        if (_entry.credits <= 0) throw Refusal(Refusal::tooPoor, "no credits are left");
        return {whole(_room.settings["bet_per_line"]), _room.rules->machine().mostLines()};
    }
    void settle(const Spin& spin, Value& answer) override {
        if (!spin.isFree()) {
            _entry.credits -= whole(_room.settings["credits_per_spin"]);
            _entry.score += spin.won;
        }
        for (auto bonus : spin.started.items()) bonus.set("won_by", _entry.id);
        answer.set("coins", _call.player.coins);
        answer.set("xp", _call.player.xp);
        answer.set("lifetime_spin_count", _call.player.spins);
        answer.set("pending_credits", _entry.credits);
        finish(!spin.seat.bonuses.empty(), answer);
    }
    void settleBonus(const Value& bonus, bool goesOn, Value& answer) override {
        if (_entry.hasWon(bonus)) _entry.score += whole(bonus["feature_earnings"]);
        finish(goesOn, answer);
    }

private:
    /// It took him so long that he had his coins back. His game knows nothing of that, and he need not either.
    void payAgain(Value& answer) {
        auto& player = _call.player;
        _entry.cost = whole(_room.settings["entry_cost"]);
        if (player.coins < _entry.cost) throw comesTooLate(player, Refusal::tooPoor);
        _entry.given = player.pay(_entry.cost);
        answer.edit("user_data").set("coins", player.coins);
    }
    /// With the last credit it is over, unless a bonus game is still to be played.
    void finish(bool goesOn, Value& answer) {
        auto& [services, request, player, staged] = _call;
        answer.set("allow_to_gamble", 0);
        answer.set("score", _entry.score);
        _entry.isOver = _entry.credits <= 0 && !goesOn;
        services.tournaments.save(_entry);
        const auto left = services.tournaments.contest(_entry.contest).ends - services.seconds();
        if (_entry.isOver) tellEnd(services, _entry, left);
    }

    Call& _call;
    const Room& _room;
    Entry _entry;
};
} // namespace

std::int64_t prizeOf(const Room& room, std::int64_t rank) {
    return whole(room.settings["prizes"][static_cast<std::size_t>(rank - 1)]);
}

void tellEnd(Services& services, const Entry& entry, std::int64_t secondsLeft) {
    services.online.tellPlayer(entry.player,
                               {"UserTournamentComplete",
                                Value::record({{"score", entry.score},
                                               {"message", ""},
                                               {"timeleft", static_cast<int>(secondsLeft)},
                                               {"rank", entry.rank},
                                               {"prize", entry.prize}}),
                                {{"score", SocketType::longInteger}, {"prize", SocketType::longInteger}}});
}

std::unique_ptr<Purse> entryPurse(Call& call, const Room& room) {
    auto& [services, request, player, staged] = call;
    auto entry = services.tournaments.entry(player.id, whole(request["user_tournament_id"]));
    if (!entry) throw comesTooLate(player, Refusal::notAllowed); // nobody else would ask
    if (entry->room != room.id || entry->isOver ||
        (entry->hasPlayed && services.tournaments.contest(entry->contest).ends <= services.seconds()))
        throw Refusal(Refusal::notAllowed, "he is in no tournament here");
    return std::make_unique<EntryPurse>(call, room, std::move(*entry));
}

} // namespace zumo::server
