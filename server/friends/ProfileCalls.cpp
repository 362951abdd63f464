/*
 * Shows a player his own figures, lets him change his name and pays two rewards that can be had
 * once. The rewards rest on named marks in the Circle: markDone tells whether a mark is new, and
 * coins are added only when it is. The one for fans takes two steps, as initiateUserEvent has to
 * set "fan" before getEventCompletionStatus will pay.
 */
#include "server/core/Call.h"
#include "server/friends/Circle.h"
#include "server/friends/People.h"
#include "server/operator/Popups.h"

namespace zumo::server {

namespace {
constexpr std::int64_t coinsForFans = 1000, coinsForGuests = 2000; // once

Value getProfileData(Call& call) {
    auto& player = call.player;
    return Value::record({{"level_title", titleOf(player.level)},
                          {"coins", player.coins},
                          {"level", std::to_string(player.level)},
                          {"number_of_friends", friendCountOf(call.services, player.id)},
                          {"bonus_events_played", player.bonusGames},
                          {"life_time_winnings", player.coinsWon}});
}

/// A new name: others will read it.
Value updateData(Call& call) {
    auto name = text(call.request["name"]);
    auto isBlank = [](unsigned char letter) { return letter == ' '; };
    while (!name.empty() && isBlank(name.back())) name.pop_back();
    // The end was trimmed above and this trims the start, so "  Ann Lee " becomes "Ann Lee". A
    // name of nothing but spaces ends up empty and is refused below.
    name.erase(name.begin(), std::ranges::find_if_not(name, isBlank));
    // Of the bytes of a letter only the first counts.
    auto length = std::ranges::count_if(name, [](unsigned char byte) { return (byte & 0xC0) != 0x80; });
    // The bytes are compared as unsigned: where char is signed, those of letters beyond ASCII
    // would be negative, fall below the space and be refused as control characters.
    if (name.empty() || length > longestName || std::ranges::any_of(name, [](unsigned char c) { return c < ' '; }))
        throw Refusal(Refusal::badRequest, "this is no name");
    call.player.name = name;
    return true;
}

/// He has looked at the game's page in the social network.
Value initiateUserEvent(Call& call) {
    if (text(call.request["event"]) == "fb_fan") call.services.circle.markDone(call.player.id, "fan");
    return true;
}
Value getEventCompletionStatus(Call& call) {
    auto& circle = call.services.circle;
    // The refusal takes the mark back.
    if (circle.markDone(call.player.id, "fan")) throw Refusal(Refusal::notAllowed, "he has not looked");
    // A second mark for the payment: the first call gets 1000 coins, and later ones get a row with
    // 0.
    if (!circle.markDone(call.player.id, "fan paid")) return Value::list({Value::record({{"coins", 0}})});
    call.player.coins += coinsForFans;
    return Value::list({Value::record({{"coins", coinsForFans},
                                       {"title", "Thank You!"},
                                       {"message", grouped(coinsForFans) + " coins for a true fan!"}})});
}

/// A link has opened the game. Those in friends' stories and letters say so.
Value acceptFeed(Call& call) {
    if (!text(call.request["params"]).ends_with("feed=friend")) return nullptr;
    // Set only after the link has been checked, so opening the game by another link does not use
    // up the reward.
    if (!call.services.circle.markDone(call.player.id, "came by a friend")) return nullptr;
    call.player.coins += coinsForGuests;
    return Value::record(
        {{"coins", coinsForGuests},
         {"title", "WELCOME!"},
         {"message", fmt::format("A friend sent you our way: here are {} coins!", grouped(coinsForGuests))}});
}
} // namespace

std::span<const Api> profileCalls() {
    static constexpr Api calls[] = {{"User.getProfileData", getProfileData},
                                    {"User.updateData", updateData},
                                    {"User.initiateUserEvent", initiateUserEvent},
                                    {"User.getEventCompletionStatus", getEventCompletionStatus},
                                    {"Requests.acceptFeed", acceptFeed}};
    return calls;
}

} // namespace zumo::server
