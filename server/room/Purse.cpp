#include "server/room/Purse.h"

#include "server/freeplays/FreePlays.h"
#include "server/operator/SpecialEvents.h"
#include "server/player/Levels.h"
#include "server/store/Catalogue.h"
#include "server/store/Replays.h"
#include "server/tournament/Tournaments.h"

namespace zumo::server {

namespace {
/// The player's coins, or the free plays that he has brought.
class OwnPurse final : public Purse {
public:
    OwnPurse(Call& call, const Room& room) : _call(call), _room(room) {}

    Value bets() const override { return allowedBets(_room.settings, _call.player.level); }
    void enter(Value& answer) override;
    Bet stake() override;
    void settle(const Spin& spin, Value& answer) override;
    void settleBonus(const Value& bonus, bool goesOn, Value& answer) override;

private:
    bool offerGamble(std::int64_t win) const;
    Value countFreePlay(std::int64_t won, bool goesOn);
    void offerReplay(Value& bonus) const;

    Call& _call;
    const Room& _room;
    std::optional<FreePlayRun> _run; ///< pays for the spin, if any
};

/// He has brought free plays, or has left some here.
void OwnPurse::enter(Value& answer) {
    answer.set("special_data", eventsOf(_call));
    if (whole(_call.request["is_freespin"]) == 1 || whole(_room.settings["is_high_roller"]) == 1) return;
    std::optional<std::string_view> chosen;
    if (whole(_call.request["inventory_required"]) == 1)
        chosen = whole(_call.request["is_general_inventory"]) == 1 ? FreePlays::anywhere : std::string_view(_room.id);
    auto& freePlays = _call.services.freePlays;
    // Those of a machine came with the level that opened it, and are worth what they were then.
    const auto bet = freePlayBet(_room.settings, _room.rules->machine().mostLines(),
                                 chosen == _room.id ? _room.unlockLevel : _call.player.level);
    const bool isOwedBonus = !answer["bonus_pending_data"].empty();
    if (auto run = freePlays.enter(_call.player.id, _room.id, chosen, bet, isOwedBonus))
        answer.set("inventory", freePlays.told(_call.player.id, *run));
}

Bet OwnPurse::stake() {
    auto& [services, request, player, staged] = _call;
    auto& machine = _room.rules->machine();
    const auto lines = machine.mostLines();
    if (whole(request["inventory_free_spin"]) == 1) {
        _run = services.freePlays.runIn(player.id, _room.id);
        if (!_run || _run->remaining <= 0) throw Refusal(Refusal::notAllowed, "no free plays are due");
        return {_run->bet, lines};
    }
    // Games play all of them. What bonus games pay by the bet per line is right for no other number.
    if (number(request["lines"]) != lines) throw Refusal(Refusal::badRequest, "this machine plays all of its lines");
    const auto perLine = number(request["bet_per_line"]);
    auto allowed = bets();
    if (std::ranges::none_of(allowed.items(), [&](const Value& bet) { return number(bet) == perLine; }))
        throw Refusal(Refusal::badRequest, "no such bet");
    const Bet bet{static_cast<std::int64_t>(perLine), lines};
    if (player.coins < bet.total()) throw Refusal(Refusal::tooPoor, "not enough coins");
    player.lastStake = bet.total();
    return bet;
}

void OwnPurse::settle(const Spin& spin, Value& answer) {
    auto& player = _call.player;
    const bool hasBonus = !spin.started.empty();
    answer.set("lifetime_spin_count", player.spins);
    // A test plays as fast as it can.
    if (!_call.services.options.test) player.pace.onSpin(_call.services.milliseconds());
    if (!spin.isFree()) {
        const auto stake = _run ? 0 : spin.bet.total();
        ++player.spins;
        player.coins += spin.won - stake;
        player.coinsWon += spin.won;
        if (player.pace.counts()) {
            player.xp += Level{player.level}.xpOf(stake);
            player.staked += stake;
        }
    }
    // A bonus game that follows counts the win in.
    const bool mayGamble = !spin.isFree() && !_run && offerGamble(hasBonus ? 0 : spin.won);
    answer.set("coins", player.coins);
    answer.set("xp", player.xp);
    answer.set("allow_to_gamble", mayGamble ? 1 : 0);
    for (auto bonus : spin.started.items()) offerReplay(bonus);
    if (_run) {
        _call.services.freePlays.spend(player.id, *_run, spin.bet.total());
        answer.set("inventory", countFreePlay(spin.won, !spin.seat.bonuses.empty()));
    }
    countForEvents(_call,
                   {.won = spin.won,
                    .isBig = truthy(answer["isBigWin"]) || truthy(answer["isMegaWin"]),
                    .isFiveInARow = !answer["five_in_a_row_symbols"].empty(),
                    .isPaid = !spin.isFree() && !_run,
                    .goesOn = spin.isFree() || hasBonus},
                   answer);
}

bool OwnPurse::offerGamble(std::int64_t win) const {
    std::int64_t highRollersBet = 0;
    if (whole(_room.settings["is_high_roller"]) == 1)
        highRollersBet = whole(bets().items().back()) * _room.rules->machine().mostLines();
    return _call.player.offerGamble(win, highRollersBet);
}

/// Some of the games can be bought again when they are over.
void OwnPurse::offerReplay(Value& bonus) const {
    auto& game = _room.settings["bonus_games"][text(bonus["bonus_game_id"])]["game"];
    bonus.set("resell_enabled", _call.services.catalogue.sellsGame(text(game)) ? 1 : 0);
}

void OwnPurse::settleBonus(const Value& bonus, bool goesOn, Value& answer) {
    auto& player = _call.player;
    const auto earned = whole(bonus["feature_earnings"]);
    player.coins += earned;
    player.coinsWon += earned;
    ++player.bonusGames;
    // A game that follows counts it in.
    answer.set("allow_to_gamble", offerGamble(goesOn ? 0 : whole(answer["totalWin"])) ? 1 : 0);
    if (truthy(bonus["resell_enabled"])) _call.services.replays.note(player, _room.id, bonus);
    _run = _call.services.freePlays.runIn(player.id, _room.id);
    if (_run && _run->played > 0) answer.set("inventory", countFreePlay(earned, goesOn));
    tellEvents(_call, answer);
}

/// Adds what a free play, or the bonus game that it led to, has won. Who has won nothing with all of them is consoled.
/// `goesOn`: a bonus game follows. What it comes to is for the answer's "inventory".
Value OwnPurse::countFreePlay(std::int64_t won, bool goesOn) {
    auto& freePlays = _call.services.freePlays;
    freePlays.win(_call.player.id, *_run, won);
    if (_run->remaining > 0 || goesOn) {
        freePlays.save(_call.player.id, *_run);
        return freePlays.told(_call.player.id, *_run);
    }
    freePlays.endRun(_call.player.id);
    // The answer's balance does not hold it yet: the client adds it at the end.
    const auto consolation = freePlays.consolation(_call.player.id, _run->kind);
    _call.player.coins += consolation;
    return freePlays.told(_call.player.id, *_run, consolation);
}
} // namespace

std::unique_ptr<Purse> purseOf(Call& call, const Room& room) {
    if (room.isTournament()) return entryPurse(call, room);
    return std::make_unique<OwnPurse>(call, room);
}

} // namespace zumo::server
