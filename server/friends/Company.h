#pragma once

#include "server/core/Database.h"
#include "server/friends/Regulars.h"
#include "server/machine/Dice.h"

namespace zumo::server {

struct Player;
struct Services;

/// What the regulars do for the players who are there: answer requests after a while, thank for gifts, and now and then
/// ask somebody to be their friend, send a gift or call him into their machine. Never more than he can look at.
///
/// All that is left to chance follows one generator, so that the same seed brings the same company.
class Company {
public:
    /// 0 is another one every time.
    Company(Database& database, std::uint64_t seed);

    /// Does what is due for this player.
    void attend(Services& services, const Player& player);

    /// What they still want to do for a guest they do for the account that he joins.
    void takeOver(const PlayerId& guest, const PlayerId& account);

    // What players do to a regular
    void onRequest(Services& services, const Player& player, const Regular& regular);
    void onGift(Services& services, const Player& player, const Regular& regular, std::string_view gift);
    void onInvitation(Services& services, const Player& player, const Regular& regular, const std::string& machine);

    /// Carries out one of "accept", "thank", "request", "gift", "coins" and "invite" now. False when it makes no sense.
    bool act(Services& services, const PlayerId& player, const Regular& regular, std::string_view deed);

    /// Regulars whom he does not know yet, first those who are about as far as he is.
    static std::vector<const Regular*> strangersOf(const Services& services, const Player& player);

private:
    std::int64_t between(std::int64_t least, std::int64_t most) {
        return least + _dice.below(static_cast<std::size_t>(most - least + 1));
    }
    void plan(const Player& player, const Regular& regular, std::string_view deed, std::int64_t at);
    void actByWhim(Services& services, const Player& player);
    const Regular* anyFriend(Services& services, const Player& player);

    Database& _database;
    Dice _dice;
};

} // namespace zumo::server
