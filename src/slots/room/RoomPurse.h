#pragma once

#include "slots/core/SlotsPlayer.h"
#include "slots/room/SpinVO.h"

namespace zumo {

/// What a room is played for, and with: the player's coins, unless its manner has something else. Amounts belong to the
/// server's call that they come with, as those of a CoinsEvent do.
class RoomPurse : public SlotsActor {
public:
    /// What the player can stake.
    virtual std::int64_t content() const;
    /// What a spin takes out of it.
    virtual std::int64_t price(const ConsoleVO& console) const { return console.totalBet; }
    /// Whether there is enough in it for that.
    virtual bool canPay(const ConsoleVO& console) const { return price(console) > 0 && content() >= price(console); }
    /// Whether coins are what it holds: the publisher's host keeps account of those, and of nothing else.
    virtual bool holdsCoins() const { return true; }
    /// With a minus for what is taken out.
    virtual void add(CallPlace call, std::int64_t amount);
    /// The server says what is in it.
    virtual void set(CallPlace call, std::int64_t amount);
    /// A bonus game has paid.
    virtual void win(CallPlace call, std::int64_t amount) { add(call, amount); }

private:
    Inject<SlotsPlayer> _player;
};

} // namespace zumo
