#include "server/core/Database.h"

#include "runtime/storage/Sqlite.h"

#include <sqlite3.h>

#include <fmt/format.h>

#include <fstream>

namespace zumo::server {

void Database::Close::operator()(sqlite3* handle) const { sqlite3_close(handle); }
void Database::Close::operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }

namespace {
/// Players' sessions are in there. SQLite keeps a log and an index beside the file, with the file's own rights if it
/// has to make them.
void keepFromOthers(const std::filesystem::path& file) {
    using std::filesystem::perms;
    std::ofstream madeHere(file, std::ios::app);
    for (auto part : {"", "-wal", "-shm"}) {
        std::error_code missing;
        std::filesystem::permissions(file.string() + part, perms::owner_read | perms::owner_write, missing);
    }
}
} // namespace

Database::Database(const std::filesystem::path& file) {
    if (!file.empty()) keepFromOthers(file);
    auto name = file.empty() ? std::string(":memory:") : file.string();
    sqlite3* handle = nullptr;
    auto state = sqlite3_open(name.c_str(), &handle);
    _handle.reset(handle);
    if (state != SQLITE_OK) fail(name);
    try {
        // One server a folder: a second one fails at its start instead of paying from the same purse.
        run("PRAGMA locking_mode = EXCLUSIVE");
        // With a write-ahead log a killed process loses nothing that was committed, and a commit waits for no disk.
        run("PRAGMA journal_mode = WAL");
        keep(usual);
    } catch (const std::exception&) {
        if (sqlite3_errcode(handle) == SQLITE_BUSY) throw InUse(name + " is in use: another server runs with it");
        fail(name);
    }
}

void Database::keep(Keeping keeping) {
    // Takes effect while it is read, so no prepared statement would do it a second time.
    const auto* level = keeping == lasting ? "PRAGMA synchronous = FULL" : "PRAGMA synchronous = NORMAL";
    if (sqlite3_exec(_handle.get(), level, nullptr, nullptr, nullptr) != SQLITE_OK) fail(level);
}

void Database::fail(std::string_view doing) const {
    const auto why = fmt::format("{}: {}", doing, sqlite3_errmsg(_handle.get()));
    const auto code = sqlite3_errcode(_handle.get());
    if (code == SQLITE_CORRUPT || code == SQLITE_NOTADB) throw Damage(why);
    throw std::runtime_error(why);
}

sqlite3_stmt* Database::prepared(const std::string& sql) {
    auto& statement = _statements[sql];
    if (!statement) {
        sqlite3_stmt* made = nullptr;
        if (sqlite3_prepare_v2(_handle.get(), sql.c_str(), -1, &made, nullptr) != SQLITE_OK) fail(sql);
        statement.reset(made);
    }
    return statement.get();
}

std::vector<Value> Database::run(const std::string& sql, const std::vector<Value>& parameters) {
    std::vector<Value> rows;
    each(sql, parameters, [&](Value row) { rows.push_back(std::move(row)); });
    return rows;
}

void Database::each(const std::string& sql, const std::vector<Value>& parameters,
                    const std::function<void(Value)>& take) {
    auto* statement = prepared(sql);
    struct Reset {
        sqlite3_stmt* statement;
        ~Reset() {
            sqlite3_reset(statement);
            sqlite3_clear_bindings(statement);
        }
    } reset{statement};

    int index = 0;
    for (auto& value : parameters) sqlite::bind(statement, ++index, value);

    int state;
    while ((state = sqlite3_step(statement)) == SQLITE_ROW) take(sqlite::row(statement));
    if (state != SQLITE_DONE) fail(sql);
}

Database::Transaction::Transaction(Database& database, Keeping keeping) : _database(database) {
    _database.keep(keeping);
    _database._isLasting = false;
    _database.run("BEGIN IMMEDIATE");
}
void Database::Transaction::commit() {
    _database.run("COMMIT");
    _open = false;
    if (!std::exchange(_database._isLasting, false)) return;
    // The next change that waits for the disk takes those before it along.
    _database.keep(lasting);
    _database.run("PRAGMA user_version = 1");
}
Database::Transaction::~Transaction() {
    if (!_open) return;
    try {
        _database.run("ROLLBACK");
    } catch (const std::exception&) {
        // SQLite has rolled back by itself when the statement failed for good.
    }
}

} // namespace zumo::server
