/*
 * Lets the regulars act towards a player whenever attend() is called for him; what is planned
 * waits until then. Requests and gifts from players lead to plan(), which puts a row with a due
 * time into deeds. attend() takes out the due rows, then draws a whim if the time for one has
 * come. Both go through act(), which checks the limits and changes the circle. The order of the
 * dice draws decides what a seed brings, so one draw more or less changes what follows.
 */
#include "server/friends/Company.h"

#include "server/core/Services.h"
#include "server/core/Waits.h"
#include "server/friends/Circle.h"
#include "server/friends/People.h"
#include "server/friends/Regulars.h"

namespace zumo::server {

namespace {
// What an inbox holds at most of each kind before the regulars leave a player alone.
constexpr std::size_t mostRequests = 3, mostInvitations = 1;
constexpr std::int64_t mostGifts = 4;                         // that are new to him
constexpr std::size_t largestPile = 2 * Circle::largestInbox; // with those that he has seen
constexpr std::int64_t minute = 60, betweenCoins = 4 * 60 * minute;
// Delays given to plan() must not exceed this; the longest is 600 seconds. attend() takes a due
// time further ahead for a clock that was set back, and acts at once.
constexpr std::int64_t longestWait = 15 * minute; // for anything that a regular does; see isOver()

/// A little something: he would not ruin himself.
std::string smallGift(const Services& services, int level, int choice) {
    // At level 1 he spends up to 100 * (1 + 2) = 300 coins, at level 10 up to 1200. The result is
    // empty when nothing fits.
    std::vector<std::string> fitting;
    for (auto& gift : services.content.friends()["gifts"].items())
        if (text(gift["type"]) == "virtual" && whole(gift["cost_coins"]) <= 100 * (level + 2))
            fitting.push_back(text(gift["id"]));
    return fitting.empty() ? "" : fitting[static_cast<std::size_t>(choice) % fitting.size()];
}
/// Nobody is called to a door that is locked.
bool isOpenTo(const Services& services, const PlayerId& player, std::string_view machine) {
    auto* room = services.content.room(machine);
    auto guest = services.players.find(player);
    return room && guest && room->unlockLevel <= guest->level;
}
std::string smallestPack(const Services& services) {
    // Takes the first coin gift in the order of the settings, without comparing amounts.
    for (auto& gift : services.content.friends()["gifts"].items())
        if (text(gift["type"]) == "coins") return text(gift["id"]);
    return "";
}
} // namespace

Company::Company(Database& database, std::uint64_t seed) : _database(database), _dice(seed ? Dice(seed) : Dice()) {
    _database.run("CREATE TABLE IF NOT EXISTS deeds (id INTEGER PRIMARY KEY, player TEXT, regular TEXT, deed TEXT, "
                  "due_at INTEGER)");
    _database.run("CREATE TABLE IF NOT EXISTS company (player TEXT PRIMARY KEY, next_at INTEGER, "
                  "coins_at INTEGER DEFAULT 0) WITHOUT ROWID");
}

void Company::attend(Services& services, const Player& player) {
    const auto now = services.seconds();
    for (auto& due : _database.run("SELECT * FROM deeds WHERE player = ? AND (due_at <= ? OR due_at > ?) "
                                   "ORDER BY due_at, id",
                                   {player.id, now, now + longestWait})) {
        // It leaves the list before it is tried, so a deed that act() refuses does not come back.
        _database.run("DELETE FROM deeds WHERE id = ?", {due["id"]});
        if (auto* regular = services.regulars.find(PlayerId(due["regular"])))
            act(services, player.id, *regular, text(due["deed"]));
    }
    auto rows = _database.run("SELECT next_at FROM company WHERE player = ?", {player.id});
    if (!rows.empty() && !isOver(whole(rows.front()["next_at"]), longestWait, now)) return;
    // Whoever is new here is soon noticed.
    auto next = now + (rows.empty() ? between(20, 40) : between(5 * minute, longestWait));
    // This must come before actByWhim(), where "coins" updates the row and needs it to be there.
    // On a conflict coins_at stays as it is; replacing the whole row would set it to 0 and allow
    // coins too early.
    _database.run("INSERT INTO company (player, next_at) VALUES (?, ?) "
                  "ON CONFLICT (player) DO UPDATE SET next_at = excluded.next_at",
                  {player.id, next});
    if (!services.options.calm && !services.regulars.all().empty()) actByWhim(services, player);
}

void Company::takeOver(const PlayerId& guest, const PlayerId& account) {
    _database.run("UPDATE deeds SET player = ? WHERE player = ?", {account, guest});
}

void Company::actByWhim(Services& services, const Player& player) {
    constexpr std::string_view whims[] = {"gift", "gift", "coins", "invite", "request"};
    auto* one = anyFriend(services, player);
    auto whim = whims[static_cast<std::size_t>(_dice.below(std::size(whims)))];
    // A whim that act() refuses, or that finds no friend, turns into a request from a stranger.
    if (one && whim != "request" && act(services, player.id, *one, whim)) return;
    auto strangers = strangersOf(services, player);
    if (strangers.empty()) return;
    // One of the eight nearest in level, or of fewer if there are not so many. The return above
    // keeps below() from being asked for 0.
    auto nearest = static_cast<std::size_t>(_dice.below(std::min<std::size_t>(strangers.size(), 8)));
    act(services, player.id, *strangers[nearest], "request");
}

const Regular* Company::anyFriend(Services& services, const Player& player) {
    std::vector<const Regular*> friends;
    for (auto& id : services.circle.friendsOf(player.id))
        if (auto* regular = services.regulars.find(id)) friends.push_back(regular);
    return friends.empty() ? nullptr : friends[static_cast<std::size_t>(_dice.below(friends.size()))];
}

std::vector<const Regular*> Company::strangersOf(const Services& services, const Player& player) {
    std::vector<const Regular*> strangers;
    for (auto& regular : services.regulars.all())
        if (!services.circle.areFriends(player.id, regular.id)) strangers.push_back(&regular);
    // Equal distances keep the order of all(): for a player of level 10, regulars of 12, 9, 10 and
    // 11 come out as 10, 9, 11, 12.
    std::ranges::stable_sort(strangers, {}, [&, now = services.seconds()](auto* regular) {
        return std::abs(Regulars::level(*regular, now) - player.level);
    });
    return strangers;
}

void Company::plan(const Player& player, const Regular& regular, std::string_view deed, std::int64_t at) {
    _database.run("INSERT INTO deeds (player, regular, deed, due_at) VALUES (?, ?, ?, ?)",
                  {player.id, regular.id, deed, at});
}

void Company::onRequest(Services& services, const Player& player, const Regular& regular) {
    // The shy ones take their time, and some of them never answer.
    const bool isShy = regular.mood == Regular::Mood::shy;
    // One shy answer in three is dropped here; the others take 15 to 600 seconds, those of the
    // rest 15 to 90. Whether the request still stands is only seen in act().
    if (isShy && _dice.below(3) == 0) return;
    plan(player, regular, "accept", services.seconds() + between(15, isShy ? 600 : 90));
}

void Company::onGift(Services& services, const Player& player, const Regular& regular, std::string_view gift) {
    // show() finds nothing unless the regular owns the gift already, so own() has to come first.
    services.circle.show(regular.id, gift, services.seconds());
    plan(player, regular, "thank", services.seconds() + between(30, 240));
}

void Company::onInvitation(Services& services, const Player&, const Regular& regular, const std::string& machine) {
    const auto now = services.seconds();
    // Nothing is planned here: who is online is seated at once, three times in four, with a time
    // 10 to 30 minutes ahead. For who is offline no dice are thrown.
    if (services.regulars.isOnline(regular, now) && _dice.below(4) != 0)
        services.regulars.seat(regular.id, machine, now + between(10 * minute, 30 * minute));
}

bool Company::act(Services& services, const PlayerId& player, const Regular& regular, std::string_view deed) {
    auto& circle = services.circle;
    const auto now = services.seconds();
    const bool areFriends = circle.areFriends(player, regular.id);
    if (deed == "accept") {
        // If the request is gone by now, no friendship comes of it, but the deed still counts as
        // done.
        if (circle.endRequest(player, regular.id)) circle.befriend(player, regular.id, now);
        return true;
    }
    if (deed == "request")
        return !areFriends && circle.requests(player).size() < mostRequests && circle.request(regular.id, player, now);
    if (deed == "invite") {
        const auto machine = personOf(services, regular.id)->room;
        // invitations() first deletes what is older than an hour, so an old one does not block.
        // One that still stands does, whoever sent it.
        if (!isOpenTo(services, player, machine) || circle.invitations(player, now).size() >= mostInvitations)
            return false;
        circle.invite(regular.id, player, machine, now);
        return true;
    }
    // The rest are gifts.
    auto gift = smallGift(services, Regulars::level(regular, now), _dice.below(1000));
    if (deed == "coins") {
        auto last = _database.run("SELECT coins_at FROM company WHERE player = ?", {player});
        // The 14400 seconds between two coin gifts hold for all regulars together, as the row
        // belongs to the player.
        if (!last.empty() && !isOver(whole(last.front()["coins_at"]) + betweenCoins, betweenCoins, now)) return false;
        _database.run("UPDATE company SET coins_at = ? WHERE player = ?", {now, player});
        gift = smallestPack(services);
    }
    if (gift.empty() || circle.news(player, now).gifts >= mostGifts || circle.gifts(player).size() >= largestPile)
        return false;
    // The answer is not used: gifts from regulars may go beyond largestInbox, and largestPile has
    // limited the total above.
    circle.makeRoomForGift(player);
    deliver(services, regular.id, player, gift, deed == "thank");
    return true;
}

} // namespace zumo::server
