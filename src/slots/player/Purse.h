#pragma once

#include "slots/core/RemoteCall.h"

namespace zumo {

/// Reckons the player's coins in the order of the server's queue. Answers are shown when it suits the game, a win only
/// when the reels stand. So a told balance holds everything up to its own call, and what later calls brought is added.
class Purse {
public:
    std::int64_t coins() const {
        auto coins = _told;
        for (auto& change : _later) coins += change.coins;
        return coins;
    }
    void tell(CallPlace call, std::int64_t balance) {
        if (call < _teller) return; // a newer answer has spoken
        _teller = call;
        _told = balance;
        std::erase_if(_later, [&](auto& change) { return change.call <= call; });
    }
    void credit(CallPlace call, std::int64_t coins) {
        if (call > _teller) _later.push_back({call, coins});
    }

private:
    struct Change {
        CallPlace call;
        std::int64_t coins;
    };
    std::int64_t _told = 0;
    CallPlace _teller;
    std::vector<Change> _later;
};

} // namespace zumo
