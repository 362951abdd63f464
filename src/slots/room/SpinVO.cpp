/*
 * Turns the server's answers into the records that a spin works on: the win, the bonus games it
 * leads to, and the stake of free spins.
 */
#include "slots/room/SpinVO.h"

namespace zumo {

namespace {
/// The server's 0 is a number like any other; only what is missing says nothing.
std::optional<std::int64_t> told(const Value& value) {
    return present(value) ? std::optional(whole(value)) : std::nullopt;
}

// Big is asked first, so an answer with both flags counts as big.
WinVO::Size sizeOf(const Value& answer) {
    if (truthy(answer["isBigWin"])) return WinVO::Size::big;
    return truthy(answer["isMegaWin"]) ? WinVO::Size::mega : WinVO::Size::none;
}
} // namespace

void RoomSpinVO::playFree(std::string id, const Value& record, const ConsoleVO& room) {
    const auto bet = whole(record["bet_per_line"]), lines = whole(record["lines"]);
    bonusGameId = std::move(id);
    pendingId = text(record["pending_id"]);
    isFreeSpin = true;
    maxWinLineAnimationCount = 1;
    earnings = whole(record["feature_earnings"]);
    console->currentBet = bet > 0 ? bet : room.currentBet;
    console->currentLines = console->maxLines = lines > 0 ? static_cast<unsigned>(lines) : room.currentLines;
    console->totalBet = console->currentBet * console->currentLines;
}

BonusWinVO::BonusWinVO(const Value& entry, const Value& pendingBonuses)
    : WinLineVO(entry), bonusGameId(text(entry["bonus_game_id"])), bonusInitData(nullptr) {
    // An older one of its kind may still be owed to him. Their numbers tell which is new.
    const auto number = [](const Value& pending) { return whole(pending["pending_id"]); };
    // Of the records for this bonus game, the one with the highest pending_id stays: with 7, 9 and
    // 8, 7 is taken first, 9 replaces it and 8 does not. Without a match bonusInitData stays null.
    for (auto& pending : pendingBonuses.items())
        if (looselyEqual(pending["bonus_game_id"], entry["bonus_game_id"]) &&
            (!bonusInitData.isRecord() || number(pending) > number(bonusInitData)))
            bonusInitData = pending;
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

// The new total replaces the old one and is not added to it. Balance, xp, stake and the bonus and
// feature data stay as the spin's answer gave them.
void WinVO::addBonus(const Value& answer) {
    totalWin = whole(answer["totalWin"]);
    allowToGamble = whole(answer["allow_to_gamble"]) == 1;
    size = sizeOf(answer);
}

} // namespace zumo
