#include "server/player/Login.h"

#include "runtime/device/SocialToken.h"
#include "server/friends/People.h"
#include "server/host/HostAccount.h"
#include "server/operator/Popups.h"
#include "server/player/Joining.h"
#include "server/tournament/Tournaments.h"

namespace zumo::server {

namespace {
constexpr std::int64_t coinsForConnecting = 5000; // once

/// An installation is known by the ids it made for itself; the account id alone opens nothing.
std::string deviceOf(const Value& request) {
    for (auto key : {"odid", "udid", "android_id"})
        if (auto id = text(request[key]); !id.empty()) return id;
    return "";
}

/// Lets the call's player be this one, or a new one, who gets something to begin with. Tells whether he is new.
bool enter(Call& call, const std::optional<Player>& known, std::int64_t gift = welcomeCoins) {
    auto& player = call.player;
    if (known) {
        player = *known;
        player.isConnected = false;
        player.collectGamble();
        payOwed(call);
        tidyInbox(call);
        payForgottenPrizes(call);
    } else {
        player.coins = player.welcomeLeft = gift;
        player.createdAt = call.services.seconds();
        call.services.players.add(player);
    }
    player.loggedInBefore = std::exchange(player.loggedInAt, call.services.seconds());
    return !known;
}

Value guestLogin(Call& call) {
    auto& players = call.services.players;
    const auto device = deviceOf(call.request);
    if (device.empty()) throw Refusal(Refusal::badRequest, "a guest is known by his device, and this one has no id");
    auto known = players.onDevice(device);
    if (known) known = players.heirOf(known->id);
    if (known) takeInGuests(call.services, *known);
    call.player.device = device;
    bool isNew = enter(call, known);
    return Value::record({{"user_id", call.player.id}, {"new_user", isNew ? 1 : 0}});
}

/// With each guest that he brings he hears what becomes of it, also when he has just heard that of another.
void tellAgainThatGuestsWait(Services& services, const PlayerId& account) {
    for (auto& popup : services.content.popups()) {
        if (!popup.has("guest_waits")) continue;
        auto history = services.popups.of(account, text(popup["id"]));
        history.lastAt = 0;
        services.popups.save(account, text(popup["id"]), history);
    }
}

Value socialLogin(Call& call) {
    auto& request = call.request;
    auto& players = call.services.players;
    auto user = SocialToken::verified(text(request["facebook_access_token"]), call.services.options.socialKey);
    if (!user || user->uid.empty() || user->uid != text(request["facebook_user_id"]))
        throw Refusal(Refusal::notAllowed, "this is no session of the social network");

    auto account = players.ofSocialUser(user->uid);
    auto guest = players.onDevice(deviceOf(request));
    // He may have agreed, and changed his mind while he waited.
    if (guest && account && guest->joins == account->id && guest->id == PlayerId(request["keep_user_id"])) {
        guest->joins = {};
        players.save(*guest);
        call.services.database.makeLasting();
    }
    if (guest && guest->id != PlayerId(request["link_user_id"])) guest.reset();
    if (guest && !guest->isSocial()) call.services.database.makeLasting(); // his game will not ask again
    if (guest && !guest->isSocial() && account) {
        guest->joins = account->id;
        players.save(*guest);
        tellAgainThatGuestsWait(call.services, account->id);
    } else if (guest && !guest->isSocial()) {
        account = guest;
    }
    if (account) takeInGuests(call.services, *account);
    bool isNew = enter(call, account);
    auto bonus = call.player.socialId.empty() ? coinsForConnecting : 0;
    call.player.coins += bonus;
    if (call.player.socialId.empty()) call.player.name = user->name; // later he may call himself something else
    call.player.socialId = user->uid;
    call.player.isConnected = true;
    // A login that is sent again finds the work done, and must hear the same.
    const auto heir = guest ? players.heirOf(guest->id) : std::nullopt;
    const bool isMerged = heir && heir->id == call.player.id;
    return Value::record({{"user_id", call.player.id},
                          {"new_user", isNew ? 1 : 0},
                          {"account_merged", isMerged ? 1 : 0},
                          {"facebook_login_bonus", bonus}});
}

/// The publisher's host answers for its players, who bring their own tokens.
Value hostLogin(Call& call) {
    auto ticket = hostTicketOf(call);
    auto& player = call.player;
    call.services.database.makeLasting();
    player.hostId = ticket.player;
    bool isNew = enter(call, call.services.players.ofHost(ticket.player), 0);
    // Played at a server that is no more, and yet his. Of wins the host knows only what the game says, though: at home
    // nobody but he himself is hurt by that, elsewhere they count when this server has seen them.
    if (isNew) player.coins = call.services.options.isAtHome ? ticket.played : std::min<std::int64_t>(ticket.played, 0);
    followHost(player, ticket);
    if (isNew && !ticket.name.empty()) player.name = ticket.name;
    return Value::record({{"user_id", player.id}, {"new_user", isNew ? 1 : 0}});
}
} // namespace

Value login(Call& call) {
    auto mode = text(call.request["mode"]);
    if (mode == "device") return text(call.request["qel_user_id"]).empty() ? guestLogin(call) : hostLogin(call);
    if (mode == "facebook") return socialLogin(call);
    throw Refusal(Refusal::badRequest, fmt::format("there is no login by \"{}\"", mode));
}

} // namespace zumo::server
