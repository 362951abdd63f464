#pragma once

#include "slots/machines/cascades/CascadeMachine.h"
#include "slots/room/RoomModel.h"
#include "slots/room/RoomView.h"
#include "slots/spin/BonusActions.h"
#include "slots/spin/WinActions.h"

// BL_14: Mirror Manor, and Snail's Kitchen Garden after it
namespace zumo {

/// Machines whose winning symbols are destroyed and make room for others, which may win again. A ladder beside the
/// reels counts how often; from its fourth rung on it leads to free spins.
class Ext_BL_14_RoomModel : public RoomModel {
public:
    void init() override;
    virtual const CascadePace& pace() const;

    std::vector<Ref<Sprite>> createComponents() const override;
    ActionList getSpinActionList(const SpinVO& spin) const override;
    ActionList getSpinResultActionList(const SpinVO& spin) const override;
    ActionList getBonusActionList(const Ref<BonusTrigger>& bonus) const override;

protected:
    /// One board: what it pays, and how its winners go.
    virtual ActionList fall(std::size_t board, bool isFree) const;
    std::string_view tileParam(int machineId) const override;
    std::string_view borderParam(int) const override { return "machine_border"; }
};

/// The server tells of every board that the spin came to. Nothing wins on the last one.
class Ext_BL_14_ActionProcessSpinData final : public ActionProcessSpinData {
    std::vector<Value> boards() const override;
};

/// Shows all lines of a board at once, destroys their symbols, and lets the others fall.
class Ext_BL_14_ActionPlayWinLineAnimation : public ActionPlayWinLineAnimation {
protected:
    /// What the bar under the reels says of the board.
    virtual void tellBoard();
    virtual void blast();

private:
    void chooseOneLine() override {}
    void playWinLineAnimation() override;
    void onHurry(SlotMachineEvent& event);
    void goOn();
    void updateReels();
    bool _linesShown = false;
};

/// Time to look at the last board before the next spin begins by itself.
class Ext_BL_14_ActionRest final : public SpinAction {
    void execute() override;
    bool shouldAbortForThisReason(ActionAbortionReason) const override { return true; }
};

/// Where no symbols have won the bonus game, the ladder has.
class Ext_BL_14_ActionTriggerBonus final : public ActionTriggerBonus {
    void playBonusSymbolAnimation() override;
};

/// The rungs of the ladder, from the lowest. Each has a picture for when it is lit and one for when it is not.
class Ext_BL_14_Accumulators final : public VistrelSprite {
public:
    using Looks = std::vector<Ref<Texture>>;
    void addAccumulators(const std::vector<Looks>& rungs);
    /// A spin may come to more falls than there are rungs.
    void playAccumulatorAnimation(std::size_t rung, Clock& clock);
    void resetAccumulatorAnimation();

private:
    struct Rung {
        Ref<Image> image;
        Looks looks;
    };
    std::vector<Rung> _rungs;
};

class AccumulatorEvent final : public GameEvent {
public:
    static constexpr EventType PLAY_ACCUMULATOR{"Ext_BL_14_RoomScreenEvent.play_accumulator"};

    AccumulatorEvent(EventType type, std::size_t rung) : GameEvent(type), rung(rung) {}
    const std::size_t rung;
};

class Ext_BL_14_AccumulatorsMediator final : public SlotsMediator<Ext_BL_14_Accumulators> {
    void onRegister() override;
    void onFall(AccumulatorEvent& event) { view().playAccumulatorAnimation(event.rung, *clock); }
    void onSpin() { view().resetAccumulatorAnimation(); }
    void onMachine(MachineVisibilityEvent& event);

    Inject<SlotRoom> room;
    Inject<Clock> clock{"room"};
};

void installCascades(SlotRoomExtendedVersions& machines, Manners& manners);

} // namespace zumo
