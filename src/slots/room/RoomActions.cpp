/*
 * Locks and unlocks the room through SpinEnd, as steps of an action list that complete at once.
 */
#include "slots/room/RoomActions.h"

#include "slots/room/SpinVO.h"

namespace zumo {

void ActionDisableInteraction::execute() {
    _spinEnd->lock();
    actionCompleted();
}

void ActionEnableInteraction::execute() {
    auto* spin = dataIf<SpinVO>();
    // Without a spin it counts as no auto spin, and as a win.
    _spinEnd->unlock(spin && spin->settings->console->isAutoSpinActive, !spin || spin->win.totalWin > 0);
    actionCompleted();
}

} // namespace zumo
