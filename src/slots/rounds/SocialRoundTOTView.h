#pragma once

#include "slots/room/SlotRoom.h"
#include "slots/rounds/RacePanels.h"
#include "slots/rounds/SocialBonusModel.h"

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
class SocialRoundTOTViewMediator final : public SlotsMediator<SocialRoundTOTView> {
    void onRegister() override;
    void onComing(GameEvent& event);
    void onStart(GameEvent& event);
    void onTime(GameEvent& event);
    void onScores(GameEvent& event);
    void onTopPlayers(GameEvent& event) { view().topPlayers().updateList(event.data()); }
    void onEnd();
    void setTime(std::int64_t seconds);
    RoundArt art() const;

    std::int64_t _timeLeft = 0;
    Ref<Timer> _seconds;
    Inject<SlotRoom> room;
    Inject<SocialBonusModel> model;
    Inject<ConfigManager> config;
    Inject<Clock> clock{"room"};
};

} // namespace zumo
