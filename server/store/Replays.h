#pragma once

#include "server/content/Content.h"
#include "server/player/Players.h"

namespace zumo::server {

struct Call;

/// The bonus game that a player has ended last, in each machine: the store sells him another like it.
class Replays {
public:
    explicit Replays(Database& database);

    /// {room_id, bonus_game_id, bet_per_line, lines, won, spins}: the last two are what it had come to, with all that
    /// it followed, and how often he had spun by then. Missing when he has not played any there.
    Value of(const PlayerId& player, std::string_view room) const;
    void note(const Player& player, std::string_view room, const Value& bonus);
    /// He pays for the one that he has just ended there. By the time that his money comes he may have ended others, and
    /// be anywhere.
    void choose(const PlayerId& player, std::string_view room);
    /// The one that his money is for, as above. His game says with the receipt which that is, {room_id, bonus_game_id}:
    /// of several he gets the one with the highest bet. Otherwise it is the last that he has chosen. Missing when he
    /// has never played such a game. The next receipt is for another choice.
    Value takeChosen(const PlayerId& player, const Value& said);
    /// The account may still get what a guest has paid for, besides what it is paying for itself.
    void takeOver(const PlayerId& guest, const PlayerId& account);

    /// What such a game brings on an average, in whole bets.
    double averageOf(const Room& room, const std::string& bonusGame);

private:
    Value lastChosen(const PlayerId& player) const;
    Value bestOf(const PlayerId& player, const std::string& room, const std::string& bonus) const;

    Database& _database;
    std::map<std::pair<std::string, std::string>, double> _averages; ///< by room and game
};

/// Deals the game that he has `chosen` and paid for, into his seat, and tells it as the client gets it. Missing when
/// nobody can deal it any more, because its machine is gone. `pack` is what he has paid for.
Value dealReplay(Call& call, const Value& chosen, const Value& pack);
/// What such a game is worth to him, in coins.
std::int64_t worthOfReplay(const Call& call, const Value& chosen, const Value& pack);

} // namespace zumo::server
