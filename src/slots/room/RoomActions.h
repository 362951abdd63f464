#pragma once

#include "slots/actions/Action.h"
#include "slots/core/GameState.h"

namespace zumo {

/// Locks the room while something runs that must not be interrupted.
class ActionDisableInteraction final : public Action {
    void execute() override;
    Inject<GameState> gameState;
};

/// Gives the room back to the player. While spins follow by themselves, only after a win.
class ActionEnableInteraction final : public Action {
    void execute() override;
    Inject<GameState> gameState;
};

} // namespace zumo
