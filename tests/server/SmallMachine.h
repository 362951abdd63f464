#pragma once

#include "runtime/core/Json.h"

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

} // namespace zumo::server
