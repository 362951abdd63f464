/*
 * Stores what each player has seen and collected in popups, and works out from season, level and
 * history which of them he may have now. Histories and Collected are handed out as copies: a
 * caller loads one, changes it and saves the whole row, so a copy that is not saved is lost, and
 * an older copy saved later overwrites a newer one. Season numbers come from the clock alone and
 * are stored nowhere. `payOwed` ties both tables together and pays what still waits in them.
 */
#include "server/operator/Popups.h"

#include "runtime/core/Json.h"
#include "server/core/Call.h"
#include "server/core/Waits.h"
#include "server/freeplays/FreePlays.h"
#include "server/operator/Pictures.h"
#include "server/operator/SpecialEvents.h"

namespace zumo::server {

namespace {
constexpr std::int64_t day = 86400, season = 14 * day;
}

Popups::Popups(Database& database) : _database(database) {
    // The key allows one row for a player and popup, which is what lets `save` replace the old row
    // instead of adding another.
    _database.run("CREATE TABLE IF NOT EXISTS popups (player TEXT, popup TEXT, times INTEGER, last_at INTEGER, "
                  "owed INTEGER, state TEXT, PRIMARY KEY (player, popup)) WITHOUT ROWID");
    _database.run("CREATE TABLE IF NOT EXISTS collected (player TEXT PRIMARY KEY, hearts INTEGER, clovers INTEGER, "
                  "spins INTEGER, news TEXT) WITHOUT ROWID");
}

// Without a row he gets the same empty history as one who has never seen the popup. `state` is not
// among the fields of PopupHistory, so it is parsed from its JSON separately.
PopupHistory Popups::of(const PlayerId& player, std::string_view popup) const {
    PopupHistory history;
    auto rows = _database.run("SELECT * FROM popups WHERE player = ? AND popup = ?", {player, popup});
    if (rows.empty()) return history;
    fillFields(history, rows.front());
    history.state = parseJson(text(rows.front()["state"]), "stored popup").clone();
    return history;
}

void Popups::save(const PlayerId& player, std::string_view popup, PopupHistory& history) {
    _database.run(
        "INSERT OR REPLACE INTO popups (player, popup, times, last_at, owed, state) VALUES (?, ?, ?, ?, ?, ?)",
        {player, popup, history.times, history.lastAt, history.owed, toJson(history.state)});
}

std::vector<std::string> Popups::seenBy(const PlayerId& player) const {
    std::vector<std::string> ids;
    for (auto& row : _database.run("SELECT popup FROM popups WHERE player = ?", {player}))
        ids.push_back(text(row["popup"]));
    return ids;
}

// MAX gives one row even when nothing matches, so `front` has something to read. Showings dated
// after `now` are left out.
std::int64_t Popups::lastShown(const PlayerId& player, std::int64_t now) const {
    return whole(_database.run("SELECT MAX(last_at) AS at FROM popups WHERE player = ? AND last_at <= ?", {player, now})
                     .front()["at"]);
}

Collected Popups::collected(const PlayerId& player) const {
    Collected collected;
    auto rows = _database.run("SELECT * FROM collected WHERE player = ?", {player});
    if (rows.empty()) return collected;
    fillFields(collected, rows.front());
    collected.news = parseJson(text(rows.front()["news"]), "stored news").clone();
    return collected;
}

void Popups::save(const PlayerId& player, Collected& collected) {
    _database.run("INSERT OR REPLACE INTO collected (player, hearts, clovers, spins, news) VALUES (?, ?, ?, ?, ?)",
                  {player, collected.hearts, collected.clovers, collected.spins, toJson(collected.news)});
}

// The guest's row is emptied after the sum is saved, so a second call adds nothing. His spins
// towards the next heart are dropped, and the account goes on with its own. The two ids must
// differ, or the last save would wipe out the sum.
void Popups::takeOver(const PlayerId& guest, const PlayerId& account) {
    auto his = collected(guest), all = collected(account);
    all.hearts += his.hearts;
    all.clovers += his.clovers;
    for (auto& news : his.news.items()) all.news.push(news);
    save(account, all);
    Collected nothing;
    save(guest, nothing);
}

// Sets commas from the right, so earlier positions stay valid: 1234567 becomes "1234,567", then
// "1,234,567". The index is signed because it starts below zero for one or two digits.
std::string grouped(std::int64_t number) {
    auto digits = std::to_string(number);
    for (auto at = static_cast<std::ptrdiff_t>(digits.size()) - 3; at > 0; at -= 3)
        digits.insert(static_cast<std::size_t>(at), ",");
    return digits;
}

std::int64_t seasonNow(const Call& call) { return call.services.seconds() / season; }

// Counts from the start of the present season, as if the popup had its turn now, and rounds a part
// of a day up. With `of` 3 and four days gone, that is 42 - 4 = 38 days.
std::int64_t daysToNextTurn(const Call& call, const Value& popup) {
    auto next = seasonNow(call) + std::max<std::int64_t>(whole(popup["season"]["of"]), 1);
    return (next * season - call.services.seconds() + day - 1) / day;
}

// Turns count from 1: with `of` 3 and `turn` 2 these are the seasons 1, 4, 7 and so on. Where
// there is a season, `of` must be at least 1, since it divides.
bool isInSeason(const Call& call, const Value& popup) {
    auto& turn = popup["season"];
    return turn.isMissing() || seasonNow(call) % whole(turn["of"]) == whole(turn["turn"]) - 1;
}

bool isRested(const Call& call, const Value& popup, const PopupHistory& history) {
    // A `times` of 0 sets no limit. `again` is in seconds and runs from the last showing.
    const auto most = whole(popup["times"]), wait = whole(popup["again"]);
    return (most == 0 || history.times < most) && isOver(history.lastAt + wait, wait, call.services.seconds());
}

const Value& popupNamed(const Call& call, std::string_view id) {
    static const Value none;
    auto& popups = call.services.content.popups();
    auto found = std::ranges::find_if(popups, [&](auto& popup) { return text(popup["id"]) == id; });
    return found == popups.end() ? none : *found;
}

std::vector<const Value*> gamePopups(const Call& call, std::string_view game) {
    std::vector<const Value*> found;
    for (auto& popup : call.services.content.popups())
        if (popup.has(game) && call.player.level >= whole(popup["from_level"]) && isInSeason(call, popup))
            found.push_back(&popup);
    // The lowest number comes first, and equal ones keep the order of the content. The pointers
    // lead into that content and own nothing.
    std::ranges::stable_sort(found, {}, [](auto* popup) { return whole((*popup)["priority"]); });
    return found;
}

const Value& gamePopup(const Call& call, std::string_view game) {
    static const Value none;
    auto found = gamePopups(call, game);
    return found.empty() ? none : *found.front();
}

void payOwed(Call& call, bool leaves) {
    for (auto& id : call.services.popups.seenBy(call.player.id)) {
        auto history = call.services.popups.of(call.player.id, id);
        // The jackpot goes through `owed`, so that a popup with nothing else waiting still gets
        // past the check below. With 300 owed and a jackpot of 5000, 5300 are paid in one go.
        history.owed += takeLostJackpot(call, id, history, leaves);
        auto freePlays = whole(history.state["free_plays"]);
        if (history.owed <= 0 && freePlays <= 0) continue;
        // What is paid is cleared in the history before it is saved, or the next call would pay it
        // again. Nothing here saves the player himself.
        call.player.coins += std::exchange(history.owed, 0);
        if (freePlays > 0) call.services.freePlays.give(call.player.id, FreePlays::anywhere, freePlays);
        history.state.erase("free_plays");
        call.services.popups.save(call.player.id, id, history);
    }
    // Rewards for tasks wait in Collected, not in the histories, so the loop has not met them.
    payForTasks(call);
}

} // namespace zumo::server
