#pragma once

#include "slots/machines/cascades/Cascades.h"

namespace zumo {

/// In classic rooms the boards follow in a pace of their own, and the ladder celebrates what they win.
class ClassicCascadeRoomModel final : public Ext_BL_14_RoomModel {
    const CascadePace& pace() const override;
    ActionList getSpinResultActionList(const SpinVO& spin) const override;
    ActionList getBonusActionList(const Ref<BonusTrigger>& bonus) const override;
};

/// The room keeps the music of its first bonus game, unless its own makes way for the reels.
class ActionKeepMusic final : public BonusAction {
    void execute() override;
};

void installClassicCascades(Manners& manners);

} // namespace zumo
