#pragma once

#include "slots/machines/shields/Shields.h"

namespace zumo {

// In classic rooms nothing flies. The numbers stand on the reels for a while, then the column lights up.

class ClassicShieldRoomModel final : public Ext_Room_RT_12_RoomModel {
    ActionList getBonusActionList(const Ref<BonusTrigger>& bonus) const override;
};

class ClassicShieldMediator final : public Ext_RT_12_ShieldAccumulatorMediator {
    const char* none() const override;
    void collect(const Value& jackpot) override;
};

class ClassicShieldAction : public ShieldAction {
    /// Answers tell only those that count.
    bool hasSome() const override { return !jackpot()["wins"].empty(); }
};

class ActionShowClassicBadges final : public ClassicShieldAction {
    void execute() override { show(ActionPreUpdateAccumulatorRt::PREUPDATE_COUNT, 2.6); }
};

class ActionLightClassicColumn final : public ClassicShieldAction {
    void execute() override;
};

void installClassicShields(Manners& manners);

} // namespace zumo
