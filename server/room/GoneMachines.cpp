/*
 * Pays players what they are still owed in rooms that the content no longer has. noteGoneMachines
 * keeps a table of such rooms with the time at which each was noted, and payWhatGoneMachinesOwe
 * pays by that table once a day has passed. The first has to run before the second, because it
 * creates the table.
 */
#include "server/core/Tick.h"
#include "server/core/Waits.h"
#include "server/freeplays/FreePlays.h"
#include "server/machine/BonusGames.h"
#include "server/player/Levels.h"
#include "server/room/Seats.h"

namespace zumo::server {

namespace {
/// What a bonus game comes to without its machine. One that was bought is worth what he has paid, too.
std::int64_t endWithoutMachine(Value& meters, Value& bonus) {
    // Goes before the earnings are read, so that what it may add to the bonus counts. Then the
    // larger amount is taken, not the sum: 300 earned in a game bought for 500 gives 500, and 800
    // earned gives 800.
    payDropped(meters, bonus);
    return std::max(whole(bonus["feature_earnings"]), whole(bonus["bought_for"]));
}

using Place = std::pair<PlayerId, std::string>; ///< of a player in a room

void payBonusGames(Services& services, const Place& place) {
    const auto& [id, room] = place;
    auto player = services.players.find(id);
    if (!player) return;
    auto seat = services.seats.findAbandoned(id, room);
    // Empties the seat, and the loop puts back only what is not paid here. Without that, the saved
    // seat would owe the paid games again.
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

// What the free plays bring is added to the coins alone, not to coinsWon as with bonus games.
void payFreePlays(Services& services, const Place& place) {
    const auto& [id, room] = place;
    auto player = services.players.find(id);
    if (!player) return;
    player->coins += services.freePlays.redeem(id, room);
    services.players.save(*player);
}
} // namespace

void noteGoneMachines(Services& services) {
    auto& content = services.content;
    auto& database = services.database;
    database.run("CREATE TABLE IF NOT EXISTS gone_machines (room TEXT PRIMARY KEY, since INTEGER) WITHOUT ROWID");
    // One whose file cannot be read is only broken, and comes back.
    const auto isGone = [&](const std::string& room) {
        return !content.room(room) &&
               std::ranges::none_of(content.faults(), [&](auto& fault) { return fault.file == room + ".json"; });
    };
    attempt(services, [&] {
        for (auto& room : content.rooms()) {
            const auto lines = room.rules->machine().mostLines();
            // Worked out while the room is still here, since its settings and lines are needed: 5
            // per line on 20 lines makes a price of 100.
            services.freePlays.setPrice(room.id, freePlayBet(room.settings, lines, room.unlockLevel) * lines);
        }
        // A room that is back loses its row, so its wait begins anew if it goes again.
        for (auto& row : database.run("SELECT room FROM gone_machines"))
            if (!isGone(text(row["room"]))) database.run("DELETE FROM gone_machines WHERE room = ?", {row["room"]});
        // Several players may name the same room. The first insert counts and the others are
        // ignored, so "since" stays at the time of the first note, also on later runs.
        for (auto& places : {services.seats.owing(isGone), services.freePlays.owners(isGone)})
            for (auto& [player, room] : places)
                database.run("INSERT OR IGNORE INTO gone_machines (room, since) VALUES (?, ?)",
                             {room, services.seconds()});
    });
}

void payWhatGoneMachinesOwe(Services& services) {
    constexpr std::int64_t patience = 24 * 60 * 60; // seconds
    for (auto& gone : services.database.run("SELECT room, since FROM gone_machines")) {
        // A room noted at second 1000 is due at 1000 + 86400 = 87400.
        if (!isOver(whole(gone["since"]) + patience, patience, services.seconds())) continue;
        const auto isThis = [&](const std::string& room) { return room == text(gone["room"]); };
        // Bonus games go before free plays, because payBonusGames looks for the run of free plays
        // to add its win to, and payFreePlays redeems that run.
        for (auto& place : services.seats.owing(isThis)) attempt(services, [&] { payBonusGames(services, place); });
        for (auto& place : services.freePlays.owners(isThis)) attempt(services, [&] { payFreePlays(services, place); });
        attempt(services, [&] {
            services.database.run("DELETE FROM gone_machines WHERE room = ?", {gone["room"]}); // until the next start
        });
    }
}

} // namespace zumo::server
