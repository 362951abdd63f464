#include "server/operator/Popups.h"

#include "runtime/core/Json.h"
#include "server/core/Call.h"

namespace zumo::server {

Popups::Popups(Database& database) : _database(database) {
    _database.run("CREATE TABLE IF NOT EXISTS popups (player TEXT, popup TEXT, times INTEGER, last_at INTEGER, "
                  "owed INTEGER, state TEXT, PRIMARY KEY (player, popup)) WITHOUT ROWID");
}

PopupHistory Popups::of(std::string_view player, std::string_view popup) const {
    PopupHistory history;
    auto rows = _database.run("SELECT * FROM popups WHERE player = ? AND popup = ?", {player, popup});
    if (rows.empty()) return history;
    fillFields(history, rows.front());
    history.state = parseJson(text(rows.front()["state"]), "stored popup").clone();
    return history;
}

void Popups::save(std::string_view player, std::string_view popup, PopupHistory& history) {
    _database.run(
        "INSERT OR REPLACE INTO popups (player, popup, times, last_at, owed, state) VALUES (?, ?, ?, ?, ?, ?)",
        {player, popup, history.times, history.lastAt, history.owed, toJson(history.state)});
}

std::string grouped(std::int64_t number) {
    auto digits = std::to_string(number);
    for (auto at = static_cast<std::ptrdiff_t>(digits.size()) - 3; at > 0; at -= 3)
        digits.insert(static_cast<std::size_t>(at), ",");
    return digits;
}

const Value& gamePopup(const Call& call, std::string_view game) {
    static const Value none;
    for (auto& popup : call.services.content.popups())
        if (popup.has(game) && call.player.level >= whole(popup["from_level"])) return popup;
    return none;
}

} // namespace zumo::server
