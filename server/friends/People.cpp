/*
 * Makes one Person out of either a regular or a player's account, so that the calls need not tell
 * them apart. personOf tries the regulars first, whose facts are computed from id and clock, and
 * then the accounts; friendsOf and peopleIn build their lists on the same views. The rest finds
 * gifts in the client's settings and delivers them: to the inbox, to the goods that can be shown
 * and to the social bars.
 */
#include "server/friends/People.h"

#include "server/friends/Circle.h"
#include "server/friends/Regulars.h"
#include "server/rounds/SocialBars.h"

namespace zumo::server {

namespace {
/// By this the client knows that there is none.
constexpr const char* noPicture = "profile-icon_ipad3.png";

Person ofRegular(const Services& services, const Regular& regular) {
    const auto now = services.seconds();
    const std::int64_t level = Regulars::level(regular, now);
    std::vector<std::string> machines;
    // Only ordinary machines that his level has unlocked, without tournaments and classics.
    // Regulars::machine picks from this list by position, so a change to its order or length seats
    // regulars elsewhere.
    for (auto& room : services.content.rooms())
        if (room.unlockLevel > 0 && room.unlockLevel <= level && !room.isTournament() && !room.isClassic())
            machines.push_back(room.id);
    // Nothing here is stored; it follows from level and id. The first regular, 1001, has at level
    // 10 90000 + 13013 = 103013 coins, 2100000 + 117117 = 2217117 coins won and 60 + 0 bonus
    // games, and his odd id makes him not social.
    return {.id = regular.id,
            .name = regular.name,
            .picture = services.address + "/content/" + regular.picture,
            .level = level,
            .coins = 900 * level * level + 13 * whole(regular.id),
            .coinsWon = 21000 * level * level + 117 * whole(regular.id),
            .bonusGames = 6 * level + whole(regular.id) % 7,
            .isOnline = services.regulars.isOnline(regular, now),
            .isSocial = whole(regular.id) % 2 == 0,
            .room = services.regulars.machine(regular, now, machines)};
}
} // namespace

/// Guests have none. Those of the social network are given out in turn, so friends hardly ever share one.
std::string pictureOf(const Services& services, const Player& player) {
    auto& faces = services.content.friends()["faces"];
    // The check for an empty list also keeps the remainder below from dividing by zero.
    if (!player.isSocial() || faces.empty()) return noPicture;
    // With 12 faces, player 100025 gets the one at index 5 and player 100026 the next.
    return services.address + "/content/" + text(faces[static_cast<std::size_t>(whole(player.id)) % faces.size()]);
}

std::optional<Person> personOf(const Services& services, const PlayerId& id) {
    // Regulars go first, so an id of theirs never reaches the accounts.
    if (auto* regular = services.regulars.find(id)) return ofRegular(services, *regular);
    auto player = services.players.heirOf(id);
    if (!player) return {};
    Person person{.id = player->id,
                  .name = player->name,
                  .picture = pictureOf(services, *player),
                  .level = player->level,
                  .coins = player->coins,
                  .coinsWon = player->coinsWon,
                  .bonusGames = player->bonusGames,
                  .isOnline = services.online.has(player->id),
                  .isSocial = player->isSocial()};
    // Lobbies have rooms at the socket server, too; and nobody follows him into a tournament without paying.
    auto room = services.online.roomOf(player->id);
    // Where the room's group is no machine, or is a tournament, room stays "" and socketRoom -1,
    // though he still counts as online.
    auto* machine = room ? services.content.room(room->group) : nullptr;
    if (machine && !machine->isTournament()) {
        person.room = room->group;
        person.socketRoom = room->id;
    }
    return person;
}

std::vector<Person> friendsOf(const Services& services, const PlayerId& player) {
    std::vector<Person> friends;
    for (auto& id : services.circle.friendsOf(player))
        if (auto person = personOf(services, id)) friends.push_back(std::move(*person));
    return friends;
}

std::int64_t friendCountOf(const Services& services, const PlayerId& player) {
    // Only regulars who are still in the house are looked through, so those who left don't count,
    // just as friendsOf leaves them out.
    return services.circle.countPlayers(player) + std::ranges::count_if(services.regulars.all(), [&](auto& regular) {
               return services.circle.areFriends(player, regular.id);
           });
}

std::vector<Person> peopleIn(const Services& services, const socket::Room& room) {
    std::vector<Person> people;
    for (auto& id : services.online.playersIn(room.id))
        if (auto player = personOf(services, id)) people.push_back(std::move(*player));
    for (auto& regular : services.regulars.all())
        if (auto person = ofRegular(services, regular); person.room == room.group) people.push_back(std::move(person));
    return people;
}

std::string titleOf(std::int64_t level) {
    constexpr std::pair<int, const char*> titles[] = {{60, "Living Legend"}, {45, "Level King"}, {30, "High Roller"},
                                                      {20, "Reel Master"},   {12, "Lucky Hand"}, {6, "Regular"},
                                                      {3, "Spinner"},        {0, "Newcomer"}};
    // The highest level stands first and the first one reached wins: 29 is a "Reel Master", 30 a
    // "High Roller". The level must be at least 0, as the result is read without a check for the
    // end.
    return std::ranges::find_if(titles, [&](auto& title) { return level >= title.first; })->second;
}

namespace {
template<class Test>
const Value& findGift(const Services& services, Test test) {
    // Static, because a reference to it is returned. Callers can read fields from it without first
    // asking whether the gift was found.
    static const Value none;
    auto& gifts = services.content.friends()["gifts"].items();
    auto found = std::ranges::find_if(gifts, test);
    return found == gifts.end() ? none : *found;
}
} // namespace

const Value& giftOf(const Services& services, std::string_view id) {
    return findGift(services, [&](auto& gift) { return text(gift["id"]) == id; });
}
const Value& giftSoldAs(const Services& services, std::string_view product) {
    return findGift(services, [&](auto& gift) {
        auto& cost = gift["cost"][0];
        // The product is prefix and id joined together. Without the first test, an empty product
        // would match a gift that has neither.
        return !product.empty() && text(cost["prefix"]) + text(cost["id"]) == product;
    });
}

void deliver(Services& services, const PlayerId& sender, const PlayerId& receiver, std::string_view gift,
             bool isThanks) {
    auto& entry = giftOf(services, gift);
    if (!services.regulars.find(receiver)) // they have no inbox
        services.circle.give(sender, receiver, gift, coinsIn(entry), isThanks, services.seconds());
    // Regulars get this part as well. The time is turned from minutes to seconds: 30 become 1800.
    if (text(entry["type"]) == "virtual")
        services.circle.own(receiver, gift, whole(entry["expires_in_mins"]) * 60, services.seconds());
    services.socialBars.onGift(services, sender, receiver, gift);
}

} // namespace zumo::server
