#pragma once

#include "slots/bonus/Sounds.h"
#include "slots/machines/tapping/TappingMachine.h"
#include "slots/room/RoomModel.h"
#include "slots/spin/BonusActions.h"

// TST_16: Wardrobe Monsters, and Market Day Monkeys after it
namespace zumo {

/// Machines whose bonus symbols hide what they have won until the player taps one of them. One of the bonuses is free
/// spins in which wild symbols stay where they are.
class Ext_TST_16_RoomModel final : public RoomModel {
public:
    ActionList getSpinResultActionList(const SpinVO& spin) const override;
    ActionList getBonusActionList(const Ref<BonusTrigger>& bonus) const override;
};

class Ext_TST_16_SlotMachineModel final : public SlotMainMachineModel {
public:
    const Class* viewClass() const override;
};

/// Wild symbols that stay lie on the reels as long as these stand, and above them while they turn.
class Ext_TST_16_MachineView final : public TappingMachineView {
public:
    /// A reel and a row of it.
    using Cell = std::pair<int, int>;
    void showStickyWilds(const std::vector<Cell>& cells, const Ref<Texture>& glow);

    void startSpin(const MachineSpinVO& spin) override;

private:
    std::vector<Cell> _cells;
    Ref<Sprite> _stickyContainer;
};

class Ext_TST_16_MachineMediator : public SlotMainMachineMediator {
public:
    void onRegister() override;

protected:
    virtual void soundOffer();
    /// Whether spins tell nothing but the symbols that stay; otherwise all that lies there, of which the wild ones do.
    virtual bool tellsOnlySticky() const { return false; }

private:
    Ext_TST_16_MachineView& machine() const { return dynamic_cast<Ext_TST_16_MachineView&>(view()); }
    void onDisplayView(OfferEvent& event);
    void onTap(TappedSymbol& symbol);
    void showCoins(TappedSymbol& symbol, std::string_view digits);
    void startPickedBonus();
    void onShowStickyBonus(SlotMachineEvent& event);
    void onMachineLoaded(SlotMachineEvent& event);
    void showStickyWilds(const Value& display, bool tellsOnlySticky = false);

    Ref<BonusTrigger> _bonus;
    Value _display; ///< as the server told it last
    Inject<Clock> clock{"room"};
};

/// "PickMeEvent"s
namespace pickMe {
/// Carries an OfferEvent: its symbols wait for the player.
inline constexpr EventType DISPLAY_VIEW{"PickMeEvent.displayView"};
/// One of them has told what was won.
inline constexpr EventType START_PICKED_BONUS{"PickMeEvent.startPickedBonus"};
/// The data is what the server wants to be seen: for each reel the symbols' ids from the top.
inline constexpr EventType SHOW_STICKY_BONUS{"PickMeEvent.showStickyBonus"};
} // namespace pickMe

/// Leaves it to the player to find out which bonus it is.
class Ext_TST_16_ActionTriggerBonus : public ActionTriggerBonus {
protected:
    void playBonusSymbolAnimation() override;
    virtual void onPicked();
};

/// The same in classic rooms: the symbols celebrate first, and what was in one of them can be looked at. The music
/// plays on.
class ClassicPickMeTriggerBonus final : public Ext_TST_16_ActionTriggerBonus {
    void playBonusSymbolAnimation() override;
    void onPicked() override;
};

class ClassicStickyWildsMediator final : public Ext_TST_16_MachineMediator {
    void soundOffer() override {}
    bool tellsOnlySticky() const override { return true; }
};

class ActionStickyWildSymbols final : public SpinAction {
    void execute() override;
};

void installStickyWilds(SlotRoomExtendedVersions& machines, Manners& manners);

} // namespace zumo
