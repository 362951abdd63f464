#pragma once

#include "server/core/Database.h"

namespace zumo::server {

struct Call;

/// The bonus game that a player has ended last, in each machine: the store sells him another like it.
class Replays {
public:
    explicit Replays(Database& database);

    /// {bonus_game_id, bet_per_line, lines}; missing when he has not played any there.
    Value of(std::string_view player, std::string_view room) const;
    void note(std::string_view player, std::string_view room, const Value& bonus);
    /// The machine whose game he pays for now. He may have left it by the time that his money comes.
    void choose(std::string_view player, std::string_view room);
    std::string chosenBy(std::string_view player) const;

private:
    Database& _database;
};

/// Deals the game that he has paid for, into his seat, and tells it as the client gets it.
Value dealReplay(Call& call);

} // namespace zumo::server
