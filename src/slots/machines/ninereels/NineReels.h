#pragma once

#include "slots/bonus/BonusGames.h"
#include "slots/reels/SlotMachineView.h"
#include "slots/room/RoomModel.h"
#include "slots/spin/BonusActions.h"

// BSD_10: Nine Lunches
namespace zumo {

/// A machine with two bonus games that have machines of their own: nine little reels that spin as one, and a copy of
/// its own reels whose wins count three times.
void installNineReels(SlotRoomExtendedVersions& machines, BonusGames& games);

class Ext_Room_BSD_10_RoomModel final : public RoomModel {
public:
    int bonusMachine3x3Id = -1; ///< of the nine reels, while they are there

    ActionList getSpinResultActionList(const SpinVO& spin) const override;

protected:
    std::string_view tileParam(int machineId) const override;
    std::string_view borderParam(int machineId) const override;
};

/// The spins of both bonus games tell what each of them has won.
class Ext_Room_BSD_10_ActionUpdateWinnings final : public ActionUpdateBonusFreeSpinWin {
public:
    Ext_Room_BSD_10_ActionUpdateWinnings() { addsUp = true; }
};

/// Nine reels with a strip each, of which one symbol is seen. They stand in three columns and are counted column by
/// column, from the top.
class Ext_Room_BSD_10_BonusMachine3x3Model final : public SlotMachineModel {
public:
    static constexpr int rows = 3;

    MachineSpinVO getSpinVO() const override;
    const Class* viewClass() const override;

protected:
    void arrangeReel(ReelVO& reel) const override;
};

class Ext_Room_BSD_10_BonusMachine3x3View final : public SlotMachineView {
public:
    /// The cells of each line, by its number: [{column: row}, ...].
    void setLines(Value cells) { _cells = std::move(cells); }
    void playWinLine(const WinLineVO& win) override;

private:
    Value _cells;
};

} // namespace zumo
