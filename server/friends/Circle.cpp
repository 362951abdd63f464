/*
 * Stores friendships, requests, invitations, gifts, goods, reports and deeds in SQLite tables; the
 * object itself holds only the reference to the database. The constructor creates the tables. A
 * friendship is two rows, one for each side, which befriend() writes together. request() and
 * give() store what they get without looking at the limits, so callers ask hasRoomForRequest() or
 * makeRoomForGift() before. No timer removes what has run out: that happens when invitations, news
 * or goods are read, even in const methods.
 */
#include "server/friends/Circle.h"

#include <fmt/format.h>

namespace zumo::server {

namespace {
constexpr std::int64_t longestInvitation = 3600; // seconds

constexpr const char* tables[] = {
    "friendships (player TEXT, friend TEXT, since INTEGER, PRIMARY KEY (player, friend)) WITHOUT ROWID",
    "friend_requests (receiver TEXT, sender TEXT, at INTEGER, PRIMARY KEY (receiver, sender)) WITHOUT ROWID",
    "invitations (receiver TEXT, sender TEXT, room TEXT, at INTEGER, seen INTEGER DEFAULT 0, "
    "PRIMARY KEY (receiver, sender)) WITHOUT ROWID",
    "gifts (id INTEGER PRIMARY KEY AUTOINCREMENT, receiver TEXT, sender TEXT, gift TEXT, is_thanks INTEGER, "
    "at INTEGER, seen INTEGER DEFAULT 0, coins INTEGER NOT NULL DEFAULT 0)",
    "goods (player TEXT, gift TEXT, seconds INTEGER, shown_at INTEGER DEFAULT 0, is_shown INTEGER DEFAULT 0, "
    "PRIMARY KEY (player, gift)) WITHOUT ROWID",
    "bad_players (player TEXT, reported TEXT, PRIMARY KEY (player, reported)) WITHOUT ROWID",
    "deeds_done (player TEXT, deed TEXT, PRIMARY KEY (player, deed)) WITHOUT ROWID",
};
/// Where an account's id stands in them.
constexpr std::pair<const char*, const char*> names[] = {
    {"friendships", "player"},     {"friendships", "friend"},   {"friend_requests", "receiver"},
    {"friend_requests", "sender"}, {"invitations", "receiver"}, {"invitations", "sender"},
    {"gifts", "receiver"},         {"gifts", "sender"},         {"goods", "player"},
    {"bad_players", "player"},     {"bad_players", "reported"}, {"deeds_done", "player"},
};

// The column seconds is the whole time, shown_at its start, or 0 before the first showing. 3600
// seconds shown at 1000 leave 3600 - (1600 - 1000) = 3000 at 1600. Callers keep out rows that have
// run out: one ending just now would give 0, which means for ever.
Circle::Good read(const Value& row, std::int64_t now) {
    auto left = whole(row["seconds"]), since = whole(row["shown_at"]);
    return {text(row["gift"]), left > 0 && since > 0 ? left - (now - since) : left};
}
} // namespace

std::int64_t coinsIn(const Value& kindOfGift) {
    return text(kindOfGift["type"]) == "coins" ? whole(kindOfGift["cost"][0]["coins"]) : 0;
}

Circle::Circle(Database& database, const Value& kindsOfGifts) : _database(database) {
    Database::Transaction change(_database);
    for (auto* table : tables) _database.run(fmt::format("CREATE TABLE IF NOT EXISTS {}", table));
    _database.run("CREATE INDEX IF NOT EXISTS gifts_by_receiver ON gifts (receiver)");
    // There is one row per column, and with coins there are 8, so a further column changes this
    // number. The amounts must be committed together with the column: otherwise the next start
    // would count 8 and skip them.
    if (_database.run("PRAGMA table_info(gifts)").size() < 8) {
        _database.run("ALTER TABLE gifts ADD COLUMN coins INTEGER NOT NULL DEFAULT 0");
        for (auto& kind : kindsOfGifts.items())
            _database.run("UPDATE gifts SET coins = ? WHERE gift = ?", {coinsIn(kind), text(kind["id"])});
    }
    change.commit();
}

// The text in "of" becomes part of the statement and needs exactly one ? for the id. count(*)
// gives a row even when nothing matches, so front() is there.
std::int64_t Circle::count(const char* of, const PlayerId& receiver) const {
    return whole(_database.run(fmt::format("SELECT count(*) AS count FROM {}", of), {receiver}).front()["count"]);
}

// SQLite counts the rows of the last INSERT, UPDATE or DELETE on the connection, so this must
// follow its statement directly. An ignored INSERT counts 0.
bool Circle::changed() { return whole(_database.run("SELECT changes() AS count").front()["count"]) > 0; }

bool Circle::areFriends(const PlayerId& one, const PlayerId& other) const {
    return !_database.run("SELECT 1 FROM friendships WHERE player = ? AND friend = ?", {one, other}).empty();
}

std::vector<PlayerId> Circle::friendsOf(const PlayerId& player) const {
    std::vector<PlayerId> friends;
    for (auto& row : _database.run("SELECT friend FROM friendships WHERE player = ? ORDER BY since, friend", {player}))
        friends.emplace_back(row["friend"]);
    return friends;
}

// Each of the two passes writes one side and drops the request which that side has sent, so
// requests that crossed are both gone. Who are friends already keep their first date. mostFriends
// is not checked here.
void Circle::befriend(const PlayerId& one, const PlayerId& other, std::int64_t now) {
    for (auto [player, his] : {std::pair(one, other), std::pair(other, one)}) {
        _database.run("INSERT OR IGNORE INTO friendships (player, friend, since) VALUES (?, ?, ?)", {player, his, now});
        endRequest(player, his);
    }
}

bool Circle::hasRoomForFriend(const PlayerId& player) const {
    return count("friendships WHERE player = ?", player) < mostFriends;
}

std::int64_t Circle::countPlayers(const PlayerId& player) const {
    return count("friendships JOIN players ON players.id = friend WHERE player = ?", player);
}

bool Circle::hasRoomForRequest(const PlayerId& receiver) const {
    return count("friend_requests WHERE receiver = ?", receiver) < largestInbox;
}

bool Circle::request(const PlayerId& sender, const PlayerId& receiver, std::int64_t now) {
    _database.run("INSERT OR IGNORE INTO friend_requests (receiver, sender, at) VALUES (?, ?, ?)",
                  {receiver, sender, now});
    return changed();
}

std::vector<Value> Circle::requests(const PlayerId& receiver) const {
    return _database.run("SELECT sender FROM friend_requests WHERE receiver = ? ORDER BY at DESC, sender", {receiver});
}

bool Circle::endRequest(const PlayerId& sender, const PlayerId& receiver) {
    _database.run("DELETE FROM friend_requests WHERE receiver = ? AND sender = ?", {receiver, sender});
    return changed();
}

// A second call from the same sender replaces the row: the new room and time count, and seen falls
// back to 0, so it is news again.
void Circle::invite(const PlayerId& sender, const PlayerId& receiver, std::string_view room, std::int64_t now) {
    _database.run("INSERT OR REPLACE INTO invitations (receiver, sender, room, at) VALUES (?, ?, ?, ?)",
                  {receiver, sender, room, now});
}

// Deletes for all receivers, not just for this one. At 10000 those from 6400 to 10000 stay, both
// ends included.
std::vector<Value> Circle::invitations(const PlayerId& receiver, std::int64_t now) const {
    // None is from tomorrow: then the clock was ahead.
    _database.run("DELETE FROM invitations WHERE at < ? OR at > ?", {now - longestInvitation, now});
    return _database.run("SELECT sender, room FROM invitations WHERE receiver = ? ORDER BY at DESC, sender",
                         {receiver});
}

void Circle::endInvitation(const PlayerId& sender, const PlayerId& receiver) {
    _database.run("DELETE FROM invitations WHERE receiver = ? AND sender = ?", {receiver, sender});
}

// Gifts with coins neither count nor go. Of the others the newest 99 are spared, and older ones go
// if seen. With 100 there is room once the oldest has been seen; while it is unseen the answer is
// false, even if newer ones have been seen.
bool Circle::makeRoomForGift(const PlayerId& receiver) {
    _database.run("DELETE FROM gifts WHERE receiver = ? AND seen = 1 AND coins = 0 AND id NOT IN "
                  "(SELECT id FROM gifts WHERE receiver = ? AND coins = 0 ORDER BY id DESC LIMIT ?)",
                  {receiver, receiver, largestInbox - 1});
    return count("gifts WHERE receiver = ? AND coins = 0", receiver) < largestInbox;
}

void Circle::give(const PlayerId& sender, const PlayerId& receiver, std::string_view gift, std::int64_t coins,
                  bool isThanks, std::int64_t now) {
    _database.run("INSERT INTO gifts (receiver, sender, gift, coins, is_thanks, at) VALUES (?, ?, ?, ?, ?, ?)",
                  {receiver, sender, gift, coins, isThanks ? 1 : 0, now});
}

std::vector<Value> Circle::gifts(const PlayerId& receiver) const {
    return _database.run(
        "SELECT id, sender, gift, coins, is_thanks, seen FROM gifts WHERE receiver = ? ORDER BY id DESC", {receiver});
}

// The receiver is part of the search, so the id of somebody else's gift finds nothing. A second
// call with the same id gives an empty value.
Value Circle::takeGift(const PlayerId& receiver, std::string_view id) {
    auto found = _database.run("SELECT id, sender, gift, coins, is_thanks FROM gifts WHERE receiver = ? AND id = ?",
                               {receiver, whole(id)});
    if (found.empty()) return {};
    _database.run("DELETE FROM gifts WHERE id = ?", {whole(id)});
    return found.front();
}

// The order matters: one call marks the thanks as seen, the next one deletes them. Marking first
// would delete them in the same call.
void Circle::sawGifts(const PlayerId& receiver) {
    // A word of thanks needs no answer.
    _database.run("DELETE FROM gifts WHERE receiver = ? AND is_thanks = 1 AND seen = 1", {receiver});
    _database.run("UPDATE gifts SET seen = 1 WHERE receiver = ?", {receiver});
}
void Circle::sawInvitations(const PlayerId& receiver) {
    _database.run("UPDATE invitations SET seen = 1 WHERE receiver = ?", {receiver});
}

Circle::News Circle::news(const PlayerId& receiver, std::int64_t now) const {
    // Called for its deletion alone, so that invitations that have run out are not counted.
    // Requests have no seen column and count for as long as they stand.
    invitations(receiver, now);
    return {count("friend_requests WHERE receiver = ?", receiver),
            count("gifts WHERE receiver = ? AND seen = 0", receiver),
            count("invitations WHERE receiver = ? AND seen = 0", receiver)};
}

void Circle::dropExpiredGoods(const PlayerId& player, std::int64_t now) const {
    // After the clock went back a start may lie ahead, and read() would give more than the whole
    // time: 3600 - (4000 - 5000) = 4600. Such a start becomes now.
    _database.run("UPDATE goods SET shown_at = ? WHERE player = ? AND shown_at > ?", {now, player, now});
    // Spares what lasts for ever (seconds is 0) and what has not been shown yet (shown_at is 0).
    // 600 seconds from 1000 are over at exactly 1600.
    _database.run("DELETE FROM goods WHERE player = ? AND seconds > 0 AND shown_at > 0 AND shown_at + seconds <= ?",
                  {player, now});
}

void Circle::own(const PlayerId& player, std::string_view gift, std::int64_t seconds, std::int64_t now) {
    // What has run out must go first, or new time would be added to the old row: 3600 seconds from
    // 1000, with 3600 more at 9000, would end at 8200 and be gone at once.
    dropExpiredGoods(player, now);
    _database.run("INSERT INTO goods (player, gift, seconds) VALUES (?, ?, ?) "
                  "ON CONFLICT (player, gift) DO UPDATE SET seconds = seconds + excluded.seconds",
                  {player, gift, seconds});
}

std::vector<Circle::Good> Circle::goods(const PlayerId& player, std::int64_t now) const {
    dropExpiredGoods(player, now);
    std::vector<Good> goods;
    for (auto& row : _database.run("SELECT * FROM goods WHERE player = ? ORDER BY gift", {player}))
        goods.push_back(read(row, now));
    return goods;
}

std::optional<Circle::Good> Circle::show(const PlayerId& player, std::string_view gift, std::int64_t now) {
    for (auto& good : goods(player, now)) {
        if (good.gift != gift) continue;
        _database.run("UPDATE goods SET is_shown = (gift = ?) WHERE player = ?", {gift, player});
        // Only the first showing starts the time; showing it again does not renew it.
        _database.run("UPDATE goods SET shown_at = ? WHERE player = ? AND gift = ? AND shown_at = 0",
                      {now, player, gift});
        return good;
    }
    return {};
}

std::optional<Circle::Good> Circle::shown(const PlayerId& player, std::int64_t now) const {
    auto rows = _database.run("SELECT * FROM goods WHERE player = ? AND is_shown = 1 AND "
                              "(seconds = 0 OR shown_at + seconds > ?)",
                              {player, now});
    return rows.empty() ? std::nullopt : std::optional(read(rows.front(), now));
}

void Circle::report(const PlayerId& player, const PlayerId& other, bool isBad) {
    _database.run(isBad ? "INSERT OR IGNORE INTO bad_players (player, reported) VALUES (?, ?)"
                        : "DELETE FROM bad_players WHERE player = ? AND reported = ?",
                  {player, other});
}

bool Circle::hasReported(const PlayerId& player, const PlayerId& other) const {
    return !_database.run("SELECT 1 FROM bad_players WHERE player = ? AND reported = ?", {player, other}).empty();
}

// Check and mark are one statement: true goes to the call that made the row, and a repeat gets
// false.
bool Circle::markDone(const PlayerId& player, std::string_view deed) {
    _database.run("INSERT OR IGNORE INTO deeds_done (player, deed) VALUES (?, ?)", {player, deed});
    return changed();
}

bool Circle::hasDone(const PlayerId& player, std::string_view deed) const {
    return !_database.run("SELECT 1 FROM deeds_done WHERE player = ? AND deed = ?", {player, deed}).empty();
}

void Circle::takeOver(const PlayerId& guest, const PlayerId& account, std::int64_t now) {
    // This comes before the loop because both may own the same gift: 3000 seconds left with the
    // guest and 3600 stored for the account make 6600. The loop alone would drop the guest's row.
    for (auto& good : goods(guest, now)) own(account, good.gift, good.secondsLeft, now);
    for (auto& [table, column] : names) {
        // A row that would collide with one of the account's, such as that of a common friend, is
        // left as it is for the DELETE. Gifts have ids of their own, so all of them move, even
        // beyond largestInbox. A new column with a player's id needs an entry in names.
        _database.run(fmt::format("UPDATE OR IGNORE {} SET {} = ? WHERE {} = ?", table, column, column),
                      {account, guest});
        _database.run(fmt::format("DELETE FROM {} WHERE {} = ?", table, column), {guest}); // what he had there already
    }
    // They may have been friends.
    _database.run("DELETE FROM friendships WHERE player = ? AND friend = ?", {account, account});
    _database.run("DELETE FROM friend_requests WHERE receiver = ? AND sender = ?", {account, account});
}

} // namespace zumo::server
