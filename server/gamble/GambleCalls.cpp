/*
 * Lets a player stake his last win on a card's colour or suit, flip by flip, and take what has
 * come of it. The three handlers share the gamble state kept in the player: initiate moves the
 * offered win from his coins to the stake, flip multiplies or wipes out that stake, and collect
 * ends the round. A flip is refused while no stake lies there, so initiate has to come first.
 */
#include "server/core/Call.h"
#include "server/gamble/CardGuess.h"

namespace zumo::server {

namespace {
constexpr int mostTurns = 5;
constexpr std::size_t cardsRemembered = 8;

// The kind must be "suit" with a detail from 1 to 4, or "color" with 1 or 2; anything else is
// refused.
CardGuess guessOf(const Value& request) {
    const auto kind = text(request["gamble_type"]);
    const CardGuess guess{kind == "suit", static_cast<int>(whole(request["gamble_detail"]))};
    if ((!guess.ofSuit && kind != "color") || guess.detail < 1 || guess.detail > (guess.ofSuit ? CardGuess::cards : 2))
        throw Refusal(Refusal::badRequest, "nobody can guess that of a card");
    return guess;
}

// A staged card counts only from 1 to 4. Otherwise the dice give 0 to 3, hence the added 1.
int draw(Call& call) {
    const auto wished = whole(call.staged["card"]);
    return wished >= 1 && wished <= CardGuess::cards ? static_cast<int>(wished)
                                                     : 1 + call.services.dice.below(CardGuess::cards);
}

/// Takes the last win as the stake, whatever the client says that it was.
Value initiate(Call& call) {
    auto& player = call.player;
    auto& gamble = player.gamble;
    player.collectGamble();
    if (gamble.offer <= 0 || whole(call.request["current_win"]) != gamble.offer)
        throw Refusal(Refusal::notAllowed, "there is no such win to gamble");
    if (player.coins < gamble.offer) throw Refusal(Refusal::tooPoor, "that win is spent");
    // Emptying the offer keeps the same win from being staked twice.
    gamble.stake = std::exchange(gamble.offer, 0);
    gamble.stakeBet = gamble.offerBet;
    player.coins -= gamble.stake;
    gamble.turns = 0;
    auto history = Value::list();
    for (char card : gamble.history) history.push(std::string(1, card));
    return Value::record({{"history", history}});
}

/// The card is drawn when the guess is there: nobody can have seen it before.
Value flip(Call& call) {
    auto& gamble = call.player.gamble;
    // Captures by reference, so the second call, after the flip, sees the new stake and turn
    // count: the fifth flip reports the last call.
    const auto isOver = [&] {
        return gamble.turns >= mostTurns || !call.player.canGamble(gamble.stake, gamble.stakeBet);
    };
    if (gamble.stake <= 0 || isOver()) throw Refusal(Refusal::notAllowed, "no card is waiting");
    const auto guess = guessOf(call.request);
    const auto card = draw(call);
    // A stake of 100 becomes 400 on a right suit, 200 on a right colour and 0 on a wrong guess.
    gamble.stake = guess.isRight(card) ? gamble.stake * guess.times() : 0;
    // One digit per card, the newest first; the ninth falls off the end.
    gamble.history = (std::to_string(card) + gamble.history).substr(0, cardsRemembered);
    ++gamble.turns;
    return Value::record({{"winnings", gamble.stake}, {"flipped_card", card}, {"is_last_call", isOver() ? 1 : 0}});
}

Value collect(Call& call) { return Value::record({{"total_winnings", call.player.collectGamble()}}); }
} // namespace

std::span<const Api> gambleCalls() {
    static constexpr Api calls[] = {{"Gamble.initiate", initiate}, {"Gamble.flip", flip}, {"Gamble.collect", collect}};
    return calls;
}

} // namespace zumo::server
