#include "slots/room/SpinVO.h"

namespace zumo {

namespace {
/// The server's 0 is a number like any other; only what is missing says nothing.
std::optional<std::int64_t> told(const Value& value) {
    return present(value) ? std::optional(whole(value)) : std::nullopt;
}

WinVO::Size sizeOf(const Value& answer) {
    if (truthy(answer["isBigWin"])) return WinVO::Size::big;
    return truthy(answer["isMegaWin"]) ? WinVO::Size::mega : WinVO::Size::none;
}
} // namespace

void RoomSpinVO::playFree(std::string id, const Value& record) {
    bonusGameId = std::move(id);
    pendingId = text(record["pending_id"]);
    isFreeSpin = true;
    maxWinLineAnimationCount = 1;
    console->currentBet = whole(record["bet_per_line"]);
    console->currentLines = console->maxLines = static_cast<unsigned>(whole(record["lines"]));
    console->totalBet = console->currentBet * console->currentLines;
}

BonusWinVO::BonusWinVO(const Value& entry, const Value& pendingBonuses)
    : WinLineVO(entry), bonusGameId(text(entry["bonus_game_id"])), bonusInitData(nullptr) {
    // An older one of its kind may still be owed to him. The newest stands last.
    for (auto& pending : pendingBonuses.items())
        if (looselyEqual(pending["bonus_game_id"], entry["bonus_game_id"])) bonusInitData = pending;
}

WinVO::WinVO(const Value& answer)
    : coins(told(answer["coins"])),
      xp(told(answer["xp"])),
      totalWin(whole(answer["totalWin"])),
      totalBet(whole(answer["totalBet"])),
      allowToGamble(whole(answer["allow_to_gamble"]) == 1),
      size(sizeOf(answer)),
      bonusPendingData(answer["bonus_pending_data"]),
      featureData(answer["feature_data"]) {}

void WinVO::addBonus(const Value& answer) {
    totalWin = whole(answer["totalWin"]);
    allowToGamble = whole(answer["allow_to_gamble"]) == 1;
    size = sizeOf(answer);
}

} // namespace zumo
