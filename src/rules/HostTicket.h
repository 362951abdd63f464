#pragma once

#include "runtime/core/Fields.h"

namespace zumo {

/// What the publisher's host certifies of its player. The game passes it on to its server, which has the host's key and
/// takes no other word for it.
///
/// Both sides change what the player has: he buys tokens from the host, and the game wins and stakes them. So the
/// ticket tells both apart. The server adds what it has reckoned itself to what he has brought, and it does not matter
/// how much of that the host has heard by then.
struct HostTicket {
    std::string player; ///< his id at the host
    std::string name;
    std::int64_t tokens = 0; ///< all that he has there
    std::int64_t played = 0; ///< of those, what the host has heard of this game: wins less stakes
    std::int64_t number = 0; ///< a later ticket has a higher one

    void fields(Fields& f) { f("player", player)("name", name)("tokens", tokens)("played", played)("number", number); }
    std::int64_t brought() const { return tokens - played; }

    std::string signedWith(std::string_view key) const;
    /// Nothing for one that the host did not sign. An empty key opens nothing.
    static std::optional<HostTicket> verified(std::string_view ticket, std::string_view key);
};

} // namespace zumo
