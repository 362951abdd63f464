#pragma once

#include "server/core/Database.h"

namespace zumo::server {

/// What clients report of the game, for those who run it. There are two collectors: the event store takes a list of
/// values in the order that the start-up parameters ask for, the other takes a record. Neither keeps the password.
class Reports {
public:
    explicit Reports(Database& database);

    /// The start-up parameters that lead a client's reports here.
    Value parameters(const std::string& address) const;

    static constexpr std::string_view eventStore = "/reports/events";
    static constexpr std::string_view collector = "/reports/records";
    /// Take one report and answer with an HTTP status.
    int takeEvent(const Value& query);
    int takeRecord(const Value& body);

    /// The latest, oldest first: {collector, event, data}.
    Value latest() const;

private:
    void keep(std::string_view by, const Value& event, const Value& data);

    Database& _database;
    std::string _password; ///< drawn once; only clients that asked for their start-up parameters know it
};

} // namespace zumo::server
