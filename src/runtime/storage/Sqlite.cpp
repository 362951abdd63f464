/*
 * Carries Values into the parameters of an SQLite statement and the columns of its current row
 * back into Values. The column's stored type decides which kind of Value comes out.
 */
#include "runtime/storage/Sqlite.h"

#include "runtime/core/Json.h"

#include <sqlite3.h>

namespace zumo::sqlite {

namespace {
Value column(sqlite3_stmt* statement, int index) {
    // Called only after the text or blob is fetched, because fetching may convert the column and
    // change its length.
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

void bind(sqlite3_stmt* statement, int parameter, const Value& value) {
    switch (value.kind()) {
    case Value::Kind::boolean:
    case Value::Kind::integer:
        // SQLite has no type for booleans: true is stored as 1 and comes back as an integer.
        sqlite3_bind_int64(statement, parameter, value.isBoolean() ? value.asBoolean() : value.asInteger());
        return;
    case Value::Kind::real: sqlite3_bind_double(statement, parameter, value.asReal()); return;
    case Value::Kind::text:
        // SQLITE_STATIC makes SQLite keep the pointer instead of a copy, hence the rule that the
        // value must stay.
        sqlite3_bind_text64(statement, parameter, value.asText().data(), value.asText().size(), SQLITE_STATIC,
                            SQLITE_UTF8);
        return;
    case Value::Kind::bytes:
        sqlite3_bind_blob64(statement, parameter, value.asBytes().data(), value.asBytes().size(), SQLITE_STATIC);
        return;
    // An unbound parameter is NULL. A statement used again needs its bindings cleared first, since
    // sqlite3_reset keeps them.
    case Value::Kind::null: return; // as it is
    default: throw DataError(fmt::format("parameter {} cannot be stored: {}", parameter, sqlite3_sql(statement)));
    }
}

Value row(sqlite3_stmt* statement) {
    Value row = Value::record();
    for (int i = 0; i < sqlite3_column_count(statement); ++i)
        row.set(sqlite3_column_name(statement, i), column(statement, i));
    return row;
}

} // namespace zumo::sqlite
