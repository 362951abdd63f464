/*
 * Answers the calls by which a client reads the player's state and completes his level. get and
 * levelUp change the record in the Call and don't save it themselves. levelOf describes the
 * current level both after a rise and in a refusal, so levelUp changes the player first and
 * describes him afterwards. playerCalls hands out the table that joins the names of the calls to
 * their handlers.
 */
#include "server/freeplays/FreePlays.h"
#include "server/friends/Circle.h"
#include "server/friends/People.h"
#include "server/player/Levels.h"
#include "server/player/Login.h"
#include "server/player/TimedBonus.h"
#include "server/startup/Startup.h"
#include "server/store/Catalogue.h"
#include "server/store/Credits.h"
#include "server/store/VideoReward.h"

#include <fmt/chrono.h>

namespace zumo::server {

namespace {
/// Who has found his way about, and has never bought coins, may earn them. Without the key no video would be paid.
bool isOfferedVideos(const Call& call) {
    // The two cheap tests come first, so purchases are looked up only with a key set and from
    // level 3 on. A single purchase ends the offer.
    return !call.services.options.storeKey.empty() && call.player.level >= 3 &&
           call.services.credits.paidBy(call.player.id).purchases == 0;
}

/// What those who count the players want to know of each.
Value historyOf(const Call& call) {
    auto& player = call.player;
    // Weeks and days are those of UTC. %G belongs to %V, the ISO week: 1 January 2021 lies in week
    // 53 of 2020 and gives 2020_53, where %Y would give 2021_53.
    auto created = fmt::gmtime(static_cast<std::time_t>(player.createdAt));
    constexpr std::int64_t hour = 3600, range = 10;
    // Levels go in tens that begin with 1: level 10 gives 9 / 10 * 10 + 1 = 1 and so 1_10, level
    // 11 gives 11_20.
    auto first = (player.level - 1) / range * range + 1;
    auto history = Value::record({{"created_at_week", fmt::format("{:%G_%V}", created)},
                                  {"day_of_year", fmt::format("{:%j}", created)},
                                  {"level_range", fmt::format("{}_{}", first, first + range - 1)},
                                  {"is_whale", call.services.credits.paidBy(player.id).purchases > 0 ? 1 : 0},
                                  {"login_after_days", (player.loggedInAt - player.createdAt) / (24 * hour)}});
    // Without an earlier login the difference would be the hours since 1970, so the key is left
    // out.
    if (player.loggedInBefore > 0) history.set("login_after_hours", (player.loggedInAt - player.loggedInBefore) / hour);
    return history;
}

Value get(Call& call) {
    auto& player = call.player;
    // This must come before the coins are read below, or the answer would be short by the stake of
    // an open gamble. So the call changes the player, though it looks like a mere question.
    player.collectGamble();
    const Level level{player.level};
    auto& services = call.services;
    auto now = services.seconds();
    auto userinfo = Value::record({{"fname", player.name},
                                   {"name", player.name},
                                   {"profile", Value::record({{"image_url", pictureOf(services, player)}})},
                                   {"number_of_friends", friendCountOf(services, player.id)},
                                   {"friend_code", player.id},
                                   {"gender", ""},
                                   {"level", std::to_string(player.level)},
                                   {"coins", player.coins},
                                   {"gems", player.gems},
                                   {"xp", player.xp},
                                   {"promo", ""},
                                   {"lifetime_bonus_games_played", player.bonusGames},
                                   {"lifetime_coins_won", player.coinsWon},
                                   {"lifetime_spins_count", player.spins},
                                   {"last_bonus_collected_at", player.bonusAt},
                                   {"last_logged_in_at", player.loggedInAt}});
    if (auto gift = services.circle.shown(player.id, now))
        userinfo.set("profile_gift_icon",
                     Value::record({{"gift_id", gift->gift}, {"expires_in_secs", gift->secondsLeft}}));
    // Experience starts at 0 in each level, so the lower bound is 0 and the upper one is what this
    // level alone takes. install_days runs until now, while login_after_days in historyOf ends at
    // the last login.
    return Value::record({{"in_app_items", services.catalogue.offer(player, now)},
                          {"userinfo", userinfo},
                          {"current_level_max_xp", level.xp()},
                          {"current_level_min_xp", 0},
                          {"level_title", titleOf(player.level)},
                          {"server_time", now},
                          {"denominations", allowedBets(player.level)},
                          {"login_bonus_interval", TimedBonus::interval},
                          {"login_bonus_ttl", TimedBonus::secondsLeft(player, now)},
                          {"vertica_startup_params",
                           Value::record({{"install_days", (now - player.createdAt) / 86400}, {"is_test_user", 0}})},
                          {"ads", Value::record({{"is_eligible_for_ads", isOfferedVideos(call) ? 1 : 0},
                                                 {"reward", videoReward},
                                                 {"custom_id", player.id}})},
                          {"default_room_id", 0},
                          {"coin_discount", 0},
                          {"gift_coin_discount", 0},
                          {"urchin", historyOf(call)},
                          {"ios", Value::record({{"enabled", 0}, {"token", nullptr}})},
                          {"used_purchasable_items", Value::list()}});
}

Value getStartupFlags(Call& call) { return startupFlags(call.services); }

/// Machines that the new level opens want to be tried.
void giveFreePlays(const Call& call) {
    constexpr std::int64_t count = 5;
    // A room counts only at exactly the level that opens it, so lower ones aren't given again at
    // each rise. The level has to be raised before this runs.
    for (auto& room : call.services.content.rooms())
        if (room.unlockLevel == call.player.level && !room.isTournament() && !room.isClassic() &&
            whole(room.settings["is_high_roller"]) != 1)
            call.services.freePlays.give(call.player.id, room.id, count);
}

/// The player's level. The machine that he plays, if any, says which of its bets that opens.
Value levelOf(const Call& call) {
    const Level level{call.player.level};
    // An id that names no room leaves this null, and the bets then follow from the level alone.
    auto* room = call.services.content.room(text(call.request["room_id"]));
    auto bets = room ? allowedBets(room->settings, level.number) : allowedBets(level.number);
    // The last bet passes for the highest, so allowedBets has to give them in rising order, and at
    // least one.
    return Value::record({{"current_level", level.number},
                          {"max_bet", bets[bets.size() - 1]},
                          {"denominations", bets},
                          {"current_level_min_xp", 0},
                          {"current_level_max_xp", level.xp()}});
}

/// A client that has missed an earlier answer asks too early. It hears where he stands, or it would ask for ever.
Value levelUp(Call& call) {
    auto& player = call.player;
    // Reaching the bound isn't enough: if the level takes 500, then 500 is refused and 501 goes
    // through.
    if (player.xp <= Level{player.level}.xp())
        throw Refusal(Refusal::tooEarly, "the level is not complete", levelOf(call));
    const Level reached{++player.level};
    // Experience beyond the bound is dropped, not carried over, so one call raises him by one
    // level.
    player.xp = 0;
    // The bonus is that of the new level, reckoned from what he staked in the old one. The
    // exchange clears the stakes in the same step, so that they don't count again for the next.
    const auto bonus = reached.bonus(std::exchange(player.staked, 0));
    player.coins += bonus;
    // This and levelOf read the level from the player, so both have to follow the rise.
    giveFreePlays(call);
    auto answer = levelOf(call);
    answer.set("level_up_bonus", bonus);
    answer.set("store_change_required", 1);
    return answer;
}
} // namespace

std::span<const Api> playerCalls() {
    // The span only points to the array, which has to be static to outlive the function.
    static constexpr Api calls[] = {{"User.login", login, Api::login},
                                    {"User.get", get},
                                    {"User.getStartupFlags", getStartupFlags},
                                    {"UserLevel.levelUp", levelUp}};
    return calls;
}

} // namespace zumo::server
