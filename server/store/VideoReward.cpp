/*
 * Credits the coins of a watched video when the report's signature fits its text, with the
 * showing's id as the key that keeps it from being paid twice.
 */
#include "server/store/VideoReward.h"

#include "runtime/core/Digest.h"
#include "server/store/Credits.h"

namespace zumo::server {

bool creditVideo(Services& services, const Value& report) {
    auto said = text(report["reward"]);
    if (!isSignature(text(report["signature"]), said, services.options.storeKey)) return false;
    auto reward = parseJson(said, "reward");
    auto player = services.players.heirOf(PlayerId(reward["user"]));
    auto id = text(reward["id"]);
    if (!player || id.empty()) return false;
    if (!services.credits.ownerOf(id).empty()) return true; // reported again

    // Coins and credit are committed together: if the coins were saved without the credit, the
    // next report would pay them again.
    Database::Transaction transaction(services.database, Database::lasting);
    auto coins = std::max<std::int64_t>(whole(reward["coins"]), 0);
    player->coins += coins;
    services.players.save(*player);
    services.credits.add(
        {.id = id, .player = player->id, .product = "video", .coins = coins, .at = services.seconds()});
    transaction.commit();
    return true;
}

} // namespace zumo::server
