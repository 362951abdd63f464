#include "server/core/Database.h"

#include <sqlite3.h>

#include <fmt/format.h>

#include <stdexcept>

namespace zumo::server {

void Database::Close::operator()(sqlite3* handle) const { sqlite3_close(handle); }
void Database::Close::operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }

Database::Database(const std::filesystem::path& file) {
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
        run("PRAGMA synchronous = NORMAL");
    } catch (const std::exception&) {
        fail(sqlite3_errcode(handle) == SQLITE_BUSY ? name + ", which another server uses" : name);
    }
}

void Database::fail(std::string_view doing) const {
    throw std::runtime_error(fmt::format("{}: {}", doing, sqlite3_errmsg(_handle.get())));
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
    auto* statement = prepared(sql);
    struct Reset {
        sqlite3_stmt* statement;
        ~Reset() {
            sqlite3_reset(statement);
            sqlite3_clear_bindings(statement);
        }
    } reset{statement};

    int index = 0;
    for (auto& value : parameters) {
        ++index;
        if (value.isInteger() || value.isBoolean())
            sqlite3_bind_int64(statement, index, whole(value));
        else if (value.isNumber())
            sqlite3_bind_double(statement, index, value.asReal());
        else if (value.isText())
            sqlite3_bind_text64(statement, index, value.asText().data(), value.asText().size(), SQLITE_STATIC,
                                SQLITE_UTF8);
    }

    std::vector<Value> rows;
    int state;
    while ((state = sqlite3_step(statement)) == SQLITE_ROW) {
        auto& row = rows.emplace_back(Value::record());
        for (int column = 0; column < sqlite3_column_count(statement); ++column) {
            auto& cell = row.edit(sqlite3_column_name(statement, column));
            switch (sqlite3_column_type(statement, column)) {
            case SQLITE_INTEGER: cell = sqlite3_column_int64(statement, column); break;
            case SQLITE_FLOAT: cell = sqlite3_column_double(statement, column); break;
            case SQLITE_NULL: cell = nullptr; break;
            default:
                cell = std::string(reinterpret_cast<const char*>(sqlite3_column_text(statement, column)),
                                   static_cast<std::size_t>(sqlite3_column_bytes(statement, column)));
            }
        }
    }
    if (state != SQLITE_DONE) fail(sql);
    return rows;
}

Database::Transaction::Transaction(Database& database) : _database(database) { _database.run("BEGIN IMMEDIATE"); }
void Database::Transaction::commit() {
    _database.run("COMMIT");
    _open = false;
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
