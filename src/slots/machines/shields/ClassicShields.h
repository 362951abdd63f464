#pragma once

#include "slots/machines/shields/Shields.h"

namespace zumo {

// In classic rooms nothing flies. The numbers stand on the reels for a while, then the column lights up.

class ActionShowClassicBadges final : public ShieldAction {
    void execute() override { show(ActionPreUpdateAccumulatorRt::PREUPDATE_COUNT, 2.6); }
};

class ActionLightClassicColumn final : public ShieldAction {
    void execute() override;
};

void installClassicShields(Manners& manners);

} // namespace zumo
