/*
 * Registers a machine for trials under one key, which both its free spin flow and its extension
 * depend on. Its model cuts the server's strips down to three reels, lays them out with two rows
 * in the middle of a larger frame, and names the view classes for the machine and its reels. The
 * mediator leaves wins unanswered.
 */
#include "slots/machines/workbench/Workbench.h"

#include "runtime/core/Chance.h"
#include "slots/bonus/FreeSpinFlow.h"
#include "slots/machines/scenery/Scenery.h"
#include "slots/reels/Layout.h"
#include "slots/room/MachineMediators.h"

namespace zumo {

namespace {
constexpr std::size_t reelCount = 3;

class Ext_Room_Test3x3_ReelView final : public ReelView {
    void settle(bool) override { rest(); }
    // Drawn anew at each call, in rows: half a row low about every second time, otherwise level.
    double lowerBy() override { return chance() < 0.5 ? 0.5 : 0; }
};

/// Shows no wins.
class Ext_Room_Test3x3_SlotMachineView final : public SlotMainMachineView {};
class Ext_Room_Test3x3_SlotMachineMediator final : public SlotMainMachineMediator {
    void onWinEvent(WinEvent&) override {}
};

class Ext_Room_Test3x3_MainMachineModel final : public SlotMainMachineModel {
    /// The server's machine has more reels.
    void configure(const Value& strips) override {
        // Takes the first three strips, so the list must have at least that many. The base sees
        // only the shortened list and makes no reels for the others.
        auto shown = Value::list();
        for (std::size_t reel = 0; reel < reelCount; ++reel) shown.push(strips[reel]);
        SlotMainMachineModel::configure(shown);
        for (auto& reel : getVO()->reels) reel->tiles = reel->borders = {}; // pieces of a frame that they don't fill
    }
    const Class* viewClass() const override { return &classOf<Ext_Room_Test3x3_SlotMachineView>(); }

    /// In the middle of a frame for five reels with three rows.
    void arrangeReel(ReelVO& reel) const override {
        // The base goes first, because the lines below replace part of what it sets.
        SlotMainMachineModel::arrangeReel(reel);
        reel.rows = 2;
        reel.symbolViews = reel.rows + 1;
        const double apart = SlotViewConfig::value(SlotViewConfigRoomKeys::MACHINE_TILE_BORDER_WIDTH_RC);
        // One column is skipped, so reels 0 to 2 stand in columns 1 to 3 of five, with one free on
        // either side. Two rows in the height of three leave one over; half of it above centres
        // them.
        reel.place = Point{(reel.id + 1) * (reel.symbolWidth + apart), reel.symbolHeight / 2};
        reel.viewClass = &classOf<Ext_Room_Test3x3_ReelView>();
    }
};
} // namespace

void installWorkbench(SlotRoomExtendedVersions& machines, Manners& manners) {
    constexpr std::string_view key = "ext_test_3x3";
    manners.add([key](auto& room) { return text(room.entry()["room_identifier"]) == key; },
                [](Manner& manner) { manner.freeSpins = ClassOf<FreeSpinFlow>(); });
    machines.add(std::string(key),
                 MachineExtension()
                     .machineModel<Ext_Room_Test3x3_MainMachineModel>()
                     .music({.sound = "", .reelsAreHeard = true})
                     .mediator<Ext_Room_Test3x3_SlotMachineView, Ext_Room_Test3x3_SlotMachineMediator>());
}

} // namespace zumo
