#include "server/core/Tick.h"
#include "server/freeplays/FreePlays.h"
#include "server/machine/BonusGames.h"
#include "server/player/Levels.h"
#include "server/room/Seats.h"

namespace zumo::server {

namespace {
/// What a bonus game comes to without its machine. Free spins that are left bring their part of an average game; one
/// that was bought is worth what he has paid, too.
std::int64_t endWithoutMachine(Value& meters, Value& bonus) {
    payDropped(meters, bonus);
    const auto average = betsOfAGame * whole(bonus["bet_per_line"]) * whole(bonus["lines"]);
    const auto left = whole(bonus["feature_pending_count"]),
               all = std::max<std::int64_t>(whole(bonus["feature_total_count"]), 1);
    return std::max(whole(bonus["feature_earnings"]) + average * left / all, whole(bonus["bought_for"]));
}

using Place = std::pair<PlayerId, std::string>; ///< of a player in a room

void payBonusGames(Services& services, const Place& place) {
    const auto& [id, room] = place;
    auto player = services.players.find(id);
    if (!player) return;
    auto seat = services.seats.findAbandoned(id, room);
    const auto owed = std::exchange(seat.bonuses, Value::list());
    std::int64_t won = 0;
    for (auto bonus : owed.items())
        if (bonus.has("won_by"))
            seat.bonuses.push(bonus); // it counts for a contest, and brings no coins
        else
            won += endWithoutMachine(seat.meters, bonus);
    player->coins += won;
    player->coinsWon += won;
    // His free plays may have won them.
    if (auto run = services.freePlays.runIn(id, room)) services.freePlays.win(id, *run, won);
    services.players.save(*player);
    services.seats.saveAbandoned(id, room, seat);
}

void payFreePlays(Services& services, const Place& place) {
    const auto& [id, room] = place;
    auto player = services.players.find(id);
    if (!player) return;
    player->coins += services.freePlays.redeem(id, room);
    services.players.save(*player);
}
} // namespace

void payWhatGoneMachinesOwe(Services& services) {
    auto& content = services.content;
    attempt(services, [&] {
        for (auto& room : content.rooms()) {
            const auto lines = room.rules->machine().mostLines();
            services.freePlays.setPrice(room.id, freePlayBet(room.settings, lines, room.unlockLevel) * lines);
        }
    });
    // One whose file cannot be read is only broken, and comes back.
    const auto isGone = [&](const std::string& room) {
        return !content.room(room) &&
               std::ranges::none_of(content.faults(), [&](auto& fault) { return fault.file == room + ".json"; });
    };
    for (auto& place : services.seats.owing(isGone)) attempt(services, [&] { payBonusGames(services, place); });
    for (auto& place : services.freePlays.owners(isGone)) attempt(services, [&] { payFreePlays(services, place); });
}

} // namespace zumo::server
