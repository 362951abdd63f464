#include "server/core/Tick.h"
#include "server/room/Seats.h"
#include "server/tournament/Standings.h"
#include "server/tournament/Tournaments.h"

#include <set>

namespace zumo::server {

namespace {
/// Of his credits: who has played so many when time is up has played along.
constexpr double enough = 0.9;
double playedBy(const Entry& entry, const Room& room) {
    return 1 - static_cast<double>(entry.credits) / number(room.settings["credits_given"]);
}
} // namespace

void endEntry(Services& services, Entry& entry, const Room& room) {
    auto seat = services.seats.find(entry.player, room);
    if (playedBy(entry, room) >= enough)
        for (; entry.credits > 0; entry.credits -= whole(room.settings["credits_per_spin"])) {
            Spin spin{seat, services.dice, {whole(room.settings["bet_per_line"]), room.rules->machine().mostLines()}};
            room.rules->play(spin);
            entry.score += spin.won;
        }
    const auto open = std::exchange(seat.bonuses, Value::list());
    for (auto bonus : open.items())
        if (entry.hasWon(bonus)) {
            room.rules->playOut(seat, services.dice, bonus);
            entry.score += whole(bonus["feature_earnings"]);
        } else {
            seat.bonuses.push(bonus); // of a guest who has gone into this account, say
        }
    services.seats.save(entry.player, room, seat);
    entry.isOver = true;
    services.tournaments.save(entry);
}

namespace {
/// He paid for what he never got: the way into the machine failed, or the server did, or the tournament is gone.
void payBack(Services& services, Entry& entry) {
    if (auto player = services.players.find(entry.player)) {
        player->payBack(std::exchange(entry.cost, 0), std::exchange(entry.given, 0));
        services.players.save(*player);
    }
    services.tournaments.save(entry);
}
void giveBack(Services& services, Entry& entry) {
    payBack(services, entry);
    if (services.tournaments.isLatest(entry)) services.seats.clear(entry.player, entry.room);
    services.tournaments.forget(entry);
}

/// Who has stopped playing, or hardly plays, is easily beaten: whoever filled a contest with guests of his own would
/// win it. So he has to play at least slowly, or a regular plays on until he has caught up. When time is up one does
/// for whatever is left.
bool playsAlong(const Entry& entry, const Contest& contest, const Room& room, std::int64_t now) {
    auto time = static_cast<double>(now - contest.began) /
                static_cast<double>(std::max<std::int64_t>(contest.ends - contest.began, 1));
    if (entry.leftCredits > 0) time += 0.05; // a little ahead, or the two would take turns
    const auto due = enough * std::clamp((time - 0.2) / 0.8, 0.0, 1.0);
    return entry.credits <= 0 || (!entry.isOver && playedBy(entry, room) >= due);
}
void noteWhoHasFallenBehind(Services& services, const Contest& contest, const Room& room) {
    for (auto& entry : services.tournaments.entriesIn(contest)) {
        const bool isBehind = entry.hasPlayed && !playsAlong(entry, contest, room, services.seconds());
        if (isBehind == (entry.leftCredits > 0)) continue;
        entry.leftCredits = isBehind ? entry.credits : 0;
        entry.leftScore = isBehind ? entry.score : 0;
        services.tournaments.save(entry);
    }
}

/// This server has another pack. The scores wait a day for the right one; a place that nobody can take now does not.
void waitForRoom(Services& services, const Contest& contest) {
    constexpr std::int64_t patience = 24 * 60 * 60; // seconds
    const bool isGone = contest.ends + patience <= services.seconds();
    for (auto& entry : services.tournaments.entriesIn(contest))
        if (isGone || !entry.hasPlayed) giveBack(services, entry);
    if (isGone) services.tournaments.settle(contest);
}

std::size_t placeOf(const Entry& entry, const std::vector<Standing>& standings) {
    return static_cast<std::size_t>(std::ranges::find(standings, entry.id, &Standing::entry) - standings.begin());
}

void settle(Services& services, const Contest& contest, const Room& room) {
    auto& tournaments = services.tournaments;
    std::set<std::int64_t> ending;
    for (auto& entry : tournaments.entriesIn(contest))
        if (!entry.hasPlayed) {
            giveBack(services, entry);
        } else {
            if (!entry.isOver) {
                endEntry(services, entry, room);
                ending.insert(entry.id);
            }
            entry.leftCredits = entry.credits;
            entry.leftScore = entry.score;
            tournaments.save(entry);
        }
    const Standings standings(services, contest, room);
    for (auto& entry : tournaments.entriesIn(contest)) {
        entry.rank = static_cast<std::int64_t>(placeOf(entry, standings.seenBy(entry))) + 1;
        entry.prize = prizeOf(room, entry.rank);
        tournaments.save(entry);
    }
    tournaments.settle(contest);
    // With his place and his prize, which are known only now.
    for (auto& entry : tournaments.entriesIn(contest))
        if (ending.contains(entry.id)) tellEnd(services, entry, 0);
}

void tellStandings(Services& services, const Contest& contest, const Room& room) {
    constexpr std::size_t rows = 6; // as many as the client shows
    const Standings all(services, contest, room);
    for (auto& entry : services.tournaments.entriesIn(contest)) {
        auto there = services.online.roomOf(entry.player);
        if (!there || there->group != text(room.settings["sfs_group_id"])) continue;
        // Who has yet to come to the machine could choose by these scores whether to play, or have his coins back.
        if (!entry.hasPlayed || !services.tournaments.isLatest(entry)) continue;
        const auto standings = all.seenBy(entry);
        const auto place = placeOf(entry, standings);
        auto rowOf = [&](std::size_t at) {
            auto& standing = standings[at];
            return Value::record({{"user_tournament_id", standing.entry},
                                  {"user_id", standing.id},
                                  {"rank", at + 1},
                                  {"pic", standing.picture},
                                  {"score", standing.score},
                                  {"is_completed", standing.isCompleted}});
        };
        // Who is below them stands there by himself: the client adds his row.
        auto best = Value::list();
        for (std::size_t i = 0; i < std::min(standings.size(), place < rows ? rows : rows - 1); ++i)
            best.push(rowOf(i));
        services.online.tellPlayer(
            entry.player, {"TournamentLeaderBoard",
                           Value::record({{"time_left", std::max<std::int64_t>(contest.ends - services.seconds(), 0)},
                                          {"current_user_data", rowOf(place)},
                                          {"top_players", best}}),
                           {{"time_left", SocketType::longInteger},
                            {"user_tournament_id", SocketType::longInteger},
                            {"score", SocketType::longInteger}}});
    }
}
} // namespace

void payPrizesOfGoneTournaments(Services& services) {
    for (auto& entry : services.tournaments.uncollected()) {
        if (services.content.room(entry.room)) continue;
        attempt(services, [&] {
            auto player = services.players.find(entry.player);
            if (!player) return;
            player->coins += std::exchange(entry.prize, 0);
            services.players.save(*player);
            services.tournaments.save(entry);
        });
    }
}

void passSecondOfTournaments(Services& services) {
    services.tournaments.passSecond(services.seconds());
    for (auto& entry : services.tournaments.untaken(services.seconds()))
        attempt(services, [&] { payBack(services, entry); });
    for (auto& contest : services.tournaments.running()) {
        auto* room = services.content.room(contest.room);
        attempt(services, [&] {
            if (!room) return waitForRoom(services, contest);
            noteWhoHasFallenBehind(services, contest, *room);
            if (contest.ends <= services.seconds()) settle(services, contest, *room);
            tellStandings(services, contest, *room);
        });
    }
}

} // namespace zumo::server
