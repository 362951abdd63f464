#pragma once

#include "server/core/Database.h"
#include "server/player/PlayerId.h"

#include <optional>

namespace zumo::server {

/// The free plays that a player has taken with him into a machine.
struct FreePlayRun {
    std::string room{}; ///< "" until he has entered one
    std::string kind{}; ///< of which he took them
    std::int64_t remaining = 0;
    std::int64_t played = 0;
    std::int64_t bet = 0; ///< per line, the same for all of them
    std::int64_t won = 0;

    void fields(Fields& f) {
        f("room", room)("kind", kind)("remaining", remaining)("played", played)("bet", bet)("won", won);
    }
};

/// Spins that players own. Some are good in any machine, others in one only. Each leaves the inventory when it is
/// played, so that who is cut off finds the others there; and in the same machine he goes on where he was.
class FreePlays {
public:
    /// The kind that is good in any machine. The others are the ids of their machines.
    static constexpr std::string_view anywhere = "0";

    explicit FreePlays(Database& database);

    void give(const PlayerId& player, std::string_view kind, std::int64_t count);
    /// Those of a machine are the account's now, and so are as many others as he has bought; he takes them anew into a
    /// machine. Tells how many more the guest had that are good anywhere: they would be worth what his account may bet.
    std::int64_t takeOver(const PlayerId& guest, const PlayerId& account, std::int64_t bought);
    std::int64_t count(const PlayerId& player) const;
    /// [{room_id, freespin_count}], those for any machine first.
    Value list(const PlayerId& player) const;

    /// He takes so many with him, wherever he goes next.
    void choose(const PlayerId& player, std::int64_t count);
    /// He enters a machine. `chosen` is the kind that he comes with, or nothing. The run that he has there then, if
    /// any, is a new one or one that was cut off. One that is all played waits for its last win when it `goesOn`: a
    /// bonus game is owed to him there.
    std::optional<FreePlayRun> enter(const PlayerId& player, std::string_view room,
                                     std::optional<std::string_view> chosen, std::int64_t bet, bool goesOn);
    /// Nothing when he plays for his own coins.
    std::optional<FreePlayRun> runIn(const PlayerId& player, std::string_view room) const;

    /// One of them is played. `worth` is what it would have cost.
    void spend(const PlayerId& player, FreePlayRun& run, std::int64_t worth);
    void win(const PlayerId& player, FreePlayRun& run, std::int64_t coins);
    /// Half of what they would have cost, for who has none of the kind left and has won nothing with all of them,
    /// however many he took along at a time.
    std::int64_t consolation(const PlayerId& player, std::string_view kind);
    /// What one that is good in this machine only costs there, for the day on which the machine is gone.
    void setPrice(std::string_view room, std::int64_t coins);
    /// Who has some, and for which machine, where that is gone.
    std::vector<std::pair<PlayerId, std::string>> owners(const std::function<bool(const std::string&)>& isGone) const;
    /// Takes them from him. Tells what they would have cost.
    std::int64_t redeem(const PlayerId& player, std::string_view room);

    void save(const PlayerId& player, FreePlayRun& run);
    void endRun(const PlayerId& player);

    /// What the client hears of a run. `consolation` is for who has won nothing in all of it.
    Value told(const PlayerId& player, const FreePlayRun& run, std::int64_t consolation = 0) const;

private:
    std::int64_t countOf(const PlayerId& player, std::string_view kind) const;

    Database& _database;
};

} // namespace zumo::server
