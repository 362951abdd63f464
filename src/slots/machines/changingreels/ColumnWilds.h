#pragma once

#include "slots/bonus/BonusGame.h"
#include "slots/machines/changingreels/ChangingReels.h"
#include "slots/room/RoomModel.h"
#include "slots/spin/BonusActions.h"

// RG_9: Soapbox Sunday
namespace zumo {

/// Machines whose wilds grow over their whole reel when something wins. Now and then a reel wheel turns a symbol into a
/// wild that multiplies what it wins.
class Ext_RG_9_RoomModel : public RoomModel {
public:
    ActionList getSpinResultActionList(const SpinVO& spin) const override;
    ActionList getBonusActionList(const Ref<BonusTrigger>& bonus) const override;
};

/// Before any bonus game.
class ActionColumnWild final : public ActionChangeReels {
public:
    static constexpr EventType COLUMN_EXPANSION{"SlotMachineEvent.columnExpansion"};
    static constexpr EventType COLUMN_EXPAND_CHECK_DONE{"SlotMachineEvent.columnExpandCheckDone"};

    ActionColumnWild() : ActionChangeReels(COLUMN_EXPANSION, COLUMN_EXPAND_CHECK_DONE) {}
};

/// The reel wheel begins by itself; no symbols have won it.
class Ext_RG_9_ActionTriggerBonus final : public ActionTriggerBonus {
    void execute() override;
};

class Ext_RG_9_SlotMachineMediator : public ChangingMachineMediator {
public:
    void onRegister() override;

protected:
    virtual void soundWild() { playRoomSound("column_wild", "column_wild"); }
    virtual void soundWheel() { playRoomSound("reelWheel", "reelwheelSound"); }
    /// How often the wheel's symbol turns over until it shows what it has won.
    virtual int turns() const;
    /// Whether it is seen in every cell that it has marked, or in the last one alone.
    virtual bool showsAllCells() const { return false; }

private:
    void onColumnExpansion(ReelChangeEvent& event);
    void onReelWheel(SlotMachineEvent& event);
    void turnWheel(std::size_t reel, int row, int won, const std::vector<Ref<Texture>>& pictures);
};

/// A bonus game on the reels themselves: what it wins is in the spin already.
class BonusGameRGReelWheel final : public BonusGame {};

class BonusGameRGReelWheelMediator : public BonusGameMediator {
public:
    static constexpr std::string_view id = "18";
    /// Data: the record's `bonus`, {highLightReelWheel: [{reel: row}], multiplier: "3x"}.
    static constexpr EventType START_REEL_WHEEL{"ReelWheelEvent.startReelWheel"};
    static constexpr double turnTime = 0.4;
    static constexpr int turns = 5;

private:
    void onIntroComplete() override;
    bool isPaidBefore() const override { return true; } // with the spin
};

void installColumnWilds(SlotRoomExtendedVersions& machines, BonusGames& games, Manners& manners);

} // namespace zumo
