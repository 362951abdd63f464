#include "server/player/TimedBonus.h"

#include "server/core/Call.h"

namespace zumo::server {

namespace {
/// Answers with nothing but the number of coins.
Value getBonus(Call& call) {
    auto now = call.services.seconds();
    if (auto left = TimedBonus::secondsLeft(call.player, now); left > 0)
        throw Refusal(Refusal::tooEarly, fmt::format("{} seconds too early", left));
    auto coins = TimedBonus::coins(call.player);
    call.player.coins += coins;
    call.player.bonusAt = now;
    return coins;
}

/// What the next one holds, whether it is due or not.
Value getBonusValue(Call& call) { return Value::record({{"user_bonus_value", TimedBonus::coins(call.player)}}); }
} // namespace

std::span<const Api> timedBonusCalls() {
    static constexpr Api calls[] = {{"Bonus.getBonus", getBonus}, {"Bonus.getBonusValue", getBonusValue}};
    return calls;
}

} // namespace zumo::server
