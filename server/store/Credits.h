#pragma once

#include "server/core/Database.h"
#include "server/player/PlayerId.h"

namespace zumo::server {

/// Coins that somebody else has paid for: the player in the store of his device, or the maker of a video.
struct Credit {
    std::string id; ///< the number that the payer gave it
    PlayerId player;
    std::string product;
    std::int64_t coins = 0;
    std::int64_t freePlays = 0;
    std::int64_t cents = 0; ///< what the player paid
    std::int64_t at = 0;    ///< seconds since 1970

    void fields(Fields& f) {
        f("id", id)("player", player)("product", product)("coins", coins)("free_plays", freePlays)("cents", cents)("at",
                                                                                                                   at);
    }
};

/// All of them, so that each is given once, however often it is reported.
class Credits {
public:
    explicit Credits(Database& database);

    void add(Credit credit);
    /// Who has got it, or nobody.
    PlayerId ownerOf(std::string_view id) const;

    /// When he last bought coins for himself, in seconds since 1970; 0 if he never has.
    std::int64_t coinsBoughtAt(const PlayerId& player) const;

    /// A guest's purchases are the account's now.
    void takeOver(const PlayerId& guest, const PlayerId& account);

    struct Paid {
        std::int64_t purchases, cents, freePlays;
    };
    Paid paidBy(const PlayerId& player) const;

private:
    Database& _database;
};

} // namespace zumo::server
