/*
 * Turns the server's loosely typed answer to a spin into wins with typed fields. The constructors
 * read the answer once, with bonus wins built on top of line wins, and afterwards the mode decides
 * how the rows that a win covers are found. Numbers that may be missing stay optional, so that
 * later steps can tell a balance of 0 from no balance at all.
 */
#include "slots/spin/SpinVO.h"

namespace zumo {

namespace {
WinMode modeNamed(const std::string& name) {
    if (name == "line") return WinMode::line;
    if (name == "lineAllWay") return WinMode::lineAllWay;
    if (name == "scatter") return WinMode::scatter;
    return WinMode::other;
}

/// The server's 0 is a number like any other; only what is missing says nothing.
std::optional<std::int64_t> told(const Value& value) {
    return present(value) ? std::optional(whole(value)) : std::nullopt;
}
} // namespace

WinLineVO::WinLineVO(const Value& entry)
    : symbolId(text(entry["symbol_id"])),
      symbolType(text(entry["symbol_type"])),
      mode(modeNamed(text(entry["mode"]))),
      paylineNumber(static_cast<int>(whole(entry["payline_number"]))),
      count(static_cast<int>(whole(entry["count"]))),
      pays(whole(entry["pays"])),
      highlight(entry["highlight"]),
      wildUsed(looselyEqual(entry["wild_used"], 1)) {
    for (auto& row : entry["payline"].items()) payline.push_back(static_cast<int>(whole(row)));
}

// A scatter win reads its own flags: 0, 1, 1 on a reel give rows 1 and 2. A line win gives one row
// per reel, and only on its first reels: with a count of 3, reels 0 to 2 answer with their payline
// row and reel 3 with nothing.
std::vector<int> WinLineVO::rowsOn(int reel) const {
    std::vector<int> rows;
    if (mode == WinMode::scatter) {
        auto& flags = highlight[reel];
        for (std::size_t row = 0; row < flags.size(); ++row)
            if (looselyEqual(flags[row], 1)) rows.push_back(static_cast<int>(row));
    } else if (mode != WinMode::other && reel < count && reel < static_cast<int>(payline.size())) {
        rows.push_back(payline[static_cast<std::size_t>(reel)]);
    }
    return rows;
}

// Takes the first pending bonus with the same id; without a match the init data stays null.
BonusWinVO::BonusWinVO(const Value& entry, const Value& pendingBonuses)
    : WinLineVO(entry), bonusGameId(text(entry["bonus_game_id"])), bonusInitData(nullptr) {
    for (auto& pending : pendingBonuses.items())
        if (looselyEqual(pending["bonus_game_id"], entry["bonus_game_id"])) {
            bonusInitData = pending;
            break;
        }
}

// The big flag is asked first, so an answer that sets both flags counts as big.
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
