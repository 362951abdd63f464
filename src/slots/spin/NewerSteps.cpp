#include "slots/spin/NewerSteps.h"

#include "slots/room/RoomActions.h"
#include "slots/room/RoomInit.h"
#include "slots/spin/BonusActions.h"
#include "slots/spin/LevelUp.h"
#include "slots/spin/SpecialEventActions.h"
#include "slots/spin/WinActions.h"

namespace zumo {

ActionList NewerSteps::opening() const {
    return ActionList::of<ActionAddComponents, ActionInitMainMachine, ActionRoomInitComplete, ActionEnableInteraction,
                          ActionPlayRoomAmbientSound, ActionCheckBonusResume>();
}

ActionList NewerSteps::spin(const SpinVO& spin) const {
    auto steps = ActionList::of<ActionDisableInteraction, ActionSpinStart, ActionResetComponents, ActionGetSpinData,
                                ActionSpinStop, ActionProcessSpinData>();
    // Free plays lock the room from the first to the last of them.
    if (spin.settings->isInventoryFreeSpin) steps.remove<ActionDisableInteraction>();
    return steps;
}

ActionList NewerSteps::result(const SpinVO& spin) const {
    auto steps = ActionList::of<ActionCheckPuzzleEvent, ActionXPLevelUpdate, ActionMachineShow>();
    // The console of a bonus game tells what its free spins win; the player gets it at the end.
    if (!spin.settings->bonusGameId.empty())
        return steps.add(ActionList::of<ActionShowSpaghetti, ActionUpdateBonusFreeSpinWin, ActionCheckChallengeEvent,
                                        ActionPlayWinLineAnimation>());
    steps.add(ActionList::of<ActionPlayBonusGames, ActionShowSpaghetti>()).add(payout());
    if (!spin.settings->isInventoryFreeSpin) steps.add(unlocking());
    steps.add(ActionList::of<ActionCheckChallengeEvent, ActionPlayWinLineAnimation, ActionAdminPopupFiveInARow>());
    if (!spin.settings->isInventoryFreeSpin) steps.add<ActionTriggerAutoSpin>();
    return steps;
}

ActionList NewerSteps::resumed() const { return payout().add<ActionCheckChallengeEvent>().add(unlocking()); }

ActionList NewerSteps::payout() {
    return ActionList::of<ActionUpdateBalance, ActionUpdateCoinsWon, ActionPlayGradedWinSound,
                          ActionPlayWinAnimation>();
}

ActionList NewerSteps::unlocking() { return ActionList::of<ActionEnableGamble, ActionEnableInteraction>(); }

// The level stays as it is when the server does not answer; the next spin tries again.
ActionList NewerSteps::levelUp() const {
    return ActionList::of<ActionUpdateXPWon, ActionCheckLevelUp, ActionShowLevelUpPopup>();
}

ActionList NewerSteps::bonus(const Ref<BonusTrigger>& bonus) const {
    auto tell = [bonus](BonusAction& action) { action.bonus = bonus; };
    ActionList steps;
    if (bonus->win) steps.add<ActionTriggerBonus>(tell);
    return steps.add<ActionPlayBonusGame>(tell);
}

} // namespace zumo
