/*
 * Checks the database and the secret store on real files in a temporary folder. Statements are
 * queued with a callback, and their answers, rows or errors, are gathered as text while the loop
 * is pumped; the whole list is compared at the end, so order counts too. The secret store is made
 * anew for each call, so what it returns must have come from the disk.
 */
#include "runtime/storage/Database.h"
#include "runtime/core/Json.h"
#include "runtime/storage/SecretStore.h"
#include "tests/runtime/Pump.h"

#include <fstream>

namespace zumo {
namespace {

namespace fs = std::filesystem;

struct StoreTest : testing::Test {
    // The process id keeps test programs that run side by side out of each other's folder. Tests
    // within one program share the path, so each removes it when done.
    fs::path root = fs::path(testing::TempDir()) / fmt::format("zumo-store-{}", getpid());
    ~StoreTest() override { fs::remove_all(root); }
};

TEST_F(StoreTest, StatementsRunInOrderAndBindTheirValues) {
    Loop loop;
    Turn turn;
    auto owner = make<Object>();
    std::vector<std::string> answers;
    auto run = [&](Database& database, const char* sql, const Value& parameters = {}) {
        database.run(sql, parameters, owner.get(), [&](Outcome<Value>& rows) {
            // 18 characters are enough to tell the errors apart, such as "no value for @KEY:",
            // without depending on the rest of the wording.
            answers.push_back(rows ? toJson(rows.value) : "failed: " + rows.error.substr(0, 18));
        });
    };
    // Would end the text and drop the table if it were pasted into the SQL. Bound as a value it
    // comes back unchanged, and the later count still finds its one row.
    const char* name = "x'; DROP TABLE assets; --";
    {
        auto database = make<Database>(root / "data/slots1.db");
        run(*database, "CREATE TABLE assets (key TEXT, version REAL, data BLOB)");
        // Parameters are named without the @. The version is bound as the text "3" and comes back
        // as the number 3, since its column is REAL.
        run(*database, "INSERT INTO assets VALUES (@KEY, @VERSION, @DATA)",
            Value::record({{"KEY", name}, {"VERSION", "3"}, {"DATA", nullptr}}));
        run(*database, "SELECT key, version, data FROM assets WHERE key = @KEY", Value::record({{"KEY", name}}));
        run(*database, "SELECT * FROM assets WHERE key = @KEY");
        run(*database, "SELECT 1; SELECT 2");
        run(*database, "SELEKT");
        run(*database, "SELECT count(*) AS n FROM assets");
        pumpUntil(loop, [&] { return answers.size() == 7; });
        run(*database, "DELETE FROM assets"); // the game may end before it is done
    }
    Turn::sweep();
    // Opens the same file again: the "[]" expected from it means that the DELETE, still queued
    // when the first database was let go, was carried out.
    auto again = make<Database>(root / "data/slots1.db");
    run(*again, "SELECT * FROM assets");
    pumpUntil(loop, [&] { return answers.size() == 8; });
    EXPECT_EQ(answers,
              (std::vector<std::string>{"[]", "[]", R"([{"key":"x'; DROP TABLE assets; --","version":3,"data":null}])",
                                        "failed: no value for @KEY:", "failed: one statement at a",
                                        "failed: near \"SELEKT\": syn", R"([{"n":1}])", "[]"}));
    answers.clear();
    fs::create_directories(root / "folder");
    // A folder can't be opened as a database. The failure has to reach the statement's callback,
    // not be thrown here.
    auto broken = make<Database>(root / "folder");
    run(*broken, "SELECT 1");
    pumpUntil(loop, [&] { return answers.size() == 1; });
    EXPECT_EQ(answers[0].substr(0, 7), "failed:");
}

TEST_F(StoreTest, SecretsAreNowhereInTheClear) {
    const std::string token = "EAAB-very-secret";
    EXPECT_EQ(SecretStore(Folder(root)).get("fb_access_token"), "");
    EXPECT_TRUE(SecretStore(Folder(root)).set("fb_access_token", token));
    EXPECT_TRUE(SecretStore(Folder(root)).set("other", "x"));
    EXPECT_EQ(SecretStore(Folder(root)).get("fb_access_token"), token);
    // Looks into every file directly in the folder: the token must not appear as it is, and nobody
    // but the owner may read or write.
    for (auto& file : fs::directory_iterator(root)) {
        std::ifstream in(file.path(), std::ios::binary);
        std::string content((std::istreambuf_iterator<char>(in)), {});
        EXPECT_EQ(content.find(token), content.npos) << file.path();
        EXPECT_EQ(fs::status(file.path()).permissions(), fs::perms::owner_read | fs::perms::owner_write);
    }
    EXPECT_TRUE(SecretStore(Folder(root)).remove("fb_access_token"));
    EXPECT_EQ(SecretStore(Folder(root)).get("fb_access_token"), "");
    EXPECT_EQ(SecretStore(Folder(root)).get("other"), "x");

    // Replaces the store's file with content it did not write. Its secrets then read as empty, and
    // the next `set` starts over.
    Folder(root).write("secrets", "tampered with, and long enough to be looked at");
    EXPECT_EQ(SecretStore(Folder(root)).get("other"), "");
    EXPECT_TRUE(SecretStore(Folder(root)).set("other", "y"));
    EXPECT_EQ(SecretStore(Folder(root)).get("other"), "y");
}

} // namespace
} // namespace zumo
