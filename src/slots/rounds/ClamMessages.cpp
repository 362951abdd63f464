/*
 * These handlers turn the server's words in a round of clams into events for the view and into
 * steps of the round. The countdown, the start of play and the end go on to countDown, startPlay
 * and endPlay, which keep the stage. The updates and the list of top players only reach the view.
 */
#include "slots/core/SocialBonusEvent.h"
#include "slots/rounds/SocialRound.h"

namespace zumo {

void SocialRound::onCountDown(const Value& told) { countDown(whole(told["TimeLeft"]), Value::record({{"time", 3}})); }

void SocialRound::onGameStarts(const Value& told) {
    dispatch<SocialBonusEvent>(SocialBonusEvent::CLOSE_COUNTDOWN_POPUP);
    dispatch<SocialBonusEvent>(SocialBonusEvent::SHOW_SOCIAL_UI, Value::record());
    dispatch<SocialBonusEvent>(SocialBonusEvent::ROUND_STARTS_NOW,
                               Value::record({{"time", told["GamePlayTime"]}, {"clams", told["ClamBar"]}}));
    startPlay();
}

void SocialRound::onGameUpdates(const Value& told) {
    dispatch<SocialBonusEvent>(SocialBonusEvent::CLAMS_STATUS,
                               Value::record({{"time", told["TimeLeft"]}, {"clams", told["ClamBar"]}}));
}

void SocialRound::onTopPlayers(const Value& told) {
    auto list = Value::list();
    for (auto& one : told["TopPlayers"].items())
        list.push(
            Value::record({{"name", one["Name"]}, {"score", one["Win"]}, {"pic", one["pic"]}, {"rank", one["Rank"]}}));
    dispatch<SocialBonusEvent>(SocialBonusEvent::MY_TEAM_TOP_PLAYERS, list);
}

void SocialRound::onGameEnds(const Value& told) {
    const auto win = whole(told["UserWinnings"]);
    endPlay(win);
    // The share goes in twice: "myShare" makes the result popup put the bare number over the "YOU
    // WIN" text in its first field.
    _spinEnd->whenOver(
        {this, [this, result = Value::record({{"myShare", win}, {"mine", win}})] { showResult(result); }});
}

} // namespace zumo
