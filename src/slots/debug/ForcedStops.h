#pragma once

#include <random>
#include <set>
#include <string>
#include <vector>

namespace zumo {

/// What a tester wants of the next spins, as he has typed it.
struct OutcomeWish {
    std::string lineNum;      ///< on which the symbols land, from 1; 0: anywhere in the window
    std::string symNum;       ///< which symbol
    std::string numOccur;     ///< on how many reels, from the left
    std::string numWilds;     ///< of which so many show a wild symbol instead
    std::string wildIndex;    ///< what the other reels don't show in their top rows, besides the symbol itself
    std::string scatterIndex; ///< reels without a scatter or bonus symbol: "1,5"
    std::string stopPos;      ///< or plainly where the reels stop: "3,0,7"

    bool isGiven() const;
};

/// What the wish is made of.
struct OutcomeReels {
    std::vector<std::vector<std::string>> strips; ///< symbol ids
    std::vector<std::vector<int>> lines;          ///< the row on each reel; the first is line 1
    std::string wild;
    std::set<std::string> scatters; ///< and bonus symbols
    std::size_t rows = 3;
};

struct ForcedStops {
    std::vector<int> stops; ///< empty: as it comes
    int line = 0;
};

/// Finds stops that come to it. A reel that cannot do what is wanted of it stops anywhere.
ForcedStops compose(const OutcomeWish& wish, const OutcomeReels& reels, std::minstd_rand& random);

} // namespace zumo
