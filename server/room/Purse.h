#pragma once

#include "server/core/Call.h"

namespace zumo::server {

/// Who stakes in a room, and who wins there. Machines and bonus games ask it, and touch nobody's coins themselves.
class Purse {
public:
    virtual ~Purse() = default;

    /// What can be staked per line, the smallest first.
    virtual Value bets() const = 0;
    /// He comes to the machine, or back to it from free spins elsewhere. Adds what the purse has to say of that.
    virtual void enter(Value& answer) = 0;
    /// What the call's spin is played at, once it is sure that it may be and can be paid.
    virtual Bet stake() = 0;
    /// The spin is played: takes its stake and gives what it won, and tells. Free spins cost nothing, and what they win
    /// is paid when their bonus ends.
    virtual void settle(const Spin& spin, Value& answer) = 0;
    /// A bonus game is over. `goesOn`: others are still owed.
    virtual void settleBonus(const Value& bonus, bool goesOn, Value& answer) = 0;
};

/// The one that counts in this room.
std::unique_ptr<Purse> purseOf(Call& call, const Room& room);

} // namespace zumo::server
