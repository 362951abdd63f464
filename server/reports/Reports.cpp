/*
 * Takes the reports that clients send, checks them and keeps the latest in the database. `wanted`
 * works in both directions: `parameters` tells a client the field names of each event in their
 * order, and `takeEvent` uses the same order to give the bare values their names back. Both
 * collectors end in `keep`, and `latest` reads what that wrote. The constructor makes the tables
 * and settles the password that `parameters` hands out and `takeEvent` compares.
 */
#include "server/reports/Reports.h"

#include "runtime/core/Digest.h"
#include "runtime/core/Json.h"

#include <fmt/format.h>

#include <sstream>

namespace zumo::server {

namespace {
// Counts the rows of both collectors together, so many reports to one of them push out older ones
// of the other.
constexpr int mostKept = 5000;
constexpr const char* user = "client";

/// Said of every event, then what belongs to this one.
constexpr const char* always = "user_id session_id app_build device_platform device_model level xp coin_balance";
// Three purchase events share this list, so a change here changes what all three must send: these
// 7 values after the 8 of `always`, 15 in all.
constexpr const char* ofPurchases = "item_id from_where item_type coins_gained discount cents_paid error_type";
// The order within a text is the order in which values arrive. If two names trade places, a client
// that still has the old parameters sends the right number of values, and they are stored under
// the wrong names without an error. Where a list goes over two literals, the first must end in a
// space, or the names at the seam run together into one.
constexpr std::pair<const char*, const char*> wanted[] = {
    {"SZ_APLDBG", "user_country local_time_zone_offset device_os_version"},
    {"SZ_APLDSC", ""},
    {"SZ_SSBEGN1", "install_days is_test_user gender friends source"},
    {"SZ_SSEVNT", "other_data"},
    {"SZ_SSERRO", "other_data error_type"},
    {"SZ_SSGPBS", "coins_gained max_periodic_bonus"},
    {"SZ_SSGSBS", "message_type coins_gained"},
    {"SZ_SSPCBG", ofPurchases},
    {"SZ_SSPCSC", ofPurchases},
    {"SZ_SSPCFL", ofPurchases},
    {"SZ_ACFBCN", "other_user_id coins_gained"},
    {"SZ_MCENTR", "machine_id from_where"},
    {"SZ_MCSPIN", "machine_id from_where bonus_game_id social_game_id lines_bet coins_per_line coins_used coins_gained "
                  "max_bet_allowed max_bet_placed xps_gained lines_won line_numbers_won spin_type model_id"},
    {"SZ_MCLEAV", "machine_id"},
    {"SZ_BGENTR", "machine_id bonus_game_id"},
    {"SZ_BGEND", "machine_id bonus_game_id coins_gained xps_gained"},
    {"SZ_SGENTR", "machine_id social_game_id"},
    {"SZ_SGEND", "machine_id social_game_id coins_gained xps_gained"},
};

// Names the values of one event in order, those of `always` first. Reading by words skips any run
// of spaces, so an empty `own` adds no empty name: SZ_APLDSC has just the 8 common fields, and
// SZ_MCLEAV has 9 with machine_id last. `own` must not be null.
Value fieldsOf(const char* own) {
    auto fields = Value::list();
    std::istringstream names(fmt::format("{} {}", always, own));
    for (std::string name; names >> name;) fields.push(name);
    return fields;
}

// Null means that the event is unknown, while an empty text is a known event without fields of its
// own. Callers therefore have to test the pointer and not the text.
const char* ownFieldsOf(const std::string& event) {
    for (auto& [code, fields] : wanted)
        if (event == code) return fields;
    return nullptr;
}
} // namespace

// Can run on a new database as well as on one that is in use, since the tables are made only if
// they are missing.
Reports::Reports(Database& database) : _database(database) {
    _database.run("CREATE TABLE IF NOT EXISTS reports (id INTEGER PRIMARY KEY, collector TEXT, event TEXT, data TEXT)");
    _database.run("CREATE TABLE IF NOT EXISTS report_password (password TEXT)");
    auto known = _database.run("SELECT password FROM report_password");
    // The password is drawn once for a database and read back at later starts. A client that got
    // its parameters before a restart can so go on reporting with them.
    if (known.empty()) {
        _password = newToken();
        _database.run("INSERT INTO report_password VALUES (?)", {_password});
    } else {
        _password = text(known.front()["password"]);
    }
}

// `address` should come without a slash at its end, because both paths that are added to it begin
// with one.
Value Reports::parameters(const std::string& address) const {
    auto fields = Value::record();
    // The lists are made by `fieldsOf`, just as in `takeEvent`, so what a client is asked for and
    // what is expected of it can't drift apart. The protocol's table names vertica_params without
    // describing what it holds, so a new event needs no entry there.
    for (auto& [code, own] : wanted) fields.set(code, fieldsOf(own));
    return Value::record({{"enable_vertica", "1"},
                          {"enable_button_analytics", "1"},
                          {"vertica_params", fields},
                          {"vertica_url", address + std::string(eventStore)},
                          {"vertica_user", user},
                          {"vertica_pass", _password},
                          {"qel_analytics_url", address + std::string(collector)}});
}

int Reports::takeEvent(const Value& query) {
    // Comes before anything else is looked at: with a wrong user or password the answer is 403,
    // even if the event is unknown too.
    if (text(query["User"]) != user || text(query["Password"]) != _password) return 403;
    auto event = text(query["Procedure"]);
    auto* own = ownFieldsOf(event);
    auto values = parseJson(text(query["Parameters"]), "report");
    // An unknown event has to be turned away before `fieldsOf`, which would otherwise be given a
    // null pointer to format.
    if (!own || !values.isList()) return 400;
    auto names = fieldsOf(own);
    // Values carry no names, so their number is the only sign that client and server mean the same
    // list. SZ_MCLEAV needs exactly 9; with 8 or 10 the whole report is refused and nothing is
    // stored.
    if (names.size() != values.size()) return 400;
    auto data = Value::record();
    // Pairs by position: for SZ_MCLEAV the value at index 0 becomes user_id and the one at index 8
    // machine_id.
    for (std::size_t i = 0; i < names.size(); ++i) data.set(text(names[i]), values[i]);
    keep("events", event, data);
    return 200;
}

// Here the values come with their names, so the body is kept whole, event_name included. `wanted`
// decides only whether the event is known; the fields aren't held against its list.
int Reports::takeRecord(const Value& body) {
    auto event = text(body["event_name"]);
    if (!ownFieldsOf(event)) return 400;
    keep("records", event, body);
    return 200;
}

// `by` tells the collectors apart in the stored rows: "events" or "records". The data goes in as
// JSON text, which `latest` has to parse again.
void Reports::keep(std::string_view by, const Value& event, const Value& data) {
    _database.run("INSERT INTO reports (collector, event, data) VALUES (?, ?, ?)", {by, event, toJson(data)});
    // Runs after the insert, so the new row counts too. With 5003 as the highest id, rows up to 3
    // go and 5000 stay; as long as the highest is 5000 or less, the limit is 0 or below and
    // nothing goes. The newest row is never deleted, so ids go on rising.
    _database.run("DELETE FROM reports WHERE id <= (SELECT max(id) FROM reports) - ?", {mostKept});
}

// Rows come in the order of their ids, which is the order in which they were kept. `data` is
// turned back from text, so the caller gets records and not JSON within a string.
Value Reports::latest() const {
    auto all = Value::list();
    for (auto& row : _database.run("SELECT collector, event, data FROM reports ORDER BY id"))
        all.push(Value::record({{"collector", row["collector"]},
                                {"event", row["event"]},
                                {"data", parseJson(text(row["data"]), "stored report")}}));
    return all;
}

} // namespace zumo::server
