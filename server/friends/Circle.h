#pragma once

#include "server/core/Database.h"
#include "server/player/PlayerId.h"

namespace zumo::server {

/// Who is whose friend, and what players have sent each other. Ids may be those of players or of regulars.
class Circle {
public:
    /// The kinds of gifts say what is in those that an earlier version has stored.
    Circle(Database& database, const Value& kindsOfGifts);

    bool areFriends(const PlayerId& one, const PlayerId& other) const;
    std::vector<PlayerId> friendsOf(const PlayerId& player) const;
    void befriend(const PlayerId& one, const PlayerId& other, std::int64_t now);
    /// More than anybody plays with: everybody waits while the server looks for all of them. Who has more keeps them.
    static constexpr std::int64_t mostFriends = 1000;
    bool hasRoomForFriend(const PlayerId& player) const;
    /// How many of his friends are players, and no regulars.
    std::int64_t countPlayers(const PlayerId& player) const;

    // Everything in an inbox is a record with its `sender`, the newest first. So much of each kind fits in; what the
    // regulars send, and coins that somebody has bought, always do.
    static constexpr std::int64_t largestInbox = 100;
    bool hasRoomForRequest(const PlayerId& receiver) const;
    /// What he has looked at gives way to something new.
    bool makeRoomForGift(const PlayerId& receiver);

    /// False when the request is there already.
    bool request(const PlayerId& sender, const PlayerId& receiver, std::int64_t now);
    std::vector<Value> requests(const PlayerId& receiver) const;
    /// False when there was none.
    bool endRequest(const PlayerId& sender, const PlayerId& receiver);

    void invite(const PlayerId& sender, const PlayerId& receiver, std::string_view room, std::int64_t now);
    /// Also with `room`. Nobody waits longer than an hour.
    std::vector<Value> invitations(const PlayerId& receiver, std::int64_t now) const;
    void endInvitation(const PlayerId& sender, const PlayerId& receiver);

    /// `coins` are in it, whatever becomes of such gifts.
    void give(const PlayerId& sender, const PlayerId& receiver, std::string_view gift, std::int64_t coins,
              bool isThanks, std::int64_t now);
    /// Also with `id`, `gift`, `coins`, `is_thanks` and `seen`. A word of thanks is shown once.
    std::vector<Value> gifts(const PlayerId& receiver) const;
    /// Takes one out of his inbox. Nothing when it is not there any more.
    Value takeGift(const PlayerId& receiver, std::string_view id);

    // What he has looked at is no news any more.
    void sawGifts(const PlayerId& receiver);
    void sawInvitations(const PlayerId& receiver);
    struct News {
        std::int64_t requests, gifts, invitations;
    };
    News news(const PlayerId& receiver, std::int64_t now) const;

    // Virtual goods that a player can show. Two of a kind last twice as long, and time runs from the first showing.
    struct Good {
        std::string gift;
        std::int64_t secondsLeft; ///< 0 for one that lasts for ever
    };
    void own(const PlayerId& player, std::string_view gift, std::int64_t seconds, std::int64_t now);
    std::vector<Good> goods(const PlayerId& player, std::int64_t now) const;
    /// Nothing when he does not have it, or no longer.
    std::optional<Good> show(const PlayerId& player, std::string_view gift, std::int64_t now);
    std::optional<Good> shown(const PlayerId& player, std::int64_t now) const;

    void report(const PlayerId& player, const PlayerId& other, bool isBad);
    bool hasReported(const PlayerId& player, const PlayerId& other) const;

    /// True the first time. For what is only paid once.
    bool markDone(const PlayerId& player, std::string_view deed);
    bool hasDone(const PlayerId& player, std::string_view deed) const;

    /// A guest's account goes into another one.
    void takeOver(const PlayerId& guest, const PlayerId& account, std::int64_t now);

private:
    std::int64_t count(const char* of, const PlayerId& receiver) const;
    void dropExpiredGoods(const PlayerId& player, std::int64_t now) const;
    bool changed();
    Database& _database;
};

/// In a gift of this kind, as the client's settings have it; 0 for one that is there to be shown.
std::int64_t coinsIn(const Value& kindOfGift);

} // namespace zumo::server
