#pragma once

#include "slots/rounds/RoundViewMediator.h"
#include "slots/rounds/race/RacePanels.h"

// TOT: Three Flags Mountain
namespace zumo {

/// The panels of a race, over the machine. They wait beyond the edges of the screen.
class SocialRoundTOTView final : public VistrelSprite {
public:
    void init(const RoundArt& art, Clock& clock);
    SocialRoundLeftUIView& race() const { return *_race; }
    SocialRoundRightUIView& topPlayers() const { return *_topPlayers; }

private:
    Ref<SocialRoundLeftUIView> _race;
    Ref<SocialRoundRightUIView> _topPlayers;
};

/// Shows there what the server tells of the race, and counts the seconds between its words.
class SocialRoundTOTViewMediator final : public RoundViewMediator<SocialRoundTOTView> {
    void onRegister() override;
    void onComing(RoundComesEvent& event);
    void onStart(RaceTimeEvent& event);
    void onTime(RaceTimeEvent& event);
    void onScores(RaceScoresEvent& event);
    void onTopPlayers(TopPlayersEvent& event) { view().topPlayers().updateList(event.players); }
    void onEnd();
    void showTime(std::int64_t seconds) override { view().race().setTime(seconds); }
};

} // namespace zumo
