#pragma once

#include "slots/bonus/BonusGame.h"

// BSD: Nine Lunches
namespace zumo {

/// The machine spins again and again, and its wins count three times, until the server says that it is over.
class BonusBSDReSpinView final : public BonusGame {};

class BonusBSDReSpinMediator final : public BonusGameMediator {
    void showIntro() override;
    void onIntroComplete() override;
    void gameEndCallListener(const Value& answer) override;
    void tidyUp() override;
};

} // namespace zumo
