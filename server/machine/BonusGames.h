#pragma once

#include "server/machine/Rules.h"

namespace zumo::server {

/// A bonus game that was just won and has to say what is in it; or that goes on, since the player has chosen.
///
/// `record` is what the client gets, again with every machine load until the bonus is paid. It plays free spins while
/// `feature_pending_count` is above 0; in the end the player gets `feature_earnings`. Free spins are kinder than others
/// when the record says `multiplier`, `is_all_way_wins` or `additional_wild_symbol_id`. While `choices_left` is above 0
/// each start call of the client brings the game another turn.
struct BonusDeal {
    const SlotMachine& machine;
    const Value& rules;    ///< what the theme says below its word `rules`
    const Value& settings; ///< and below this `bonus`; a test may have changed it
    Value& meters;         ///< what the machine keeps for the player
    Dice& dice;
    int grade; ///< 0 for the smallest win that starts the game, 1 for the next ...
    Bet bet;   ///< of the free spins, too
    Value record;
    Value choice{}; ///< what the player said; missing when the game was just won

    /// What the theme says after a word: one thing or several.
    Value list(const char* word) const;
    /// The one that belongs to the grade; the last one serves for all beyond.
    std::int64_t number(const char* word) const;
    /// Any of them, unless a test has its `pick`.
    Value pick(const char* word) const;
    Value shuffled(Value list) const;

    void giveFreeSpins(std::int64_t count);
    /// The game is played with a bet of so many coins, not with that of the winning spin.
    void stake(std::int64_t coins);
};

/// Places of the column that wins a dice board, as the client draws it.
constexpr std::int64_t shieldPlaces = 5;

using BonusGame = void (*)(BonusDeal&);

/// By the name that themes use; null when there is no such game.
BonusGame bonusGame(std::string_view name);

/// What nobody has won of a jackpot goes back into the meter when the game is over.
void returnJackpot(Value& meters, Value& bonus);

constexpr std::int64_t betsOfAGame = 25; ///< that games bring on an average

/// The end of a game that its machine knows no more. So it comes to what such games do on an average, or to what it has
/// earned if that is more; each free spin that is left brings what they do.
void payDropped(Value& meters, Value& bonus);

// The games. A new one is a function, a line here and one in BonusGames.cpp.
void freeSpins(BonusDeal& deal);
void meterSpins(BonusDeal& deal);
void coinPick(BonusDeal& deal);
void wildPick(BonusDeal& deal);
void waysPick(BonusDeal& deal);
void multiplierPick(BonusDeal& deal);
void hiLo(BonusDeal& deal);
void mapPicks(BonusDeal& deal);
void reelWheel(BonusDeal& deal);
void race(BonusDeal& deal);
void diceBoard(BonusDeal& deal);
void postcards(BonusDeal& deal);
void watches(BonusDeal& deal);
void bigWheel(BonusDeal& deal);
void stonePairs(BonusDeal& deal);
void alienShots(BonusDeal& deal);
void coins(BonusDeal& deal);
void tileMatch(BonusDeal& deal);
void quickPay(BonusDeal& deal);
void riskWheel(BonusDeal& deal);

} // namespace zumo::server
