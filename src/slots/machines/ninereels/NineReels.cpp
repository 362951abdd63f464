/*
 * Defines how the machine with the nine-reel bonus looks, spins and shows its wins, and registers
 * it with both of its bonus games. Bonus3x3Mediator adds the nine reels as a second machine and
 * keeps its id in the room model, which from then on answers differently for that machine. The
 * reel model places the nine reels and times their stops, and names the view class. That view
 * needs the cells from setLines before it can mark a line.
 */
#include "slots/machines/ninereels/NineReels.h"

#include "slots/machines/ninereels/Layout.h"
#include "slots/machines/ninereels/Respin.h"
#include "slots/machines/ninereels/SpinToWin.h"
#include "slots/room/MachineMediators.h"
#include "slots/room/RoomView.h"

namespace zumo {

namespace Keys = SlotViewConfigRoomKeys;

ActionList Ext_Room_BSD_10_RoomModel::getSpinResultActionList(const SpinVO& spin) const {
    return RoomModel::getSpinResultActionList(spin)
        .replace<ActionUpdateBonusFreeSpinWin, Ext_Room_BSD_10_ActionUpdateWinnings>();
}

// The id is set in Bonus3x3Mediator::init and goes back to -1 in its tidyUp, so the background
// changes only for the second machine and only while the bonus game lasts.
std::string_view Ext_Room_BSD_10_RoomModel::tileParam(int machineId) const {
    return machineId == bonusMachine3x3Id ? "bns_machine_bg_tile" : RoomModel::tileParam(machineId);
}
std::string_view Ext_Room_BSD_10_RoomModel::borderParam(int machineId) const {
    return machineId == bonusMachine3x3Id ? "" : RoomModel::borderParam(machineId);
}

// The base fills in the reel first, and the values here then overwrite its own.
void Ext_Room_BSD_10_BonusMachine3x3Model::arrangeReel(ReelVO& reel) const {
    SlotMachineModel::arrangeReel(reel);
    reel.rows = 1;
    reel.symbolViews = 2;
    reel.symbolWidth = reel.symbolHeight = SlotViewConfig::value(Keys::BONUS_3x3_SYMBOL_WIDTH);
    reel.symbolHeightVariation = 0;
    // The horizontal constant is a gap and is added to the width, while the vertical one is
    // already the full step. Reel 5 gives column 5 / 3 = 1 and row 5 % 3 = 2, which is x = 144.6
    // and y = 260.
    reel.place =
        Point{(reel.symbolWidth + SlotViewConfig::value(Keys::BONUS_3x3_DISTANCE_BETWEEN_REELS)) * (reel.id / rows),
              SlotViewConfig::value(Keys::BONUS_3x3_DISTANCE_BETWEEN_SYMBOLS) * (reel.id % rows)};
}

MachineSpinVO Ext_Room_BSD_10_BonusMachine3x3Model::getSpinVO() const {
    constexpr double spin = 0.09, apart = 0.3; // seconds: for a symbol, and from one reel's stop to the next one's
    auto machine = SlotMachineModel::getSpinVO();
    // One symbol's time is taken off the pause: 0.3 - 0.09 = 0.21 seconds. A forced stop uses the
    // same gap.
    machine.stopGap = machine.forcedStopGap = apart - spin;
    for (auto& reel : machine.reels) {
        reel.normal = {spin, 0.13, ease::linear, ease::sineOut};
        reel.forced = {0.08, 0.06, ease::linear, ease::sineOut};
    }
    return machine;
}

const Class* Ext_Room_BSD_10_BonusMachine3x3Model::viewClass() const {
    return &classOf<Ext_Room_BSD_10_BonusMachine3x3View>();
}

// A payline crosses rows, but each reel here has a single one. So the line is turned into a mask
// with one entry per reel, 0 or 1, and handed to the reels as a scatter win in the line's own
// colour.
void Ext_Room_BSD_10_BonusMachine3x3View::playWinLine(const WinLineVO& win) {
    SlotMachineView::playWinLine(win);
    auto* line = vo().payline(win.paylineNumber);
    if (!line || win.mode != WinMode::line) return;
    auto shown = Value::list();
    for (std::size_t reel = 0; reel < reels().size(); ++reel) shown.push(Value::list({0}));
    // Columns and rows become a reel's number as in arrangeReel: {2: 1} is reel 2 * 3 + 1 = 7. A
    // negative cell turns into a huge unsigned number, so the size check drops it as well.
    for (auto& cells : _cells[fmt::to_string(win.paylineNumber)].items())
        for (auto& [column, row] : membersOf(cells))
            if (auto reel = static_cast<std::size_t>(whole(Value(column)) * Ext_Room_BSD_10_BonusMachine3x3Model::rows +
                                                     whole(row));
                reel < shown.size())
                shown.edit(reel) = Value::list({1});
    auto cells = make<WinLineVO>(Value::record({{"mode", "scatter"}, {"highlight", shown}}));
    for (auto& reel : reels()) reel->showWin(*cells, line->color, vo().paylineThickness, true);
}

void installNineReels(SlotRoomExtendedVersions& machines, BonusGames& games) {
    machines.add("ext_bsd_10", MachineExtension()
                                   .highRoller()
                                   .roomModel<Ext_Room_BSD_10_RoomModel>()
                                   .music({.volume = 0.72})
                                   .mediator<Ext_Room_BSD_10_BonusMachine3x3View, SlotMachineMediator>());
    games.add<Bonus3x3View, Bonus3x3Mediator>(".bsd.Bonus3x3View");
    // The second name of each pair is a key of the record that the mediator passes to its popup,
    // so "free_spins" must match the one used in showIntro.
    games.addFiller(".bsd.Bonus3x3IntroPopupFormater", {{{"numberFreeSpins", "free_spins"}}});
    games.addFiller(".bsd.Bonus3x3SummaryPopupFormater", {{{"winnings_txt", "winnings"}}});
    games.add<BonusBSDReSpinView, BonusBSDReSpinMediator>(".bsd.respin.BonusBSDReSpinView");
    games.addFiller(".bsd.respin.BonusBSDReSpinIntroPopupFormater", {{{"numberFreeSpins", "free_spins"}}});
    games.addFiller(".bsd.respin.BonusBSDReSpinSummaryPopupFormater", {{{"winnings_txt", "winnings"}}});
}

} // namespace zumo
