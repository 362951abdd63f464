/*
 * Translates the server's messages about a team race into events for the panels, and drives the
 * round through countdown, play and end. postConstruct ties each message to its handler; the
 * handler reads the fields and passes them on as typed events, as calls to the round, or both. The
 * handlers keep nothing of the race between messages, so each one works from what its own message
 * holds.
 */
#include "slots/rounds/race/Race.h"

#include "runtime/mvc/Context.h"
#include "slots/rounds/race/RaceEvents.h"
#include "slots/rounds/race/SocialRoundTOTView.h"

namespace zumo {

namespace {
// The letter comes as unsigned char, for std::tolower is undefined for most negative values.
std::string lower(std::string text) {
    std::ranges::transform(text, text.begin(), [](unsigned char letter) { return std::tolower(letter); });
    return text;
}
} // namespace

void installRace(Context& context) {
    context.injector().get<SocialBonusModel>()->games.push_back(
        {".tot.SocialRoundTOTView", ClassOf<SocialRoundTOTView>(), ClassOf<Race>(), "SB_UserWinnings"});
    context.mediators().map<SocialRoundTOTView, SocialRoundTOTViewMediator>();
}

void Race::postConstruct() {
    on("SB_RoundBeginTimer", &Race::onBeginTimer);
    on("SB_GamePlayStarts", &Race::onStart);
    on("SB_GamePlayTimer", &Race::onTimer);
    on("SB_TeamScore", &Race::onTeamScore);
    on("SB_TeamTopPlayers", &Race::onTopPlayers);
    on("SB_UserWinnings", &Race::onWinnings);
}

void Race::onBeginTimer(const Value& told) {
    const auto team = lower(text(told["teamname"]));
    // Only the panels depend on being let in; the countdown runs in either case.
    if (_round->isLetIn()) dispatch<RoundComesEvent>(SocialBonusEvent::SHOW_SOCIAL_UI, team);
    _round->countDown(whole(told["timeleft"]), Value::record({{"team", team}, {"time", 3}}));
}

void Race::onStart(const Value& told) {
    const auto seconds = whole(told["timer"]);
    dispatch<RaceTimeEvent>(SocialBonusEvent::ROUND_STARTS_NOW, seconds, whole(told["jackpot"]));
    _round->startPlay(seconds);
}

void Race::onTimer(const Value& told) {
    const auto seconds = whole(told["timeleft"]);
    _round->lasts(seconds);
    dispatch<RaceTimeEvent>(SocialBonusEvent::ROUND_TIME_REMAINING, seconds, whole(told["jackpot"]));
}

void Race::onTeamScore(const Value& told) {
    RaceScores scores;
    for (auto& team : told["TeamScore"].items()) {
        // The names count with their capitals: whatever is not exactly "Red" or "Green" goes to
        // blue.
        auto name = text(team["Name"]);
        (name == "Red" ? scores.red : name == "Green" ? scores.green : scores.blue) = whole(team["Score"]);
    }
    dispatch<RaceScoresEvent>(SocialBonusEvent::TEAM_STATUS, scores);
}

/// The best five. His own row follows them, with his rank when it is just the next.
void Race::onTopPlayers(const Value& told) {
    constexpr std::size_t rows = 5;
    std::vector<TopPlayer> list;
    auto& best = told["TopPlayers"].items();
    for (auto& one : best)
        list.push_back({.name = text(one["Name"]), .picture = text(one["pic"]), .score = whole(one["Win"])});
    if (auto& own = told["UserData"]; present(own)) {
        list.push_back({.name = _player->vo().name,
                        .picture = _player->vo().imageUrl,
                        .score = whole(own["Win"]),
                        .rank = best.size() == rows - 1 ? whole(own["Rank"]) : 0});
    }
    // Counted from the best alone: three of them and his own row get two empties, which makes six,
    // and the panel takes the first five. Short lists are filled up because rows without an entry
    // would keep their old player.
    for (auto empty = best.size(); empty < rows; ++empty) list.emplace_back();
    dispatch<TopPlayersEvent>(SocialBonusEvent::MY_TEAM_TOP_PLAYERS, std::move(list));
}

void Race::onWinnings(const Value& told) {
    auto result = Value::record({{"id", told["social_game_id"]}, {"allow_to_gamble", told["allow_to_gamble"]}});
    const char* colours[] = {"red", "green", "blue"};
    // All three places exist from the start, with a total of 0, in case the message names fewer
    // teams.
    for (int rank = 1; rank <= 3; ++rank)
        result.set(fmt::format("rank{}", rank), Value::record({{"color", colours[rank - 1]}, {"total", 0}}));
    for (auto& team : told["TeamScore"].items()) {
        const auto rank = whole(team["Rank"]);
        // A rank other than 1 and 2, such as 0 or 4, lands in third place.
        result.set(fmt::format("rank{}", rank == 1 || rank == 2 ? rank : 3),
                   Value::record({{"color", lower(text(team["Name"]))}, {"total", team["Winning"]}}));
    }
    _round->end(whole(told["UserWinning"]), result);
}

} // namespace zumo
