#pragma once

#include "runtime/core/Value.h"

struct sqlite3_stmt;

/// How Values lie in an SQLite file.
namespace zumo::sqlite {

/// Gives a parameter its value, which must stay until the statement has run. Throws a DataError for what cannot be
/// stored: a missing value, a list, a record.
void bind(sqlite3_stmt* statement, int parameter, const Value& value);

/// The row at which the statement stands, as a record.
Value row(sqlite3_stmt* statement);

} // namespace zumo::sqlite
