#pragma once

#include "slots/core/SlotsPlayer.h"
#include "slots/room/BonusEvents.h"
#include "slots/spin/SpinActions.h"

namespace zumo {

/// A step around one bonus game.
class BonusAction : public SpinAction {
public:
    Ref<BonusTrigger> bonus;
};

/// Shows the win that leads to the game. Machines have their own ways.
class ActionTriggerBonus : public BonusAction {
public:
    void execute() override;

    double celebrates = 2; ///< seconds

protected:
    /// Ends the step when it is over.
    virtual void playBonusSymbolAnimation();

private:
    void tell();
};

/// Plays the game, and those that the player buys after it, and adds what they have won to the spin.
class ActionPlayBonusGame : public BonusAction {
public:
    void execute() override;

private:
    void play(Ref<BonusTrigger> trigger);
    void onBonusGameEnd(BonusGameCloseEvent& event);
    void takeOver(const Value& answer);
    Inject<SlotsPlayer> player;
};

/// All bonus games that the spin has won, one after the other.
class ActionPlayBonusGames : public SpinAction {
public:
    void execute() override;
};

/// Goes on with bonus games that an earlier visit left behind.
class ActionCheckBonusResume final : public Action {
    void execute() override;
    void onBonusGameEnd(BonusGameCloseEvent& event);
    Inject<SlotRoom> room;
};

/// The room steps back for its bonus games, and comes forward again.
class ActionBeforeBonusStart final : public Action {
    void execute() override;
    Inject<SlotRoom> room;
};
class ActionAfterBonusEnd final : public Action {
    void execute() override;
};

/// Tells the console of free spins how they stand.
class ActionUpdateBonusFreeSpinWin : public SpinAction {
public:
    void execute() override;

    bool addsUp = false; ///< what each spin has won, whatever the record of its game says
};

} // namespace zumo
