#pragma once

#include "slots/rounds/SocialRound.h"

namespace zumo {

/// All players of the room fill three clams, one after the other.
class Clams final : public RoundGame {
public:
    void postConstruct() override;
    std::string_view report(const Value& spin, Value& told) const override;

private:
    void onCountDown(const Value& told);
    void onStart(const Value& told);
    void onUpdate(const Value& told);
    void onTopPlayers(const Value& told);
    void onEnd(const Value& told);

    Inject<SocialRound> _round;
};

void installClams(Context& context);

} // namespace zumo
