#include "server/core/Tick.h"
#include "server/room/Seats.h"
#include "server/tournament/Standings.h"
#include "server/tournament/Tournaments.h"

#include <set>

namespace zumo::server {

namespace {
/// What his open bonus games have won so far is his; nobody can play them any more.
void endEntry(Services& services, Entry& entry, const Room& room) {
    auto seat = services.seats.find(entry.player, room);
    auto others = Value::list(); // of a guest who has gone into this account, say
    for (auto& bonus : seat.bonuses.items())
        if (entry.hasWon(bonus))
            entry.score += whole(bonus["feature_earnings"]);
        else
            others.push(bonus);
    seat.bonuses = others;
    services.seats.save(entry.player, room, seat);
    entry.isOver = true;
    services.tournaments.save(entry);
}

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
/// win it. So he has to play at least slowly, and a tenth of his credits may be left in the end.
bool playsAlong(const Entry& entry, const Contest& contest, const Room& room, std::int64_t now) {
    const auto time = static_cast<double>(now - contest.began) /
                      static_cast<double>(std::max<std::int64_t>(contest.ends - contest.began, 1));
    const auto due = 0.9 * std::clamp((time - 0.2) / 0.8, 0.0, 1.0), given = number(room.settings["credits_given"]);
    return entry.credits <= 0 || (!entry.isOver && given - static_cast<double>(entry.credits) >= due * given);
}
void noteWhoHasFallenBehind(Services& services, const Contest& contest, const Room& room) {
    for (auto& entry : services.tournaments.entriesIn(contest)) {
        if (!entry.hasPlayed || entry.leftCredits > 0 || playsAlong(entry, contest, room, services.seconds())) continue;
        entry.leftCredits = entry.credits;
        entry.leftScore = entry.score;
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

void settle(Services& services, const Contest& contest, const Room& room) {
    auto& tournaments = services.tournaments;
    std::set<std::int64_t> ending;
    for (auto& entry : tournaments.entriesIn(contest))
        if (!entry.hasPlayed) {
            giveBack(services, entry);
        } else if (!entry.isOver) {
            endEntry(services, entry, room);
            ending.insert(entry.id);
        }
    std::int64_t rank = 0;
    for (auto& standing : standingsOf(services, contest, room)) {
        ++rank;
        auto entry = tournaments.entry(standing.id, standing.entry);
        if (!entry) continue;
        entry->rank = rank;
        entry->prize = prizeOf(room, rank);
        tournaments.save(*entry);
    }
    tournaments.settle(contest);
    // With his place and his prize, which are known only now.
    for (auto& entry : tournaments.entriesIn(contest))
        if (ending.contains(entry.id)) tellEnd(services, entry, 0);
}

void tellStandings(Services& services, const Contest& contest, const Room& room) {
    constexpr std::size_t rows = 6; // as many as the client shows
    const auto standings = standingsOf(services, contest, room);
    auto rowOf = [&](std::size_t place) {
        auto& standing = standings[place];
        return Value::record({{"user_tournament_id", standing.entry},
                              {"user_id", standing.id},
                              {"rank", place + 1},
                              {"pic", standing.picture},
                              {"score", standing.score},
                              {"is_completed", standing.isCompleted}});
    };
    for (std::size_t place = 0; place < standings.size(); ++place) {
        auto& standing = standings[place];
        auto there = services.online.roomOf(standing.id);
        if (!there || there->group != text(room.settings["sfs_group_id"])) continue;
        // Who has yet to come to the machine could choose by these scores whether to play, or have his coins back.
        if (auto entry = services.tournaments.entry(standing.id, standing.entry);
            !entry || !entry->hasPlayed || !services.tournaments.isLatest(*entry))
            continue;
        // Who is below them stands there by himself: the client adds his row.
        auto best = Value::list();
        for (std::size_t i = 0; i < std::min(standings.size(), place < rows ? rows : rows - 1); ++i)
            best.push(rowOf(i));
        services.online.tellPlayer(
            standing.id, {"TournamentLeaderBoard",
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
