#include "server/core/Rescue.h"

#include "server/core/Database.h"

#include <gtest/gtest.h>

#include <fstream>

namespace zumo::server {
namespace {

namespace fs = std::filesystem;

struct RescueTest : testing::Test {
    const fs::path folder = fs::temp_directory_path() / fmt::format("zumo-rescue-{}", getpid());
    const fs::path file = folder / "server.db";

    RescueTest() {
        fs::create_directory(folder);
        Database database(file);
        database.run("CREATE TABLE players (id TEXT PRIMARY KEY, coins INTEGER NOT NULL)");
        database.run("CREATE TABLE goods (player TEXT, gift TEXT, PRIMARY KEY (player, gift)) WITHOUT ROWID");
        database.run("CREATE TABLE gifts (id INTEGER PRIMARY KEY AUTOINCREMENT, receiver TEXT)");
        database.run("CREATE TABLE reports (id INTEGER PRIMARY KEY, data TEXT)");
        database.run("CREATE INDEX gifts_by_receiver ON gifts (receiver)");
        Database::Transaction transaction(database);
        for (int i = 0; i < 900; ++i) {
            const auto name = fmt::format("{:040}", i);
            database.run("INSERT INTO players VALUES (?, ?)", {name, i});
            database.run("INSERT INTO goods VALUES (?, 'hat')", {name});
            database.run("INSERT INTO gifts (receiver) VALUES (?)", {name});
            database.run("INSERT INTO reports (data) VALUES (?)", {name});
        }
        database.run("DELETE FROM gifts WHERE id > 600");
        transaction.commit();
    }
    ~RescueTest() override { fs::remove_all(folder); }

    std::int64_t count(const std::string& rows) const {
        return whole(Database(file).run("SELECT count(*) AS count FROM " + rows).front()["count"]);
    }
    /// Overwrites a page in the middle of a table or an index.
    void damage(const std::string& name) const {
        std::int64_t page = 1;
        if (!name.empty()) {
            auto leaves = Database(file).run("SELECT pageno FROM dbstat WHERE name = ? AND pagetype = 'leaf'", {name});
            page = whole(leaves[leaves.size() / 2]["pageno"]);
        }
        std::fstream(file, std::ios::in | std::ios::out).seekp((page - 1) * 4096) << std::string(4096, 'x');
    }
};

TEST_F(RescueTest, OneDamagedPageCostsNoMoreThanWhatStoodOnIt) {
    EXPECT_EQ(rescue(file, false), Loss::nothing);
    EXPECT_FALSE(fs::exists(file.string() + ".broken"));
    for (auto log : {"reports", "gifts_by_receiver"}) {
        damage(log);
        EXPECT_EQ(rescue(file, false), Loss::nothing) << log;
        EXPECT_EQ(count("players") + count("goods") + count("gifts"), 900 + 900 + 600) << log;
    }
    for (auto table : {"players", "goods", "gifts"}) {
        const auto before = count(table);
        damage(table);
        const auto damaged = fs::file_size(file);
        EXPECT_THROW(rescue(file, false), Database::Damage) << table;
        EXPECT_EQ(fs::file_size(file), damaged) << "whoever runs the server decides";
        EXPECT_EQ(rescue(file, true), Loss::some) << table;
        EXPECT_LT(count(table), before) << table;
        EXPECT_GT(count(table), before - 200) << table;
        EXPECT_EQ(rescue(file, false), Loss::nothing) << table;
    }
    Database(file).run("INSERT INTO gifts (receiver) VALUES ('1')");
    EXPECT_EQ(count("gifts WHERE id = 901"), 1) << "ids are never used again";
}

TEST_F(RescueTest, WhatCannotBeReadAtAllIsKept) {
    for (auto kept : {".broken", ".broken-2"}) {
        damage("");
        EXPECT_THROW(rescue(file, false), Database::Damage);
        EXPECT_EQ(rescue(file, true), Loss::everything);
        EXPECT_FALSE(fs::exists(file));
        EXPECT_TRUE(fs::exists(file.string() + kept));
        Database(file).run("CREATE TABLE players (id TEXT)");
    }
}

} // namespace
} // namespace zumo::server
