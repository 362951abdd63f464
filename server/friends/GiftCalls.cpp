#include "server/core/Call.h"
#include "server/friends/Circle.h"
#include "server/friends/Company.h"
#include "server/friends/People.h"
#include "server/friends/Regulars.h"

#include <set>

namespace zumo::server {

namespace {
constexpr std::size_t mostReceivers = 60;   // a full room
constexpr std::size_t mostOfOneSender = 20; // in an inbox

/// What the receiver has looked at gives way to a new gift of the same sender, unless coins are still in it.
bool hasRoom(const Services& services, const PlayerId& sender, const PlayerId& receiver) {
    if (services.regulars.find(receiver)) return true; // they have no inbox
    auto gifts = services.circle.gifts(receiver);
    std::erase_if(gifts, [&](auto& gift) { return PlayerId(gift["sender"]) != sender; });
    if (gifts.size() < mostOfOneSender) return true;
    auto seen = std::find_if(gifts.rbegin(), gifts.rend(), [&](auto& gift) {
        return truthy(gift["seen"]) && text(giftOf(services, text(gift["gift"]))["type"]) != "coins";
    });
    return seen != gifts.rend() && present(services.circle.takeGift(receiver, text((*seen)["id"])));
}

/// He pays for each receiver. One gift may answer another, which then leaves his inbox.
Value sendGift(Call& call) {
    auto& [services, request, player, staged] = call;
    auto& gift = giftOf(services, text(request["gift_id"]));
    if (text(gift["type"]) != "virtual") throw Refusal(Refusal::notAllowed, "there is no such gift for coins");
    auto& named = request["friend_ids"].items();
    if (named.size() > mostReceivers) throw Refusal(Refusal::badRequest, "no room has so many players");
    std::set<PlayerId> receivers;
    for (auto& id : named) {
        auto person = personOf(services, PlayerId(id));
        if (!person || person->id == player.id) continue;
        if (!hasRoom(services, player.id, person->id))
            throw Refusal(Refusal::notAllowed, "too many gifts wait there",
                          Value::record({{"notice", person->name + " has not opened your last gifts yet."}}));
        receivers.insert(person->id);
    }
    if (receivers.empty() || receivers.size() != named.size())
        throw Refusal(Refusal::badRequest, "these cannot get a gift");
    auto cost = whole(gift["cost_coins"]) * static_cast<std::int64_t>(receivers.size());
    if (cost > player.coins) throw Refusal(Refusal::tooPoor, "not enough coins");
    player.coins -= cost;

    auto answered = services.circle.takeGift(player.id, text(request["user_gift_id"]));
    for (auto& receiver : receivers) {
        bool isThanks = PlayerId(answered["sender"]) == receiver;
        deliver(services, player.id, receiver, text(gift["id"]), isThanks);
        if (auto* regular = services.regulars.find(receiver))
            services.company.onGift(services, player, *regular, text(gift["id"]));
    }
    return true;
}

Value giftNotifications(Call& call) {
    auto& circle = call.services.circle;
    auto rows = inboxRows(call, circle.gifts(call.player.id), [](Value& row, const Value& gift) {
        row.set("gift_id", gift["gift"]);
        row.set("user_gift_id", text(gift["id"]));
        row.set("gifted_back", gift["is_thanks"]);
    });
    circle.sawGifts(call.player.id);
    return rows;
}

/// Takes the coins out of a gift, once.
Value acceptGift(Call& call) {
    auto taken = call.services.circle.takeGift(call.player.id, text(call.request["user_gift_id"]));
    if (!present(taken)) return false;
    auto& gift = giftOf(call.services, text(taken["gift"]));
    if (text(gift["type"]) != "coins") throw Refusal(Refusal::badRequest, "there are no coins in it");
    const auto coins = whole(gift["cost"][0]["coins"]);
    if (call.services.regulars.find(PlayerId(taken["sender"])))
        call.player.give(coins);
    else
        call.player.coins += coins; // somebody has bought them
    return true;
}

Value activeGifts(Call& call) {
    auto rows = Value::list();
    for (auto& good : call.services.circle.goods(call.player.id, call.services.seconds()))
        rows.push(Value::record({{"gift_id", good.gift}, {"expires_in_secs", good.secondsLeft}}));
    return rows;
}

Value useGift(Call& call) {
    auto good = call.services.circle.show(call.player.id, text(call.request["gift_id"]), call.services.seconds());
    if (!good) throw Refusal(Refusal::unknown, "he does not have that gift");
    return Value::record({{"expires_in_secs", good->secondsLeft}});
}
} // namespace

std::span<const Api> giftCalls() {
    static constexpr Api calls[] = {{"Gifts.sendGift", sendGift},
                                    {"Gifts.giftNotifications", giftNotifications},
                                    {"Gifts.acceptGift", acceptGift},
                                    {"Gifts.activeGifts", activeGifts},
                                    {"Gifts.useGift", useGift}};
    return calls;
}

} // namespace zumo::server
