#pragma once

#include "server/content/Content.h"
#include "server/core/Database.h"

namespace zumo::server {

/// The players' seats at the machines, in the database.
class Seats {
public:
    explicit Seats(Database& database) : _database(database) {
        _database.run("CREATE TABLE IF NOT EXISTS machine_states (player TEXT, room TEXT, stops TEXT NOT NULL, "
                      "PRIMARY KEY (player, room)) WITHOUT ROWID");
        if (_database.run("PRAGMA table_info(machine_states)").size() > 3) return;
        _database.run("ALTER TABLE machine_states ADD COLUMN meters TEXT NOT NULL DEFAULT '{}'");
        _database.run("ALTER TABLE machine_states ADD COLUMN bonuses TEXT NOT NULL DEFAULT '[]'");
    }

    Seat find(std::string_view player, const Room& room) const {
        auto rows = _database.run("SELECT * FROM machine_states WHERE player = ? AND room = ?", {player, room.id});
        if (rows.empty()) return {};
        auto read = [&](const char* column) { return parseJson(rows.front()[column].asText(), "machine state"); };
        // The pack may have got new strips since he was here.
        return {room.rules->machine().stopsFrom(read("stops")), read("meters"), read("bonuses")};
    }
    void save(std::string_view player, const Room& room, const Seat& seat) {
        auto stops = seat.stops ? room.rules->machine().listOf(*seat.stops) : Value::list();
        _database.run("INSERT OR REPLACE INTO machine_states (player, room, stops, meters, bonuses) "
                      "VALUES (?, ?, ?, ?, ?)",
                      {player, room.id, toJson(stops), toJson(seat.meters), toJson(seat.bonuses)});
    }

private:
    Database& _database;
};

} // namespace zumo::server
