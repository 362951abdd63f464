#pragma once

#include "server/content/Content.h"
#include "server/core/Database.h"
#include "server/player/PlayerId.h"

namespace zumo::server {

struct Services;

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

    /// Whom bonus games wait for, and in which room, where that is gone.
    std::vector<std::pair<PlayerId, std::string>> owing(const std::function<bool(const std::string&)>& isGone) const;
    /// A seat without its machine: nobody knows what it shows.
    Seat findAbandoned(const PlayerId& player, std::string_view room) const;
    void saveAbandoned(const PlayerId& player, std::string_view room, const Seat& seat);

private:
    Database& _database;
};

/// What players have at machines that are gone they can't play any more. It waits a day, for a pack that lacked them by
/// mistake; then it comes by itself, in coins.
void noteGoneMachines(Services& services); ///< when the server starts
void payWhatGoneMachinesOwe(Services& services);

} // namespace zumo::server
