/*
 * Reads the count, earnings and multiplier of free spins from the server's record; the other
 * fields keep their defaults.
 */
#include "slots/room/FreeSpins.h"

namespace zumo {

FreeSpinsVO::FreeSpinsVO(std::string bonusGameId, const Value& record)
    : bonusGameId(std::move(bonusGameId)),
      record(record),
      pending(static_cast<int>(whole(record["feature_pending_count"]))),
      earnings(whole(record["feature_earnings"])),
      multiplier(static_cast<int>(whole(record["multiplier"]))) {}

} // namespace zumo
