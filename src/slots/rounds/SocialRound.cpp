#include "slots/rounds/SocialRound.h"

#include "runtime/core/Json.h"
#include "slots/core/ApplicationEvent.h"
#include "slots/core/SoundEvents.h"
#include "slots/room/SpinEvents.h"
#include "slots/rounds/RoundPopups.h"
#include "slots/rounds/SocialBonusEvent.h"

namespace zumo {

namespace {
constexpr std::string_view round = "round"; ///< by this name it holds what others want, too
constexpr const char* roomMusic = "room_bg_sound";

std::string lower(std::string text) {
    std::ranges::transform(text, text.begin(), [](unsigned char letter) { return std::tolower(letter); });
    return text;
}
} // namespace

SocialBonusDataVO::SocialBonusDataVO(const Value& entry)
    : id(text(entry["id"])), className(text(entry["social_class_name"])) {
    log::guarded("SocialBonusDataVO", [&] {
        if (auto art = text(entry["assets_json"]); !art.empty()) assetsConfig = parseJson(art, "assets_json");
    });
}

void SocialBonusModel::onRoom() {
    isUserInSocialRound = false;
    data.reset();
    if (present(_room->entry()["entry_cost"])) return; // a tournament is a race already
    auto games = entriesOf(_room->document()["social_games"]);
    if (!games.empty()) data.emplace(games.front());
}

void SocialRound::postConstruct() {
    listen(SFSExtResponseEvent::SFS_EXT_RESPONSE, &SocialRound::onMessage);
    listen(SpinEvent::CLICK, [this](Event&) { _hasSpun = true; });
    listen(GambleEvent::CREATE, [this](Event&) { _isGambling = true; });
    listen(GambleEndEvent::GAME_END, [this](Event&) { _isGambling = false; });
    listen(LeavingEvent::LEAVING, &SocialRound::onLeaving);
    listen(SlotRoomEvent::CLEAN_ROOM_COMPLETED, &SocialRound::onRoomLeft);
    listeners().listen(_socket->client(), SocketEvent::CONNECTION_LOST, &SocialRound::onLineLost);
}

void SocialRound::onMessage(SFSExtResponseEvent& message) {
    if (_state->isInLobby || !_model->data) return;
    constexpr struct {
        std::string_view command;
        void (SocialRound::*hear)(const Value&);
        bool isForAll;
    } messages[] = {{"SB_Starting", &SocialRound::onStarting, true},
                    {"SB_Confirmation", &SocialRound::onConfirmation, true},
                    {"SB_RoundBeginTimer", &SocialRound::onRoundBeginTimer, false},
                    {"SB_GamePlayStarts", &SocialRound::onGamePlayStarts, false},
                    {"SB_GamePlayTimer", &SocialRound::onGamePlayTimer, false},
                    {"SB_TeamScore", &SocialRound::onTeamScore, false},
                    {"SB_TeamTopPlayers", &SocialRound::onTeamTopPlayers, false},
                    {"SB_UserWinnings", &SocialRound::onUserWinnings, false}};
    for (auto& [command, hear, isForAll] : messages)
        if (message.command == command && (isForAll || _model->isUserInSocialRound)) (this->*hear)(message.data());
}

/// A later announcement takes the place of one that is not answered yet.
void SocialRound::onStarting(const Value& told) {
    if (!std::exchange(_announced, told).isMissing()) return;
    _spinEnd->whenOver({this, &SocialRound::answer});
}

void SocialRound::answer() {
    auto announced = std::exchange(_announced, {});
    if (announced.isMissing() || _model->isUserInSocialRound) return;
    const bool canStart = _hasSpun && _state->inventory_required == 0 && !_state->isBonusGameRunning &&
                          !_state->isInLobby && !_isGambling && _popups->onStage() == 0;
    _answered = canStart ? announced : Value();
    _socket->send("SocialBonus_UserEligibility", Value::record({{"Eligible_For_SocialBonus", canStart}}));
}

/// Without an announcement there is nothing to be let in to.
void SocialRound::onConfirmation(const Value& told) {
    auto starting = std::exchange(_answered, {});
    if (!truthy(told["Eligible"]) || starting.isMissing()) return;
    setInRound(true);
    dispatch<PopupGateEvent>(PopupEvent::BLOCK_POPUPS, round);
    dispatch<ConsoleEvent>(ConsoleEvent::DISABLE_AUTO_SPIN);
    dispatch<SocialBonusEvent>(SocialBonusEvent::SOCIAL_ROUND_SHOW_TRIGGER_POPUP);
    show<PopupSocialBonusTriggered>(Value::record({{"name", starting["TriggeredBy"]}, {"pic", starting["pic"]}}));
}

void SocialRound::onRoundBeginTimer(const Value& told) {
    if (!std::exchange(_isCountingDown, true)) {
        dispatch<SocialBonusEvent>(SocialBonusEvent::CLOSE_TRIGGER_POPUP);
        auto start = Value::record({{"team", lower(text(told["teamname"]))}, {"time", 3}});
        show<PopupSocialBonus3SecCounter>(start);
        dispatch<SocialBonusEvent>(SocialBonusEvent::SHOW_SOCIAL_UI, start);
    }
    dispatch<SocialBonusEvent>(SocialBonusEvent::ROUND_START_TIME, whole(told["timeleft"]));
}

void SocialRound::onGamePlayStarts(const Value& told) {
    _isCountingDown = false;
    dispatch<SocialBonusEvent>(SocialBonusEvent::ROUND_STARTS_NOW,
                               Value::record({{"time", told["timer"]}, {"prizepot", told["jackpot"]}}));
    dispatch<SocialBonusEvent>(SocialBonusEvent::CLOSE_COUNTDOWN_POPUP);
    dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, _room->sound("social_bg"),
                             SoundOptions{.key = roomMusic, .loops = -1, .volume = 0.9, .isBackground = true});
}

void SocialRound::onGamePlayTimer(const Value& told) {
    dispatch<SocialBonusEvent>(SocialBonusEvent::ROUND_TIME_REMAINING,
                               Value::record({{"time", told["timeleft"]}, {"jackpot", told["jackpot"]}}));
}

void SocialRound::onTeamScore(const Value& told) {
    auto scores = Value::record({{"red", 0}, {"green", 0}, {"blue", 0}});
    for (auto& team : told["TeamScore"].items()) {
        auto name = text(team["Name"]);
        scores.set(name == "Red" ? "red" : name == "Green" ? "green" : "blue", team["Score"]);
    }
    dispatch<SocialBonusEvent>(SocialBonusEvent::TEAM_STATUS, scores);
}

/// The best five. His own row follows them, with his rank when it is just the next.
void SocialRound::onTeamTopPlayers(const Value& told) {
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

void SocialRound::onUserWinnings(const Value& told) {
    const auto win = whole(told["UserWinning"]);
    dispatch<SoundChangeEvent>(SoundChangeEvent::STOP_SOUND, roomMusic, true);
    dispatch<SocialBonusEvent>(SocialBonusEvent::ROUND_ENDS, Value::record({{"win", win}}));
    auto result = Value::record({{"mine", win}, {"id", told["social_game_id"]}});
    const char* colours[] = {"red", "green", "blue"};
    for (int rank = 1; rank <= 3; ++rank)
        result.set(fmt::format("rank{}", rank), Value::record({{"color", colours[rank - 1]}, {"total", 0}}));
    for (auto& team : told["TeamScore"].items()) {
        const auto rank = whole(team["Rank"]);
        result.set(fmt::format("rank{}", rank == 1 || rank == 2 ? rank : 3),
                   Value::record({{"color", lower(text(team["Name"]))}, {"total", team["Winning"]}}));
    }
    Callback<const std::string&> closed(this, [this, win](const std::string&) { finish(win); });
    _spinEnd->whenOver({this, [this, result, closed] { show<PopupSocialBonusResults>(result, closed, false); }});
}

template<class Popup>
void SocialRound::show(Value data, Callback<const std::string&> closed, bool immediately) {
    auto param = make<PopupParamVO>(std::move(data));
    param->closed = std::move(closed);
    dispatch<PopupRequest<Popup>>(PopupCreateEvent::CREATE, param, immediately);
}

void SocialRound::setInRound(bool isInRound) {
    _model->isUserInSocialRound = isInRound;
    dispatch<SocialBonusEvent>(SocialBonusEvent::IS_PLAYER_IN_SOCIAL_ROUND,
                               Value::record({{"inSocialRound", isInRound}}));
}

void SocialRound::finish(std::int64_t win) {
    if (!_model->isUserInSocialRound) return; // he has left it in the meantime
    setInRound(false);
    dispatch<PopupGateEvent>(PopupEvent::UN_BLOCK_POPUPS, round);
    dispatch<SocialBonusEvent>(SocialBonusEvent::SOCIAL_RESULT_POPUP_CLOSED, Value::record({{"win", win}}));
    _music->play(true);
}

/// Who leaves in a round is asked first. Where the line is lost there is no round to stay for.
void SocialRound::onLeaving(LeavingEvent& event) {
    if (!_model->isUserInSocialRound || !_socket->isConnected()) return;
    show<PopupSocialBonusLobbyWarn>({}, {this, [answer = event.hold()](const std::string& said) {
                                             answer(said == PopupSocialBonusLobbyWarn::LEAVE);
                                         }});
}

void SocialRound::onLineLost() {
    if (!_model->isUserInSocialRound) return;
    dispatch<ErrorEvent>(ApplicationEvent::HANDLE_ERROR, ErrorCode::socketServerNotAvailable, "SFS Down, Leaving Room");
}

void SocialRound::onRoomLeft() {
    _announced = _answered = {};
    _hasSpun = _isCountingDown = _isGambling = false;
    if (!_model->isUserInSocialRound) return;
    setInRound(false);
    dispatch<SocialBonusEvent>(SocialBonusEvent::DISCONNECT);
}

} // namespace zumo
