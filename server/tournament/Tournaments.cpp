/*
 * Keeps timed contests and the players' places in them as rows of two tables, and hands out copies
 * of those rows. A place begins in enter and gets its final contest in sitDown, or gives up its
 * cost in payBackUntaken. Changes to an Entry reach the table through save, and settle closes a
 * contest. passSecond has to be told the time steadily, since it shifts running contests when the
 * clock goes back.
 */
#include "server/tournament/Tournaments.h"

#include "server/player/Players.h"

namespace zumo::server {

namespace {
constexpr std::size_t longestHistory = 50;

template<class Record>
std::vector<Record> read(const std::vector<Value>& rows) {
    std::vector<Record> records(rows.size());
    for (std::size_t i = 0; i < rows.size(); ++i) fillFields(records[i], rows[i]);
    return records;
}
} // namespace

Tournaments::Tournaments(Database& database) : _database(database) {
    // Ids are never used again: players keep them.
    _database.run("CREATE TABLE IF NOT EXISTS contests (id INTEGER PRIMARY KEY AUTOINCREMENT, room TEXT, "
                  "began INTEGER, ends INTEGER, is_settled INTEGER NOT NULL DEFAULT 0)");
    _database.run("CREATE TABLE IF NOT EXISTS contest_entries (id INTEGER PRIMARY KEY AUTOINCREMENT, contest INTEGER, "
                  "player TEXT, room TEXT, began INTEGER, cost INTEGER, credits INTEGER, score INTEGER, "
                  "has_played INTEGER, is_over INTEGER, rank INTEGER, prize INTEGER)");
    if (_database.run("PRAGMA table_info(contest_entries)").size() < 13)
        _database.run("ALTER TABLE contest_entries ADD COLUMN given INTEGER NOT NULL DEFAULT 0");
    if (_database.run("PRAGMA table_info(contest_entries)").size() < 14)
        for (auto* column : {"left_credits", "left_score"})
            _database.run(fmt::format("ALTER TABLE contest_entries ADD COLUMN {} INTEGER NOT NULL DEFAULT 0", column));
    if (_database.run("PRAGMA table_info(contests)").size() < 6)
        _database.run("ALTER TABLE contests ADD COLUMN luck INTEGER NOT NULL DEFAULT 0");
    _database.run("CREATE INDEX IF NOT EXISTS contest_entries_by_player ON contest_entries (player)");
    _database.run("CREATE INDEX IF NOT EXISTS contest_entries_by_contest ON contest_entries (contest)");
    // Every second somebody asks for what is not over yet, among all that ever was. These are found by queries that say
    // the same condition.
    _database.run("CREATE INDEX IF NOT EXISTS contests_running ON contests (id) WHERE is_settled = 0");
    _database.run("CREATE INDEX IF NOT EXISTS contest_entries_untaken ON contest_entries (id) "
                  "WHERE has_played = 0 AND cost > 0");
    _database.run("CREATE INDEX IF NOT EXISTS contest_entries_uncollected ON contest_entries (player) WHERE prize > 0");
    // Without a running contest max() still gives one row, so front() has something to take. The
    // latest start is a second known from before a restart: a clock behind it has been set back.
    _lastSecond = whole(_database.run("SELECT max(began) AS last FROM contests WHERE is_settled = 0").front()["last"]);
}

// Start and end move by the same step, so the time left stays as it was. With 1000 as the last
// second and 940 now, a contest from 900 to 1200 becomes one from 840 to 1140: 200 seconds left
// either way. A jump forward moves nothing.
void Tournaments::passSecond(std::int64_t now) {
    if (const auto back = _lastSecond - now; back > 0)
        _database.run("UPDATE contests SET began = began - ?, ends = ends - ? WHERE is_settled = 0", {back, back});
    _lastSecond = now;
}

/// One takes newcomers as long as nobody knows how it goes: for a twentieth of its time, while all have played a spin
/// at most.
std::int64_t Tournaments::openContest(const Entry& entry, const Room& room, std::int64_t now) {
    auto& settings = room.settings;
    const auto limit = whole(settings["time_limit"]);
    // The entry's own id is left out, since its row may already be in this contest and would shut
    // its player out. Places that are merely kept don't count towards max_users. With 1000 credits
    // given and 10 a spin, somebody at 990 keeps the contest open and somebody at 980 closes it; a
    // limit of 600 seconds lets newcomers in for 30.
    auto open =
        _database.run("SELECT id FROM contests WHERE room = ? AND is_settled = 0 AND ends > ? AND began >= ? "
                      "AND (SELECT count(*) FROM contest_entries WHERE contest = contests.id AND has_played = 1) < ? "
                      "AND NOT EXISTS (SELECT 1 FROM contest_entries WHERE contest = contests.id AND id <> ? "
                      "AND (player = ? OR credits < ?)) ORDER BY id LIMIT 1",
                      {room.id, now, now - limit / 20, whole(settings["max_users"]), entry.id, entry.player,
                       whole(settings["credits_given"]) - whole(settings["credits_per_spin"])});
    if (open.empty())
        open = _database.run("INSERT INTO contests (room, began, ends, luck) VALUES (?, ?, ?, random()) RETURNING id",
                             {room.id, now, now + limit});
    return whole(open.front()["id"]);
}

Entry Tournaments::enter(const PlayerId& player, const Room& room, std::int64_t now) {
    auto& settings = room.settings;
    Entry entry{.player = player,
                .room = room.id,
                .began = now,
                .cost = whole(settings["entry_cost"]),
                .credits = whole(settings["credits_given"])};
    // The row comes first because openContest and save both need its id. Contest 0 is a stopgap
    // that matches none: their ids start at 1.
    entry.id = whole(_database.run("INSERT INTO contest_entries (contest) VALUES (0) RETURNING id").front()["id"]);
    entry.contest = openContest(entry, room, now);
    save(entry);
    return entry;
}

// Chooses again, as the contest from enter may be closed to newcomers by now. The row still says
// has_played = 0 while openContest counts, so he doesn't fill a seat before he has it.
void Tournaments::sitDown(Entry& entry, const Room& room, std::int64_t now) {
    entry.contest = openContest(entry, room, now);
    entry.hasPlayed = true;
    save(entry);
}

// REPLACE drops the row with this id and writes a new one, so a column left out here would fall
// back to its default. Saving a forgotten entry brings it back.
void Tournaments::save(Entry& entry) {
    _database.run("INSERT OR REPLACE INTO contest_entries (id, contest, player, room, began, cost, given, credits, "
                  "score, has_played, is_over, rank, prize, left_credits, left_score) "
                  "VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)",
                  {entry.id, entry.contest, entry.player, entry.room, entry.began, entry.cost, entry.given,
                   entry.credits, entry.score, entry.hasPlayed, entry.isOver, entry.rank, entry.prize,
                   entry.leftCredits, entry.leftScore});
}
void Tournaments::forget(const Entry& entry) { _database.run("DELETE FROM contest_entries WHERE id = ?", {entry.id}); }

void Tournaments::takeOver(const PlayerId& guest, const PlayerId& account) {
    _database.run("UPDATE contest_entries SET player = ? WHERE player = ?", {account, guest});
}
void Tournaments::payBackUntaken(Player& player) {
    for (auto& entry : read<Entry>(_database.run(
             "SELECT * FROM contest_entries WHERE player = ? AND has_played = 0 AND cost > 0", {player.id}))) {
        // Both amounts become 0 as they are paid, and the saved row no longer meets the query: a
        // second call doesn't pay it again.
        player.payBack(std::exchange(entry.cost, 0), std::exchange(entry.given, 0));
        save(entry);
    }
}

std::optional<Entry> Tournaments::entry(const PlayerId& player, std::int64_t id) const {
    auto found = read<Entry>(_database.run("SELECT * FROM contest_entries WHERE id = ? AND player = ?", {id, player}));
    return found.empty() ? std::nullopt : std::optional(found.front());
}
std::vector<Entry> Tournaments::entriesOf(const PlayerId& player) const {
    return read<Entry>(_database.run("SELECT * FROM contest_entries WHERE player = ? AND (has_played = 1 OR cost > 0) "
                                     "ORDER BY id DESC LIMIT ?",
                                     {player, longestHistory}));
}
std::vector<Entry> Tournaments::entriesIn(const Contest& contest) const {
    return read<Entry>(_database.run("SELECT * FROM contest_entries WHERE contest = ? ORDER BY id", {contest.id}));
}
std::vector<Entry> Tournaments::uncollected() const {
    return read<Entry>(_database.run("SELECT * FROM contest_entries WHERE prize > 0"));
}
// A list that is not full has nothing beyond it. Otherwise its last entry is the oldest, because
// entriesOf puts the newest first, and prizes with a lower id have dropped out.
std::vector<Entry> Tournaments::uncollectedBeyondHistory(const PlayerId& player) const {
    const auto listed = entriesOf(player);
    if (listed.size() < longestHistory) return {};
    return read<Entry>(_database.run("SELECT * FROM contest_entries WHERE player = ? AND prize > 0 AND id < ?",
                                     {player, listed.back().id}));
}
// At 1000 a place from 940 to 1000 is still waited for, and one from 939 is due. So is one from
// 1001: passSecond doesn't move entries, and after the clock was set back they may lie in the
// future.
std::vector<Entry> Tournaments::untaken(std::int64_t now) const {
    constexpr std::int64_t patience = 60; // seconds
    return read<Entry>(_database.run("SELECT * FROM contest_entries WHERE has_played = 0 AND cost > 0 "
                                     "AND began NOT BETWEEN ? AND ?",
                                     {now - patience, now}));
}
std::vector<Entry> Tournaments::unplayed(const PlayerId& player, const Room& room) const {
    return read<Entry>(_database.run("SELECT * FROM contest_entries WHERE player = ? AND room = ? AND has_played = 0",
                                     {player, room.id}));
}
bool Tournaments::isLatest(const Entry& entry) const {
    return _database
        .run("SELECT 1 FROM contest_entries WHERE player = ? AND room = ? AND id > ?",
             {entry.player, entry.room, entry.id})
        .empty();
}

// An unknown id gives a contest with id 0, unlike entry(), which gives nothing.
Contest Tournaments::contest(std::int64_t id) const {
    auto found = read<Contest>(_database.run("SELECT * FROM contests WHERE id = ?", {id}));
    return found.empty() ? Contest{} : found.front();
}
std::vector<Contest> Tournaments::running() const {
    return read<Contest>(_database.run("SELECT * FROM contests WHERE is_settled = 0 ORDER BY id"));
}
// Closes it for openContest, passSecond and running. Ranks and prizes are in the entries and have
// to be saved separately.
void Tournaments::settle(const Contest& contest) {
    _database.run("UPDATE contests SET is_settled = 1 WHERE id = ?", {contest.id});
}
void Tournaments::leave(std::string_view room, std::int64_t seconds, std::int64_t now) {
    _database.run("UPDATE contests SET ends = ? WHERE room = ? AND is_settled = 0", {now + seconds, room});
}

} // namespace zumo::server
