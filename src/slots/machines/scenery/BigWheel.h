#pragma once

#include "slots/machines/scenery/Scenery.h"
#include "slots/room/MachineMediators.h"
#include "slots/spin/BonusActions.h"

// WOF_26: Big Wheel Pier
namespace zumo {

class Ext_WOF_26_RoomModel final : public RoomModel {
public:
    std::vector<Ref<Sprite>> createComponents() const override;
    ActionList getBonusActionList(const Ref<BonusTrigger>& bonus) const override;
};

/// Waits until the last reel has shown it, too.
class Ext_WOF_26_ActionTriggerBonus final : public ActionTriggerBonus {
public:
    Ext_WOF_26_ActionTriggerBonus() { celebrates = 3.6; }
};

/// Long reels that run far before they stop.
class Ext_WOF_26_MachineModel final : public Ext_Room_WH_20_MachineModel {
public:
    const Class* viewClass() const override;
    MachineSpinVO getSpinVO() const override;

private:
    void arrangeReel(ReelVO& reel) const override;
};

/// Dims the machine behind the symbols that win, instead of drawing lines.
class Ext_WOF_26_SlotMachineView final : public SlotMainMachineView {
public:
    void playWinLine(const WinLineVO& win) override;
    void showAllWins(const std::vector<Ref<WinLineVO>>& wins) override;
    void stopWins() override;

private:
    Ref<Quad> _shade;
};

class Ext_WOF_26_SlotMachineMediator final : public SlotMainMachineMediator {
    void onRegister() override;
    void onReelLanded(ReelEvent& event);
};

/// The pier with its big wheel, hidden behind the room. For the wheel's game the room sinks, and the wheel comes down.
class Ext_WOF_26_Pier final : public VistrelSprite {
public:
    /// What the room consists of, the first lowest.
    explicit Ext_WOF_26_Pier(std::vector<Ref<Sprite>> room) : _components(std::move(room)) {}
    void init(const Ref<Texture>& backdrop, const Ref<Texture>& stand, const std::vector<Ref<Texture>>& wheel);
    void showWheel(bool on, Clock& clock);

private:
    std::vector<Ref<Sprite>> _components;
    Ref<Sprite> _backdrop, _wheel, _room;
    double _top = 0; ///< of the board, here
};

class Ext_WOF_26_PierMediator final : public SlotsMediator<Ext_WOF_26_Pier> {
    void onRegister() override;
    void onEnteredBonusGame() { view().showWheel(true, *clock); }
    void onLeftBonusGame() { view().showWheel(false, *clock); }

    Inject<SlotRoom> room;
    Inject<Clock> clock{"room"};
};

void installBigWheel(SlotRoomExtendedVersions& machines);

} // namespace zumo
