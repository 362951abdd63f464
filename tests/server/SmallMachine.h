#pragma once

#include "runtime/core/Json.h"

#include <filesystem>
#include <fstream>

namespace zumo::server {

/// A machine small enough to know by heart: three reels of six symbols, 8 is wild, 9 the scatter.
inline Value smallMachine(bool allWays = false) {
    auto machine = parseJson(R"({
        "is_new_code": "1",
        "symbols": {"1": {"type": "NORMAL", "pays": {"3": 5}}, "2": {"type": "NORMAL", "pays": {"3": 8}},
                    "3": {"type": "NORMAL", "pays": {"2": 2, "3": 10}}, "8": {"type": "WILD"},
                    "9": {"type": "BONUS", "pays": {"3": 4}}},
        "reels": [["1", "2", "3", "9", "1", "2"], ["1", "2", "8", "3", "1", "9"], ["1", "3", "8", "2", "9", "1"]],
        "lines": [[1, 1, 1], [0, 0, 0], [2, 2, 2]],
        "total_bet_multiplier": 5})");
    machine.set("is_all_way_wins", allWays ? "1" : "0");
    return machine;
}

/// Puts one into a pack, open to all, with more words of its own.
inline void writeSmallMachine(const std::filesystem::path& pack, const std::string& id, const char* more, Value bets) {
    auto machine = smallMachine();
    const auto own = parseJson(more);
    for (auto& [key, value] : own.members()) machine.set(key, value);
    machine.set("id", id);
    machine.set("unlock_level", 1);
    machine.set("denominations", std::move(bets));
    std::ofstream(pack / ("gameserver/machines/" + id + ".json")) << toJson(machine);
}

} // namespace zumo::server
