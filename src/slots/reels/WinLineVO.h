#pragma once

#include "runtime/core/Object.h"
#include "runtime/core/Value.h"

namespace zumo {

/// Where a win lies, which decides how the reels show it.
enum class WinMode { other, line, lineAllWay, scatter };

/// One win of a spin.
struct WinLineVO : Object {
    explicit WinLineVO(const Value& entry);

    std::string symbolId;
    std::string symbolType; ///< "NORMAL", "WILD", "SCATTER", "BONUS" or "QUICKPAY"
    WinMode mode;
    int paylineNumber; ///< 0: on no line
    int count;         ///< symbols of the win; on lines also the reels from the first
    std::int64_t pays;
    std::vector<int> payline; ///< the row on each reel, of line wins
    Value highlight;          ///< for each reel a flag for each row, of scatter wins
    bool wildUsed;
    std::string message;        ///< what is said instead of the pays
    std::uint32_t messageColor; ///< 0: white

    bool triggersBonus() const { return symbolType == "BONUS" || symbolType == "QUICKPAY"; }
    /// The winning rows of a reel, from the top.
    std::vector<int> rowsOn(int reel) const;
};

} // namespace zumo
