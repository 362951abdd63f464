#pragma once

#include "server/core/Database.h"

namespace zumo::server {

/// Who is whose friend, and what players have sent each other. Ids may be those of players or of regulars.
class Circle {
public:
    explicit Circle(Database& database);

    bool areFriends(std::string_view one, std::string_view other) const;
    std::vector<std::string> friendsOf(std::string_view player) const;
    void befriend(std::string_view one, std::string_view other, std::int64_t now);

    // Everything in an inbox is a record with its `sender`, the newest first.

    /// False when the request is there already.
    bool request(std::string_view sender, std::string_view receiver, std::int64_t now);
    std::vector<Value> requests(std::string_view receiver) const;
    /// False when there was none.
    bool endRequest(std::string_view sender, std::string_view receiver);

    void invite(std::string_view sender, std::string_view receiver, std::string_view room, std::int64_t now);
    /// Also with `room`. Nobody waits longer than an hour.
    std::vector<Value> invitations(std::string_view receiver, std::int64_t now) const;
    void endInvitation(std::string_view sender, std::string_view receiver);

    void give(std::string_view sender, std::string_view receiver, std::string_view gift, bool isThanks,
              std::int64_t now);
    /// Also with `id`, `gift` and `is_thanks`. A word of thanks is shown once.
    std::vector<Value> gifts(std::string_view receiver) const;
    /// Takes one out of his inbox. Nothing when it is not there any more.
    Value takeGift(std::string_view receiver, std::string_view id);

    // What he has looked at is no news any more.
    void sawGifts(std::string_view receiver);
    void sawInvitations(std::string_view receiver);
    struct News {
        std::int64_t requests, gifts, invitations;
    };
    News news(std::string_view receiver, std::int64_t now) const;

    // Virtual goods that a player can show. Two of a kind last twice as long, and time runs from the first showing.
    struct Good {
        std::string gift;
        std::int64_t secondsLeft; ///< 0 for one that lasts for ever
    };
    void own(std::string_view player, std::string_view gift, std::int64_t seconds);
    std::vector<Good> goods(std::string_view player, std::int64_t now) const;
    /// Nothing when he does not have it, or no longer.
    std::optional<Good> show(std::string_view player, std::string_view gift, std::int64_t now);
    std::optional<Good> shown(std::string_view player, std::int64_t now) const;

    void report(std::string_view player, std::string_view other, bool isBad);
    bool hasReported(std::string_view player, std::string_view other) const;

    /// True the first time. For what is only paid once.
    bool markDone(std::string_view player, std::string_view deed);

    /// A guest's account goes into another one.
    void takeOver(std::string_view guest, std::string_view account);

private:
    bool changed();
    Database& _database;
};

} // namespace zumo::server
