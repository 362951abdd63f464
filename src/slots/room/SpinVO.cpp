#include "slots/room/SpinVO.h"

namespace zumo {

namespace {
/// The server's 0 is a number like any other; only what is missing says nothing.
std::optional<std::int64_t> told(const Value& value) {
    return present(value) ? std::optional(whole(value)) : std::nullopt;
}
} // namespace

BonusWinVO::BonusWinVO(const Value& entry, const Value& pendingBonuses)
    : WinLineVO(entry), bonusGameId(text(entry["bonus_game_id"])), bonusInitData(nullptr) {
    for (auto& pending : pendingBonuses.items())
        if (looselyEqual(pending["bonus_game_id"], entry["bonus_game_id"])) {
            bonusInitData = pending;
            break;
        }
}

WinVO::WinVO(const Value& answer)
    : coins(told(answer["coins"])),
      xp(told(answer["xp"])),
      totalWin(whole(answer["totalWin"])),
      totalBet(whole(answer["totalBet"])),
      allowToGamble(whole(answer["allow_to_gamble"]) == 1),
      size(truthy(answer["isBigWin"])    ? Size::big
           : truthy(answer["isMegaWin"]) ? Size::mega
                                         : Size::none),
      bonusPendingData(answer["bonus_pending_data"]),
      featureData(answer["feature_data"]) {}

} // namespace zumo
