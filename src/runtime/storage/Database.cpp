#include "runtime/storage/Database.h"

#include "runtime/core/Json.h"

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
            sqlite3_close(std::exchange(handle, nullptr));
            throw DataError(fmt::format("{}: {}", path.string(), reason));
        }
        sqlite3_busy_timeout(handle, 5000);
        return handle;
    }

    std::filesystem::path path;
    sqlite3* handle = nullptr;
};

namespace {
void bind(sqlite3_stmt* statement, int index, const Value& value) {
    switch (value.kind()) {
    case Value::Kind::boolean:
    case Value::Kind::integer:
        sqlite3_bind_int64(statement, index, value.isBoolean() ? value.asBoolean() : value.asInteger());
        return;
    case Value::Kind::real: sqlite3_bind_double(statement, index, value.asReal()); return;
    case Value::Kind::text:
        sqlite3_bind_text64(statement, index, value.asText().data(), value.asText().size(), SQLITE_STATIC, SQLITE_UTF8);
        return;
    case Value::Kind::bytes:
        sqlite3_bind_blob64(statement, index, value.asBytes().data(), value.asBytes().size(), SQLITE_STATIC);
        return;
    case Value::Kind::null: return; // as it is
    default: throw DataError(fmt::format("{} cannot be stored", sqlite3_bind_parameter_name(statement, index)));
    }
}

Value column(sqlite3_stmt* statement, int index) {
    auto size = [&] { return static_cast<std::size_t>(sqlite3_column_bytes(statement, index)); };
    switch (sqlite3_column_type(statement, index)) {
    case SQLITE_INTEGER: return static_cast<std::int64_t>(sqlite3_column_int64(statement, index));
    case SQLITE_FLOAT: return sqlite3_column_double(statement, index);
    case SQLITE_TEXT: {
        auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, index));
        return std::string(text, size());
    }
    case SQLITE_BLOB: {
        auto* bytes = static_cast<const std::uint8_t*>(sqlite3_column_blob(statement, index));
        return Value::Bytes(bytes, bytes + size());
    }
    default: return nullptr;
    }
}
} // namespace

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
    if (!prepared || std::string_view(rest).find_first_not_of(" \t\r\n;") != std::string_view::npos)
        throw DataError(fmt::format("one statement at a time: {}", sql));

    for (int i = 1; i <= sqlite3_bind_parameter_count(prepared); ++i) {
        auto* name = sqlite3_bind_parameter_name(prepared, i);
        if (!name || !parameters.has(name + 1))
            throw DataError(fmt::format("no value for {}: {}", name ? name : "?", sql));
        bind(prepared, i, parameters[name + 1]);
    }
    Value rows = Value::list();
    int result = SQLITE_ROW;
    while ((result = sqlite3_step(prepared)) == SQLITE_ROW) {
        Value row = Value::record();
        for (int i = 0; i < sqlite3_column_count(prepared); ++i)
            row.set(sqlite3_column_name(prepared, i), column(prepared, i));
        rows.push(std::move(row));
    }
    if (result != SQLITE_DONE) check(result);
    return rows;
}

} // namespace zumo
