#pragma once

#include "runtime/display/TextField.h"
#include "slots/room/RoomModel.h"
#include "slots/room/RoomView.h"
#include "slots/settings/ConfigManager.h"
#include "slots/spin/SpinActions.h"
#include "slots/toolkit/Vistrel.h"
#include "spriter/SpriterMC.h"

// SHD_11: Good Dog Park, and Teahouse Cats after it
namespace zumo {

/// Machines that collect free spins: symbols of one kind fly into a meter beside the reels, and a bonus game plays all
/// that is in it. Its second machine turns some symbols wild.
class Ext_SHD_11_RoomModel final : public RoomModel {
public:
    std::vector<Ref<Sprite>> createComponents() const override;
    ActionList getSpinResultActionList(const SpinVO& spin) const override;
    ActionList getBonusActionList(const Ref<BonusTrigger>& bonus) const override;

protected:
    std::string_view tileParam(int machineId) const override;
    std::string_view borderParam(int machineId) const override;
};

/// How many free spins wait.
class Ext_SHD_11_BoneAccumulator final : public VistrelSprite {
public:
    /// The meter's looks: as a rule, and when it flashes because something has flown in.
    void init(std::vector<Ref<Texture>> looks, const Ref<Texture>& collected);
    void setCount(std::int64_t count);
    /// Lets what has landed fly in, from these places on the stage, before the count changes.
    void collect(const std::vector<Point>& from, std::int64_t count, Clock& clock);
    /// Says below the meter how full it is.
    void showState(const Ref<Texture>& picture);

private:
    void countTo(std::int64_t count, Clock& clock);
    void flash(Clock& clock);

    std::vector<Ref<Texture>> _looks;
    Ref<Texture> _collected;
    Ref<Image> _meter;
    Ref<Image> _state;
    Ref<TextField> _text;
    std::int64_t _count = 0;
};

class Ext_SHD_11_BoneAccumulatorMediator : public SlotsMediator<Ext_SHD_11_BoneAccumulator> {
public:
    void onRegister() override;

protected:
    /// Somebody lives here, and is glad that the player has come.
    virtual void greet(const Ref<SpriterMC>& figure);
    /// The count has changed to this, for what the server says of the spin.
    virtual void collect(std::int64_t count, const Value& told);
    virtual void soundLanding() { play(room->sound("bone_highlight"), "bone_highlight"); }
    /// What the server says of the meter that is there.
    virtual void showState(const Value&) {}
    void play(const std::string& sound, std::string channel);

    Inject<SlotRoom> room;
    Inject<Clock> clock{"room"};

private:
    void onMachineLoaded(SlotMachineEvent& event);
    void onSpinShown(SlotMachineEvent& event);
    void addFigure();
    void onBonus() { view().setVisible(false); }
    void onBonusOver() { view().setVisible(true); }

    bool _greeted = false;
};

/// In Teahouse Cats paws fly in, and the meter says how full it is.
class PawMeterMediator : public Ext_SHD_11_BoneAccumulatorMediator {
protected:
    void soundLanding() override { play(room->sound("paw"), "paw_highlight"); }
    void showState(const Value& told) override;
};

/// Tells the meter what the spin has brought.
class ActionUpdateAccumulator final : public SpinAction {
public:
    /// Data: the "feature_data" of the server's answer.
    static constexpr EventType UPDATE_COUNT{"AccumulationEvent.updateCount"};
    void execute() override;
};

/// The bonus game has played what was in the meter: asks the server what is in it now. The reels stay as they are.
class ActionInitMachineAccumulatorAfterBonusEnd final : public Action {
    void execute() override;
};

/// Lets symbols win as others do, without changing what stands on the reels.
class ActionProcessWildConversionSymbols final : public SpinAction {
    void execute() override;
};

void installFreeSpinMeter(SlotRoomExtendedVersions& machines, Manners& manners);

} // namespace zumo
