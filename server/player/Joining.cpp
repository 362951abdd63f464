#include "server/player/Joining.h"

#include "server/core/Call.h"
#include "server/core/Waits.h"
#include "server/freeplays/FreePlays.h"
#include "server/friends/Circle.h"
#include "server/friends/Company.h"
#include "server/operator/Popups.h"
#include "server/player/Levels.h"
#include "server/room/Seats.h"
#include "server/store/Credits.h"
#include "server/store/Replays.h"
#include "server/tournament/Tournaments.h"

namespace zumo::server {

namespace {
constexpr std::int64_t betweenGuests = 7 * 24 * 60 * 60; // seconds

/// Adds to his coins what is his besides: on cards, in contests that he has not come to, and in popups. Otherwise it
/// would be lost, or somebody would hide his coins there to look poor.
void gather(Services& services, Player& player, bool leaves) {
    player.collectGamble();
    services.tournaments.payBackUntaken(player);
    const Value nothing;
    Call call{services, nothing, player, nothing};
    payOwed(call, leaves);
}

/// Coins and counts add up, and the higher level stays. Everybody begins with the same coins, and has them once; but
/// nobody has fewer now than he had as a guest. Free plays that he was given come as what he could stake with them,
/// those that he has bought as they are. He keeps nothing that could be taken over again.
void takeOver(Services& services, Player& account, Player& guest) {
    services.database.makeLasting();
    gather(services, account, false);
    gather(services, guest, true);
    const auto bought = services.credits.paidBy(guest.id).freePlays;
    guest.coins += services.freePlays.takeOver(guest.id, account.id, bought) * Level{guest.level}.highestStake();
    // Earlier versions have counted other gifts, too.
    const auto twice = std::min(guest.welcomeLeft, welcomeCoins);
    account.coins = std::max(account.coins + guest.coins - twice, guest.coins);
    account.gems += guest.gems;
    account.staked += guest.staked;
    account.spins += guest.spins;
    account.coinsWon += guest.coinsWon;
    account.bonusGames += guest.bonusGames;
    account.rounds.add(guest.rounds);
    std::tie(account.level, account.xp) =
        std::max(std::tuple(account.level, account.xp), std::tuple(guest.level, guest.xp));
    account.lastStake = std::max(account.lastStake, guest.lastStake);
    account.createdAt = std::min(account.createdAt, guest.createdAt);

    Player emptied;
    emptied.id = guest.id;
    emptied.device = guest.device;
    emptied.mergedInto = account.id;
    guest = emptied;
    services.players.save(guest);
    services.circle.takeOver(guest.id, account.id, services.seconds());
    services.company.takeOver(guest.id, account.id);
    services.credits.takeOver(guest.id, account.id);
    services.replays.takeOver(guest.id, account.id);
    services.seats.takeOver(guest.id, account.id);
    services.tournaments.takeOver(guest.id, account.id);
    services.popups.takeOver(guest.id, account.id);
}
} // namespace

void takeInGuests(Services& services, Player& account) {
    const auto now = services.seconds();
    const auto takeNext = [&](std::int64_t& last, bool hasPaid) {
        if (!isOver(last + betweenGuests, betweenGuests, now)) return;
        auto guest = services.players.nextToJoin(account.id, hasPaid);
        if (!guest) return;
        last = now;
        takeOver(services, account, *guest);
    };
    takeNext(account.buyerJoinedAt, true);
    takeNext(account.joinedAt, false);
}

} // namespace zumo::server
