#pragma once

#include "runtime/core/Value.h"

#include <filesystem>
#include <memory>
#include <stdexcept>
#include <unordered_map>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace zumo::server {

/// The server's memory, one SQLite file. For one thread.
class Database {
public:
    /// The file is none, or parts of it are lost.
    struct Damage : std::runtime_error {
        using runtime_error::runtime_error;
    };
    /// Looks through the file, if there is one. A damaged one is set aside as "NAME.broken", so that a new one can take
    /// its place; tells whether it was.
    static bool setAsideIfDamaged(const std::filesystem::path& file);

    /// Opens or creates the file; an empty path keeps everything in memory.
    explicit Database(const std::filesystem::path& file);

    /// Runs one statement, each "?" taking the next parameter. Rows come as records. Failures throw.
    std::vector<Value> run(const std::string& sql, const std::vector<Value>& parameters = {});

    /// All that is done while it lives stays only if commit() is reached.
    class Transaction {
    public:
        explicit Transaction(Database& database);
        ~Transaction();
        void commit();

    private:
        Database& _database;
        bool _open = true;
    };

private:
    sqlite3_stmt* prepared(const std::string& sql);
    [[noreturn]] void fail(std::string_view doing) const;

    struct Close {
        void operator()(sqlite3* handle) const;
        void operator()(sqlite3_stmt* statement) const;
    };
    std::unique_ptr<sqlite3, Close> _handle;
    std::unordered_map<std::string, std::unique_ptr<sqlite3_stmt, Close>> _statements;
};

} // namespace zumo::server
