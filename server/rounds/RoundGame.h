#pragma once

#include "server/machine/Dice.h"
#include "server/socket/Online.h"

namespace zumo::server {

/// Somebody who takes part in a round, a player or a regular.
struct Participant {
    PlayerId id;
    std::string name, picture;
    bool isRegular = false;
    bool isWithHouse = false; ///< the house's part counts for him, besides what players have staked
    bool hasSpun = false;
    std::int64_t score = 0; ///< what his spins of this round have brought: coins, or what the players collect
    std::int64_t bets = 0;  ///< the same of a regular where it is coins, before it is known what he stakes
    std::size_t team = 0;
};

/// What a spin has come to for a round.
struct RoundSpin {
    std::int64_t stake = 0, won = 0; ///< coins; a regular wins so many bets
    std::int64_t symbols = 0;        ///< that lie on the reels for the players to collect
};

/// What the players of a room play together: how it counts, and what they hear of it. Who may take part, and when it
/// begins and ends, is decided by `Rounds`.
class RoundGame {
public:
    virtual ~RoundGame() = default;
    virtual std::unique_ptr<RoundGame> copy() const = 0;

    const std::vector<Participant>& participants() const { return _participants; }
    /// So many regulars take part, whoever else does: nobody keeps them away with guests of his own.
    virtual std::size_t regulars() const = 0;
    virtual void admit(Participant one) { _participants.push_back(std::move(one)); }
    /// Whether symbols to collect lie on the reels.
    virtual bool hasSymbols() const { return false; }
    virtual void count(Participant& one, const RoundSpin& spin) = 0;
    Participant* find(const PlayerId& id);

    // What one of them hears: before it begins, when it does, and every second of it.
    virtual News countdown(const Participant& one, std::int64_t secondsLeft) const = 0;
    virtual News beginning(const Participant& one, std::int64_t seconds) const = 0;
    virtual std::vector<News> course(const Participant& one, std::int64_t secondsLeft) const = 0;

    /// His coins, when it is over.
    virtual std::int64_t shareOf(const Participant& one) const = 0;
    virtual News result(const Participant& one) const = 0;

protected:
    std::vector<Participant> _participants;
};

/// As many as the client can count.
int counted(std::int64_t number);

// The games, each in a file of its name. `settings` are what the machine says of its rounds.
std::unique_ptr<RoundGame> race(const Value& settings, Dice& dice);
std::unique_ptr<RoundGame> clams(const Value& settings, Dice& dice);

} // namespace zumo::server
