#include "slots/spin/Spin.h"

#include "runtime/mvc/Context.h"
#include "slots/room/RoomModel.h"
#include "slots/room/SpinEvents.h"
#include "slots/spin/BonusActions.h"
#include "slots/spin/LevelUp.h"
#include "slots/spin/SpinActions.h"
#include "slots/spin/SpinCommand.h"

namespace zumo {

void installSpin(Context& context) {
    auto steps = make<SpinSteps>();
    steps->spin = spinActions;
    steps->result = spinResultActions;
    steps->levelUp = levelUpActions;
    steps->opened = [] { return ActionList::of<ActionCheckBonusResume>(); };
    steps->bonus = bonusActions;
    context.injector().mapValue(steps);
    context.commands().map<SpinActionQueueExecuteCommand, SlotMachinSpinEvent>(SlotMachinSpinEvent::SPIN);
}

} // namespace zumo
