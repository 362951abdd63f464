/*
 * Answers what a client asks about tournaments: joining, resuming, listing, playing at the machine
 * and collecting prizes. Joining makes an entry that is paid for at once, and its id, sent back as
 * user_tournament_id, leads the later requests to it. An entry can be played until it is over or
 * its contest ends; its rank is above 0 once the contest is settled, and its prize then waits in
 * the entry until it is moved to the player's coins. Entries are saved here after each change, the
 * player is not.
 */
#include "server/core/Call.h"
#include "server/room/Rooms.h"
#include "server/room/Seats.h"
#include "server/socket/Messages.h"
#include "server/tournament/Tournaments.h"

#include <fmt/chrono.h>

namespace zumo::server {

namespace {
// The group that the client names stands for a room: the first tournament room with the same
// sfs_group_id is taken, and a group without one is refused.
const Room& roomOfGroup(const Call& call) {
    auto& rooms = call.services.content.rooms();
    auto room = std::ranges::find_if(rooms, [&, group = text(call.request["groupid"])](auto& room) {
        return room.isTournament() && text(room.settings["sfs_group_id"]) == group;
    });
    if (room == rooms.end()) throw Refusal(Refusal::unknown, "there is no such tournament");
    return *room;
}

/// He pays, and begins at a machine where nothing is left of his last time.
Reply joinTournament(Call& call) {
    auto& [services, request, player, staged] = call;
    auto& room = roomOfGroup(call);
    player.collectGamble();
    const auto cost = whole(room.settings["entry_cost"]);
    // A level of 0 or less closes the room to everybody. With 5, a player of level 4 is refused
    // and one of level 5 gets in.
    if (room.unlockLevel <= 0 || room.unlockLevel > player.level)
        throw Refusal(Refusal::notAllowed, "his level is too low");
    if (player.coins < cost) throw Refusal(Refusal::tooPoor, "not enough coins");
    // One place is enough for who has never come to the machine.
    for (auto& unplayed : services.tournaments.unplayed(player.id, room)) {
        player.payBack(unplayed.cost, unplayed.given);
        services.tournaments.forget(unplayed);
    }
    // This has to come before the seat is cleared: endEntry finds the bonus games still open in
    // that seat and adds what they bring to the earlier score.
    for (auto& earlier : services.tournaments.entriesOf(player.id))
        if (earlier.room == room.id && !earlier.isOver) endEntry(services, earlier, room);
    services.seats.clear(player.id, room.id);
    auto entry = services.tournaments.enter(player.id, room, services.seconds());
    // What pay returns is kept with the entry, because payBack needs it besides the cost if the
    // place is never used. Hence the save after paying.
    entry.given = player.pay(cost);
    services.tournaments.save(entry);
    return {
        .group = text(request["groupid"]),
        .news = {"TournamentRoomJoined",
                 Value::record({{"instance_id", entry.contest}, {"user_tournament_id", entry.id}, {"sfs_room_id", -1}}),
                 {{"instance_id", SocketType::longInteger}, {"user_tournament_id", SocketType::longInteger}}}};
}

// The room is looked up first, so an entry whose room is gone does not count, whatever time its
// contest has left.
bool isUnderWay(const Services& services, const Entry& entry) {
    return services.content.room(entry.room) && services.tournaments.contest(entry.contest).ends > services.seconds();
}
bool canGoOn(const Services& services, const Entry& entry) { return !entry.isOver && isUnderWay(services, entry); }

/// Any room of the group will do: the one in which he sat may be gone with an earlier server.
Reply resumeTournament(Call& call) {
    auto entry = call.services.tournaments.entry(call.player.id, whole(call.request["user_tournament_id"]));
    const bool isHis = entry && entry->room == roomOfGroup(call).id && canGoOn(call.services, *entry);
    // An entry that is over, out of time or in another room is no refusal: the client gets an
    // answer with roomJoinSuccess false and no group.
    return {.group = isHis ? text(call.request["groupid"]) : "",
            .news = {"ResumeTournamentResponse", Value::record({{"roomJoinSuccess", isHis}})}};
}

/// Those that he can go on with, and how many there are in all: who has played his credits waits for the others.
Value getPendingTournaments(Call& call) {
    auto& services = call.services;
    auto rows = Value::list();
    const auto entries = services.tournaments.entriesOf(call.player.id);
    for (auto& entry : entries)
        if (canGoOn(services, entry))
            rows.push(Value::record(
                {{"room_id", entry.room},
                 {"remainning_time_in_seconds", services.tournaments.contest(entry.contest).ends - services.seconds()},
                 {"sfs_room_id", 0}, // any will do, but -1 asks for a new entry
                 {"tournament_instance_id", entry.contest},
                 {"user_tournament_id", entry.id},
                 {"pending_credits", entry.credits},
                 {"score", entry.score}}));
    // Counts finished entries too while their contest runs: of three under way, one of them over,
    // the client gets a count of 3 and two rows.
    const auto count = std::ranges::count_if(entries, [&](auto& entry) { return isUnderWay(services, entry); });
    return Value::record({{"count", std::to_string(count)}, {"data", rows}});
}

/// As in "Dec 24, 2:12 PM".
std::string dateOf(std::int64_t seconds) {
    const auto date = fmt::localtime(static_cast<std::time_t>(seconds));
    // The hour goes from 0-23 to 1-12: 0 gives 11 % 12 + 1 = 12, 12 gives 23 % 12 + 1 = 12, and 14
    // gives 25 % 12 + 1 = 2.
    return fmt::format("{0:%b} {1}, {2}:{0:%M %p}", date, date.tm_mday, (date.tm_hour + 11) % 12 + 1);
}

Value myStats(Call& call) {
    auto& services = call.services;
    auto rows = Value::list();
    for (auto& entry : services.tournaments.entriesOf(call.player.id)) {
        auto* room = services.content.room(entry.room);
        if (!room) continue;
        // Ranks start at 1 and are given when the contest is settled, so 0 means that it is still
        // open.
        const bool isSettled = entry.rank > 0;
        auto row = Value::record({{"name_id", room->settings["name_id"]},
                                  {"user_tournament_id", entry.id},
                                  {"started_at", dateOf(entry.began)},
                                  {"show_collect", entry.prize > 0 ? "1" : "0"},
                                  {"in_progress", canGoOn(services, entry) ? "1" : "0"},
                                  {"room_id", entry.room},
                                  {"score", entry.score},
                                  {"status", isSettled ? "settled" : "open"}});
        if (isSettled) row.set("rank", entry.rank);
        // Read from the room's prizes by rank and not from the entry, whose own prize is 0 once he
        // has collected it.
        if (isSettled) row.set("prize", prizeOf(*room, entry.rank));
        rows.push(row);
    }
    return rows;
}

Value collectPrize(Call& call) {
    auto& tournaments = call.services.tournaments;
    auto entry = tournaments.entry(call.player.id, whole(call.request["user_tournament_id"]));
    if (!entry || entry->prize <= 0) return nullptr;
    // The prize is set to 0 as it is taken and saved so, which makes a second request end at the
    // check above with null.
    const auto coins = std::exchange(entry->prize, 0);
    call.player.coins += coins;
    tournaments.save(*entry);
    return Value::record({{"coins", coins}});
}

Value machineLoad(Call& call) { return loadMachine(call).answer; }
Value machineSpin(Call& call) { return spinMachine(call).answer; }

constexpr Api calls[] = {{"Tournament.getPendingTournaments", getPendingTournaments},
                         {"Tournament.myStats", myStats},
                         {"Tournament.collectPrize", collectPrize},
                         {"Tournament.machineLoad", machineLoad},
                         {"Tournament.machineSpin", machineSpin}};
} // namespace

// Pays without being asked for a certain entry. Each one is saved with a prize of 0, so the next
// run does not pay it again.
void payForgottenPrizes(Call& call) {
    for (auto& entry : call.services.tournaments.uncollectedBeyondHistory(call.player.id)) {
        call.player.coins += std::exchange(entry.prize, 0);
        call.services.tournaments.save(entry);
    }
}

std::span<const Api> tournamentCalls() { return calls; }
std::span<const Message> tournamentMessages() {
    // Static, because the span that is returned only points to the array and would outlive a local
    // one.
    static constexpr Message messages[] = {{"JoinTournamentRoom", joinTournament},
                                           {"ResumeTournament", resumeTournament}};
    return messages;
}

} // namespace zumo::server
