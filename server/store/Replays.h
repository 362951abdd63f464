#pragma once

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
    /// The one that his money is for, as above. His game says with the receipt which that is, {room_id, bonus_game_id};
    /// otherwise it is the last that he has chosen.
    Value chosenBy(const PlayerId& player, const Value& said) const;
    /// The account may still get what a guest has paid for.
    void takeOver(const PlayerId& guest, const PlayerId& account);

private:
    Database& _database;
};

/// Deals the game that he has paid for, into his seat, and tells it as the client gets it. Missing when nobody can deal
/// it any more, because its machine is gone. `pack` is what he has paid for.
Value dealReplay(Call& call, const Value& pack);
/// What such a game is worth to him, in coins.
std::int64_t worthOfReplay(const Call& call, const Value& pack);

} // namespace zumo::server
