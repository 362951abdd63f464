/*
 * Checks the rescue of a damaged SQLite database: what may get lost, who is told of it and what
 * must stay as it was. The fixture lets a server create the schema, fills the tables with rows
 * whose values follow from their number, and closes the file. A test then overwrites whole pages
 * with damage(), tries a rescue without consent through refusal(), and one with consent where loss
 * is expected. damage() writes past SQLite, so a test opens its own connection only after that.
 */
#include "server/core/Rescue.h"

#include "server/GameServer.h"
#include "server/player/Players.h"
#include "tests/Paths.h"

#include <gmock/gmock.h>

#include <sys/resource.h>

#include <csignal>
#include <fstream>

namespace zumo::server {
namespace {

namespace fs = std::filesystem;
using testing::HasSubstr;
using testing::Not;

/// A server's database in which everybody has a row in every table.
struct RescueTest : testing::Test {
    static constexpr int everybody = 320; // more than two pages of the smallest rows
    const fs::path folder = fs::temp_directory_path() / fmt::format("zumo-rescue-{}", getpid());
    const fs::path file = folder / "server.db";
    std::vector<std::string> tables;

    RescueTest() {
        fs::remove_all(folder);
        // One start and stop makes the server create its own tables, so no copy of the schema has
        // to be kept here.
        GameServer server({.data = folder, .content = tests::pack});
        server.start();
        server.stop();
        Database database(file);
        Database::Transaction transaction(database);
        for (auto& table : database.run("SELECT name FROM sqlite_master WHERE type = 'table' "
                                        "AND name NOT LIKE 'sqlite_%'")) {
            tables.push_back(text(table["name"]));
            std::string names, places;
            const auto columns = database.run(fmt::format("PRAGMA table_info({})", tables.back()));
            for (auto& column : columns) {
                names += (names.empty() ? "" : ", ") + text(column["name"]);
                places += places.empty() ? "?" : ", ?";
            }
            database.run("DELETE FROM " + tables.back());
            for (int i = 1; i <= everybody; ++i) {
                std::vector<Value> values;
                // Row 7 holds "100007" in each TEXT column and 7 in the others. Later checks rely
                // on this to tell whose row it was and whether it is still the old one.
                for (auto& column : columns)
                    values.push_back(text(column["type"]) == "TEXT" ? Value(idOf(i)) : Value(i));
                database.run(fmt::format("INSERT INTO {} ({}) VALUES ({})", tables.back(), names, places), values);
            }
        }
        database.run("UPDATE players SET host_id = '', name = 'Robin ' || id");
        // Friends stand 160 rows apart and in both directions: 100001 has 100161, and 100161 has
        // 100001. What one row loses can be told from the other.
        database.run("UPDATE friendships SET friend = CAST(player + iif(player > 100160, -160, 160) AS TEXT)");
        // The highest gift left is 200 although ids up to 320 have been used. An id taken from the
        // remaining rows alone would repeat an old one.
        database.run("DELETE FROM gifts WHERE id > 200");
        transaction.commit();
    }
    ~RescueTest() override { fs::remove_all(folder); }

    static std::string idOf(int person) { return std::to_string(100000 + person); }
    std::int64_t count(const std::string& rows) const {
        return whole(Database(file).run("SELECT count(*) AS count FROM " + rows).front()["count"]);
    }
    /// Overwrites a page in the middle of a table or an index; without a name, the first of the file.
    void damage(const std::string& name, double where = 0.5) const {
        std::int64_t page = 1;
        if (!name.empty()) {
            // Only leaves are hit, as a lost inner page would cost all rows below it. With three
            // leaves, 0.5 picks index 2 * 0.5 = 1, the middle one, and 1 picks the last.
            auto leaves = Database(file).run("SELECT pageno FROM dbstat WHERE name = ? AND pagetype = 'leaf'", {name});
            const auto last = static_cast<double>(leaves.size() - 1);
            page = whole(leaves.at(static_cast<std::size_t>(last * where))["pageno"]);
        }
        // SQLite counts pages from 1, so page 3 begins at byte 8192. Opening with out alone would
        // empty the file before the write.
        std::fstream(file, std::ios::in | std::ios::out).seekp((page - 1) * 4096) << std::string(4096, 'x');
    }
    /// What it says when it must not cost players anything; "" when it does not.
    std::string refusal() const {
        try {
            EXPECT_EQ(rescue(file, false), Loss::nothing);
            return "";
        } catch (const Database::Damage& damage) {
            return damage.what();
        }
    }
};

TEST_F(RescueTest, ADamagedPageCostsNoMoreThanWhatStoodOnItAndNamesWhoMissesIt) {
    const auto kept = folder / "kept.db";
    fs::copy_file(file, kept);
    const std::set<std::string> missedByNobody{"answers",  "company",          "contests",        "credits",
                                               "deeds",    "free_play_prices", "gone_machines",   "invitations",
                                               "products", "replies",          "report_password", "reports"};
    const std::set<std::string> toldElsewhere{"players", "credits", "friendships", "contests"};
    for (auto& table : tables) {
        SCOPED_TRACE(table);
        fs::copy_file(kept, file, fs::copy_options::overwrite_existing);
        damage(table);
        // Without consent the rescue either succeeds here and has already mended the file, or
        // refuses and leaves the damage for the call with consent below. Either way the counts
        // that follow read a mended file.
        const auto said = refusal();
        EXPECT_EQ(said.empty(), missedByNobody.contains(table)) << said;
        if (!said.empty()) {
            EXPECT_THAT(said, HasSubstr("--accept-loss"));
            EXPECT_THAT(said, Not(HasSubstr("rows of the table"))) << "these need words that a person understands";
            EXPECT_EQ(rescue(file, true), Loss::some) << "whoever runs the server decides";
        }
        for (auto& other : tables) {
            // Rows the damaged page did not hold must all survive, and so must those that can be
            // told from elsewhere. Otherwise up to 160 may go: for gifts, at least 200 - 160 = 40
            // remain.
            const auto onPage = other != table || toldElsewhere.contains(table) ? 0
                                : missedByNobody.contains(table)                ? everybody
                                                                                : 160;
            EXPECT_GE(count(other) + onPage, other == "gifts" ? 200 : everybody) << other;
        }
        EXPECT_EQ(count("players WHERE session <> ''"), 0) << "who still waits for an answer would stake again";
    }
}

TEST_F(RescueTest, NobodyGetsWhatWasAnothers) {
    // The page with the highest id, that of its name in the index, and what else knows the last ones.
    for (auto* lost : {"players", "sqlite_autoindex_players_1", "contests", "contest_entries", "sqlite_sequence"})
        damage(lost, 1);
    EXPECT_EQ(rescue(file, true), Loss::some);
    Database database(file);
    Player somebody;
    Players(database).add(somebody);
    EXPECT_GT(whole(somebody.id), 100000 + everybody);
    for (auto* table : {"gifts", "contests", "contest_entries"})
        EXPECT_GT(whole(database.run(fmt::format("INSERT INTO {} DEFAULT VALUES RETURNING id", table)).front()["id"]),
                  everybody)
            << table;
}

TEST_F(RescueTest, WhoHasLostHisAccountBeginsAnewWithAllElse) {
    damage("players");
    const auto said = refusal();
    rescue(file, true);
    Database database(file);
    Players players(database);
    int lost = 0;
    for (int i = 1; i <= everybody; ++i) {
        const auto player = players.onDevice(idOf(i));
        ASSERT_TRUE(player);
        EXPECT_EQ(text(player->id), idOf(i));
        // The fixture gave player i exactly i coins, so any other amount marks an account that was
        // made anew. The refusal must have named these players and none of the others.
        const bool hasLost = player->coins != i;
        EXPECT_EQ(said.find(idOf(i)) != std::string::npos, hasLost) << said;
        if (!hasLost) continue;
        ++lost;
        EXPECT_EQ(player->coins, welcomeCoins);
    }
    EXPECT_GT(lost, 0);
}

TEST_F(RescueTest, AFullDiskLeavesAllAsItWas) {
    for (auto* table : {"machine_states", "popups", "free_play_runs", "contest_entries"})
        Database(file).run(fmt::format("DELETE FROM {}", table)); // so the new file fits where a copy of this does not
    damage("reports");
    const auto bytes = [&] {
        std::ifstream stream(file);
        return std::string{std::istreambuf_iterator<char>(stream), {}};
    };
    const auto before = bytes();
    // A write beyond the file size limit raises this signal, which would end the process. Ignored,
    // it lets the write fail with an error, as on a full disk.
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit usual{};
    getrlimit(RLIMIT_FSIZE, &usual);
    for (double room : {0.1, 0.9}) {
        // Only the soft limit is lowered. The hard one stays as it is, since a process without
        // privileges could not raise it again afterwards.
        const rlimit full{static_cast<rlim_t>(room * static_cast<double>(before.size())), usual.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
        std::string said;
        try {
            rescue(file, true);
        } catch (const std::runtime_error& e) {
            said = e.what();
        }
        setrlimit(RLIMIT_FSIZE, &usual);
        EXPECT_THAT(said, HasSubstr("MB free")) << room;
        EXPECT_EQ(bytes(), before);
        EXPECT_EQ(std::distance(fs::directory_iterator(folder), {}), 1);
    }
    // With room again the same file can be rescued, and nobody misses the reports that are lost.
    EXPECT_EQ(refusal(), "");
}

TEST_F(RescueTest, WhatCannotBeReadAtAllIsKept) {
    for (auto kept : {".broken", ".broken-2"}) {
        damage("");
        EXPECT_THAT(refusal(), HasSubstr("everything"));
        EXPECT_EQ(rescue(file, true), Loss::everything);
        EXPECT_FALSE(fs::exists(file));
        EXPECT_TRUE(fs::exists(file.string() + kept));
        // The rescue has moved the file away, and damage() cannot create one. The second round
        // needs a new file to break.
        Database(file).run("CREATE TABLE players (id TEXT)");
    }
}

} // namespace
} // namespace zumo::server
