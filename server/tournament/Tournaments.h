#pragma once

#include "server/content/Content.h"
#include "server/core/Database.h"
#include "server/player/PlayerId.h"

namespace zumo::server {

struct Player;

/// A timed contest in a room. Its time runs whether anybody looks or not.
struct Contest {
    std::int64_t id = 0;
    std::string room{};
    std::int64_t began = 0; ///< seconds since 1970
    std::int64_t ends = 0;
    std::int64_t luck = 0; ///< of the regulars in it; nobody can foretell their scores

    void fields(Fields& f) { f("id", id)("room", room)("began", began)("ends", ends)("luck", luck); }
};

/// A player's place in a contest. He plays with credits, and what he wins is his score.
struct Entry {
    std::int64_t id = 0;
    std::int64_t contest = 0;
    PlayerId player{};
    std::string room{};
    std::int64_t began = 0;
    std::int64_t cost = 0;
    std::int64_t given = 0; ///< of that, welcome coins
    std::int64_t credits = 0;
    std::int64_t score = 0;
    bool hasPlayed = false; ///< he has been in the machine
    bool isOver = false;    ///< for him: the others may go on
    std::int64_t rank = 0;  ///< 0 until the contest is settled
    std::int64_t prize = 0; ///< not yet collected
    // What he had when he fell too far behind. From there on a regular plays in his place as well.
    std::int64_t leftCredits = 0; ///< 0: he plays along
    std::int64_t leftScore = 0;

    /// A bonus game ends with the entry that has won it, and never counts for a later one.
    bool hasWon(const Value& bonus) const { return !bonus.has("won_by") || whole(bonus["won_by"]) == id; }
    /// His place was kept for him until he had his coins back.
    bool hasLapsed() const { return !hasPlayed && cost == 0; }

    void fields(Fields& f) {
        f("id", id)("contest", contest)("player", player)("room", room)("began", began)("cost", cost);
        f("given", given)("credits", credits)("score", score)("has_played", hasPlayed)("is_over", isOver)("rank", rank)(
            "prize", prize)("left_credits", leftCredits)("left_score", leftScore);
    }
};

/// The contests and their players, in the database: where a player sits at the socket server is no matter, so that he
/// can go on after a restart of the game, which is one of its server as well.
class Tournaments {
public:
    explicit Tournaments(Database& database);

    /// Gives him a place in this room's contests.
    Entry enter(const PlayerId& player, const Room& room, std::int64_t now);
    /// He is at the machine, and plays in a contest that has only just begun, or in a new one. Who paid long ago may
    /// have seen through a friend's eyes how the others play.
    void sitDown(Entry& entry, const Room& room, std::int64_t now);
    void save(Entry& entry);
    void forget(const Entry& entry);
    void takeOver(const PlayerId& guest, const PlayerId& account);
    /// He has his coins back for all places that he has paid for, and not taken. They lapse.
    void payBackUntaken(Player& player);

    /// The player's own, or nothing.
    std::optional<Entry> entry(const PlayerId& player, std::int64_t id) const;
    /// As many of his as a history shows, the newest first.
    std::vector<Entry> entriesOf(const PlayerId& player) const;
    std::vector<Entry> entriesIn(const Contest& contest) const;
    /// Those whose players have yet to collect their prize.
    std::vector<Entry> uncollected() const;
    /// Those of this player that he can't collect himself: his history is too long for them.
    std::vector<Entry> uncollectedBeyondHistory(const PlayerId& player) const;
    /// Those that were paid for more than a minute ago, and nobody has come.
    std::vector<Entry> untaken(std::int64_t now) const;
    /// Those in this room that he has paid for, and never got to the machine.
    std::vector<Entry> unplayed(const PlayerId& player, const Room& room) const;
    /// Whether it is his last in its room.
    bool isLatest(const Entry& entry) const;

    /// To be told every second: when the clock is set back, no contest lasts longer for that.
    void passSecond(std::int64_t now);
    Contest contest(std::int64_t id) const;
    std::vector<Contest> running() const; ///< all that are not settled
    void settle(const Contest& contest);
    /// For tests: the room's contests have so many seconds left.
    void leave(std::string_view room, std::int64_t seconds, std::int64_t now);

    std::map<PlayerId, std::int64_t> wishedScores; ///< of regulars, by tests

private:
    std::int64_t openContest(const Entry& entry, const Room& room, std::int64_t now);

    Database& _database;
    std::int64_t _lastSecond; ///< that is known of
};

struct Call;
class Purse;
struct Services;

/// What a place in this room's contests wins; 0 for most.
std::int64_t prizeOf(const Room& room, std::int64_t rank);
/// It is over for him, and his open bonus games are played out: nobody else can, and who throws them away would be
/// easily beaten. So are the last spins of who has played along till then; for others a regular goes on.
void endEntry(Services& services, Entry& entry, const Room& room);
/// "It is over for you", with so much of the time left.
void tellEnd(Services& services, const Entry& entry, std::int64_t secondsLeft);

/// The entry that the call names stakes its credits, and its score gets the wins. Refused when it is over.
std::unique_ptr<Purse> entryPurse(Call& call, const Room& room);

/// Prizes wait in the history until their players collect them. Where the tournament is gone, nobody can: they come by
/// themselves.
void payPrizesOfGoneTournaments(Services& services);
/// So do those that have left the history, when he logs in.
void payForgottenPrizes(Call& call);

/// Tells the standings, and settles what is over.
void passSecondOfTournaments(Services& services);

} // namespace zumo::server
