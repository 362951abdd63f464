/*
 * Declares the race as a game of the social round: the server's messages come in through private
 * handlers, and the round and the player they need are injected.
 */
#pragma once

#include "slots/core/SlotsPlayer.h"
#include "slots/rounds/SocialRound.h"

namespace zumo {

/// Three teams race for a treasure.
class Race final : public RoundGame {
public:
    void postConstruct() override;
    // The same name whatever the two values hold.
    std::string_view report(const Value&, Value&) const override { return "SocialBonus_UserBet"; }

private:
    void onBeginTimer(const Value& told);
    void onStart(const Value& told);
    void onTimer(const Value& told);
    void onTeamScore(const Value& told);
    void onTopPlayers(const Value& told);
    void onWinnings(const Value& told);

    Inject<SocialRound> _round;
    Inject<SlotsPlayer> _player;
};

void installRace(Context& context);

} // namespace zumo
