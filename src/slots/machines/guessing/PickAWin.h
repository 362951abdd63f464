#pragma once

#include "slots/bonus/BonusGame.h"

namespace zumo {

/// Three houses, one of which the player touches. What he wins was drawn before; the two others show what he might have
/// found there.
class BonusGamePickAWin final : public BonusGame {
public:
    static constexpr EventType ON_SELECT{"BonusGamePickAWin.onSelect"};

    void initGameScreen(const AnimationsPool& pictures, Clock& clock);

private:
    static constexpr std::size_t count = 3;

    Ref<Animation> addPart(const AnimationsPool& pictures, const std::string& name);
    void pick(std::size_t house);
    void addAmount(std::size_t house, const Value& coins, bool isPrize);

    std::vector<Ref<Animation>> _houses;
    Ref<AnimationModel> _prizeDigits, _otherDigits;
    Ref<Clock> _clock;
    bool _picked = false;
};

class BonusGamePickAWinMediator final : public BonusGameMediator {
    void onIntroComplete() override;
    void gameEndCallListener(const Value& answer) override;
    void tidyUp() override { stopSound("bonus_bg_loop"); }
    void onSelect();
};

} // namespace zumo
