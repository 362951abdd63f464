/*
 * Reads one win from the server's answer and tells, reel by reel, which rows it covers, from flags
 * for scatter wins and from the payline for line wins.
 */
#include "slots/reels/WinLineVO.h"

namespace zumo {

namespace {
WinMode modeNamed(const std::string& name) {
    if (name == "line") return WinMode::line;
    if (name == "lineAllWay") return WinMode::lineAllWay;
    if (name == "scatter") return WinMode::scatter;
    // An unknown mode is no error, but rowsOn() then finds no rows.
    return WinMode::other;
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
      wildUsed(looselyEqual(entry["wild_used"], 1)),
      message(text(entry["scroll_message"])),
      messageColor(static_cast<std::uint32_t>(number(entry["scroll_message_color"], 0))) {
    for (auto& row : entry["payline"].items()) payline.push_back(static_cast<int>(whole(row)));
}

// Reels count from 0. A line win with a count of 3 gives one row each on reels 0 to 2 and none on
// reel 3; scatter flags of 0, 1, 1 give rows 1 and 2.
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

} // namespace zumo
