#pragma once

#include "slots/machines/cascades/Cascades.h"

namespace zumo {

/// In classic rooms the boards follow in a pace of their own, each with the sound of its win, and the ladder celebrates
/// what they win.
class ClassicCascadeRoomModel final : public Ext_BL_14_RoomModel {
    const CascadePace& pace() const override;
    ActionList fall(std::size_t board, bool isFree) const override;
    ActionList getSpinResultActionList(const SpinVO& spin) const override;
    ActionList getBonusActionList(const Ref<BonusTrigger>& bonus) const override;
    std::string_view borderParam(int machineId) const override { return RoomModel::borderParam(machineId); }
};

/// The same sounds as for a whole spin.
class ActionPlayBoardSound final : public ActionPlayGradedWinSound {
    std::int64_t won() const override { return result().totalWin; }
};

/// The bar names what the board pays, and a bonus game only when the last one lies there. Music that makes way for
/// reels does so again.
class ClassicFall final : public Ext_BL_14_ActionPlayWinLineAnimation {
    void tellBoard() override;
    void blast() override;
    Inject<RoomMusic> _music;
};

/// The room keeps the music of its first bonus game, unless its own makes way for the reels.
class ActionKeepMusic final : public BonusAction {
    void execute() override;
};

void installClassicCascades(Manners& manners);

} // namespace zumo
