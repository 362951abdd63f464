#pragma once

#include "slots/spin/NewerSteps.h"

namespace zumo {

/// The order of classic rooms: the player has his coins, and the reels, before his win is shown. Bonus games come after
/// the lines.
class ClassicSteps final : public NewerSteps {
    ActionList result(const SpinVO& spin) const override;
};

} // namespace zumo
