/*
 * Carries a bonus game from its intro through the server calls to its close. The intro's closing
 * and the arrival of the art both lead to begin(), which starts the game once; the end call's
 * answer is kept in _endAnswer, which the popups' texts, the payment and the closing event draw
 * on. Steps that run later go through guard(), which skips them after the close and turns a
 * failure into fail(). Every way out meets in closeGame(), which pays what is still owed and lifts
 * the blocks set in onRegister().
 */
#include "slots/bonus/BonusGame.h"

#include "runtime/motion/Tween.h"
#include "slots/core/ApplicationEvent.h"
#include "slots/core/Formats.h"
#include "slots/core/PopupGate.h"
#include "slots/core/SoundEvents.h"
#include "slots/room/RoomModel.h"
#include "spriter/SpriterMCFactory.h"

namespace zumo {

namespace {
/// Parameters of a bonus game's calls. The record of the game's own has another name at the start than at the end.
class AMFDataBonusGameVO final : public AMFDataInRoomVO {
public:
    // The key is only viewed, not copied, so it must outlive the record; the callers here pass
    // literals.
    explicit AMFDataBonusGameVO(std::string_view dataKey) : _dataKey(dataKey) {}

    std::string bonus_game_id, pending_id;
    std::int64_t current_win = 0;
    std::string server_time;
    Value data;

    void fields(Fields& f) override {
        AMFDataInRoomVO::fields(f);
        f("bonus_game_id", bonus_game_id)("pending_id", pending_id)("current_win", current_win);
        f("server_time", server_time)(_dataKey, data);
    }

private:
    const std::string_view _dataKey;
};
} // namespace

BonusGameDataVO::BonusGameDataVO(std::string game, const Value& settings, Ref<BonusTrigger> trigger)
    : game(std::move(game)),
      id(trigger->bonusGameId),
      data(settings["data"]),
      assets(settings["assets"]),
      trigger(std::move(trigger)) {}

void BonusGame::init(Ref<BonusGameDataVO> vo) {
    _vo = std::move(vo);
    setVisible(false);
    setTouchable(false);
}

// The running flag and the popup block are set before anything can fail: a missing record throws
// inside guard, and the closeGame() that follows takes both back.
void BonusGameMediator::onRegister() {
    _gameState->setBonusGameRunning(true);
    listen(ActionExecutionAbortEvent::ABORT, &BonusGameMediator::onAbort);
    dispatch<PopupGateEvent>(PopupEvent::BLOCK_POPUPS, "bonus game");
    guard([this] {
        if (!initData().isRecord()) throw std::runtime_error("the server keeps no record of it");
        init();
        showIntro();
    });
}

// Other reasons for an abort leave the game running.
void BonusGameMediator::onAbort(ActionExecutionAbortEvent& event) {
    if (event.reason == ActionAbortionReason::TOURNAMENT_COMPLETE) closeGame();
}

void BonusGameMediator::onRemove() {
    // Whoever took the view away: what waits for the game hears of its end.
    closeGame();
    SlotsMediator<BonusGame>::onRemove();
}

void BonusGameMediator::showIntro(std::string_view part, Value figures) {
    showPopup(classOf<PopupBonusGameIntro>(), part, "intro_formatter", std::move(figures),
              guarded(&BonusGameMediator::introPopupCallback));
}

void BonusGameMediator::showSummary(std::string_view part, Value figures) {
    showPopup(classOf<PopupBonusGameSummary>(), part, "summary_formatter", std::move(figures),
              guarded(&BonusGameMediator::summaryPopupCallback));
}

void BonusGameMediator::showPopup(const Class& popup, std::string_view part, std::string_view filler, Value figures,
                                  Callback<> closed) {
    auto param = make<BonusPopupVO>();
    // An intro takes the first of popup_asset_id, plaques and swf_1 that is set; a summary takes
    // the last. With all three set, the intro uses popup_asset_id and the summary swf_1.
    param->assetId = vo().asset("popup_asset_id");
    // Some games have both in a file of another name, or only what comes at the end.
    for (auto* name : {"plaques", "swf_1"})
        if (auto other = vo().asset(name);
            !other.empty() && (param->assetId.empty() || &popup == &classOf<PopupBonusGameSummary>()))
            param->assetId = other;
    param->part = part;
    param->filler = _games->filler(vo().asset(filler));
    param->figures = std::move(figures);
    param->bonus = initData();
    param->collected = {this, &BonusGameMediator::pay};
    // Who spins by hand has time to read, and to choose among its buttons.
    if (room->model().roomSpinVO->console->isAutoSpinActive) param->leavesAfter = summaryStays();
    param->story = make<ShareVO>();
    param->story->id = vo().id;
    param->story->title = _config->getMessageByID(text(room->assets()["bonus_games"][vo().id]["name_id"]));
    param->story->roomId = room->id();
    // The closure lives inside param, so it holds a plain pointer: a Ref would keep param alive
    // through itself. The replay is stored before closed() runs, so that the step after the popup
    // can use it.
    param->closed = {this, [this, closed, param = param.get()](const std::string&) {
                         _replay = param->replay;
                         closed();
                     }};
    dispatch<PopupCreateEvent>(PopupCreateEvent::CREATE, popup, param);
}

// The account is split only when the spin has won something besides: a total of 1500 with 1200
// from the bonus gets the heading and a line for the 1200, while equal sums show one figure.
void BonusGameMediator::showTotal(std::string_view part, const Value& answer) {
    const auto total = whole(answer["totalWin"]), own = whole(answer["bonusActualWins"]);
    auto figures = Value::record({{"winnings", total}});
    if (total != own) {
        figures.set("heading", withSpin);
        figures.set("account", "Bonus: " + formatUint(own));
    }
    showSummary(part, std::move(figures));
}

void BonusGameMediator::showWin(std::string_view part, const Value& answer) {
    if (hasSeenTotal()) return showTotal(part, answer);
    showSummary(part, Value::record({{"winnings", whole(answer["bonusActualWins"])}}));
}

void BonusGameMediator::playFreeSpins(FreeSpinsVO spins) {
    // Fetched on first use and kept, so that closeGame() tidies free spins up only for games that
    // had them.
    if (!_freeSpins) _freeSpins = injector().get<FreeSpins>();
    auto ended = [this](FlowEnd end) {
        if (end != FlowEnd::completed) return fail(end, "its free spins were cut off");
        guard([this] { onFreeSpinsOver(); });
    };
    _freeSpins->play(std::move(spins), Callback<FlowEnd>(this, ended));
}

void BonusGameMediator::introPopupCallback() {
    view().setVisible(true);
    view().setTouchable(true);
    view().setAlpha(0);
    animate(*clock, this, &view(), 0.3, ease::linear).alpha(1);
    _introduced = true;
    begin();
}

// Called after the art has been taken over, so a game cannot begin with art that was refused.
void BonusGameMediator::arrived() {
    --_missing;
    begin();
}

void BonusGameMediator::begin() {
    // The flag is flipped only when the other two conditions hold, so an early call does not use
    // up the start. With two files missing, closing the intro does nothing and the second arrival
    // starts the game. Art that is loaded later in the game cannot start it again.
    if (_introduced && _missing == 0 && !std::exchange(_begun, true)) onIntroComplete();
}

void BonusGameMediator::makeGameStartCall(Value gameStartData) {
    callServer(_calls->gameStart(record("game_start_data", std::move(gameStartData), _startTime)),
               guarded(&BonusGameMediator::gameStartCallListener));
}

// Sends the same record as makeGameStartCall but waits for no answer, so a refusal does not end
// the game through callServer.
void BonusGameMediator::tellGameStart(Value gameStartData) {
    _calls->send(_calls->gameStart(record("game_start_data", std::move(gameStartData), _startTime)));
}

void BonusGameMediator::makeGameEndCall(Value gameEndData) {
    // The first call wins: a later one, say from a timer after a click, is dropped along with its
    // data.
    if (std::exchange(_ending, true)) return;
    callServer(_calls->gameEnd(record("game_end_data", std::move(gameEndData), _endTime)),
               guarded(&BonusGameMediator::onGameEnd));
}

Ref<AMFDataInRoomVO> BonusGameMediator::record(std::string_view dataKey, Value data, double time) const {
    auto record = make<AMFDataBonusGameVO>(dataKey);
    record->bonus_game_id = vo().id;
    record->pending_id = text(initData()["pending_id"]);
    record->current_win = vo().trigger->currentWinnings;
    // A negative time stands for the present moment. Milliseconds are cut to whole seconds, so
    // 12999 is sent as "12".
    record->server_time = fmt::to_string(static_cast<std::int64_t>((time < 0 ? _loop->serverTime() : time) / 1000));
    record->data = std::move(data);
    return record;
}

void BonusGameMediator::callServer(const MachineCalls::Call& call, AMFCallVO::Answer answered) {
    auto refused = [this, api = call.api](const Value& answer) { fail(api + " refused: " + text(answer["err"])); };
    _calls->send(call, std::move(answered), {this, refused});
}

void BonusGameMediator::onGameEnd(const ServerAnswer& answer) {
    Value told = answer;
    // Winnings that were paid before are told as 0, to the listener as well as in the kept answer.
    if (isPaidBefore()) told.set("bonusActualWins", 0);
    // Has to precede the listener, which may call won() or outcome().
    _endAnswer.emplace(told, answer.call);
    gameEndCallListener(told);
}

// Needs the end call's answer; callers check _endAnswer or run after onGameEnd().
std::int64_t BonusGameMediator::won() const { return wonInBonus(*_endAnswer); }

void BonusGameMediator::pay() {
    // Reached both from the popup's collect callback and from closeGame(), and pays once. Without
    // an answer the flag stays untouched, so a later call can still pay.
    if (_endAnswer && !std::exchange(_paid, true)) _purse->win(_endAnswer->call, won());
}

void BonusGameMediator::start(double milliseconds) {
    _startTime = _loop->serverTime();
    // Until endGame() sets it, an end call carries the time at which it is sent.
    _endTime = -1;
    _maxTime = milliseconds;
    if (milliseconds > 0) registerToTimer();
}

void BonusGameMediator::timerListener(GameLoopEvent&) {
    guard([this] {
        // Reckoned anew from the server's clock at each tick, so slow or skipped ticks do not
        // stretch the game: started at 10000 with 30000 to play, it has 15000 left at 25000.
        double left = _startTime + _maxTime - _loop->serverTime();
        if (left > 0) return view().updateTimer(left);
        endGame();
        onTimeOver();
    });
}

void BonusGameMediator::endGame() {
    unregisterFromTimer();
    view().setTouchable(false);
    view().updateTimer(0);
    _endTime = _loop->serverTime();
    // The tick that notices the end comes a little late: at 40016, a game that was due to end at
    // 40000 still reports 40000.
    if (_maxTime > 0) _endTime = std::min(_endTime, _startTime + _maxTime);
}

template<class Art>
void BonusGameMediator::load(const std::string& asset, std::function<void(const Ref<Art>&)> take) {
    // Art that arrives after the close is ignored by guard. Art of the wrong kind throws before
    // arrived(), and the game fails instead of beginning without it.
    auto loaded = [this, asset, take = std::move(take)](const AssetContent& content) {
        guard([&] {
            auto art = content.as<Art>();
            if (!art) throw std::runtime_error(asset + " is no such art");
            take(art);
            arrived();
        });
    };
    // Counted before the request goes out, so that each arrival has its place in _missing.
    expect();
    dispatch<LoadAssetEvent>(LoadAssetEvent::LOAD, asset, AssetLoaded(this, loaded),
                             Callback<>(this, [this] { fail("its art could not be loaded"); }));
}

void BonusGameMediator::loadPicture(const std::string& asset, std::function<void(const Ref<Texture>&)> take) {
    load(asset, std::move(take));
}

void BonusGameMediator::loadClip(const std::string& asset, std::function<void(const Ref<vec::Clip>&)> take) {
    load(asset, std::move(take));
}

void BonusGameMediator::loadRig(const std::string& name, const std::string& asset, std::string_view texture,
                                const std::string& folder) {
    auto rig = _config->getAsset(asset);
    // Throws to the caller, so call it from a guarded step such as init(). The rig is not counted
    // by expect(), and begin() does not wait for it.
    if (!rig) throw std::runtime_error("it has no rig for " + name);
    SpriterMCFactory::loadRig(name, rig->remoteUrl, {room->animations().getAtlasPool(texture), folder});
}

void BonusGameMediator::guard(const std::function<void()>& step) {
    // The order matters: once closed, the step is not run at all, and that does not count as a
    // failure.
    if (!_closed && !log::guarded(className(*this), step)) fail("a step went wrong");
}

void BonusGameMediator::after(double seconds, std::function<void()> call) {
    // Guarded when the time is up, not when it is set, so a game closed in between drops the call.
    clock->after(seconds, this, [this, call = std::move(call)] { guard(call); });
}

std::string BonusGameMediator::outcome() const {
    return won() > 0 ? fmt::format("It paid you {}!", formatUint(won())) : "No win this time.";
}

// Only the first failure is reported. The message depends on whether the end call was answered:
// then the result stands and is told, otherwise the player hears that the game is saved.
void BonusGameMediator::fail(std::string_view why) {
    if (_closed) return;
    logError(fmt::format("bonus game {} ends early: {}", vo().id, why));
    dispatch<ErrorEvent>(
        ApplicationEvent::HANDLE_ERROR, ErrorCode::serverWarningFirst,
        _endAnswer
            ? "This bonus game has to stop here. " + outcome()
            : "This bonus game has to stop here for now. It is saved for you: enter the machine again to play it.");
    closeGame();
}

// An abort closes the game without a message to the player.
void BonusGameMediator::fail(FlowEnd how, std::string_view why) { how == FlowEnd::aborted ? closeGame() : fail(why); }

void BonusGameMediator::closeGame(const Value& replay) {
    // Set before anything else, since the steps below may lead back here, as onRemove() does.
    if (std::exchange(_closed, true)) return;
    unregisterFromTimer();
    // Not the member guard, which would skip both steps now that _closed is set. A failure in
    // either is contained, so the popup block and the running flag are still lifted.
    log::guarded(className(*this), [this] { pay(); });
    dispatch<PopupCloseEvent>(PopupCloseEvent::CLOSE_POPUP, bonusPopupId);
    log::guarded(className(*this), [this] { tidyUp(); });
    if (_freeSpins) _freeSpins->tidyUp();
    _gameState->setBonusGameRunning(false);
    dispatch<PopupGateEvent>(PopupEvent::UN_BLOCK_POPUPS, "bonus game");
    // The view goes first: whoever hears of the end may begin the next game.
    view().cleanUp();
    // The answer is empty if the game closed before its end call was answered.
    dispatch<BonusGameCloseEvent>(BonusGameCloseEvent::CLOSE, _endAnswer, replay);
}

void BonusGameMediator::playSound(const std::string& id, std::string key) {
    if (!id.empty()) dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, id, SoundOptions{.key = std::move(key)});
}

void BonusGameMediator::playLoop(const std::string& id, std::string key, double volume) {
    if (id.empty()) return;
    dispatch<SoundPlayEvent>(
        SoundPlayEvent::PLAY, id,
        SoundOptions{
            .key = std::move(key), .loops = -1, .volume = volume, .interruptible = false, .isBackground = true});
}

// Finds the sound by its key and not by its id, so whatever is to be stopped must be started with
// a key.
void BonusGameMediator::stopSound(std::string key) {
    dispatch<SoundChangeEvent>(SoundChangeEvent::STOP_SOUND, std::move(key));
}

} // namespace zumo
