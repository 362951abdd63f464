#pragma once

#include "server/core/Database.h"
#include "server/player/Pace.h"
#include "server/player/PlayerId.h"
#include "server/player/RoundsOfDay.h"

#include <utility>

namespace zumo::server {

constexpr std::int64_t longestName = 14; // letters
constexpr std::int64_t welcomeCoins = 25000;

/// A player's card gamble.
struct Gamble {
    std::int64_t offer = 0; ///< the win that he may begin one with
    std::int64_t stake = 0; ///< what lies on the next card; 0 when no gamble is open
    // The highest bet of the high rollers' room where each was won, wherever he is by now; 0: it was no such room.
    std::int64_t offerBet = 0, stakeBet = 0;
    int turns = 0;
    std::string history; ///< the last cards, a digit each, the newest first

    void fields(Fields& f) {
        f("gamble_offer", offer)("gamble_stake", stake)("gamble_turns", turns);
        f("gamble_offer_bet", offerBet)("gamble_stake_bet", stakeBet);
        f("gamble_history", history);
    }
    bool operator==(const Gamble&) const = default;
};

/// A player as the server remembers him.
struct Player {
    PlayerId id;
    std::string device;   ///< the installation that a guest account belongs to
    std::string socialId; ///< his id in the social network; a guest has none
    PlayerId joins;       ///< the social account that will take over all that this guest has
    PlayerId mergedInto;  ///< the one that did
    std::string hostId;   ///< his id at the publisher's host, if he plays there
    std::string session;  ///< what his calls must show; a new login ends the old one
    std::string pack;     ///< with which that began: his game shows these machines until it starts again
    std::string name;
    std::int64_t level = 1;
    std::int64_t coins = 0;
    std::int64_t welcomeLeft = 0; ///< of those, what he still has of his welcome coins
    std::int64_t gems = 0;
    std::int64_t xp = 0;        ///< in this level
    std::int64_t staked = 0;    ///< in this level, too
    std::int64_t lastStake = 0; ///< on a single spin; 0: he has never staked
    std::int64_t spins = 0;
    std::int64_t coinsWon = 0;
    std::int64_t bonusGames = 0;
    std::int64_t bonusAt = 0; ///< when the timed bonus was last collected, in seconds since 1970; 0 for never
    std::int64_t loggedInAt = 0;
    std::int64_t loggedInBefore = 0; ///< the time before that
    std::int64_t createdAt = 0;
    std::int64_t joinedAt = 0;      ///< when a guest has last gone into this account
    std::int64_t buyerJoinedAt = 0; ///< the same of those who had paid for something
    std::int64_t hostBrought = 0;   ///< of the coins, what he had from the host
    std::int64_t hostTicket = 0;    ///< the number of its latest word on that
    bool isConnected = false;       ///< he has logged in by the social network; his device lets him in without it, too
    Gamble gamble;
    Pace pace;
    RoundsOfDay rounds;

    /// Tells how much of the price were welcome coins, for who may have to give it back.
    std::int64_t pay(std::int64_t price) {
        coins -= price;
        const auto before = welcomeLeft;
        countWelcome();
        return before - welcomeLeft;
    }
    void payBack(std::int64_t price, std::int64_t welcomeOfIt) {
        coins += price;
        welcomeLeft += welcomeOfIt;
    }
    /// They are the last that he loses, or anybody could turn them over until they count as won. A stake on the cards
    /// is still his.
    void countWelcome() { welcomeLeft = std::min(welcomeLeft, coins + gamble.stake); }
    /// A win can be gambled as long as he has it. `highRollersBet` is the highest one of their room. Tells whether he
    /// may.
    bool offerGamble(std::int64_t win, std::int64_t highRollersBet = 0) {
        gamble.offer = win <= coins && canGamble(win, highRollersBet) ? win : 0;
        gamble.offerBet = highRollersBet;
        return gamble.offer > 0;
    }
    /// Whether there is a card for such a stake. None brings more than a hundred of the highest bets of his level, or
    /// who lets a thousand guests try would find the one with all the luck. High rollers have bets to try it with.
    bool canGamble(std::int64_t stake, std::int64_t highRollersBet) const;
    /// Ends the gamble that is open, if any, and gives him what lies there. One that he left is ended by whatever he
    /// does next.
    std::int64_t collectGamble() {
        coins += gamble.stake;
        return std::exchange(gamble.stake, 0);
    }
    void fields(Fields& f) {
        f("id", id)("device", device)("social_id", socialId)("joins", joins)("merged_into", mergedInto)(
            "session", session)("pack", pack)("name", name)("level", level);
        f("coins", coins)("coins_given", welcomeLeft)("gems", gems);
        f("xp", xp)("staked", staked)("last_stake", lastStake);
        f("spins", spins)("coins_won", coinsWon)("bonus_games", bonusGames)("bonus_at", bonusAt);
        f("logged_in_at", loggedInAt)("logged_in_before", loggedInBefore)("created_at", createdAt);
        f("joined_at", joinedAt)("buyer_joined_at", buyerJoinedAt);
        f("host_id", hostId)("host_brought", hostBrought)("host_ticket", hostTicket);
        f("is_connected", isConnected);
        gamble.fields(f);
        pace.fields(f);
        rounds.fields(f);
    }
    /// A guest account belongs to whoever holds the device; these belong to a user of the social network.
    bool isSocial() const { return !socialId.empty() || !mergedInto.empty(); }
    bool operator==(const Player&) const = default;
};

/// The players in the database. A field that is new in this version is added to an older file.
class Players {
public:
    explicit Players(Database& database);

    /// While a call is answered, its player has one record: the call's, which is saved at the end. Another one of him
    /// would be overwritten, and is refused.
    class Answering {
    public:
        Answering(Players& players, const Player& record) : _players(players) { _players._answered = &record; }
        ~Answering() { _players._answered = nullptr; }
        Answering(const Answering&) = delete;
        Answering& operator=(const Answering&) = delete;

    private:
        Players& _players;
    };

    std::optional<Player> find(const PlayerId& id) const { return first("id", id); }
    /// The account that has become of this one: a guest's may have gone into another.
    std::optional<Player> heirOf(const PlayerId& id) const {
        auto player = find(id);
        return player && !player->mergedInto.empty() ? find(player->mergedInto) : player;
    }
    /// The last who has played there. An earlier one may have gone into an account that is lost by now.
    std::optional<Player> onDevice(std::string_view device) const { return first("device", device); }
    std::optional<Player> ofSocialUser(std::string_view socialId) const { return first("social_id", socialId); }
    /// Whether guests wait to go into this account.
    bool isJoined(const PlayerId& account) const;
    /// The oldest of them, or the oldest of those who have paid for something.
    std::optional<Player> nextToJoin(const PlayerId& account, bool hasPaid) const;
    std::optional<Player> ofHost(std::string_view hostId) const { return first("host_id", hostId); }
    void save(Player& player);
    /// Where the server plays another pack now, reels would show what doesn't count.
    void endSessionsOfOtherPacks(std::string_view pack);
    /// Gives the fields that are named to the player whose `id` is, or to all.
    void change(const Value& fields);
    /// Stores a new player and gives him his id.
    void add(Player& player);

private:
    std::optional<Player> first(std::string_view column, const Value& value) const;

    Database& _database;
    std::string _save;
    const Player* _answered = nullptr;
};

} // namespace zumo::server
