/*
 * Leads the player through a round, from the server's announcement to the moment when he has his
 * room back. The server's messages move _stage from rest through letIn, countdown and play to
 * over, and finish() brings it back to rest. Between them, the game's translator hears the other
 * words and the machine changes the reels. Holds on the end of a spin and a gate for popups keep
 * the room still where the round needs it. A round that stalls, a lost line and a room that is
 * left each have their own way back to rest.
 */
#include "slots/rounds/SocialRound.h"

#include "slots/analytics/AnalyticsEvents.h"
#include "slots/core/ApplicationEvent.h"
#include "slots/core/PlayerEvents.h"
#include "slots/core/SocialBonusEvent.h"
#include "slots/core/SoundEvents.h"
#include "slots/promotions/SalesAndMessagesEvent.h"
#include "slots/room/RoomModel.h"
#include "slots/room/RoomView.h"
#include "slots/rounds/RoundPopups.h"

namespace zumo {

namespace {
// By these names it holds what others want, too
constexpr std::string_view round = "round";
// The first hold stands from being let in until play starts or the round ends, the second from the
// end of play until finish().
constexpr std::string_view untilPlay = "round begins", untilResult = "result of a round";

// It is added to each time that the server gives: lasts(60) waits 90 seconds, and lasts(0) waits
// 30.
constexpr double longestDelay = 30; ///< seconds, of what its server has announced
} // namespace

void SocialRound::postConstruct() {
    listen(SFSExtResponseEvent::SFS_EXT_RESPONSE, &SocialRound::onMessage);
    listen(SlotRoomEvent::ROOM_UI_INIT, &SocialRound::onRoom);
    listen(ActionGetSpinData::SPIN_RESPONSE, &SocialRound::onSpinAnswered);
    listen(UpdateCoinsEvent::UPDATE_COINS, &SocialRound::onCoinsCounted);
    listen(RoomEvent::PLAY_AMBIENT_BG_SOUND, &SocialRound::onRoomMusic, -1);
    listen(GambleEvent::CREATE, [this](Event&) { _isGambling = true; });
    listen(GambleEndEvent::GAME_END, [this](Event&) { _isGambling = false; });
    listen(LeavingEvent::LEAVING, &SocialRound::onLeaving);
    listen(SlotRoomEvent::CLEAN_ROOM_COMPLETED, &SocialRound::onRoomLeft);
    listeners().listen(_socket->client(), SocketEvent::CONNECTION_LOST, &SocialRound::onLineLost);
}

void SocialRound::onRoom() {
    auto& way = _room->manner().round;
    // The data come from SocialBonusModel, which must have looked at the room before this runs.
    // Without them game and machine stay null, and onMessage() drops the words of rounds.
    if (!_model->data || !way) return;
    auto& game = _model->data->game;
    _model->game = cast<RoundGame>(injector().make(*game.translator));
    dispatch<RoomViewEvent>(RoomViewEvent::ADD_VIEWS, std::vector<Ref<Sprite>>{cast<Sprite>(game.view->create())});
    _model->machine = cast<RoundMachine>(injector().make(**way));
    _model->machine->open(_model->data->id);
}

void SocialRound::onMessage(SFSExtResponseEvent& message) {
    // Who has left a round gets his share all the same.
    if (!isUnderWay() && _model->isLastWord(message.command)) return askForBalance();
    if (_state->isInLobby() || !_model->machine) return;
    if (message.command == "SB_Starting")
        onStarting(message.data());
    else if (message.command == "SB_Confirmation")
        onConfirmation(message.data());
    else if (isUnderWay())
        _model->game->hear(message.command, message.data());
}

void SocialRound::lasts(std::int64_t seconds) {
    // Each sign of life from the server replaces the limit before. A limit that outlasts its round
    // does no harm, since it checks whether one is under way.
    if (_limit) _limit->cancel();
    _limit = _clock->after(std::max(static_cast<double>(seconds), 0.0) + longestDelay, this, [this] {
        if (isUnderWay()) abandon();
    });
}

/// The room is as always, and can be played.
void SocialRound::abandon() {
    if (_stage == Stage::rest) return;
    // It is cleared first, or finish() could let the automatic spins go on.
    _wasAutoSpin = false;
    // A round that is already over has been through endPlay(), which must not set its holds and
    // end the machine a second time.
    if (_stage != Stage::over) endPlay(0);
    finish(0, 0);
    // This closes the popups. It comes after finish(), so when a result popup closes now, its
    // callback finds the stage at rest and does nothing.
    dispatch<SocialBonusEvent>(SocialBonusEvent::DISCONNECT);
}

/// A later announcement takes the place of one that is not answered yet.
void SocialRound::onStarting(const Value& told) {
    // If one was still waiting, its answer is already queued and will read the newer one, so the
    // server gets a single reply.
    if (!std::exchange(_announced, told).isMissing()) return;
    _spinEnd->whenOver({this, &SocialRound::answer});
}

void SocialRound::answer() {
    auto announced = std::exchange(_announced, {});
    // Leaving the room empties _announced and takes the machine away, so this also keeps a late
    // call from using a null machine.
    if (announced.isMissing()) return;
    const bool canStart = _model->machine->isReady() && _stage == Stage::rest && _room->model().hasSpun &&
                          _freePlays->count() == 0 && !_state->isBonusGameRunning() && !_state->isInLobby() &&
                          !_isGambling && !_state->isAdPopupOpen() && _popups->onStage() == 0 && !isStillCelebrated();
    // Only a "yes" keeps the announcement. After a "no" a confirmation finds nothing in _answered
    // and is dropped, but the server is told either way.
    _answered = canStart ? announced : Value();
    if (canStart) withdrawGamble();
    _socket->send("SocialBonus_UserEligibility", Value::record({{"Eligible_For_SocialBonus", canStart}}));
}

/// Without an announcement there is nothing to be let in to.
void SocialRound::onConfirmation(const Value& told) {
    // The announcement is used up even if the server refuses, so a repeated confirmation cannot
    // let him in twice.
    auto starting = std::exchange(_answered, {});
    if (!truthy(told["Eligible"]) || starting.isMissing()) return;
    setInRound(true);
    _stage = Stage::letIn;
    // No time has been announced yet, so the first countdown has just the 30 seconds of
    // longestDelay to arrive.
    lasts(0);
    // It has to be read before takeAwayButtons() disables the automatic spins; finish() uses it to
    // start them again.
    _wasAutoSpin = _state->isAutoSpin();
    _awaited = Errand::begin();
    _spinEnd->hold(untilPlay);
    dispatch<PopupGateEvent>(PopupEvent::BLOCK_POPUPS, round);
    takeAwayButtons();
    withdrawGamble();
    _side->hideBars(MachineSide::ROUND);
    _model->machine->comeIn();
    dispatch<SocialBonusEvent>(SocialBonusEvent::SOCIAL_ROUND_SHOW_TRIGGER_POPUP);
    show<PopupSocialBonusTriggered>(Value::record({{"name", starting["TriggeredBy"]}, {"pic", starting["pic"]}}));
}

/// It would take him away from the others.
void SocialRound::withdrawGamble() { dispatch<GambleEvent>(GambleEvent::ALLOW_GAMBLE, make<GambleTriggerVO>()); }

void SocialRound::takeAwayButtons() {
    dispatch<ConsoleEvent>(ConsoleEvent::DISABLE_FORCE_SPIN_STOP);
    dispatch<ConsoleEvent>(ConsoleEvent::DISABLE_AUTO_SPIN);
}

void SocialRound::countDown(std::int64_t secondsLeft, const Value& popup) {
    lasts(secondsLeft);
    // Only the first countdown after being let in swaps the popups. If the server counts 3, 2, 1,
    // the 3 opens the popup and the others just change its number. The popup is asked for before
    // the seconds are sent, so that it can hear them.
    if (std::exchange(_stage, Stage::countdown) == Stage::letIn) {
        dispatch<SocialBonusEvent>(SocialBonusEvent::CLOSE_TRIGGER_POPUP);
        show<PopupSocialBonus3SecCounter>(popup);
    }
    dispatch<SocialBonusEvent>(SocialBonusEvent::ROUND_START_TIME, secondsLeft);
}

void SocialRound::startPlay(std::int64_t seconds) {
    lasts(seconds);
    dispatch<SocialBonusEvent>(SocialBonusEvent::CLOSE_COUNTDOWN_POPUP);
    _stage = Stage::play;
    // Kept for reportEnd(), which works out the gain from it.
    _xpAtStart = _player->vo().xp;
    // The machine starts before the hold goes: a machine that reloads sets its own hold in
    // start(), and so there is no gap in which he could spin.
    _model->machine->start();
    _spinEnd->release(untilPlay);
    playRoundMusic();
    dispatch<VerticaAnalyticsEvent>(VerticaAnalyticsEvent::SOCIALGAME_START,
                                    Value::record({{"social_game_id", _model->data->id}, {"machine_id", _room->id()}}));
}

/// That of the room comes back after each bonus game.
void SocialRound::onRoomMusic(RoomSwitchEvent& event) {
    if (event.on && _stage == Stage::play) playRoundMusic();
}

void SocialRound::playRoundMusic() { playMusic(_room->sound("social_bg"), _model->machine->ways().musicKey, 0.9); }

void SocialRound::playMusic(const std::string& sound, std::string_view key, double volume) {
    dispatch<SoundPlayEvent>(
        SoundPlayEvent::PLAY, sound,
        SoundOptions{.key = std::string(key), .loops = -1, .volume = volume, .isBackground = true});
}

void SocialRound::end(std::int64_t win, Value result) {
    endPlay(win);
    result.set("mine", win);
    // The result is copied into the callback, as the spin may end long after this call has
    // returned.
    _spinEnd->whenOver({this, [this, result] { showResult(result); }});
}

void SocialRound::endPlay(std::int64_t win) {
    _awaited = nullptr;
    // A spin whose coins are not counted yet is dropped here and no longer reported.
    _spin = {};
    // A round that ends before its play began is not reported, as its start was not reported
    // either.
    if (std::exchange(_stage, Stage::over) == Stage::play) reportEnd(win);
    if (_model->machine->ways().leavesAtOnce) setInRound(false);
    // The new hold is set before the old one is released, so at least one stands throughout.
    _spinEnd->hold(untilResult);
    _spinEnd->release(untilPlay);
    takeAwayButtons();
    dispatch<SoundChangeEvent>(SoundChangeEvent::STOP_SOUND, std::string(_model->machine->ways().musicKey), true);
    for (auto close : {SocialBonusEvent::CLOSE_TRIGGER_POPUP, SocialBonusEvent::CLOSE_COUNTDOWN_POPUP})
        dispatch<SocialBonusEvent>(close);
    dispatch<SocialBonusEvent>(SocialBonusEvent::ROUND_ENDS);
    _model->machine->end();
}

void SocialRound::reportEnd(std::int64_t win) {
    auto& player = _player->vo();
    // Experience below that at the start means that a level was passed. From 950 to 1000 the gain
    // is 50; from 950 to 40 it is the 40 made since the new level began.
    const bool isNewLevel = player.xp < _xpAtStart; // it begins at nothing
    dispatch<VerticaAnalyticsEvent>(VerticaAnalyticsEvent::SOCIALGAME_END,
                                    Value::record({{"social_game_id", _model->data->id},
                                                   {"machine_id", _room->id()},
                                                   {"coin_balance", player.coins + win},
                                                   {"coins_gained", win},
                                                   {"xp", player.xp},
                                                   {"xps_gained", player.xp - (isNewLevel ? 0 : _xpAtStart)}}));
}

/// The operators' word on the round comes first; all other popups wait for the end of it.
void SocialRound::showResult(const Value& result) {
    // He may have left, or the round may have been given up, while this waited for the spin to
    // end.
    if (_stage != Stage::over) return;
    dispatch<PopupGateEvent>(PopupEvent::UN_BLOCK_POPUPS, round);
    dispatch<CheckAdminPopupEvent>(SalesAndMessagesEvent::CHECK_AND_SHOW_ADMIN_POPUP, "SOCIAL_END", true);
    dispatch<PopupGateEvent>(PopupEvent::BLOCK_POPUPS, round);
    // Some shares are too high for the cards.
    const auto win = whole(result["mine"]), stake = looselyEqual(result["allow_to_gamble"], 0) ? 0 : win;
    show<PopupSocialBonusResults>(result, {this, [=, this](const std::string&) { finish(win, stake); }}, false);
}

void SocialRound::onSpinAnswered(SpinAnsweredEvent& event) {
    if (!_room->isOpen() || event.spin->settings != _room->model().roomSpinVO) return;
    // The last spin is kept outside of play too, because answer() needs it to see whether a win is
    // still being shown.
    _last = event.spin;
    if (_stage != Stage::play) return;
    _spin = event.data()["sfs_data"];
    if (_model->machine->ways().reportsAtOnce) report();
}

void SocialRound::onCoinsCounted(UpdateCoinsEvent& event) {
    // Where a spin was reported with its answer, report() has emptied _spin already and this call
    // sends nothing.
    if (_stage == Stage::play && event.machineId == _room->model().playedMachineId()) report();
}

/// Where everything that a spin came to is shown after the player has the room back.
bool SocialRound::isStillCelebrated() const {
    return _model->machine->ways().waitsForWins && _last &&
           (_last->win.size != WinVO::Size::none || !_last->bonusWins.empty());
}

/// The server knows its own words again; the sums are for those who look.
void SocialRound::report() {
    // Taking the spin out makes sure that it is reported once.
    auto spin = std::exchange(_spin, {});
    if (!spin.isRecord()) return;
    constexpr std::int64_t largest = std::numeric_limits<std::int32_t>::max();
    // The sums are cut to what 32 bits with a sign can hold: a bet of 3,000,000,000 is told as
    // 2,147,483,647. The encrypted data go along as they came.
    auto told = Value::record({{"BetAmount", std::min(whole(spin["totalBet"]), largest)},
                               {"WinAmount", std::min(whole(spin["totalWin"]), largest)},
                               {"Data", text(spin["data_encrypted"])}});
    const auto command = _model->game->report(spin, told);
    _socket->send(command, told);
}

template<class Popup>
void SocialRound::show(Value data, Callback<const std::string&> closed, bool immediately) {
    auto param = make<PopupParamVO>(std::move(data));
    param->closed = std::move(closed);
    dispatch<PopupRequest<Popup>>(PopupCreateEvent::CREATE, param, immediately);
}

void SocialRound::setInRound(bool isInRound) {
    _model->isUserInSocialRound = isInRound;
    // The room's model can only be changed while the room is open; the flag and the event are for
    // those who listen in any case.
    if (_room->isOpen()) {
        auto& round = _room->model().socialRound;
        round.reset();
        if (isInRound) round = {_model->data->id, _socket->roomId()};
    }
    dispatch<InRoundEvent>(InRoundEvent::IS_PLAYER_IN_SOCIAL_ROUND, isInRound);
}

void SocialRound::finish(std::int64_t win, std::int64_t stake) {
    if (_stage == Stage::rest || !_room->isOpen()) return; // he has left it in the meantime
    // This is set first, so that a second call, such as from a popup that closes late, ends at the
    // check above.
    _stage = Stage::rest;
    setInRound(false);
    dispatch<PopupGateEvent>(PopupEvent::UN_BLOCK_POPUPS, round);
    dispatch<SocialBonusEvent>(SocialBonusEvent::SOCIAL_RESULT_POPUP_CLOSED);
    _side->showBars(MachineSide::ROUND);
    dispatch<UpdateCoinsEvent>(UpdateCoinsEvent::UPDATE_SOCIAL_BONUS_WIN, _room->model().playedMachineId(), win);
    askForBalance();
    auto& ways = _model->machine->ways();
    if (auto tune = _room->sound("social_after"); !tune.empty())
        playMusic(tune, _room->model().music.key, 0.8); // which falls silent for great wins
    else
        _music->play(true);
    // What the last spin has won is no longer what WIN shows.
    dispatch<GambleEvent>(GambleEvent::ALLOW_GAMBLE, make<GambleTriggerVO>(ways.offersGamble ? stake : 0));
    // The hold has to go before GO_ON, which would otherwise ask for spins while it still stands.
    _spinEnd->release(untilResult);
    if (ways.goesOn && std::exchange(_wasAutoSpin, false)) dispatch<ConsoleEvent>(ConsoleEvent::GO_ON);
}

/// The server has paid his share before it told him. Only it knows whether a spin under way came before or after that.
void SocialRound::askForBalance() {
    auto told = [this](const ServerAnswer& profile) {
        dispatch<CoinsEvent>(CoinsEvent::BALANCE, profile.call, whole(profile["coins"]));
    };
    auto who = make<AMFDataVO>();
    who->send_immediate = true;
    dispatch<AMFCallEvent>(ApplicationEvent::MAKE_AMF_CALL,
                           make<AMFCallVO>("User.getProfileData", who, AMFCallVO::Answer(this, told)));
}

/// Who leaves in a round is asked first. Where the line is lost there is no round to stay for.
void SocialRound::onLeaving(LeavingEvent& event) {
    // Without a call to hold() the leaving goes on by itself. Otherwise it waits for the answer
    // that the closing popup gives.
    if (!isUnderWay() || !_socket->isConnected()) return;
    show<PopupSocialBonusLobbyWarn>({}, {this, [answer = event.hold()](const std::string& said) {
                                             answer(said == PopupSocialBonusLobbyWarn::LEAVE);
                                         }});
}

void SocialRound::onLineLost() {
    // With a machine that leaves at once the flag is already off when the result is shown, so a
    // lost line does not break that off.
    if (!_model->isUserInSocialRound) return;
    abandon();
    dispatch<ErrorEvent>(ApplicationEvent::HANDLE_ERROR, ErrorCode::socketServerNotAvailable, "SFS Down, Leaving Room");
}

void SocialRound::onRoomLeft() {
    _announced = _answered = _spin = {};
    _awaited = nullptr;
    _last = nullptr;
    _isGambling = false;
    // The null machine is the sign, for onMessage() and for a result popup that opens late, that
    // the room is gone.
    if (auto machine = std::exchange(_model->machine, nullptr)) machine->cleanUp();
    _model->game = nullptr;
    const auto stage = std::exchange(_stage, Stage::rest);
    if (stage == Stage::rest) return;
    // finish() would have asked for the balance, but with the stage at rest it no longer does.
    if (stage == Stage::over) askForBalance(); // he has not waited for the result
    setInRound(false);
    // It comes last, when the stage is at rest, so the popups that it closes find nothing left to
    // finish.
    dispatch<SocialBonusEvent>(SocialBonusEvent::DISCONNECT);
}

} // namespace zumo
