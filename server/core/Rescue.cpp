#include "server/core/Rescue.h"

#include "server/core/Say.h"
#include "server/player/Players.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <ctime>
#include <future>

namespace zumo::server {

namespace fs = std::filesystem;

namespace {
/// What players miss when rows of a table are lost, and where their ids stand in it. Without that, nobody does.
struct Table {
    std::string_view name;
    std::string_view owner{}, missed{};
    const char* toldElsewhere = nullptr; ///< brings back rows with what others say
};
constexpr Table tables[] = {
    {"answers"},
    {"company"},
    {"deeds"},
    {"free_play_prices"},
    {"gone_machines"},
    {"invitations"},
    {"products"},
    {"replies"},
    {"report_password"},
    {"reports"},
    {.name = "contests",
     .toldElsewhere =
         "INSERT OR IGNORE INTO contests (id, room, began, ends, is_settled) SELECT contest, room, min(began), "
         "min(began), max(rank) > 0 FROM contest_entries WHERE contest > 0 GROUP BY contest"},
    {"bad_players", "player", "whom they had reported"},
    {"chosen_replays", "player", "which bonus games they were paying for"},
    {"collected", "player", "hearts and clovers"},
    {"contest_entries", "player", "places and prizes in tournaments"},
    {"deeds_done", "player", "what they had got for once, and may get again"},
    {"free_play_runs", "player", "free plays that they had taken along"},
    {"free_plays", "player", "free plays"},
    {"friend_requests", "receiver", "requests of friendship"},
    {"friendships", "player", "friends",
     "INSERT OR IGNORE INTO friendships (player, friend, since) SELECT friend, player, since FROM friendships"},
    {"gifts", "receiver", "gifts in their inboxes"},
    {"goods", "player", "gifts that they could show"},
    {"machine_states", "player", "bonus games and meters of machines"},
    {"popups", "player", "what the operator's popups owed them"},
    {"replays", "player", "bonus games that they could buy once more"},
    {"side_machine_states", "player", "meters of rounds"},
};

using Take = std::function<void(const Value& row)>;

/// Rows before a damaged page are read from the front, those behind it from the back. Tells whether that was all.
bool readAround(Database& from, const std::string& forwards, const std::string& backwards, const Take& take) {
    for (auto* sql : {&forwards, &backwards}) {
        try {
            from.each(*sql, {}, take);
            return sql == &forwards;
        } catch (const Database::Damage&) {
        }
    }
    return false;
}

/// The rows of a table, on their way into a new database.
class Rows {
public:
    Rows(Database& from, Database& to, const std::string& table, bool hasRowId) : _from(from) {
        std::string columns, places;
        _last = hasRowId ? "rowid DESC" : "";
        for (auto& column : from.run(fmt::format("PRAGMA table_info({})", table))) {
            const auto name = text(column["name"]);
            columns += (columns.empty() ? "" : ", ") + name;
            places += places.empty() ? "?" : ", ?";
            if (!hasRowId && whole(column["pk"]) > 0) _last += (_last.empty() ? "" : ", ") + name + " DESC";
        }
        _select = fmt::format("SELECT {} FROM {}", columns, table);
        _take = [&to, insert = fmt::format("INSERT OR IGNORE INTO {} ({}) VALUES ({})", table, columns, places)](
                    const Value& row) {
            std::vector<Value> values;
            for (auto& [name, value] : row.members()) values.push_back(value);
            to.run(insert, values);
        };
    }
    /// False when some cannot be read.
    bool copyAll() const { return readAround(_from, _select, _select + " ORDER BY " + _last, _take); }
    bool copyThose(std::string_view column, const Value& value) const {
        try {
            _from.each(fmt::format("{} WHERE {} = ?", _select, column), {value}, _take);
            return true;
        } catch (const Database::Damage&) {
            return false;
        }
    }

private:
    Database& _from;
    std::string _select, _last;
    Take _take;
};

/// Takes over all that can be read of a damaged database.
class Mending {
public:
    Mending(Database& from, Database& to) : _from(from), _to(to) {}

    std::string lost;        ///< by players: a line for each kind of thing, with their names
    bool hasPlayers = false; ///< one of them at least has his coins and his level

    void copyAll() {
        Database::Transaction transaction(_to);
        // The players come first: they have names for all that others miss.
        for (auto& table : _from.run("SELECT name, sql FROM sqlite_master WHERE type = 'table' "
                                     "AND name NOT LIKE 'sqlite_%' ORDER BY name <> 'players'")) {
            const auto name = text(table["name"]), sql = text(table["sql"]);
            _to.run(sql);
            const Rows rows(_from, _to, name, !sql.ends_with("WITHOUT ROWID"));
            const bool isWhole = rows.copyAll();
            for (auto& index : _from.run("SELECT sql FROM sqlite_master WHERE tbl_name = ? AND type = 'index' "
                                         "AND sql IS NOT NULL",
                                         {name}))
                _to.run(text(index["sql"]));
            if (name == "players") hasPlayers = !_to.run("SELECT 1 FROM players LIMIT 1").empty();
            if (!isWhole) bringBack(name, rows);
        }
        for (auto* sql : _toldElsewhere) _to.run(sql);
        copyLastIds();
        // An answer may be lost that somebody is still waiting for. If he asked again, he would stake again.
        if (_hasGaps) _to.run("UPDATE players SET session = ''");
        transaction.commit();
    }

private:
    /// No id that was somebody's becomes somebody else's, also where nobody knows any more which those are.
    static constexpr std::int64_t skippedIds = 1'000'000;

    void bringBack(const std::string& name, const Rows& rows) {
        _hasGaps = true;
        if (name == "players") return bringBackAccounts();
        if (name == "credits") return bringBackCredits();
        auto* table = std::ranges::find(tables, name, &Table::name);
        if (table == std::end(tables)) return miss("rows of the table " + name, {});
        if (table->toldElsewhere) _toldElsewhere.push_back(table->toldElsewhere);
        if (table->owner.empty()) return;
        std::vector<std::string> who;
        std::size_t players = 0;
        _to.each("SELECT id, name FROM players ORDER BY id", {}, [&](const Value& player) {
            ++players;
            if (!rows.copyThose(table->owner, player["id"]))
                who.push_back(fmt::format("{} ({})", text(player["name"]), text(player["id"])));
        });
        if (who.empty()) return;
        if (who.size() == players) who = {"everybody"};
        miss(table->missed, who);
    }

    /// The indexes still know whose a lost account was. He begins anew, and keeps his friends, his purchases and all
    /// else.
    void bringBackAccounts() {
        Players players(_to);
        std::map<std::int64_t, Player> accounts; // by the places of their rows
        for (auto& index : _from.run("SELECT info.name FROM pragma_index_list('players') AS list, "
                                     "pragma_index_info(list.name) AS info ORDER BY list.origin <> 'pk'")) {
            const auto column = text(index["name"]);
            const auto sql = fmt::format("SELECT rowid AS place, {0} FROM players ORDER BY {0}", column);
            const bool isWhole = readAround(_from, sql, sql + " DESC", [&](const Value& row) {
                const auto place = whole(row["place"]);
                if (column == "id" ? !players.find(PlayerId(row["id"])) : accounts.contains(place))
                    fillFields(accounts[place], row);
            });
            if (column == "id" && !isWhole) {
                _to.run("INSERT INTO players (id) SELECT coalesce(max(CAST(id AS INTEGER)), 0) + ? FROM players",
                        {skippedIds});
                miss("accounts that nobody can name", {});
            }
        }
        std::vector<std::string> who;
        for (auto& [place, player] : accounts) {
            const auto id = text(player.id);
            if (player.hostId.empty()) player.coins = player.welcomeLeft = welcomeCoins;
            player.createdAt = std::time(nullptr);
            player.name = "Guest " + id.substr(id.size() - std::min<std::size_t>(id.size(), 4));
            players.save(player);
            who.push_back(id);
        }
        if (!who.empty()) miss("coins, levels and names", who);
    }

    /// One of them knows which receipts are used up, too.
    void bringBackCredits() {
        const std::string sql = "SELECT id, player FROM credits ORDER BY player";
        if (!readAround(_from, sql, sql + " DESC", [&](const Value& row) {
                _to.run("INSERT OR IGNORE INTO credits (id, player, product, coins, cents, at) "
                        "VALUES (?, ?, '', 0, 0, 0)",
                        {row["id"], row["player"]});
            }))
            miss("which receipts of the store are used up", {});
    }

    void copyLastIds() {
        _to.run("INSERT INTO sqlite_sequence (name, seq) SELECT name, 0 FROM sqlite_master "
                "WHERE sql LIKE '%AUTOINCREMENT%' AND name NOT IN (SELECT name FROM sqlite_sequence)");
        const std::string sql = "SELECT name, seq FROM sqlite_sequence";
        if (!readAround(_from, sql, sql + " ORDER BY rowid DESC", [&](const Value& row) {
                _to.run("UPDATE sqlite_sequence SET seq = max(seq, ?) WHERE name = ?", {row["seq"], row["name"]});
            }))
            _to.run("UPDATE sqlite_sequence SET seq = seq + ?", {skippedIds});
    }

    void miss(std::string_view what, const std::vector<std::string>& who) {
        lost += fmt::format("\n    {}{}{}", what, who.empty() ? "" : ": ", fmt::join(who, ", "));
    }

    Database &_from, &_to;
    std::vector<const char*> _toldElsewhere;
    bool _hasGaps = false;
};

std::uintmax_t megabytes(const fs::path& file) { return fs::file_size(file) / 1'000'000 + 1; }

bool isWhole(const fs::path& file) {
    auto check = std::async(std::launch::async, [&] {
        try {
            return text(Database(file).run("PRAGMA quick_check(1)").front()["quick_check"]) == "ok";
        } catch (const Database::Damage&) {
            return false;
        }
    });
    if (check.wait_for(std::chrono::seconds(1)) == std::future_status::timeout)
        say(fmt::format("looks through {} before it starts: {} MB, which takes a while", file.string(),
                        megabytes(file)));
    return check.get();
}

constexpr const char* parts[] = {"", "-wal", "-shm"}; ///< of a database

/// A database in the making. What is left of it in the end goes.
struct Draft {
    explicit Draft(fs::path file) : file(std::move(file)) { discard(); }
    ~Draft() { discard(); }
    Draft(const Draft&) = delete;
    Draft& operator=(const Draft&) = delete;
    void discard() const {
        std::error_code missing;
        for (auto part : parts) fs::remove(file.string() + part, missing);
    }
    const fs::path file;
};

/// Nothing that was kept earlier gives way to it.
void keepAside(const fs::path& file) {
    auto aside = file.string() + ".broken";
    for (int number = 2; fs::exists(aside); ++number) aside = fmt::format("{}.broken-{}", file.string(), number);
    const Draft copy(aside + ".part");
    for (auto part : parts)
        if (fs::exists(file.string() + part)) fs::copy_file(file.string() + part, copy.file.string() + part);
    for (auto part : parts)
        if (fs::exists(copy.file.string() + part)) fs::rename(copy.file.string() + part, aside + part);
}

Loss mend(const fs::path& file, bool mayLose) {
    const Draft draft(file.string() + ".mended");
    std::string lost = "\n    everything";
    bool hasPlayers = false;
    try {
        Database damaged(file), mended(draft.file);
        // Straight into the file: nothing of it stands elsewhere, and it needs no more room than that.
        mended.run("PRAGMA journal_mode = OFF");
        Mending mending(damaged, mended);
        mending.copyAll();
        lost = mending.lost;
        hasPlayers = mending.hasPlayers;
    } catch (const Database::Damage&) { // not even its tables are known
        draft.discard();
    }
    if (!lost.empty() && !mayLose)
        throw Database::Damage(fmt::format("{} is damaged, and players would miss something:{}\n"
                                           "Put a backup of the whole folder in its place. Where there is none, start "
                                           "once with --accept-loss: the server goes on with all that can be read.",
                                           file.string(), lost));
    keepAside(file);
    // Its log must not be taken for the new one's.
    for (auto part : {"-wal", "-shm"}) fs::remove(file.string() + part);
    if (fs::exists(draft.file))
        fs::rename(draft.file, file);
    else
        fs::remove(file);
    say(file.string() + " is mended; the damaged one is beside it" + (lost.empty() ? "" : ". Players miss:" + lost));
    return lost.empty() ? Loss::nothing : hasPlayers ? Loss::some : Loss::everything;
}
} // namespace

Loss rescue(const fs::path& file, bool mayLose) {
    if (!fs::exists(file) || isWhole(file)) return Loss::nothing;
    say(file.string() + " is damaged; what can be read of it goes into a new one");
    try {
        return mend(file, mayLose);
    } catch (const Database::Damage&) {
        throw;
    } catch (const std::exception& e) {
        throw std::runtime_error(fmt::format("{} is damaged, and cannot be mended. It is as it was. Make sure that "
                                             "there are {} MB free on its disk, and start again. The reason: {}",
                                             file.string(), 2 * megabytes(file), e.what()));
    }
}

} // namespace zumo::server
