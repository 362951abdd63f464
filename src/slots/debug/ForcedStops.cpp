/*
 * Turns a typed wish into one stop for each reel. Typed stop positions win over everything else.
 * Otherwise each reel gets a test that depends on its place and on the wish, and anyStop draws at
 * random among the stops that pass it.
 */
#include "slots/debug/ForcedStops.h"

#include "runtime/core/Value.h"
#include "slots/reels/MachineRecords.h"

namespace zumo {

namespace {
// Negative input counts as 0, so the cast can't turn it into a huge number.
std::size_t countOf(const std::string& typed) {
    return static_cast<std::size_t>(std::max<std::int64_t>(0, whole(Value(typed))));
}

/// One of the stops at which the reel is as it should be, or any.
int anyStop(std::size_t length, const std::function<bool(std::size_t)>& fits, std::minstd_rand& random) {
    std::vector<std::size_t> stops;
    for (std::size_t stop = 0; stop < length; ++stop)
        if (fits(stop)) stops.push_back(stop);
    // No stop fits, so any will do. The length must be above 0, as it is the divisor.
    if (stops.empty()) return static_cast<int>(random() % length);
    return static_cast<int>(stops[random() % stops.size()]);
}
} // namespace

bool OutcomeWish::isGiven() const {
    const bool hasSymbols = !lineNum.empty() && !symNum.empty() && !numOccur.empty();
    return hasSymbols || !scatterIndex.empty() || !stopPos.empty();
}

ForcedStops compose(const OutcomeWish& wish, const OutcomeReels& reels, std::minstd_rand& random) {
    ForcedStops outcome;
    if (!wish.isGiven()) return outcome;
    if (!wish.stopPos.empty()) {
        for (auto& stop : splitList(wish.stopPos)) outcome.stops.push_back(static_cast<int>(countOf(stop)));
        // Surplus stops are cut off, but missing ones aren't added: "3,0,7" on five reels gives
        // three stops.
        if (outcome.stops.size() > reels.strips.size()) outcome.stops.resize(reels.strips.size());
        return outcome;
    }
    const auto line = std::min(countOf(wish.lineNum), reels.lines.size());
    const auto occurs = std::min(countOf(wish.numOccur), reels.strips.size());
    std::vector<std::string> wanted(occurs, wish.symNum);
    // With three occurrences and one wild this gives wild, symbol, symbol; the shuffle then
    // decides which reel gets the wild.
    std::fill_n(wanted.begin(), std::min(countOf(wish.numWilds), occurs), reels.wild);
    std::ranges::shuffle(wanted, random);
    auto& unwanted = wish.wildIndex.empty() ? reels.wild : wish.wildIndex;

    std::vector<bool> withoutScatter(reels.strips.size());
    for (auto& number : splitList(wish.scatterIndex))
        if (auto reel = countOf(number); reel > 0 && reel <= withoutScatter.size()) withoutScatter[reel - 1] = true;

    for (std::size_t reel = 0; reel < reels.strips.size(); ++reel) {
        auto& strip = reels.strips[reel];
        // The strip is a ring: on 30 symbols, stop 29 plus row 2 is position 1.
        auto symbol = [&](std::size_t position) -> auto& { return strip[position % strip.size()]; };
        auto fits = [&](std::size_t stop) {
            // Comes first, so on such a reel the wanted symbol is not looked for, even among the
            // first ones.
            if (withoutScatter[reel]) {
                for (std::size_t row = 0; row < reels.rows; ++row)
                    if (reels.scatters.contains(symbol(stop + row))) return false;
                return true;
            }
            if (reel >= occurs) return symbol(stop) != unwanted && symbol(stop) != wish.symNum;
            // If the line runs through row 1 here, the wanted symbol must lie one position after
            // the stop.
            if (line > 0) return symbol(stop + static_cast<std::size_t>(reels.lines[line - 1][reel])) == wanted[reel];
            for (std::size_t row = 0; row < reels.rows; ++row)
                if (symbol(stop + row) == wanted[reel]) return true;
            return false;
        };
        outcome.stops.push_back(anyStop(strip.size(), fits, random));
    }
    outcome.line = static_cast<int>(line);
    return outcome;
}

} // namespace zumo
