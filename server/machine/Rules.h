#pragma once

#include "server/machine/Dice.h"
#include "server/machine/SlotMachine.h"

#include <map>
#include <memory>

namespace zumo::server {

/// What a machine remembers of one player between his spins.
struct Seat {
    std::optional<SlotMachine::Stops> stops{}; ///< where the reels stand
    Value meters = Value::record();            ///< whatever the machine's rules keep
    /// Won and not yet paid, the oldest first, as the client gets them. Several may be of one kind: their `pending_id`
    /// tells them apart.
    Value bonuses = Value::list();
    /// What he saw last, free spins included: symbol ids by reel and row. Only where players find it again.
    Value board = Value::list();

    /// Notes one more of them.
    Value& owe(Value bonus);
};

struct Bet {
    std::int64_t perLine;
    int lines;
    std::int64_t total() const { return perLine * lines; }
};

/// A board that the reels showed, and what paid on it.
struct Landing {
    SlotMachine::Stops stops;
    SlotMachine::Board board;
    std::vector<SlotMachine::Win> wins;

    std::int64_t pays() const; ///< in bets per line
};

/// One spin: what it is given, and what it comes to. All amounts are coins.
struct Spin {
    Seat& seat;
    Dice& dice;
    Bet bet;
    Value freeOf{}; ///< the bonus that pays for this spin; missing when the player does
    Value wish{};   ///< by tests: `stops`, and `bonus` with results of its own

    std::vector<Landing> landings{}; ///< one as a rule, several where symbols fall again
    std::int64_t won = 0;
    Value started = Value::list();                          ///< the bonuses that it won, as they are played
    SlotMachine::SymbolIndex startedBy = SlotMachine::none; ///< the symbol that won the first; none where no symbol did
    Value told{};                                           ///< what its rules have to say of it besides
    std::int64_t added = 0;                                 ///< to the free spins that it is one of

    bool isFree() const { return !freeOf.isMissing(); }
    bool hasStarted(std::string_view bonusGameId) const;
};

/// How a machine plays. This is the plain one: reels stop, lines pay, and bonus symbols start a bonus game of the
/// theme. A family of machines with rules of its own is a subclass in a file of its name.
class Rules {
public:
    Rules(const Value& machine, std::string_view source);
    virtual ~Rules() = default;

    const SlotMachine& machine() const { return _machine; }
    /// The one on which free spins of a bonus are played. Some bonus games bring their own; a missing one does not.
    const SlotMachine& machineOf(const Value& bonus) const;
    /// What paid on a board, as the client gets it.
    Value winsOf(const Spin& spin, const Landing& landing) const;

    /// Draws a spin, counts it, and keeps in the seat what has to be kept.
    void play(Spin& spin) const;
    /// Lets a bonus game go on with what the player chose: `bonus` is its record, and tells then what came of it. A
    /// test's wish may say what that is.
    void choose(Seat& seat, Dice& dice, Value& bonus, const Value& choice, const Value& wish = {}) const;
    /// Plays a bonus game to its end as well as one can, without anybody who chooses or looks on.
    void playOut(Seat& seat, Dice& dice, Value& bonus) const;

    /// Notes what a game that was just won comes to on an average, without its jackpot, where that is still open: for
    /// payDropped().
    void noteWorth(const Seat& seat, Dice& dice, Value& bonus) const;
    /// What all games of this kind come to that are won without a spin, in whole bets.
    double averageOf(const std::string& bonusGameId) const;

    /// Wins a bonus game without a spin, at this bet. `won` is what it counts in, as others do the win of their spin.
    Value deal(Seat& seat, Dice& dice, const std::string& bonusGameId, const Bet& bet, std::int64_t won) const;

    /// The symbols on which the reels stop, before a show of the client's changes them.
    virtual SlotMachine::Board shown(const Landing& landing) const { return landing.board; }

    /// Adds to the answers to a spin and to a machine load what the family's client reads there.
    virtual void tellSpin(const Spin&, Value& /*answer*/) const {}
    virtual void tellSeat(const Seat&, Value& /*answer*/) const {}

    /// The part of all bets that paid spins give back without their bonuses, where that can be computed.
    virtual std::optional<double> returned() const { return _machine.returned(); }

protected:
    /// Lets the reels stand at `stops` and adds what comes of it: landings, and perhaps a bonus.
    virtual void land(Spin& spin, const SlotMachine::Stops& stops) const;

    /// The same for a board on which other symbols stand than the strips have.
    void settle(Spin& spin, const SlotMachine::Stops& stops, const SlotMachine::Board& board) const;

    /// Adds a landing, counted on the spin's terms.
    const Landing& pay(Spin& spin, const SlotMachine::Stops& stops, const SlotMachine::Board& board) const;
    /// Wins this bonus game of the theme, or any; after those that the spin has won before. `grade` is 0 for the
    /// smallest that does, 1 for the next ...
    void startBonus(Spin& spin, int grade, std::string id = {}) const;
    /// The same in free spins: there are more of them, where the theme says how many.
    void addFreeSpins(Spin& spin) const;

    /// What the theme says below its word `rules`.
    const Value& settings() const { return _settings; }
    /// A symbol or a number that it names there. A theme without it is a DataError.
    SlotMachine::SymbolIndex symbolOf(const char* word) const;
    std::int64_t numberOf(const char* word) const; ///< above 0

private:
    SlotMachine::Terms termsOf(const Spin& spin) const;
    /// One that is `won_by` this symbol, or by any. "" when there is none, or a test wants another.
    std::string drawnBonus(Spin& spin, SlotMachine::SymbolIndex symbol) const;
    /// What the theme says about a bonus game, but for what a test wants.
    Value bonusSettings(const std::string& id, const Value& wish) const;

    SlotMachine _machine;
    std::map<std::string, SlotMachine> _bonusMachines; ///< by the ids of bonus games
    Value _settings, _bonusGames, _room;
};

/// The rules that a packed machine names. An unknown name is a DataError, as is whatever else cannot work.
std::unique_ptr<Rules> readRules(const Value& machine, std::string_view source);

// The families, each in a file of its name. A new one adds a line here and one in Rules.cpp.
std::unique_ptr<Rules> freeSpinMeter(const Value& machine, std::string_view source);
std::unique_ptr<Rules> cascades(const Value& machine, std::string_view source);
std::unique_ptr<Rules> stickyWilds(const Value& machine, std::string_view source);
std::unique_ptr<Rules> growingWilds(const Value& machine, std::string_view source);
std::unique_ptr<Rules> mysterySymbols(const Value& machine, std::string_view source);
std::unique_ptr<Rules> shields(const Value& machine, std::string_view source);

} // namespace zumo::server
