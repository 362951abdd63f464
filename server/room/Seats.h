#pragma once

#include "server/content/Content.h"
#include "server/core/Database.h"
#include "server/player/PlayerId.h"

namespace zumo::server {

/// The players' seats at the machines, in the database.
///
/// A seat belongs to a room and, where a room has more than its own machine, to a purpose: each has stops and meters of
/// its own. The bonus games that are owed to the player stand in one list for the whole room, so that he finds them
/// however he comes back.
class Seats {
public:
    explicit Seats(Database& database);

    Seat find(const PlayerId& player, const Room& room, std::string_view purpose = {}) const;
    void save(const PlayerId& player, const Room& room, const Seat& seat, std::string_view purpose = {});
    /// What a guest is owed at his machines is the account's now, and of what both have collected there the more. Where
    /// the account has never played, it finds them as he left them.
    void takeOver(const PlayerId& guest, const PlayerId& account);
    /// As if he had never been here.
    void clear(const PlayerId& player, std::string_view room);

private:
    Database& _database;
};

} // namespace zumo::server
