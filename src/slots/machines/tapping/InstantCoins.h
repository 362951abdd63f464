#pragma once

#include "slots/bonus/BonusGame.h"

// TST: Wardrobe Monsters, and Market Day Monkeys after it
namespace zumo {

/// Coins whose number the tapped symbol has shown already: they only have to be paid.
class BonusGameTSTWW final : public BonusGame {};

class BonusGameTSTWWMediator final : public BonusGameMediator {
    void onIntroComplete() override;
    void gameEndCallListener(const Value& answer) override;
    void tidyUp() override;
};

void installInstantCoins(BonusGames& games);

} // namespace zumo
