#pragma once

#include "runtime/core/Value.h"

#include <filesystem>
#include <unordered_map>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace zumo::server {

/// The server's memory, one SQLite file. For one thread.
class Database {
public:
    /// Opens or creates the file; an empty path keeps everything in memory.
    explicit Database(const std::filesystem::path& file);
    ~Database();
    Database(const Database&) = delete;
    Database& operator=(const Database&) = delete;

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

    sqlite3* _handle = nullptr;
    std::unordered_map<std::string, sqlite3_stmt*> _statements;
};

} // namespace zumo::server
