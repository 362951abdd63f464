/*
 * Keeps the free plays of players in the database: how many of each kind, one run per player, and
 * a price in coins by room. A kind is the id of a room or `anywhere`. A run begins in `choose`
 * without a room, gets its room, kind and bet in `enter`, and then changes with `spend` and `win`.
 * Those two write the totals of the kind at once, but the run itself only in memory, until `save`
 * stores it.
 */
#include "server/freeplays/FreePlays.h"

#include <fmt/format.h>

#include <algorithm>

namespace zumo::server {

// A new table has three columns here, and one with `given` has four. Both are below five and get
// the two sums, which makes five or six, so the next start adds nothing.
FreePlays::FreePlays(Database& database) : _database(database) {
    _database.run("CREATE TABLE IF NOT EXISTS free_plays (player TEXT, kind TEXT, count INTEGER NOT NULL, "
                  "PRIMARY KEY (player, kind)) WITHOUT ROWID");
    _database.run("CREATE TABLE IF NOT EXISTS free_play_runs (player TEXT PRIMARY KEY, room TEXT, kind TEXT, "
                  "remaining INTEGER, played INTEGER, bet INTEGER, won INTEGER) WITHOUT ROWID");
    _database.run("CREATE TABLE IF NOT EXISTS free_play_prices (room TEXT PRIMARY KEY, coins INTEGER) WITHOUT ROWID");
    // Some files have a column `given`, too, which nobody needs any more.
    if (_database.run("PRAGMA table_info(free_plays)").size() < 5)
        for (auto* sum : {"worth", "won"})
            _database.run(fmt::format("ALTER TABLE free_plays ADD COLUMN {} INTEGER NOT NULL DEFAULT 0", sum));
}

void FreePlays::give(const PlayerId& player, std::string_view kind, std::int64_t count) {
    _database.run("INSERT INTO free_plays (player, kind, count) VALUES (?, ?, ?) "
                  "ON CONFLICT (player, kind) DO UPDATE SET count = count + excluded.count",
                  {player, kind, count});
}

// Moves a guest's free plays to an account, except those for anywhere that were not bought; their
// number is returned. With 10 for anywhere and 4 bought, 4 move and 6 are returned. With 12
// bought, all 10 move and the answer is 0.
std::int64_t FreePlays::takeOver(const PlayerId& guest, const PlayerId& account, std::int64_t bought) {
    const auto others = std::max<std::int64_t>(countOf(guest, anywhere) - bought, 0);
    _database.run("UPDATE free_plays SET count = count - ? WHERE player = ? AND kind = ?", {others, guest, anywhere});
    // Kinds of single rooms move even at a count of 0, because their `worth` and `won` still
    // matter for a consolation. The row for anywhere moves only if something is left in it.
    _database.run("INSERT INTO free_plays (player, kind, count, worth, won) "
                  "SELECT ?, kind, count, worth, won FROM free_plays WHERE player = ? AND (kind <> ? OR count > 0) "
                  "ON CONFLICT (player, kind) DO UPDATE SET count = count + excluded.count, "
                  "worth = worth + excluded.worth, won = won + excluded.won",
                  {account, guest, anywhere});
    _database.run("DELETE FROM free_plays WHERE player = ?", {guest});
    endRun(guest);
    return others;
}

std::int64_t FreePlays::countOf(const PlayerId& player, std::string_view kind) const {
    auto rows = _database.run("SELECT count FROM free_plays WHERE player = ? AND kind = ?", {player, kind});
    return rows.empty() ? 0 : whole(rows.front()["count"]);
}

// The sum over no rows is NULL, which becomes 0.
std::int64_t FreePlays::count(const PlayerId& player) const {
    return whole(_database.run("SELECT coalesce(sum(count), 0) AS count FROM free_plays WHERE player = ?", {player})
                     .front()["count"]);
}

Value FreePlays::list(const PlayerId& player) const {
    // A comparison gives 0 or 1 in SQLite, so the kind for anywhere comes first, then the larger
    // counts.
    return Value::list(_database.run("SELECT kind AS room_id, count AS freespin_count FROM free_plays "
                                     "WHERE player = ? AND count > 0 ORDER BY kind <> ?, count DESC, kind",
                                     {player, anywhere}));
}

// Replaces whatever run the player had. Its empty room marks it as waiting for `enter`.
void FreePlays::choose(const PlayerId& player, std::int64_t count) {
    FreePlayRun run{.remaining = std::max<std::int64_t>(count, 0)};
    save(player, run);
}

std::optional<FreePlayRun> FreePlays::enter(const PlayerId& player, std::string_view room,
                                            std::optional<std::string_view> chosen, std::int64_t bet, bool goesOn) {
    // Only a waiting run takes the chosen kind and the bet; its `played` and `won` start afresh.
    // Without one, a run that already belongs to this room goes on as it was.
    if (chosen)
        if (auto wanted = runIn(player, "")) {
            *wanted = {
                .room = std::string(room), .kind = std::string(*chosen), .remaining = wanted->remaining, .bet = bet};
            save(player, *wanted);
        }
    auto run = runIn(player, room);
    if (!run) return {};
    // He may have played the rest of them elsewhere.
    run->remaining = std::min(run->remaining, countOf(player, run->kind));
    // Stores the lowered number: whoever chose 10 and has 7 left of this kind goes on with 7.
    save(player, *run);
    if (run->remaining > 0) return run;
    // With `goesOn` the used-up run keeps its row, so `runIn` still finds it, though nothing is
    // returned here.
    if (!goesOn) endRun(player);
    return {};
}

std::optional<FreePlayRun> FreePlays::runIn(const PlayerId& player, std::string_view room) const {
    auto rows = _database.run("SELECT * FROM free_play_runs WHERE player = ? AND room = ?", {player, room});
    if (rows.empty()) return {};
    FreePlayRun run;
    fillFields(run, rows.front());
    return run;
}

// Checks no limits: the caller must hold a run with something remaining, as `enter` returns it.
// `worth` adds up for the consolation.
void FreePlays::spend(const PlayerId& player, FreePlayRun& run, std::int64_t worth) {
    _database.run("UPDATE free_plays SET count = count - 1, worth = worth + ? WHERE player = ? AND kind = ?",
                  {worth, player, run.kind});
    --run.remaining;
    ++run.played;
}

void FreePlays::win(const PlayerId& player, FreePlayRun& run, std::int64_t coins) {
    _database.run("UPDATE free_plays SET won = won + ? WHERE player = ? AND kind = ?", {coins, player, run.kind});
    run.won += coins;
}

// Half the worth of the plays, once the last of a kind is gone and none has won. A worth of 501
// with nothing won gives 250; with 20 won it gives 0. While some are left, it is 0 and the sums
// stay.
std::int64_t FreePlays::consolation(const PlayerId& player, std::string_view kind) {
    auto rows =
        _database.run("SELECT worth, won FROM free_plays WHERE player = ? AND kind = ? AND count <= 0", {player, kind});
    if (rows.empty()) return 0;
    // Cleared whether or not anything is paid, so the next plays of this kind start a new sum and
    // none is paid twice.
    _database.run("UPDATE free_plays SET worth = 0, won = 0 WHERE player = ? AND kind = ?", {player, kind});
    return whole(rows.front()["won"]) == 0 ? whole(rows.front()["worth"]) / 2 : 0;
}

void FreePlays::setPrice(std::string_view room, std::int64_t coins) {
    _database.run("INSERT OR REPLACE INTO free_play_prices (room, coins) VALUES (?, ?)", {room, coins});
}

std::vector<std::pair<PlayerId, std::string>>
FreePlays::owners(const std::function<bool(const std::string&)>& isGone) const {
    std::vector<std::pair<PlayerId, std::string>> owners;
    // The join leaves out kinds without a price.
    _database.each("SELECT player, room FROM free_plays JOIN free_play_prices ON room = kind WHERE count > 0", {},
                   [&](const Value& row) {
                       if (auto room = text(row["room"]); isGone(room))
                           owners.emplace_back(PlayerId(row["player"]), room);
                   });
    return owners;
}

// The worth must be read before the count goes to 0: 3 plays at 200 coins give 600, and a second
// call gives 0. Without a price the plays go too, for 0 coins.
std::int64_t FreePlays::redeem(const PlayerId& player, std::string_view room) {
    const auto worth = _database.run("SELECT count * coins AS worth FROM free_plays JOIN free_play_prices "
                                     "ON room = kind WHERE player = ? AND kind = ?",
                                     {player, room});
    _database.run("UPDATE free_plays SET count = 0 WHERE player = ? AND kind = ?", {player, room});
    // A run of this kind would have nothing left to play; one of another kind stays.
    _database.run("DELETE FROM free_play_runs WHERE player = ? AND kind = ?", {player, room});
    return worth.empty() ? 0 : whole(worth.front()["worth"]);
}

// The player is the key, so a new run takes the place of the old one.
void FreePlays::save(const PlayerId& player, FreePlayRun& run) {
    _database.run("INSERT OR REPLACE INTO free_play_runs (player, room, kind, remaining, played, bet, won) "
                  "VALUES (?, ?, ?, ?, ?, ?, ?)",
                  {player, run.room, run.kind, run.remaining, run.played, run.bet, run.won});
}

void FreePlays::endRun(const PlayerId& player) {
    _database.run("DELETE FROM free_play_runs WHERE player = ?", {player});
}

// `freespin_remaining` is for this run, while the inventory counts all kinds as they stand in the
// database now.
Value FreePlays::told(const PlayerId& player, const FreePlayRun& run, std::int64_t consolation) const {
    return Value::record({{"freespin_remaining", run.remaining},
                          {"bet_per_line", run.bet},
                          {"inventory_freespin_count", count(player)},
                          {"freeplay_winnings", run.won},
                          {"freeplay_consolation", consolation}});
}

} // namespace zumo::server
