#pragma once

#include "slots/room/Finds.h"

namespace zumo {

/// In classic rooms all such symbols are counted together, and some rooms look for them on one line, or on every other
/// reel only.
class ClassicFinds final : public Finds {
public:
    void begin() override;
    std::vector<int> on(const ReelVO& reel) override;

private:
    enum Mode { anywhere = 0, everyOtherReel = 2 }; ///< all other numbers mean: on a line
    bool continuesLine(int reel, int row);

    int _found = 0;
    std::vector<Value> _lines; ///< those on which all reels so far have one, as their rows
};

} // namespace zumo
