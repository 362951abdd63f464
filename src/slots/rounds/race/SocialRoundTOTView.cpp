/*
 * Puts the two panels of a race together and feeds them from the events of the round. onRegister
 * builds the view before it listens, so that no handler meets panels without their parts. The
 * events then bring the panels in, set time, pot, scores and players, and send them out.
 */
#include "slots/rounds/race/SocialRoundTOTView.h"

#include "slots/core/SocialBonusEvent.h"
#include "slots/core/SoundEvents.h"

namespace zumo {

namespace sound {
constexpr auto NEW_LEADER = "S_140";
}

void SocialRoundTOTView::init(const RoundArt& art, Clock& clock) {
    _race = add<SocialRoundLeftUIView>();
    _race->init(art, clock);
    _topPlayers = add<SocialRoundRightUIView>();
    _topPlayers->init(art, clock);
}

void SocialRoundTOTViewMediator::onRegister() {
    view().init(art(), *clock);
    listen(SocialBonusEvent::SHOW_SOCIAL_UI, &SocialRoundTOTViewMediator::onComing);
    listen(SocialBonusEvent::ROUND_STARTS_NOW, &SocialRoundTOTViewMediator::onStart);
    listen(SocialBonusEvent::ROUND_TIME_REMAINING, &SocialRoundTOTViewMediator::onTime);
    listen(SocialBonusEvent::TEAM_STATUS, &SocialRoundTOTViewMediator::onScores);
    listen(SocialBonusEvent::MY_TEAM_TOP_PLAYERS, &SocialRoundTOTViewMediator::onTopPlayers);
    listen(SocialBonusEvent::ROUND_ENDS, &SocialRoundTOTViewMediator::onEnd);
}

void SocialRoundTOTViewMediator::onComing(RoundComesEvent& event) {
    // No race runs yet: setDuration turns the 0 into 1, which keeps changeStatus from dividing by
    // 0.
    view().race().setDuration(0);
    view().race().setTime(0);
    view().race().show();
    view().topPlayers().show(art(), event.team.empty() ? "red" : event.team);
    playComing();
}

void SocialRoundTOTViewMediator::onStart(RaceTimeEvent& event) {
    // The whole time goes first, for onTime sets what is left of it.
    view().race().setDuration(event.seconds);
    onTime(event);
}

void SocialRoundTOTViewMediator::onTime(RaceTimeEvent& event) {
    view().race().setPrizePot(event.pot);
    setTime(event.seconds);
}

void SocialRoundTOTViewMediator::onScores(RaceScoresEvent& event) {
    if (view().race().changeStatus(event.scores)) dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound::NEW_LEADER);
}

void SocialRoundTOTViewMediator::onEnd() {
    // The count stops first, so that it does not write to a clock that hide will clear.
    stopTime();
    view().race().hide();
    view().topPlayers().hide();
}

} // namespace zumo
