#pragma once

#include "slots/bonus/BonusGame.h"
#include "slots/machines/tapping/Sounds.h"
#include "slots/machines/tapping/TappingMachine.h"
#include "slots/room/RoomModel.h"
#include "slots/spin/BonusActions.h"

// COC_1: Confetti Circus
namespace zumo {

/// A machine that pays on its reels: of some symbols the player taps one, which shows what he has won, and the others
/// what they might have been.
class Ext_Room_COC_1_RoomModel final : public RoomModel {
public:
    ActionList getBonusActionList(const Ref<BonusTrigger>& bonus) const override;
};

class Ext_Room_COC_1_MachineModel final : public SlotMainMachineModel {
public:
    Ext_Room_COC_1_MachineModel() { bonusScatterMode = false; }
    const Class* viewClass() const override;
};

class Ext_COC_1_SlotMachineView final : public TappingMachineView {
    /// Only the second and the third reel keep the player waiting, and only for two bonus symbols.
    bool satisfiesBonusCondition(std::size_t reel) const override;
};

class Ext_COC_1_SlotMachineMediator : public SlotMainMachineMediator {
public:
    void onRegister() override;

protected:
    /// The player may tap, or no longer.
    virtual void onChoice(bool) {}
    virtual std::string written(std::int64_t coins) const;
    /// Seconds from the tap until the other symbols turn away.
    virtual double othersWait() const { return 0; }

private:
    Ext_COC_1_SlotMachineView& machine() const { return dynamic_cast<Ext_COC_1_SlotMachineView&>(view()); }
    void openQuickPay(OfferEvent& event);
    void onTap(TappedSymbol& symbol);
    void displayValue(TappedSymbol& symbol, std::int64_t coins, bool isSelected);
    void closeQuickPay();
    /// Nothing is left to tap, whoever has ended the game.
    void endOffer();

    Ref<BonusTrigger> _bonus; ///< while its symbols wait
    Inject<Clock> clock{"room"};
};

/// Says nothing of its own before a game that is played on the reels.
class Ext_Room_COC_1_ActionTriggerBonus final : public ActionTriggerBonus {
    void playBonusSymbolAnimation() override;
};

/// Has no screen: the machine plays it, and this brings the server's part.
class BonusGameCOCQuickPay final : public BonusGame {};

class BonusGameCOCQuickPayMediator : public BonusGameMediator {
protected:
    virtual void tellStart() { tellGameStart(); }

private:
    void onIntroComplete() override;
    void gameEndCallListener(const Value& answer) override;
    void tidyUp() override { stopSound("quickpay_ambient"); }
    void quickpaySymbolSelected() { playSound(sound::CANNON_FIRES, "bonus_result"); }
    void closeQuickPay();
};

/// "QuickPayEvent"s
namespace quickPay {
/// Carries an OfferEvent.
inline constexpr EventType OPEN_QUICK_PAY{"QuickPayEvent.openQuickPay"};
/// The player has tapped one.
inline constexpr EventType QUICKPAY_SYMBOL_SELECTED{"QuickPayEvent.quickpaySymbolSelected"};
/// He has seen what it was.
inline constexpr EventType CLOSE_QUICK_PAY{"QuickPayEvent.closeQuickPay"};
} // namespace quickPay

void installQuickPay(SlotRoomExtendedVersions& machines, BonusGames& games, Manners& manners);

} // namespace zumo
