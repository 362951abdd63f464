/*
 * Turns the server's messages about the clam round into calls on SocialRound, which leads the
 * round, and into events that the bars listen to. installClams() makes the game, its view and the
 * mediator known; postConstruct() then ties each message to its handler. No state of the round is
 * kept here.
 */
#include "slots/rounds/clams/Clams.h"

#include "runtime/mvc/Context.h"
#include "slots/rounds/clams/ClamsEvent.h"
#include "slots/rounds/clams/SocialRoundSplashDance.h"

namespace zumo {

void installClams(Context& context) {
    context.injector().get<SocialBonusModel>()->games.push_back(
        {".splashdance.SocialRoundSplashDance", ClassOf<SocialRoundSplashDance>(), ClassOf<Clams>(), "SB_GameEnds"});
    context.mediators().map<SocialRoundSplashDance, SocialRoundSplashDanceMediator>();
}

void Clams::postConstruct() {
    on("SB_CountDown", &Clams::onCountDown);
    on("SB_GameStarts", &Clams::onStart);
    on("SB_GameUpdates", &Clams::onUpdate);
    on("SB_TopPlayers", &Clams::onTopPlayers);
    on("SB_GameEnds", &Clams::onEnd);
}

std::string_view Clams::report(const Value& spin, Value& told) const {
    told.set("SymbolsCollected", whole(spin["social_symbol_count"]));
    return "SB_UserBet";
}

void Clams::onCountDown(const Value& told) { _round->countDown(whole(told["TimeLeft"]), Value::record({{"time", 3}})); }

// The bars are called in before they get their clams and time, and the round itself starts last,
// with the same number of seconds.
void Clams::onStart(const Value& told) {
    dispatch<RoundComesEvent>(SocialBonusEvent::SHOW_SOCIAL_UI);
    const auto seconds = whole(told["GamePlayTime"]);
    dispatch<ClamsEvent>(SocialBonusEvent::ROUND_STARTS_NOW, seconds, told["ClamBar"]);
    _round->startPlay(seconds);
}

void Clams::onUpdate(const Value& told) {
    const auto seconds = whole(told["TimeLeft"]);
    _round->lasts(seconds);
    dispatch<ClamsEvent>(SocialBonusEvent::CLAMS_STATUS, seconds, told["ClamBar"]);
}

// Passes the server's order on unchanged, since the left bar places players by rank.
void Clams::onTopPlayers(const Value& told) {
    std::vector<TopPlayer> list;
    for (auto& one : told["TopPlayers"].items())
        list.push_back({text(one["Name"]), text(one["pic"]), whole(one["Win"]), whole(one["Rank"])});
    dispatch<TopPlayersEvent>(SocialBonusEvent::MY_TEAM_TOP_PLAYERS, std::move(list));
}

void Clams::onEnd(const Value& told) {
    const auto win = whole(told["UserWinnings"]);
    // The win goes along twice: as the number the round ends with, and as `myShare` for the
    // result.
    _round->end(win, Value::record({{"myShare", win}, {"allow_to_gamble", told["allow_to_gamble"]}}));
}

} // namespace zumo
