#include "server/machine/BonusGames.h"

namespace zumo::server {

/// Six kinds of flying saucers bear six numbers, and each shot hits one of them. The player wins their sum, in bets per
/// line; when he fires is his own affair.
///
///     bonus 5 alien-shots
///         values 5 10 20 30 50 100     of the smallest ships first
///         shots 5 7 9                  more for a better win
void alienShots(BonusDeal& deal) {
    constexpr std::size_t kinds = 6;
    const auto values = deal.list("values");
    if (values.size() != kinds) deal.machine.fail("there are {} kinds of ships", kinds);
    auto picks = Value::list();
    std::int64_t hits = 0;
    for (auto shots = deal.number("shots"); shots > 0; --shots) hits += whole(picks.push(deal.pick("values")));
    deal.record.set("list", values);
    deal.record.set("picks", picks);
    deal.record.set("feature_earnings", hits * deal.bet.perLine);
}

} // namespace zumo::server
