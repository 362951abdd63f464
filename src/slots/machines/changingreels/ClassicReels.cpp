#include "slots/machines/changingreels/ClassicReels.h"

#include "runtime/core/Chance.h"
#include "slots/machines/changingreels/ColumnWilds.h"
#include "slots/machines/changingreels/MysterySymbols.h"
#include "slots/machines/changingreels/Sounds.h"

namespace zumo {

namespace {
/// Stacks merge without mystery symbols, too.
class ClassicProcessMystery final : public ActionProcessMystrySymbols {
    void execute() override { ActionChangeReels::execute(); }
};

/// Celebrates with the sounds that mark the machine's smaller wins.
class ClassicMysteryWin final : public ActionPlayWinAnimation {
    void playWinSound(const std::string&, std::string_view channel) override {
        ActionPlayWinAnimation::playWinSound(anyOf(room->model().gradedWinSounds.front().soundIds), channel);
    }
};

class ClassicMysteryRoomModel final : public Ext_HFB_13_RoomModel {
    ActionList getSpinResultActionList(const SpinVO& spin) const override {
        return RoomModel::getSpinResultActionList(spin)
            .addAfter<ActionMachineShow, ClassicProcessMystery>()
            .replace<ActionPlayWinAnimation, ClassicMysteryWin>();
    }
};

class ClassicMysteryMediator final : public Ext_HFB_13_MachineMediator {
    double turning() const override { return 1; }
};

/// The wheel is no game: it shows what it has turned, and the server hears that it was seen.
class ActionReelWheel final : public SpinAction {
    void execute() override {
        for (auto& owed : spin().answer["bonus_pending_data"].items()) {
            if (text(owed["bonus_game_id"]) != BonusGameRGReelWheelMediator::id ||
                text(owed["bonus"]["bonusWinStatus"]) != "true")
                continue;
            dispatch<SlotMachineEvent>(BonusGameRGReelWheelMediator::START_REEL_WHEEL, spin().machineId, owed["bonus"]);
            auto call = make<AMFDataPowerupVO>();
            call->bonus_game_id = BonusGameRGReelWheelMediator::id;
            call->pending_id = text(owed["pending_id"]);
            // The win is in the spin already. Should the server not hear of it, it says so at the next visit.
            auto goOn = [this](const Value&) { actionCompleted(); };
            calls->send(calls->gameEnd(call), {this, goOn}, {this, goOn});
            return;
        }
        actionCompleted();
    }

    Inject<MachineCalls> calls;
};

/// What the end brings to one that an earlier visit left behind was not in its spin.
class ClassicReelWheelMediator final : public BonusGameRGReelWheelMediator {
    bool isPaidBefore() const override { return !vo().isResumed(); }
};

class ClassicWildsRoomModel final : public Ext_RG_9_RoomModel {
    ActionList getSpinResultActionList(const SpinVO& spin) const override {
        auto steps = RoomModel::getSpinResultActionList(spin);
        // Wilds wait for the end of a bonus game that was won beside them.
        if (spin.settings->bonusGameId.empty() && !spin.bonusWins.empty())
            steps.addAfter<ActionPlayBonusGames, ActionColumnWild>();
        else
            steps.addAfter<ActionMachineShow, ActionColumnWild>();
        return steps.addAfter<ActionMachineShow, ActionReelWheel>();
    }
};

class ClassicWildsMediator final : public Ext_RG_9_SlotMachineMediator {
    void soundWild() override { playSound(sound::WILDS_GROW, "Column_Wild"); }
    void soundWheel() override { playSound(sound::WIN_MULTIPLIED, "reelWheelSound"); }
    int turns() const override { return 1; }
    bool showsAllCells() const override { return true; }
};
} // namespace

void installClassicMystery(Manners& manners) {
    manners.inClassicRooms([](Manner& classic) {
        classic.replace<Ext_HFB_13_RoomModel, ClassicMysteryRoomModel>();
        classic.replace<Ext_HFB_13_MachineMediator, ClassicMysteryMediator>();
    });
}

void installClassicWilds(Manners& manners) {
    manners.inClassicRooms([](Manner& classic) {
        classic.replace<Ext_RG_9_RoomModel, ClassicWildsRoomModel>();
        classic.replace<Ext_RG_9_SlotMachineMediator, ClassicWildsMediator>();
        classic.replace<BonusGameRGReelWheelMediator, ClassicReelWheelMediator>();
    });
}

} // namespace zumo
