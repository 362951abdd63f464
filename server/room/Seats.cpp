#include "server/room/Seats.h"

namespace zumo::server {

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
    auto read = [](const Value& text) { return parseJson(text.asText(), "machine state"); };
    auto sit = [&](const std::vector<Value>& rows) {
        // The pack may have got new strips since he was here.
        seat.stops = rows.empty() ? std::nullopt : room.rules->machine().stopsFrom(read(rows.front()["stops"]));
        seat.meters = rows.empty() ? Value::record() : read(rows.front()["meters"]);
    };
    auto own = _database.run("SELECT * FROM machine_states WHERE player = ? AND room = ?", {player, room.id});
    sit(own);
    if (!own.empty()) {
        seat.bonuses = read(own.front()["bonuses"]);
        if (auto board = read(own.front()["board"]); room.rules->machine().canShow(board)) seat.board = board;
    }
    if (!purpose.empty())
        sit(_database.run("SELECT * FROM side_machine_states WHERE player = ? AND room = ? AND purpose = ?",
                          {player, room.id, purpose}));
    return seat;
}

void Seats::save(const PlayerId& player, const Room& room, const Seat& seat, std::string_view purpose) {
    const auto stops = toJson(seat.stops ? room.rules->machine().listOf(*seat.stops) : Value::list());
    const auto meters = toJson(seat.meters), bonuses = toJson(seat.bonuses);
    if (purpose.empty()) {
        _database.run("INSERT OR REPLACE INTO machine_states (player, room, stops, meters, bonuses, board) "
                      "VALUES (?, ?, ?, ?, ?, ?)",
                      {player, room.id, stops, meters, bonuses, toJson(seat.board)});
        return;
    }
    _database.run("INSERT OR REPLACE INTO side_machine_states (player, room, purpose, stops, meters) "
                  "VALUES (?, ?, ?, ?, ?)",
                  {player, room.id, purpose, stops, meters});
    _database.run("INSERT INTO machine_states (player, room, stops, bonuses) VALUES (?, ?, '[]', ?) "
                  "ON CONFLICT (player, room) DO UPDATE SET bonuses = excluded.bonuses",
                  {player, room.id, bonuses});
}

void Seats::takeOver(const PlayerId& guest, const PlayerId& account) {
    for (auto& left : _database.run("SELECT guest.room, guest.bonuses AS his, own.bonuses FROM machine_states guest "
                                    "JOIN machine_states own ON own.room = guest.room AND own.player = ? "
                                    "WHERE guest.player = ?",
                                    {account, guest})) {
        Seat seat{.bonuses = parseJson(left["bonuses"].asText(), "machine state")};
        const auto his = parseJson(left["his"].asText(), "machine state");
        for (auto& bonus : his.items()) seat.owe(bonus);
        _database.run("UPDATE machine_states SET bonuses = ? WHERE player = ? AND room = ?",
                      {toJson(seat.bonuses), account, left["room"]});
    }
    for (auto* table : {"machine_states", "side_machine_states"}) {
        _database.run(fmt::format("UPDATE OR IGNORE {} SET player = ? WHERE player = ?", table), {account, guest});
        _database.run(fmt::format("DELETE FROM {} WHERE player = ?", table), {guest});
    }
}

void Seats::clear(const PlayerId& player, std::string_view room) {
    for (auto* table : {"machine_states", "side_machine_states"})
        _database.run(fmt::format("DELETE FROM {} WHERE player = ? AND room = ?", table), {player, room});
}

} // namespace zumo::server
