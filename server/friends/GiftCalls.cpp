/*
 * Sends gifts, lists those received, pays out their coins and shows those that can be shown.
 * sendGift checks the gift, sorts the receivers into reached and missed, takes the price and then
 * calls deliver for each one reached. giftNotifications names every entry by a user_gift_id, which
 * the client hands back to acceptGift, or to sendGift when it answers a gift. Taking an entry out
 * of the Circle's inbox is what keeps its coins from being paid twice.
 */
#include "server/core/Call.h"
#include "server/friends/Circle.h"
#include "server/friends/Company.h"
#include "server/friends/People.h"
#include "server/friends/Regulars.h"

#include <set>

namespace zumo::server {

namespace {
constexpr std::size_t mostReceivers = 60; // a full room

/// Whom a gift is meant for, and those of them whose inbox is full.
struct Receivers {
    // A set, so the receivers are served in the order of their ids, not in that of the request.
    std::set<PlayerId> reached;
    std::vector<std::string> missed; ///< by name

    // With Ann alone missed it says "Everybody has your gift but Ann, who has not opened the last
    // ones yet."; with two missed it speaks of "2 players" and "have". front() is read only when
    // there is exactly one.
    std::string notice() const {
        const bool isOne = missed.size() == 1;
        const auto who = isOne ? missed.front() : fmt::format("{} players", missed.size());
        const auto* have = isOne ? "has" : "have";
        if (missed.empty()) return reached.empty() ? "Nobody else is here now." : "";
        if (reached.empty()) return fmt::format("{} {} not opened the last gifts yet.", who, have);
        return fmt::format("Everybody has your gift but {}, who {} not opened the last ones yet.", who, have);
    }
};

/// Everybody in the player's machine.
std::set<PlayerId> roommatesOf(const Call& call) {
    // Holds the player himself, too, if he is in the room. It stays empty when he is in none.
    std::set<PlayerId> there;
    if (auto room = call.services.online.roomOf(call.player.id))
        for (auto& person : peopleIn(call.services, *room)) there.insert(person.id);
    return there;
}

Receivers receiversOf(const Call& call) {
    auto& services = call.services;
    auto& named = call.request["friend_ids"].items();
    if (named.size() > mostReceivers) throw Refusal(Refusal::badRequest, "no room has so many players");
    const bool isForRoom = truthy(call.request["in_room"]);
    const auto there = isForRoom ? roommatesOf(call) : std::set<PlayerId>();
    Receivers receivers;
    std::set<PlayerId> all;
    for (auto& id : named) {
        auto person = personOf(services, PlayerId(id));
        // Doubles are found by the id of the person, so two ids that lead to the same account
        // count as one. A single bad entry refuses the whole gift.
        if (!person || person->id == call.player.id || !all.insert(person->id).second)
            throw Refusal(Refusal::badRequest, "these cannot get a gift");
        // He is in `all` by now but in neither list. If everybody named has left, the check for an
        // empty `all` still passes, and sendGift refuses with the notice "Nobody else is here
        // now."
        if (isForRoom && !there.contains(person->id)) continue; // he has just left
        // Regulars have no inbox, so the Circle is not asked to make room for them.
        if (services.regulars.find(person->id) || services.circle.makeRoomForGift(person->id))
            receivers.reached.insert(person->id);
        else
            receivers.missed.push_back(person->name);
    }
    if (all.empty()) throw Refusal(Refusal::badRequest, "nobody is to get it");
    return receivers;
}

/// He pays for each who gets it. One gift may answer another, which then leaves his inbox.
Value sendGift(Call& call) {
    auto& [services, request, player, staged] = call;
    auto& gift = giftOf(services, text(request["gift_id"]));
    // An unknown id gives an empty entry from giftOf, which has no such type and is refused here
    // as well.
    if (text(gift["type"]) != "virtual") throw Refusal(Refusal::notAllowed, "there is no such gift for coins");
    const auto receivers = receiversOf(call);
    if (receivers.reached.empty())
        throw Refusal(Refusal::notAllowed, "nobody can get it", Value::record({{"notice", receivers.notice()}}));
    // Those missed cost nothing: at 300 coins, four named and one of them missed come to 900.
    auto cost = whole(gift["cost_coins"]) * static_cast<std::int64_t>(receivers.reached.size());
    if (cost > player.coins) throw Refusal(Refusal::tooPoor, "not enough coins");
    // The refusals in this function stand above this line, so none of them comes after the coins
    // are taken.
    player.coins -= cost;

    auto answered = services.circle.takeGift(player.id, text(request["user_gift_id"]));
    for (auto& receiver : receivers.reached) {
        // Only the receiver who sent the answered gift gets this one as thanks; for the others it
        // is an ordinary gift.
        bool isThanks = PlayerId(answered["sender"]) == receiver;
        deliver(services, player.id, receiver, text(gift["id"]), isThanks);
        if (auto* regular = services.regulars.find(receiver))
            services.company.onGift(services, player, *regular, text(gift["id"]));
    }
    // A plain true means that everybody named got it. Otherwise the client learns who did: with
    // five named and three reached, it gets three ids and the notice.
    if (receivers.reached.size() == request["friend_ids"].size()) return true;
    return Value::record({{"friend_ids", Value::list({receivers.reached.begin(), receivers.reached.end()})},
                          {"notice", receivers.notice()}});
}

Value giftNotifications(Call& call) {
    auto& circle = call.services.circle;
    auto rows = inboxRows(call, circle.gifts(call.player.id), [](Value& row, const Value& gift) {
        row.set("gift_id", gift["gift"]);
        // gift_id above is the kind of gift, and this is the single entry, by which acceptGift
        // finds it.
        row.set("user_gift_id", text(gift["id"]));
        row.set("gifted_back", gift["is_thanks"]);
    });
    circle.sawGifts(call.player.id);
    return rows;
}

/// Pays as much as was put in, and no less than the game shows today.
void pay(Call& call, const Value& gift) {
    // Put in 500 and shown as 800 pays 800; put in 800 and shown as 500 pays 800.
    const auto coins = std::max(whole(gift["coins"]), coinsIn(giftOf(call.services, text(gift["gift"]))));
    if (coins <= 0) throw Refusal(Refusal::badRequest, "there are no coins in it");
    call.player.coins += coins;
}

/// Takes the coins out of a gift, once.
Value acceptGift(Call& call) {
    // The entry leaves the inbox before it is paid, so a second call with the same id finds
    // nothing and gets false.
    auto taken = call.services.circle.takeGift(call.player.id, text(call.request["user_gift_id"]));
    if (!present(taken)) return false;
    pay(call, taken);
    return true;
}

Value activeGifts(Call& call) {
    auto rows = Value::list();
    for (auto& good : call.services.circle.goods(call.player.id, call.services.seconds()))
        rows.push(Value::record({{"gift_id", good.gift}, {"expires_in_secs", good.secondsLeft}}));
    return rows;
}

Value useGift(Call& call) {
    const auto id = text(call.request["gift_id"]);
    auto good = call.services.circle.show(call.player.id, id, call.services.seconds());
    // A gift with a time limit that is not found counts as run out and is answered with 0 seconds.
    // One without a limit can't run out, so he never had it.
    const bool mayBeOver = whole(giftOf(call.services, id)["expires_in_mins"]) > 0;
    if (!good && !mayBeOver) throw Refusal(Refusal::unknown, "he does not have that gift");
    return Value::record({{"expires_in_secs", good ? good->secondsLeft : 0}}); // 0: its time is over
}
} // namespace

void tidyInbox(Call& call) {
    auto& services = call.services;
    auto& player = call.player;
    auto& circle = services.circle;
    const auto isGone = [&](const PlayerId& sender) { return !personOf(services, sender); };
    for (auto& request : circle.requests(player.id))
        if (const PlayerId sender(request["sender"]); isGone(sender)) circle.endRequest(sender, player.id);
    for (auto& invitation : circle.invitations(player.id, services.seconds()))
        if (const PlayerId sender(invitation["sender"]); isGone(sender)) circle.endInvitation(sender, player.id);
    for (auto& gift : circle.gifts(player.id)) {
        const bool hasCoins = whole(gift["coins"]) > 0;
        const bool isOpened = hasCoins && coinsIn(giftOf(services, text(gift["gift"]))) > 0;
        // A gift stays if its sender is still known and it either holds no coins or is of a kind
        // that still shows some. So 500 coins of a vanished kind are taken out and paid, even from
        // a sender who is still there.
        if (!isGone(PlayerId(gift["sender"])) && (!hasCoins || isOpened)) continue;
        circle.takeGift(player.id, text(gift["id"]));
        // pay refuses a gift without coins, and that would break off the tidying, hence the
        // condition.
        if (hasCoins) pay(call, gift);
    }
}

std::span<const Api> giftCalls() {
    static constexpr Api calls[] = {{"Gifts.sendGift", sendGift},
                                    {"Gifts.giftNotifications", giftNotifications},
                                    {"Gifts.acceptGift", acceptGift},
                                    {"Gifts.activeGifts", activeGifts},
                                    {"Gifts.useGift", useGift}};
    return calls;
}

} // namespace zumo::server
