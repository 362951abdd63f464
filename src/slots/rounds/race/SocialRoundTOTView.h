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
    void onComing(GameEvent& event);
    void onStart(GameEvent& event);
    void onTime(GameEvent& event);
    void onScores(GameEvent& event);
    void onTopPlayers(GameEvent& event) { view().topPlayers().updateList(event.data()); }
    void onEnd();
    void showTime(std::int64_t seconds) override { view().race().setTime(seconds); }
};

} // namespace zumo
