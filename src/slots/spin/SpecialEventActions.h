#pragma once

#include "slots/spin/SpinActions.h"

namespace zumo {

/// Hearts that the spin brought are counted before the player's eyes.
class ActionCheckPuzzleEvent final : public SpinAction {
    void execute() override;
    bool shouldAbortForThisReason(ActionAbortionReason) const override { return true; }
};

/// The spin has completed a challenge: the player hears of it, and gets his coins however soon he spins on.
class ActionCheckChallengeEvent final : public SpinAction {
public:
    static constexpr bool isDuty = true;

private:
    void execute() override;
};

} // namespace zumo
