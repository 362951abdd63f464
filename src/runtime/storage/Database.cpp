/*
 * Runs single SQL statements against an SQLite file and returns their rows as a list. The first
 * statement opens the file, not the constructor; the handle then stays in File for later ones.
 * Failures come out as a DataError.
 */
#include "runtime/storage/Database.h"

#include "runtime/core/Json.h"
#include "runtime/storage/Sqlite.h"

#include <sqlite3.h>

namespace zumo {

struct Database::File {
    explicit File(std::filesystem::path path) : path(std::move(path)) {}
    ~File() { sqlite3_close(handle); }

    sqlite3* open() {
        if (handle) return handle;
        std::error_code ignored;
        std::filesystem::create_directories(path.parent_path(), ignored);
        if (sqlite3_open(path.c_str(), &handle) != SQLITE_OK) {
            std::string reason = sqlite3_errmsg(handle);
            // SQLite may have made a handle although opening failed. The reason is copied first,
            // as it belongs to that handle; setting null lets a later call try again and keeps the
            // destructor from closing twice.
            sqlite3_close(std::exchange(handle, nullptr));
            throw DataError(fmt::format("{}: {}", path.string(), reason));
        }
        sqlite3_busy_timeout(handle, 5000);
        return handle;
    }

    std::filesystem::path path;
    sqlite3* handle = nullptr;
};

Database::Database(const std::filesystem::path& file) : _file(std::make_shared<File>(file)) {}

Value Database::execute(File& file, const std::string& sql, const Value& parameters) {
    auto* database = file.open();
    auto check = [&](int result) {
        if (result != SQLITE_OK) throw DataError(fmt::format("{}: {}", sqlite3_errmsg(database), sql));
    };
    sqlite3_stmt* prepared = nullptr;
    const char* rest = nullptr;
    check(sqlite3_prepare_v2(database, sql.c_str(), -1, &prepared, &rest));
    std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_finalize)> statement(prepared, sqlite3_finalize);
    // `prepared` is null when the text holds no statement. After the first one only blanks and
    // semicolons may follow.
    if (!prepared || std::string_view(rest).find_first_not_of(" \t\r\n;") != std::string_view::npos)
        throw DataError(fmt::format("one statement at a time: {}", sql));

    // SQLite counts parameters from 1 and includes the prefix in their names: `:id` takes the
    // member "id". A bare `?` has no name and is refused.
    for (int i = 1; i <= sqlite3_bind_parameter_count(prepared); ++i) {
        auto* name = sqlite3_bind_parameter_name(prepared, i);
        if (!name || !parameters.has(name + 1))
            throw DataError(fmt::format("no value for {}: {}", name ? name : "?", sql));
        sqlite::bind(prepared, i, parameters[name + 1]);
    }
    Value rows = Value::list();
    int result = SQLITE_ROW;
    while ((result = sqlite3_step(prepared)) == SQLITE_ROW) rows.push(sqlite::row(prepared));
    if (result != SQLITE_DONE) check(result);
    return rows;
}

} // namespace zumo
