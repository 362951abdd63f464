#pragma once

#include "slots/actions/Action.h"
#include "slots/room/SpinEnd.h"

namespace zumo {

/// Locks the room while something runs that must not be interrupted.
class ActionDisableInteraction final : public Action {
    void execute() override;
    Inject<SpinEnd> _spinEnd;
};

/// Gives the room back to the player. While spins follow by themselves, only after a win.
class ActionEnableInteraction final : public Action {
    void execute() override;
    Inject<SpinEnd> _spinEnd;
};

} // namespace zumo
