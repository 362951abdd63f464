/*
 * Answers the client's calls about friends, reports, friend requests and invitations to play. A
 * handler reads ids from the request, turns them into a Person with personOf, asks or changes the
 * Circle, and returns rows that rowOf and addProfile fill. Regulars take another path than
 * players: a friend request to one is also told to the Company, and an invitation goes to the
 * Company instead of the Circle. Requests and invitations are kept by sender and then receiver, so
 * handlers that answer one pass the other person first and the caller second. An unknown id ends
 * in a Refusal where `other` is used, while a full friend list is a plain false.
 */
#include "server/core/Call.h"
#include "server/friends/Circle.h"
#include "server/friends/Company.h"
#include "server/friends/People.h"
#include "server/friends/Regulars.h"

namespace zumo::server {

namespace {
// Limits only the filling up with regulars: 20 friends still give 20 rows, while 4 friends leave
// room for at most 11 regulars.
constexpr std::size_t longestLadder = 15;

/// The person whom a call is about. Nobody is his own friend.
Person other(const Call& call, std::string_view key = "friend_id") {
    // The Person carries the id of whoever was found, and both the check for oneself and the
    // callers go by that id rather than by the text in the request.
    auto person = personOf(call.services, PlayerId(call.request[key]));
    if (!person || person->id == call.player.id) throw Refusal(Refusal::unknown, "there is no such player");
    return *person;
}

} // namespace

// The row depends on who asks, since is_app_friend is taken from the view of the call's player, so
// it can't be kept and shown to somebody else.
Value rowOf(const Call& call, const Person& person) {
    auto& circle = call.services.circle;
    // Without a space in the name, find gives npos and substr takes everything: "Ann Lee" becomes
    // "Ann", and "Ann" stays as it is.
    auto row = Value::record({{"user_id", person.id},
                              {"first_name", person.name.substr(0, person.name.find(' '))},
                              {"name", person.name},
                              {"level", std::to_string(person.level)},
                              {"image_url", person.picture},
                              {"is_app_friend", circle.areFriends(call.player.id, person.id) ? 1 : 0},
                              {"is_fb_user", person.isSocial ? 1 : 0},
                              {"is_online", person.isOnline ? 1 : 0},
                              {"room_id", person.room}});
    if (auto gift = circle.shown(person.id, call.services.seconds())) row.set("profile_gift_id", gift->gift);
    return row;
}

Value inboxRows(const Call& call, const std::vector<Value>& entries,
                const std::function<void(Value& row, const Value& entry)>& add) {
    auto rows = Value::list();
    for (auto& entry : entries) {
        auto person = personOf(call.services, PlayerId(entry["sender"]));
        // A sender who can't be found gets no row, so there may be fewer rows than entries.
        // tidyInbox takes such entries out of the inbox.
        if (!person) continue;
        auto row = rowOf(call, *person);
        // `add` is empty by default, and calling an empty std::function throws. It runs after
        // rowOf, so it can replace what the row says of the sender.
        if (add) add(row, entry);
        rows.push(row);
    }
    return rows;
}

namespace {
// Fills the row that it is given and returns the same one. The handlers return a Value, so their
// local row is copied out before it goes.
Value& addProfile(Value& row, const Call& call, const Person& person) {
    const std::pair<const char*, Value> facts[] = {
        {"name", person.name},
        {"image_url", person.picture},
        {"level_title", titleOf(person.level)},
        {"coins", person.coins},
        {"level", std::to_string(person.level)},
        {"lifetime_bonus_games_played", person.bonusGames},
        {"lifetime_coins_won", person.coinsWon},
        {"room_id", person.room},
        {"number_of_friends", friendCountOf(call.services, person.id)},
        {"friend_code", person.id},
        {"is_reported", call.services.circle.hasReported(call.player.id, person.id) ? 1 : 0},
        {"config_url", ""},
        {"ip", "127.0.0.1"},
        {"sfs_room_id", std::to_string(person.socketRoom)}};
    for (auto& [key, value] : facts) row.set(key, value);
    return row;
}

Value getAllFriends(Call& call) {
    // The Company gets its turn before the friends are read, so whatever it changes about them
    // shows in this very answer.
    call.services.company.attend(call.services, call.player);
    auto friends = friendsOf(call.services, call.player.id);
    // Pairs compare by presence first and level second: an online friend of level 3 stands above
    // an offline one of level 50. Equals keep the order that the Circle gave.
    std::ranges::stable_sort(friends, std::greater(),
                             [](auto& person) { return std::pair(person.isOnline, person.level); });
    auto rows = Value::list();
    for (auto& person : friends) rows.push(rowOf(call, person));
    return rows;
}

/// His friends, and while he has few, some who are there and might become friends.
Value getUserLadderList(Call& call) {
    // This also lets the Company attend, so it is not called again here.
    auto rows = getAllFriends(call);
    const auto now = call.services.seconds();
    for (auto* regular : Company::strangersOf(call.services, call.player)) {
        if (rows.size() >= longestLadder) break;
        // The id is that of a regular, whom personOf looks up before the players, so its result is
        // used without a check.
        if (call.services.regulars.isOnline(*regular, now))
            rows.push(rowOf(call, *personOf(call.services, regular->id)));
    }
    return rows;
}

/// Regulars know everybody.
bool mayBefriend(const Call& call, const Person& person) {
    auto& circle = call.services.circle;
    // With a regular neither list has to have room. Between two players both must, because a
    // friendship fills a place in each.
    return call.services.regulars.find(person.id) ||
           (circle.hasRoomForFriend(call.player.id) && circle.hasRoomForFriend(person.id));
}

// Gives true when they are friends at once, "requested" when the other has yet to answer, and
// false when nothing came of it.
Value addFriend(Call& call) {
    auto person = other(call);
    auto& [services, request, player, staged] = call;
    auto now = services.seconds();
    // Room is checked before endRequest below, so a full list leaves the other's waiting request
    // where it is.
    if (services.circle.areFriends(player.id, person.id) || !mayBefriend(call, person)) return false;
    // Both want it: there is nothing left to ask.
    if (services.circle.endRequest(person.id, player.id)) {
        services.circle.befriend(player.id, person.id, now);
        return true;
    }
    auto* regular = services.regulars.find(person.id);
    // The limit on waiting requests counts for players only.
    if (!regular && !services.circle.hasRoomForRequest(person.id)) return false;
    if (!services.circle.request(player.id, person.id, now)) return false;
    // A request to a regular is recorded in the Circle like any other. The Company hears of it
    // only if the Circle took it, as the line above returns otherwise.
    if (regular) services.company.onRequest(services, player, *regular);
    return "requested"; // they are no friends yet
}

Value acceptFriendship(Call& call) {
    auto person = other(call);
    auto& circle = call.services.circle;
    // The order matters: endRequest uses the request up, so it runs only once there is room. Its
    // false for a missing request also keeps anybody from becoming a friend of someone who never
    // asked.
    if (!mayBefriend(call, person) || !circle.endRequest(person.id, call.player.id)) return false;
    circle.befriend(call.player.id, person.id, call.services.seconds());
    return true;
}
// The sender comes first here, too: it is the other's request to the caller that ends, not the
// caller's own.
Value rejectFriendship(Call& call) { return call.services.circle.endRequest(other(call).id, call.player.id); }

Value getDetailedFriendData(Call& call) {
    auto profile = Value::record();
    return addProfile(profile, call, other(call));
}
Value getFriendSocialProfile(Call& call) {
    auto person = other(call);
    auto profile = rowOf(call, person);
    // Both keys come from rowOf, and addProfile does not put them back. The id still goes out as
    // friend_code.
    for (auto* known : {"user_id", "is_online"}) profile.erase(known); // who asks plays beside him
    return addProfile(profile, call, person);
}
Value searchUserByCode(Call& call) {
    // The code is simply the id that addProfile sends as friend_code. A wrong one is answered with
    // null, not with the Refusal that `other` would throw.
    auto person = personOf(call.services, PlayerId(call.request["user_code"]));
    if (!person || person->id == call.player.id) return nullptr;
    auto profile = rowOf(call, *person);
    return addProfile(profile, call, *person);
}

/// Where a friend can be joined.
Value getUserRoomData(Call& call) {
    auto person = other(call, "player_id");
    // Here room_id is the number at the socket server, while in the rows it is the machine. For a
    // regular it is -1, since ofRegular leaves socketRoom at its default.
    return Value::record({{"group_id", person.room}, {"room_id", person.socketRoom}});
}

// One body for two calls: report<true> files a report and report<false> takes it back, as the
// table below assigns them.
template<bool isBad>
Value report(Call& call) {
    call.services.circle.report(call.player.id, other(call, "reported_user_id").id, isBad);
    return true;
}

// The inbox

Value getNotificationCount(Call& call) {
    call.services.company.attend(call.services, call.player);
    auto news = call.services.circle.news(call.player.id, call.services.seconds());
    return Value::record({{"friends", news.requests}, {"gifts", news.gifts}, {"invites", news.invitations}});
}

Value getPendingRequests(Call& call) { return inboxRows(call, call.services.circle.requests(call.player.id)); }

Value getPendingInvites(Call& call) {
    auto& circle = call.services.circle;
    auto rows = inboxRows(call, circle.invitations(call.player.id, call.services.seconds()),
                          [&](Value& row, const Value& invitation) {
                              // Replaces the machine where the sender plays now with the one he
                              // invited to, which may differ by the time the invitation is read.
                              row.set("room_id", invitation["room"]);
                              row.set("sfs_room_id", "-1");
                              row.set("config_url", "");
                          });
    circle.sawInvitations(call.player.id);
    return rows;
}

Value inviteToPlay(Call& call) {
    auto& [services, request, player, staged] = call;
    // personOf leaves the room empty in a lobby and in a tournament, so nobody can be invited from
    // there.
    auto machine = personOf(services, player.id)->room;
    if (machine.empty()) throw Refusal(Refusal::notAllowed, "he is in no machine");
    for (auto& named : request["friend_ids"].items()) {
        const PlayerId id(named);
        // Whoever is no friend is passed over without a word, so the answer is true even if nobody
        // was invited.
        if (!services.circle.areFriends(player.id, id)) continue;
        if (auto* regular = services.regulars.find(id))
            services.company.onInvitation(services, player, *regular, machine);
        else
            services.circle.invite(player.id, id, machine, services.seconds());
    }
    return true;
}
Value deleteInvitation(Call& call) {
    call.services.circle.endInvitation(PlayerId(call.request["sender_user_id"]), call.player.id);
    return true;
}
} // namespace

std::span<const Api> friendCalls() {
    // Static, because the span only points at the array and is used after this function has
    // returned.
    static constexpr Api calls[] = {{"Friends.getAllFriends", getAllFriends},
                                    {"Friends.getUserLadderList", getUserLadderList},
                                    {"Friends.addFriend", addFriend},
                                    {"Friends.acceptFriendship", acceptFriendship},
                                    {"Friends.rejectFriendship", rejectFriendship},
                                    {"Friends.getDetailedFriendData", getDetailedFriendData},
                                    {"Friends.getFriendSocialProfile", getFriendSocialProfile},
                                    {"User.searchUserByCode", searchUserByCode},
                                    {"User.getUserRoomData", getUserRoomData},
                                    {"Reports.reportUser", report<true>},
                                    {"Reports.revokeReport", report<false>},
                                    {"Notifications.getNotificationCount", getNotificationCount},
                                    {"Friends.getPendingRequests", getPendingRequests},
                                    {"Invites.getPendingInvites", getPendingInvites},
                                    {"Invites.inviteToPlay", inviteToPlay},
                                    {"Invites.deleteInvitation", deleteInvitation}};
    return calls;
}

} // namespace zumo::server
