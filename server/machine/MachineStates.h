#pragma once

#include "runtime/core/Json.h"
#include "server/core/Database.h"

namespace zumo::server {

/// How each player left each machine.
class MachineStates {
public:
    explicit MachineStates(Database& database) : _database(database) {
        _database.run("CREATE TABLE IF NOT EXISTS machine_states (player TEXT, room TEXT, stops TEXT NOT NULL, "
                      "PRIMARY KEY (player, room)) WITHOUT ROWID");
    }

    /// The strip positions in the top row, or nothing for a machine that he never played.
    Value stops(std::string_view player, std::string_view room) const {
        auto rows = _database.run("SELECT stops FROM machine_states WHERE player = ? AND room = ?", {player, room});
        return rows.empty() ? Value() : parseJson(rows.front()["stops"].asText(), "machine state");
    }
    void saveStops(std::string_view player, std::string_view room, const Value& stops) {
        _database.run("INSERT OR REPLACE INTO machine_states (player, room, stops) VALUES (?, ?, ?)",
                      {player, room, toJson(stops)});
    }

private:
    Database& _database;
};

} // namespace zumo::server
