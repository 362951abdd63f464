/*
 * Keeps the players in one SQLite table whose columns follow from Player::fields. The constructor
 * adds missing columns and builds the one statement by which save writes a whole record, new or
 * known. Lookups read whole rows through first. change and add end in save, so its guard holds for
 * them, too; endSessionsOfOtherPacks writes past it.
 */
#include "server/player/Players.h"

#include "server/gamble/CardGuess.h"
#include "server/player/Levels.h"

#include <algorithm>

namespace zumo::server {

bool Player::canGamble(std::int64_t stake, std::int64_t highRollersBet) const {
    constexpr std::int64_t highestBets = 100;
    // If the highest bet is 1000 and most were 4, stakes up to 100 * 1000 / 4 = 25000 would pass.
    return stake <= highestBets * std::max(Level{level}.highestStake(), highRollersBet) / CardGuess::most;
}

Players::Players(Database& database) : _database(database) {
    _database.run("CREATE TABLE IF NOT EXISTS players (id TEXT PRIMARY KEY)");
    std::set<std::string> known;
    for (auto& column : _database.run("PRAGMA table_info(players)")) known.insert(text(column["name"]));
    Player model;
    std::string columns, places, changes;
    // A fresh Player gives names, types and defaults at once: its level is 1, so older rows get 1
    // in a new level column.
    const auto record = fieldsOf(model);
    for (auto& [name, value] : record.members()) {
        if (!known.contains(name))
            _database.run(fmt::format("ALTER TABLE players ADD COLUMN {} {} NOT NULL DEFAULT {}", name,
                                      value.isText() ? "TEXT" : "INTEGER", value.isText() ? "''" : text(value)));
        columns += (columns.empty() ? "" : ", ") + name;
        places += places.empty() ? "?" : ", ?";
        changes += fmt::format("{0}{1} = excluded.{1}", changes.empty() ? "" : ", ", name);
    }
    // The indexes need their columns, so they follow the loop.
    _database.run("CREATE INDEX IF NOT EXISTS players_by_device ON players (device)");
    _database.run("CREATE INDEX IF NOT EXISTS players_by_social_id ON players (social_id)");
    _database.run("CREATE INDEX IF NOT EXISTS players_by_host_id ON players (host_id)");
    _database.run("CREATE INDEX IF NOT EXISTS players_by_joins ON players (joins)");
    // What a later version has added stays as it is.
    _save =
        fmt::format("INSERT INTO players ({}) VALUES ({}) ON CONFLICT (id) DO UPDATE SET {}", columns, places, changes);
}

std::optional<Player> Players::first(std::string_view column, const Value& value) const {
    // Guests have an empty social_id, so an empty value would otherwise find one of them.
    if (text(value).empty()) return {};
    auto rows = _database.run(
        fmt::format("SELECT * FROM players WHERE {} = ? ORDER BY logged_in_at DESC LIMIT 1", column), {value});
    if (rows.empty()) return {};
    Player player;
    fillFields(player, rows.front());
    return player;
}

bool Players::isJoined(const PlayerId& account) const {
    return !_database.run("SELECT 1 FROM players WHERE joins = ? AND social_id = '' LIMIT 1", {account}).empty();
}

std::optional<Player> Players::nextToJoin(const PlayerId& account, bool hasPaid) const {
    // Without hasPaid, NOT ? is true and the credits don't matter.
    const auto rows = _database.run(
        "SELECT id FROM players WHERE joins = ? AND social_id = '' AND (NOT ? OR EXISTS "
        "(SELECT 1 FROM credits WHERE player = players.id AND cents > 0)) ORDER BY created_at, id LIMIT 1",
        {account, hasPaid});
    return rows.empty() ? std::nullopt : find(PlayerId(rows.front()["id"]));
}

void Players::save(Player& player) {
    // The address tells the call's own record from a copy with the same id.
    if (_answered && _answered != &player && _answered->id == player.id)
        throw std::logic_error(fmt::format("player {} is changed twice in one call", text(player.id)));
    // This may lower welcomeLeft, so it comes before the fields are read.
    player.countWelcome();
    std::vector<Value> values;
    const auto record = fieldsOf(player);
    // The values must keep the order of the columns in _save; both come from fieldsOf.
    for (auto& [name, value] : record.members()) values.push_back(value);
    _database.run(_save, values);
}

void Players::endSessionsOfOtherPacks(std::string_view pack) {
    _database.run("UPDATE players SET session = '' WHERE session <> '' AND pack <> ?", {pack});
}

void Players::change(const Value& fields) {
    for (auto& row :
         _database.run("SELECT id FROM players WHERE id = ? OR ? = ''", {text(fields["id"]), text(fields["id"])})) {
        auto player = *find(PlayerId(row["id"]));
        fillFields(player, fields);
        // Experience counts within a level, so a new level starts at 0 unless told otherwise.
        if (fields.has("level") && !fields.has("xp")) player.xp = 0;
        save(player);
    }
}

void Players::add(Player& player) {
    // As text, 99999 would be greater than 100001, hence the cast. Ids start at 100001, which
    // gives Guest 0001.
    auto last = _database.run("SELECT max(CAST(id AS INTEGER)) AS id FROM players").front();
    const auto id = std::to_string(std::max<std::int64_t>(whole(last["id"]), 100000) + 1);
    player.id = PlayerId(id);
    if (player.name.empty()) player.name = "Guest " + id.substr(id.size() - 4);
    save(player);
}

} // namespace zumo::server
