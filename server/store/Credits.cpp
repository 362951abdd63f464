/*
 * Keeps one row for each payment, under the number that the payer gave it, and answers who got it
 * and what a player has paid in all. The constructor brings the table to its present form before
 * anything else uses it. Payments with `cents` at 0 are kept too, but do not count as purchases.
 */
#include "server/store/Credits.h"

namespace zumo::server {

Credits::Credits(Database& database) : _database(database) {
    _database.run(
        "CREATE TABLE IF NOT EXISTS credits (id TEXT PRIMARY KEY, player TEXT NOT NULL, product TEXT NOT NULL, "
        "coins INTEGER NOT NULL, cents INTEGER NOT NULL, at INTEGER NOT NULL) WITHOUT ROWID");
    _database.run("CREATE INDEX IF NOT EXISTS credits_by_player ON credits (player)");
    // The table above has six columns, so a new one gets `free_plays` here as well, and a later
    // start finds seven and skips this. Older rows hold NULL until the catalogue fills them in.
    if (_database.run("PRAGMA table_info(credits)").size() <= 6)
        _database.run("ALTER TABLE credits ADD COLUMN free_plays INTEGER"); // the catalogue knows how many they were
}

// `id` is the primary key and this is a plain INSERT, so a number that is already there is an
// error; `ownerOf` tells beforehand.
void Credits::add(Credit credit) {
    _database.run(
        "INSERT INTO credits (id, player, product, coins, free_plays, cents, at) VALUES (?, ?, ?, ?, ?, ?, ?)",
        {credit.id, credit.player, credit.product, credit.coins, credit.freePlays, credit.cents, credit.at});
}

PlayerId Credits::ownerOf(std::string_view id) const {
    auto rows = _database.run("SELECT player FROM credits WHERE id = ?", {id});
    return rows.empty() ? PlayerId() : PlayerId(rows.front()["player"]);
}

// An aggregate gives one row even when nothing matches, so `front` has something to take and
// `coalesce` makes it 0.
std::int64_t Credits::coinsBoughtAt(const PlayerId& player) const {
    return whole(_database
                     .run("SELECT coalesce(max(at), 0) AS at FROM credits WHERE player = ? AND cents > 0 AND coins > 0",
                          {player})
                     .front()["at"]);
}

void Credits::takeOver(const PlayerId& guest, const PlayerId& account) {
    _database.run("UPDATE credits SET player = ? WHERE player = ?", {account, guest});
}

// Counts whatever cost money, also products without coins, which `coinsBoughtAt` leaves out:
// payments of 499, 999 and 0 cents give 2 purchases and 1498 cents.
Credits::Paid Credits::paidBy(const PlayerId& player) const {
    auto row = _database
                   .run("SELECT count(*) AS purchases, coalesce(sum(cents), 0) AS cents, "
                        "coalesce(sum(free_plays), 0) AS free_plays FROM credits WHERE player = ? AND cents > 0",
                        {player})
                   .front();
    return {whole(row["purchases"]), whole(row["cents"]), whole(row["free_plays"])};
}

} // namespace zumo::server
