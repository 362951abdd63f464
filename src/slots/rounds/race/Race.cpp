#include "slots/rounds/race/Race.h"

#include "runtime/mvc/Context.h"
#include "slots/core/SocialBonusEvent.h"
#include "slots/rounds/race/SocialRoundTOTView.h"

namespace zumo {

namespace {
std::string lower(std::string text) {
    std::ranges::transform(text, text.begin(), [](unsigned char letter) { return std::tolower(letter); });
    return text;
}
} // namespace

void installRace(Context& context) {
    context.injector().get<SocialBonusModel>()->games.push_back(
        {".tot.SocialRoundTOTView", &classOf<SocialRoundTOTView>(), &classOf<Race>(), "SB_UserWinnings"});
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
    auto start = Value::record({{"team", lower(text(told["teamname"]))}, {"time", 3}});
    if (_round->isLetIn()) dispatch<SocialBonusEvent>(SocialBonusEvent::SHOW_SOCIAL_UI, start);
    _round->countDown(whole(told["timeleft"]), start);
}

void Race::onStart(const Value& told) {
    dispatch<SocialBonusEvent>(SocialBonusEvent::ROUND_STARTS_NOW,
                               Value::record({{"time", told["timer"]}, {"prizepot", told["jackpot"]}}));
    _round->startPlay();
}

void Race::onTimer(const Value& told) {
    dispatch<SocialBonusEvent>(SocialBonusEvent::ROUND_TIME_REMAINING,
                               Value::record({{"time", told["timeleft"]}, {"jackpot", told["jackpot"]}}));
}

void Race::onTeamScore(const Value& told) {
    auto scores = Value::record({{"red", 0}, {"green", 0}, {"blue", 0}});
    for (auto& team : told["TeamScore"].items()) {
        auto name = text(team["Name"]);
        scores.set(name == "Red" ? "red" : name == "Green" ? "green" : "blue", team["Score"]);
    }
    dispatch<SocialBonusEvent>(SocialBonusEvent::TEAM_STATUS, scores);
}

/// The best five. His own row follows them, with his rank when it is just the next.
void Race::onTopPlayers(const Value& told) {
    constexpr std::size_t rows = 5;
    auto list = Value::list();
    auto& best = told["TopPlayers"].items();
    for (auto& one : best)
        list.push(Value::record({{"name", one["Name"]}, {"score", one["Win"]}, {"pic", one["pic"]}}));
    if (auto& own = told["UserData"]; present(own)) {
        auto row =
            Value::record({{"name", _player->vo().name}, {"score", own["Win"]}, {"pic", _player->vo().imageUrl}});
        if (best.size() == rows - 1) row.set("rank", own["Rank"]);
        list.push(row);
    }
    for (auto empty = best.size(); empty < rows; ++empty) list.push(Value::record({{"name", ""}, {"score", -1}}));
    dispatch<SocialBonusEvent>(SocialBonusEvent::MY_TEAM_TOP_PLAYERS, list);
}

void Race::onWinnings(const Value& told) {
    auto result = Value::record({{"id", told["social_game_id"]}});
    const char* colours[] = {"red", "green", "blue"};
    for (int rank = 1; rank <= 3; ++rank)
        result.set(fmt::format("rank{}", rank), Value::record({{"color", colours[rank - 1]}, {"total", 0}}));
    for (auto& team : told["TeamScore"].items()) {
        const auto rank = whole(team["Rank"]);
        result.set(fmt::format("rank{}", rank == 1 || rank == 2 ? rank : 3),
                   Value::record({{"color", lower(text(team["Name"]))}, {"total", team["Winning"]}}));
    }
    _round->end(whole(told["UserWinning"]), result);
}

} // namespace zumo
