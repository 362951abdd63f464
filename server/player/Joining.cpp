#include "server/player/Joining.h"

#include "server/core/Waits.h"
#include "server/freeplays/FreePlays.h"
#include "server/friends/Circle.h"
#include "server/operator/Popups.h"
#include "server/room/Seats.h"
#include "server/store/Credits.h"
#include "server/store/Replays.h"
#include "server/tournament/Tournaments.h"

namespace zumo::server {

namespace {
constexpr std::int64_t betweenGuests = 7 * 24 * 60 * 60; // seconds

/// Coins and counts add up, and the higher level stays. All that a guest has won or bought comes along, and what he was
/// given stays behind. He keeps nothing that could be taken over again.
void takeOver(Services& services, Player& account, Player& guest) {
    guest.collectGamble();
    account.coins += std::max<std::int64_t>(guest.coins - guest.coinsGiven, 0);
    account.gems += guest.gems;
    account.spins += guest.spins;
    account.coinsWon += guest.coinsWon;
    account.bonusGames += guest.bonusGames;
    account.rounds.add(guest.rounds);
    std::tie(account.level, account.xp) =
        std::max(std::tuple(account.level, account.xp), std::tuple(guest.level, guest.xp));
    account.lastStake = std::max(account.lastStake, guest.lastStake);
    account.bonusAt = std::max(account.bonusAt, guest.bonusAt);
    account.createdAt = std::min(account.createdAt, guest.createdAt);

    Player emptied;
    emptied.id = guest.id;
    emptied.device = guest.device;
    emptied.mergedInto = account.id;
    guest = emptied;
    services.players.save(guest);
    services.circle.takeOver(guest.id, account.id);
    services.credits.takeOver(guest.id, account.id);
    services.replays.takeOver(guest.id, account.id);
    services.freePlays.takeOver(guest.id, account.id);
    services.seats.takeOver(guest.id, account.id);
    services.tournaments.takeOver(guest.id, account.id);
    services.popups.takeOver(guest.id, account.id);
}
} // namespace

void takeInGuests(Services& services, Player& account) {
    const auto now = services.seconds();
    for (auto& guest : services.players.joining(account.id)) {
        if (services.credits.paidBy(guest.id).purchases == 0) {
            if (!isOver(account.joinedAt + betweenGuests, betweenGuests, now)) continue;
            account.joinedAt = now;
        }
        takeOver(services, account, guest);
    }
}

} // namespace zumo::server
