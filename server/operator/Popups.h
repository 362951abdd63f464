#pragma once

#include "runtime/core/Fields.h"
#include "server/core/Database.h"

namespace zumo::server {

struct Call;

/// What a player has seen of a popup, and what came of it.
struct PopupHistory {
    std::int64_t times = 0;        ///< it was shown
    std::int64_t lastAt = 0;       ///< in seconds since 1970
    std::int64_t owed = 0;         ///< coins that come with the last showing, until he has got them
    Value state = Value::record(); ///< of what he does in it: answers, challenges, a puzzle

    void fields(Fields& f) { f("times", times)("last_at", lastAt)("owed", owed); }
};

/// The histories of all players. Whoever pays a player for a popup looks here first.
class Popups {
public:
    explicit Popups(Database& database);

    PopupHistory of(std::string_view player, std::string_view popup) const;
    void save(std::string_view player, std::string_view popup, PopupHistory& history);

private:
    Database& _database;
};

/// As players read it: "12,500".
std::string grouped(std::int64_t number);

/// The popup of a kind of game, "challenges" or "puzzle", that this player may play now; missing when there is none.
const Value& gamePopup(const Call& call, std::string_view game);

/// What players do in a popup beyond pressing a button. Each fills in what the popup shows of it, and says what an
/// answer brings: a list as the client wants it.
struct PopupGame {
    std::string_view name; ///< the popup's member that holds the game's own words
    void (*show)(Call& call, const Value& popup, PopupHistory& history, Value& content);
    Value (*answer)(Call& call, const Value& popup, PopupHistory& history);
};
extern const PopupGame emailGame, surveyGame, packageGame, challengesGame, puzzleGame;

} // namespace zumo::server
