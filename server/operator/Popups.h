#pragma once

#include "server/core/Database.h"
#include "server/player/PlayerId.h"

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

/// What a player has brought together in the seasons. It stays his when their turn is over.
struct Collected {
    std::int64_t hearts = 0, clovers = 0;
    std::int64_t spins = 0;     ///< since the last heart
    Value news = Value::list(); ///< tasks that he has completed, and has not heard of yet

    void fields(Fields& f) { f("hearts", hearts)("clovers", clovers)("spins", spins); }
};

/// The histories of all players. Whoever pays a player for a popup looks here first.
class Popups {
public:
    explicit Popups(Database& database);

    PopupHistory of(const PlayerId& player, std::string_view popup) const;
    void save(const PlayerId& player, std::string_view popup, PopupHistory& history);
    /// All that he was ever shown. The operators may have taken some of them away since.
    std::vector<std::string> seenBy(const PlayerId& player) const;
    /// When he was shown any of them; 0: never. The clock may have been ahead at times.
    std::int64_t lastShown(const PlayerId& player, std::int64_t now) const;

    Collected collected(const PlayerId& player) const;
    void save(const PlayerId& player, Collected& collected);
    /// What a guest has collected comes along into the account that he joins.
    void takeOver(const PlayerId& guest, const PlayerId& account);

private:
    Database& _database;
};

/// As players read it: "12,500".
std::string grouped(std::int64_t number);

/// Seasons take turns, two weeks each. This is the number of the present one since 1970.
std::int64_t seasonNow(const Call& call);
/// Until the popup's season comes again.
std::int64_t daysToNextTurn(const Call& call, const Value& popup);
/// Popups of a season wait for its turn, all others are always there.
bool isInSeason(const Call& call, const Value& popup);

/// Whether he may see it once more by now.
bool isRested(const Call& call, const Value& popup, const PopupHistory& history);

/// Missing when the operators have none of that name, or no longer.
const Value& popupNamed(const Call& call, std::string_view id);
/// The popups of a kind of game, "challenges" or "puzzle", that this player may play now, the most important first.
std::vector<const Value*> gamePopups(const Call& call, std::string_view game);
/// The first of them; missing when there is none.
const Value& gamePopup(const Call& call, std::string_view game);

/// The player has begun anew, and can press no button of what was shown before: he gets what that would have brought.
/// Who `leaves` this account for another will see none of its popups again, and gets all that waits in them.
void payOwed(Call& call, bool leaves = false);

/// What players do in a popup beyond pressing a button. Each fills in what the popup shows of it, and says what an
/// answer brings: a list as the client wants it.
struct PopupGame {
    std::string_view name; ///< the popup's member that holds the game's own words
    void (*show)(Call& call, const Value& popup, PopupHistory& history, Value& content);
    Value (*answer)(Call& call, const Value& popup, PopupHistory& history);
};
extern const PopupGame emailGame, surveyGame, packageGame, challengesGame, puzzleGame, cloversGame;

} // namespace zumo::server
