#pragma once

#include "server/player/Players.h"

namespace zumo::server {

struct Call;

/// The bonus game that a player has ended last, in each machine: the store sells him another like it.
class Replays {
public:
    explicit Replays(Database& database);

    /// {bonus_game_id, bet_per_line, lines, won, spins}: the last two are what it had come to, with all that it
    /// followed, and how often he had spun by then. Missing when he has not played any there.
    Value of(const PlayerId& player, std::string_view room) const;
    void note(const Player& player, std::string_view room, const Value& bonus);
    /// The machine whose game he pays for now. He may have left it by the time that his money comes.
    void choose(const PlayerId& player, std::string_view room);
    std::string chosenBy(const PlayerId& player) const;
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
