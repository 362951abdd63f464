#pragma once

#include "runtime/core/Value.h"

#include <filesystem>
#include <functional>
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
    /// Another server has it.
    struct InUse : std::runtime_error {
        using runtime_error::runtime_error;
    };

    /// Opens or creates the file; an empty path keeps everything in memory.
    explicit Database(const std::filesystem::path& file);

    /// Runs one statement, each "?" taking the next parameter. Rows come as records. Failures throw.
    std::vector<Value> run(const std::string& sql, const std::vector<Value>& parameters = {});
    /// The same for more rows than one wants to hold at once.
    void each(const std::string& sql, const std::vector<Value>& parameters, const std::function<void(Value)>& take);

    /// No killed process loses what was committed. A power cut takes the last of it, unless that is lasting: then
    /// commit() waits for the disk.
    enum Keeping { usual, lasting };
    /// The same for a transaction that only finds out while it is open.
    void makeLasting() { _isLasting = true; }

    /// All that is done while it lives stays only if commit() is reached.
    class Transaction {
    public:
        explicit Transaction(Database& database, Keeping keeping = usual);
        ~Transaction();
        void commit();

    private:
        Database& _database;
        bool _open = true;
    };

private:
    void keep(Keeping keeping);
    sqlite3_stmt* prepared(const std::string& sql);
    [[noreturn]] void fail(std::string_view doing) const;

    struct Close {
        void operator()(sqlite3* handle) const;
        void operator()(sqlite3_stmt* statement) const;
    };
    std::unique_ptr<sqlite3, Close> _handle;
    std::unordered_map<std::string, std::unique_ptr<sqlite3_stmt, Close>> _statements;
    bool _isLasting = false;
};

} // namespace zumo::server
