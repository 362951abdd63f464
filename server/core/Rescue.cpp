#include "server/core/Rescue.h"

#include "server/core/Database.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>

namespace zumo::server {

namespace fs = std::filesystem;

namespace {
/// Tables of which nobody misses a row.
constexpr std::string_view logs[] = {"reports", "report_password"};

bool isWhole(const fs::path& file) {
    try {
        return text(Database(file).run("PRAGMA quick_check(1)").front()["quick_check"]) == "ok";
    } catch (const Database::Damage&) {
        return false;
    }
}

/// Tells whether that was all of them. Rows before a damaged page are read from the front, those behind it from the
/// back.
bool copyRows(Database& from, Database& to, const std::string& table, bool hasRowId) {
    std::string columns, places, last = hasRowId ? "rowid DESC" : "";
    for (auto& column : from.run(fmt::format("PRAGMA table_info({})", table))) {
        const auto name = text(column["name"]);
        columns += (columns.empty() ? "" : ", ") + name;
        places += places.empty() ? "?" : ", ?";
        if (!hasRowId && whole(column["pk"]) > 0) last += (last.empty() ? "" : ", ") + name + " DESC";
    }
    const auto insert = fmt::format("INSERT OR IGNORE INTO {} ({}) VALUES ({})", table, columns, places);
    for (auto& order : {std::string(), " ORDER BY " + last}) {
        try {
            from.each(fmt::format("SELECT {} FROM {}{}", columns, table, order), {}, [&](const Value& row) {
                std::vector<Value> values;
                for (auto& [name, value] : row.members()) values.push_back(value);
                to.run(insert, values);
            });
            return order.empty();
        } catch (const Database::Damage&) {
        }
    }
    return false;
}

/// Tells in which tables players have lost something.
std::vector<std::string> copyAll(Database& from, Database& to) {
    std::vector<std::string> lost;
    Database::Transaction transaction(to);
    for (auto& table :
         from.run("SELECT name, sql FROM sqlite_master WHERE type = 'table' ORDER BY name LIKE 'sqlite_%'")) {
        const auto name = text(table["name"]), sql = text(table["sql"]);
        // SQLite's own are there by now, with rows of their own.
        if (name.starts_with("sqlite_"))
            to.run("DELETE FROM " + name);
        else
            to.run(sql);
        if (!copyRows(from, to, name, !sql.ends_with("WITHOUT ROWID")) && std::ranges::count(logs, name) == 0)
            lost.push_back(name);
    }
    for (auto& index : from.run("SELECT sql FROM sqlite_master WHERE type = 'index' AND sql IS NOT NULL"))
        to.run(text(index["sql"]));
    transaction.commit();
    return lost;
}

constexpr const char* parts[] = {"", "-wal", "-shm"}; ///< of a database

void discard(const fs::path& file) {
    for (auto part : parts) fs::remove(file.string() + part);
}

/// Nothing that was kept earlier gives way to it.
void keepAside(const fs::path& file) {
    auto aside = file.string() + ".broken";
    for (int number = 2; fs::exists(aside); ++number) aside = fmt::format("{}.broken-{}", file.string(), number);
    for (auto part : parts)
        if (fs::exists(file.string() + part)) fs::copy_file(file.string() + part, aside + part);
}
} // namespace

Loss rescue(const fs::path& file, bool mayLose) {
    if (!fs::exists(file) || isWhole(file)) return Loss::nothing;
    const fs::path copy = file.string() + ".mended";
    discard(copy);
    std::vector<std::string> lost{"all"};
    bool hasPlayers = false;
    try {
        Database damaged(file), mended(copy);
        lost = copyAll(damaged, mended);
        hasPlayers = !mended.run("SELECT 1 FROM players LIMIT 1").empty();
    } catch (const Database::Damage&) { // not even its tables are known
        discard(copy);
    }
    if (!lost.empty() && !mayLose) {
        discard(copy);
        throw Database::Damage(fmt::format("{} is damaged, and players would lose something ({}). Put a backup of the "
                                           "whole folder in its place",
                                           file.string(), fmt::join(lost, ", ")));
    }
    keepAside(file);
    if (!fs::exists(copy)) {
        discard(file);
        return Loss::everything;
    }
    // Its log must not be taken for the new one's.
    for (auto part : {"-wal", "-shm"}) fs::remove(file.string() + part);
    fs::rename(copy, file);
    fmt::print(stderr, "server: {} was damaged, and is mended; the damaged one is beside it\n", file.string());
    return lost.empty() ? Loss::nothing : hasPlayers ? Loss::some : Loss::everything;
}

} // namespace zumo::server
