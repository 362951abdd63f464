/*
 * Once a second each room with a machine outside tournaments gets a fresh list of who is there,
 * what each has won since he came and which gift he shows. The baselines behind those winnings
 * live in one bar a room, made on first sight and dropped with the room. Gifts take another path:
 * onGift() queues what a player sends until his own game reports it, and showGift() then takes it
 * from the queue and tells the room. The message handlers at the end lead the players' own words
 * here, and everything goes out through Online.
 */
#include "server/rounds/SocialBars.h"

#include "server/core/Tick.h"
#include "server/friends/Circle.h"
#include "server/friends/People.h"
#include "server/friends/Regulars.h"
#include "server/socket/Messages.h"

#include <set>

namespace zumo::server {

namespace {
constexpr std::int64_t betweenNews = 2, giftIsNews = 60;                // seconds
constexpr std::int64_t most = std::numeric_limits<std::int32_t>::max(); // that the client can count

// A room whose group is no machine in the content, or a tournament's, has no bar: neither lists,
// wins nor gifts are told there.
bool hasBar(const Services& services, const socket::Room& room) {
    auto* machine = services.content.room(room.group);
    return machine && !machine->isTournament();
}

void tellWin(Services& services, int room, const PlayerId& winner, std::string_view type) {
    services.online.tellRoom(room, {"Winnings", Value::record({{"WinType", type}, {"userID", winner}})});
}

Value faceOf(const Person& person) { return Value::record({{"Name", person.name}, {"Pic", person.picture}}); }

void tellGift(Services& services, int room, const PlayerId& sender, const Value& receiver, std::string_view gift) {
    auto giver = personOf(services, sender);
    if (!giver) return;
    auto picture = Value::record({{"Pic", text(giftOf(services, gift)["image_asset_id"])}});
    services.online.tellRoom(
        room,
        {"SocialBar_Gift", Value::record({{"Sender", faceOf(*giver)}, {"Receiver", receiver}, {"Gift", picture}})});
}
} // namespace

void SocialBars::passSecond(Services& services) {
    std::set<int> there;
    for (auto& room : services.online.rooms()) {
        if (!hasBar(services, room)) continue;
        there.insert(room.id);
        attempt(services, [&] { tellRoom(services, room, _bars[room.id]); });
    }
    // Room numbers only count up, so a bar whose room is empty would never be used again.
    std::erase_if(_bars, [&](auto& bar) { return !there.contains(bar.first); });
}

void SocialBars::tellRoom(Services& services, const socket::Room& room, Bar& bar) {
    constexpr std::int64_t bigWin = 12;
    const auto now = services.seconds();
    auto list = Value::list();
    std::string people;
    // The old baselines are taken out and only those of people still present are put back. Whoever
    // leaves for even one pass starts again from zero.
    auto before = std::exchange(bar.wonBefore, {});
    for (auto& person : peopleIn(services, room)) {
        auto known = before.find(person.id);
        auto& wonBefore = bar.wonBefore[person.id] = known == before.end() ? person.coinsWon : known->second;
        if (auto* regular = services.regulars.find(person.id)) {
            const auto win = Regulars::spin(*regular, now).value_or(0);
            // A regular's win moves his baseline down instead of his coins up, which shows the
            // same. A win of 12 at level 3 lowers it by 12 * 50 * 3 = 1800, so his "Wins" grow by
            // 1800.
            wonBefore -= win * 50 * person.level;
            if (win >= bigWin && !services.options.calm) tellWin(services, room.id, person.id, "BigWin");
        }
        auto shown = services.circle.shown(person.id, now);
        const auto gift = shown ? shown->gift : "-1";
        // Winnings are left out of this text, so a change in them alone waits for the next regular
        // telling, while a new face, name or gift is told at once.
        people += text(person.id) + " " + person.name + " " + gift + "\n";
        // Coins that fall below the baseline show as 0, not as a negative number.
        list.push(Value::record({{"ID", person.id},
                                 {"Name", person.name},
                                 {"Pic", person.picture},
                                 {"Wins", std::clamp<std::int64_t>(person.coinsWon - wonBefore, 0, most)},
                                 {"giftID", gift}}));
    }
    if (people == bar.told && now < bar.toldAt + betweenNews) return;
    bar.told = people;
    bar.toldAt = now;
    services.online.tellRoom(room.id, {"SocialBar", Value::record({{"PlayerList", list}})});
}

void SocialBars::onGift(Services& services, const PlayerId& sender, const PlayerId& receiver, std::string_view gift) {
    if (!services.regulars.find(sender)) {
        _gifts[sender].push_back({receiver, std::string(gift), services.seconds()});
        return;
    }
    auto room = services.online.roomOf(receiver);
    auto giver = personOf(services, sender), taker = personOf(services, receiver);
    if (room && taker && hasBar(services, *room) && giver->room == room->group)
        tellGift(services, room->id, sender, faceOf(*taker), gift);
}

void SocialBars::showGift(Services& services, const PlayerId& sender, bool isForEverybody) {
    auto found = _gifts.find(sender);
    if (found == _gifts.end()) return;
    auto& gifts = found->second;
    // A gift sent at second 100 can still be shown at 160 and is gone at 161.
    std::erase_if(gifts, [&](auto& gift) { return gift.at + giftIsNews < services.seconds(); });
    if (!gifts.empty()) {
        // A copy, since the loop below removes the original. For everybody, a run of equal gifts
        // at the front counts as one: of rose, rose, cake both roses go and the cake stays for the
        // next report.
        const auto next = gifts.front();
        do gifts.pop_front();
        while (isForEverybody && !gifts.empty() && gifts.front().gift == next.gift);
        auto room = services.online.roomOf(sender);
        auto taker = personOf(services, next.receiver);
        if (room && taker && hasBar(services, *room))
            tellGift(services, room->id, sender,
                     isForEverybody ? Value::record({{"Name", "Everyone"}, {"Pic", "Everyone"}}) : faceOf(*taker),
                     next.gift);
    }
    // Senders with nothing left are removed, so the map holds only gifts that still wait. The
    // reference to the queue is dead after this.
    if (gifts.empty()) _gifts.erase(found);
}

void passSecondOfSocialBars(Services& services) { services.socialBars.passSecond(services); }

namespace {
// Only the two known kinds of win are passed on; any other is ignored without a refusal.
Reply userSpinWin(Call& call) {
    auto type = text(call.request["WinType"]);
    auto room = call.services.online.roomOf(call.player.id);
    if (room && hasBar(call.services, *room) && (type == "BigWin" || type == "MegaWin"))
        tellWin(call.services, room->id, call.player.id, type);
    return {};
}
Reply userSendGift(Call& call) {
    call.services.socialBars.showGift(call.services, call.player.id, text(call.request["ReceiverName"]) == "Everyone");
    return {};
}
} // namespace

std::span<const Message> socialBarMessages() {
    static constexpr Message messages[] = {{"UserSpinWin", userSpinWin}, {"UserSendGift", userSendGift}};
    return messages;
}

} // namespace zumo::server
