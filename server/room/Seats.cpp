/*
 * Keeps in the database what a player leaves at a machine: the stops, the meters, the owed bonus
 * games and the board. Each player has one main row per room, and a seat with a purpose has a side
 * row with stops and meters of its own, while its bonus games stay in the main row. find and save
 * need the room's machine to read and write stops; findAbandoned and saveAbandoned do without it,
 * for rooms that are gone. takeOver joins a guest's seats to those of an account.
 */
#include "server/room/Seats.h"

namespace zumo::server {

namespace {
Value stored(const Value& text) { return parseJson(text.asText(), "machine state"); }

/// Whatever machines count, more of it is better.
std::string moreOf(const Value& meters, const Value& others) {
    // Takes the larger count for each name, not the sum: {"a":3,"b":5} with {"a":4,"b":2} gives
    // {"a":4,"b":5}.
    auto all = stored(meters).clone();
    const auto his = stored(others);
    for (auto& [name, count] : his.members())
        if (whole(count) > whole(all[name])) all.set(name, count);
    return toJson(all);
}
} // namespace

Seats::Seats(Database& database) : _database(database) {
    _database.run("CREATE TABLE IF NOT EXISTS machine_states (player TEXT, room TEXT, stops TEXT NOT NULL, "
                  "PRIMARY KEY (player, room)) WITHOUT ROWID");
    if (_database.run("PRAGMA table_info(machine_states)").size() <= 3) {
        _database.run("ALTER TABLE machine_states ADD COLUMN meters TEXT NOT NULL DEFAULT '{}'");
        _database.run("ALTER TABLE machine_states ADD COLUMN bonuses TEXT NOT NULL DEFAULT '[]'");
    }
    if (_database.run("PRAGMA table_info(machine_states)").size() <= 5)
        _database.run("ALTER TABLE machine_states ADD COLUMN board TEXT NOT NULL DEFAULT '[]'");
    _database.run("CREATE TABLE IF NOT EXISTS side_machine_states (player TEXT, room TEXT, purpose TEXT, "
                  "stops TEXT NOT NULL, meters TEXT NOT NULL, PRIMARY KEY (player, room, purpose)) WITHOUT ROWID");
}

Seat Seats::find(const PlayerId& player, const Room& room, std::string_view purpose) const {
    Seat seat;
    // Runs for the main row and, with a purpose, again for the side row. When there is no side row
    // it still resets stops and meters, so those of the main seat never pass for the side seat's.
    auto sit = [&](const std::vector<Value>& rows) {
        // The pack may have got new strips since he was here.
        seat.stops = rows.empty() ? std::nullopt : room.rules->machine().stopsFrom(stored(rows.front()["stops"]));
        seat.meters = rows.empty() ? Value::record() : stored(rows.front()["meters"]);
    };
    auto own = _database.run("SELECT * FROM machine_states WHERE player = ? AND room = ?", {player, room.id});
    sit(own);
    if (!own.empty()) {
        seat.bonuses = stored(own.front()["bonuses"]);
        // A board that the machine can't show is left out, and the seat keeps its default.
        if (auto board = stored(own.front()["board"]); room.rules->machine().canShow(board)) seat.board = board;
    }
    if (!purpose.empty())
        sit(_database.run("SELECT * FROM side_machine_states WHERE player = ? AND room = ? AND purpose = ?",
                          {player, room.id, purpose}));
    return seat;
}

void Seats::save(const PlayerId& player, const Room& room, const Seat& seat, std::string_view purpose) {
    // The column can't be null, so a seat without stops is stored as an empty list.
    const auto stops = toJson(seat.stops ? room.rules->machine().listOf(*seat.stops) : Value::list());
    const auto meters = toJson(seat.meters), bonuses = toJson(seat.bonuses);
    if (purpose.empty()) {
        // Replaces the whole row, so the seat has to be complete: what it lacks is lost.
        _database.run("INSERT OR REPLACE INTO machine_states (player, room, stops, meters, bonuses, board) "
                      "VALUES (?, ?, ?, ?, ?, ?)",
                      {player, room.id, stops, meters, bonuses, toJson(seat.board)});
        return;
    }
    _database.run("INSERT OR REPLACE INTO side_machine_states (player, room, purpose, stops, meters) "
                  "VALUES (?, ?, ?, ?, ?)",
                  {player, room.id, purpose, stops, meters});
    // Only the bonus games of the main row may change here. INSERT OR REPLACE would set its meters
    // and board back to their defaults and its stops to '[]'; that is right only for a row that is
    // new.
    _database.run("INSERT INTO machine_states (player, room, stops, bonuses) VALUES (?, ?, '[]', ?) "
                  "ON CONFLICT (player, room) DO UPDATE SET bonuses = excluded.bonuses",
                  {player, room.id, bonuses});
}

// The order counts. Rooms where both have a seat are merged into the account's row first, then the
// guest's other rows are moved, and what is left of his is deleted. If the guest has A and B and
// the account has B, then B is merged and A is moved. The two ids must differ, since the last step
// deletes all rows under the guest's.
void Seats::takeOver(const PlayerId& guest, const PlayerId& account) {
    for (auto& both :
         _database.run("SELECT room, own.bonuses, own.meters, guest.bonuses AS owed, guest.meters AS collected "
                       "FROM machine_states own JOIN machine_states guest USING (room) "
                       "WHERE own.player = ? AND guest.player = ?",
                       {account, guest})) {
        // Starts from the account's games and adds the guest's. The account's stops and board stay
        // as they are.
        Seat seat{.bonuses = stored(both["bonuses"])};
        const auto owed = stored(both["owed"]);
        for (auto& bonus : owed.items()) seat.owe(bonus);
        _database.run("UPDATE machine_states SET bonuses = ?, meters = ? WHERE player = ? AND room = ?",
                      {toJson(seat.bonuses), moreOf(both["meters"], both["collected"]), account, both["room"]});
    }
    for (auto& both : _database.run("SELECT room, purpose, own.meters, guest.meters AS collected "
                                    "FROM side_machine_states own JOIN side_machine_states guest USING (room, purpose) "
                                    "WHERE own.player = ? AND guest.player = ?",
                                    {account, guest}))
        _database.run("UPDATE side_machine_states SET meters = ? WHERE player = ? AND room = ? AND purpose = ?",
                      {moreOf(both["meters"], both["collected"]), account, both["room"], both["purpose"]});
    for (auto* table : {"machine_states", "side_machine_states"}) {
        // Where the account has a row already, the primary key stands in the way and IGNORE leaves
        // the guest's row for the DELETE.
        _database.run(fmt::format("UPDATE OR IGNORE {} SET player = ? WHERE player = ?", table), {account, guest});
        _database.run(fmt::format("DELETE FROM {} WHERE player = ?", table), {guest});
    }
}

// The purpose is not asked for, so all side seats in the room go too.
void Seats::clear(const PlayerId& player, std::string_view room) {
    for (auto* table : {"machine_states", "side_machine_states"})
        _database.run(fmt::format("DELETE FROM {} WHERE player = ? AND room = ?", table), {player, room});
}

std::vector<std::pair<PlayerId, std::string>>
Seats::owing(const std::function<bool(const std::string&)>& isGone) const {
    std::vector<std::pair<PlayerId, std::string>> seats;
    // Compares the stored text, so an empty list has to be written as exactly '[]', like the
    // column's default. Side rows need no look, as they hold no bonus games.
    _database.each("SELECT player, room FROM machine_states WHERE bonuses <> '[]'", {}, [&](const Value& row) {
        if (auto room = text(row["room"]); isGone(room)) seats.emplace_back(PlayerId(row["player"]), room);
    });
    return seats;
}

// There must be a row, because front() is taken unchecked; a place that owing has named has one.
// Stops and board are left unset.
Seat Seats::findAbandoned(const PlayerId& player, std::string_view room) const {
    const auto row =
        _database.run("SELECT meters, bonuses FROM machine_states WHERE player = ? AND room = ?", {player, room})
            .front();
    return {.meters = stored(row["meters"]), .bonuses = stored(row["bonuses"])};
}

// An UPDATE, so the stops and the board in the row stay, and no row is made where there is none.
void Seats::saveAbandoned(const PlayerId& player, std::string_view room, const Seat& seat) {
    _database.run("UPDATE machine_states SET meters = ?, bonuses = ? WHERE player = ? AND room = ?",
                  {toJson(seat.meters), toJson(seat.bonuses), player, room});
}

} // namespace zumo::server
