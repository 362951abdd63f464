/*
 * Decides, reel by reel, which sounds to play for trigger symbols that have come to rest, and
 * counts them across the reels. The room's "payline" setting chooses the rule. Reels must be asked
 * in order from 0 after begin(), since each answer builds on the count so far.
 */
#include "slots/classic/ClassicFinds.h"

namespace zumo {

namespace {
constexpr int none = -1;

int firstRowOf(const ReelVO& reel, const std::string& symbolId) {
    for (int row = 0; row < reel.rows; ++row)
        if (reel.shownIn(row).shown().id == symbolId) return row;
    return none;
}
bool contains(const std::vector<int>& list, int number) { return std::ranges::find(list, number) != list.end(); }
} // namespace

void ClassicFinds::begin() {
    _found = 0;
    _lines.clear();
}

std::vector<int> ClassicFinds::on(const ReelVO& reel) {
    constexpr int reels = 5, wanted = 3;
    const auto mode = whole(settings["payline"]);
    std::vector<int> sounds;
    for (auto& trigger : triggers) {
        const int row = firstRowOf(reel, trigger.symbolId);
        const bool counts = contains(trigger.reels, reel.id) && contains(trigger.rows, row);
        if (mode == anywhere) {
            // Sounds only while three can still be reached: with none found, reel 2 counts (0 + 5
            // - 2 = 3) but reel 3 does not.
            if (counts && _found + reels - reel.id >= wanted) sounds.push_back(_found++);
        } else if (mode == everyOtherReel) {
            // Reels 0, 2 and 4 need 0, 1 and 2 finds before them. Sounds are numbered from 1 here,
            // from 0 in the other modes.
            if (counts && reel.id % 2 == 0 && _found >= reel.id / 2) sounds.push_back(++_found);
        } else if (row != none && continuesLine(reel.id, row)) {
            sounds.push_back(_found++);
        }
    }
    return sounds;
}

bool ClassicFinds::continuesLine(int reel, int row) {
    // Every reel before this one must have had its find: reel 2 needs a count of 2.
    if (_found != reel && reel > 0) return false;
    if (reel == 0) {
        _lines.clear();
        for (auto& [number, line] : room->assets()["paylines"].members()) _lines.push_back(line["reelwise_positions"]);
    }
    // Reel 0 starts with all paylines; each reel then drops those that pass through another row.
    std::erase_if(_lines, [&](auto& rows) { return !looselyEqual(rows[reel], row); });
    return !_lines.empty();
}

} // namespace zumo
