/*
 * Runs a card gamble between the table and the server, as a chain in which each step leads to the
 * next. The art is loaded, Gamble.initiate brings the history, each guess goes to Gamble.flip, and
 * a loss, the last call or a click leads to Gamble.collect. Steps that come back from loading, the
 * server or the clock pass through guard(), so that an error in one ends the game by fail(). The
 * ways out meet in close(), which sends GAME_END once, with an answer only when the collect came
 * through.
 */
#include "slots/gamble/CardGambleMediator.h"

#include "runtime/core/Json.h"
#include "slots/analytics/AnalyticsEvents.h"
#include "slots/core/SoundEvents.h"
#include "slots/core/Sounds.h"
#include "slots/gamble/Sounds.h"

namespace zumo {

namespace {
constexpr double breath = 1.5; ///< to see what has become of a turn

class AMFDataGambleInitVO final : public AMFDataVO {
public:
    // The stake goes out as text: 500 is sent as "500".
    explicit AMFDataGambleInitVO(std::int64_t stake) : current_win(fmt::to_string(stake)) { send_immediate = true; }
    std::string current_win;

    void fields(Fields& f) override {
        AMFDataVO::fields(f);
        f("current_win", current_win);
    }
};

class AMFDataGambleStartVO final : public AMFDataVO {
public:
    int counter = 0; ///< of the turns, from 1
    std::string gamble_type;
    int gamble_detail = 0;

    void fields(Fields& f) override {
        AMFDataVO::fields(f);
        f("counter", counter)("gamble_type", gamble_type)("gamble_detail", gamble_detail);
    }
};
} // namespace

void CardGambleMediator::onRegister() {
    // Before the first turn both are the stake, which is then what that turn is played for.
    currentWin = currentTotalBet = view().stake;
    auto loaded = [this](const AssetContent& content) { guard([&] { onTable(content); }); };
    dispatch<LoadAssetEvent>(LoadAssetEvent::LOAD, config->getParam("gamble_bg"), AssetLoaded(this, loaded),
                             Callback<>(this, [this] { fail("there is no table"); }));
}

void CardGambleMediator::onRemove() {
    // If the game is still running, this sends GAME_END without an answer; after a normal end it
    // does nothing.
    close();
    SlotsMediator<CardGamble>::onRemove();
}

void CardGambleMediator::onTable(const AssetContent& content) {
    const auto ids = parseJson(config->getParam("gamble_assets_data"), "gamble_assets_data");
    view().build(*clock, content.as<Texture>(),
                 [&](std::string_view role) { return config->animationsPool->getAnimation(text(ids[role])); });
    listenToView(CardGamble::OPTION_SELECTED, &CardGambleMediator::onOption);
    listenToView(CardGamble::COLLECT_CLICK, &CardGambleMediator::onCollectClick);
    listenToView(CardGamble::CLOSE_CLICK, &CardGambleMediator::onCloseClick);
    callServer("Gamble.initiate", make<AMFDataGambleInitVO>(view().stake), &CardGambleMediator::onInitiated);
}

void CardGambleMediator::onInitiated(const ServerAnswer& answer) {
    _card = static_cast<int>(whole(answer["card_to_flip"]));
    std::vector<int> history;
    // Entries with an empty text are left out and the others keep their order.
    for (auto& card : answer["history"].items())
        if (!text(card).empty()) history.push_back(static_cast<int>(whole(card)));
    view().begin(history);
}

void CardGambleMediator::onOption(GambleOptionEvent& event) {
    guard([&] {
        playSound(sound::TAP, "clickCardGamble.optionSelected");
        view().endChoice();
        // A card known beforehand turns while the call is still on its way. This has to stand
        // before the next line, where a local named turn hides the method.
        if (_card > 0) turn(_card);
        auto turn = make<AMFDataGambleStartVO>();
        turn->counter = ++counter;
        turn->gamble_type = gamble_type = event.guess.type;
        turn->gamble_detail = event.guess.detail;
        callServer("Gamble.flip", turn, &CardGambleMediator::onFlipped);
    });
}

void CardGambleMediator::turn(int card) {
    view().turn(card);
    // A card turned at 10.0 lies open at 10.6: an answer at 10.2 waits 0.4 seconds in onFlipped(),
    // one at 11.0 not at all.
    _openAt = clock->now() + CardGamble::turnTime;
}

// The delayed call holds its own copy of the answer, since the reference may be gone by then.
void CardGambleMediator::onFlipped(const ServerAnswer& answer) {
    if (_card == 0) turn(static_cast<int>(whole(answer["flipped_card"])));
    // Nobody wants to know before he sees the card.
    after(std::max(0.0, _openAt - clock->now()), [this, answer = Value(answer)] { showOutcome(answer); });
}

void CardGambleMediator::showOutcome(const Value& answer) {
    // The old win becomes the bet of this turn: with 100 at stake and winnings of 200,
    // currentTotalBet is 100 and currentWin 200.
    currentTotalBet = std::exchange(currentWin, whole(answer["winnings"]));
    // Kept for the next guess; with 0, onOption() leaves the card face down until the flip is
    // answered.
    _card = static_cast<int>(whole(answer["card_to_flip"]));
    const bool isLast = whole(answer["is_last_call"]) != 0;
    const auto won = currentWin > 0 ? "Win! " + config->getMessageByID(isLast ? "M_74" : "M_73") : "";
    dispatch<GambleMessageEvent>(GambleMessageEvent::GAMBLE_MESSAGES, won, currentWin);
    view().showOutcome(currentWin, currentWin > 0 ? won : config->getMessageByID("gamble_lost"));
    if (currentWin == 0) {
        playSound(sound::GAMBLE_LOST, "gamble_lose");
        collect();
    } else if (isLast) {
        playSound(sound::GAMBLE_TAKEN, "collect_gamble");
        collect();
    } else {
        playSound(sound::GAMBLE_WON, "gamble_win");
        after(breath, [this] { view().nextTurn(); });
    }
}

void CardGambleMediator::onCollectClick() {
    playSound(sound::GAMBLE_TAKEN, "collect_gamble");
    onCloseClick();
}

void CardGambleMediator::onCloseClick() {
    view().fadeOut();
    collect();
}

// Without a guess there is nothing to report. The call follows for a lost game too, because its
// answer is what closes the game.
void CardGambleMediator::collect() {
    if (counter > 0) reportToAnalytics();
    after(breath, [this] { callServer("Gamble.collect", make<AMFDataVO>(), &CardGambleMediator::onCollected); });
}

void CardGambleMediator::onCollected(const ServerAnswer& answer) {
    if (whole(answer["total_winnings"]) > 0) playSound(room->sound("coin_loop"), "coinTally");
    close(answer);
}

void CardGambleMediator::close(std::optional<ServerAnswer> answer) {
    // Set before the view is cleaned up, so that a second call returns here even if it comes
    // during the cleaning.
    if (std::exchange(_closed, true)) return;
    view().cleanUp();
    dispatch<GambleEndEvent>(GambleEndEvent::GAME_END, std::move(answer));
}

void CardGambleMediator::callServer(std::string api, Ref<AMFDataVO> params, Answered answered) {
    auto heard = [this, answered](const ServerAnswer& answer) { guard([&] { (this->*answered)(answer); }); };
    auto refused = [this, api](const Value& answer) { fail(api + " refused: " + text(answer["err"])); };
    dispatch<AMFCallEvent>(
        ApplicationEvent::MAKE_AMF_CALL,
        make<AMFCallVO>(api, std::move(params), AMFCallVO::Answer(this, heard), AMFCallVO::Answer(this, refused)));
}

void CardGambleMediator::guard(const std::function<void()>& step) {
    // Answers and timers that arrive after the end are dropped here and never touch the view.
    if (!_closed && !log::guarded(className(*this), step)) fail("a step went wrong");
}

void CardGambleMediator::fail(std::string_view why) {
    if (_closed) return;
    logError(fmt::format("the card gamble ends early: {}", why));
    dispatch<ErrorEvent>(ApplicationEvent::HANDLE_ERROR, ErrorCode::serverWarningFirst,
                         "The cards need a break. Your coins are safe.");
    // Closing without an answer makes GambleSettleCommand ask the server for the balance.
    close();
}

void CardGambleMediator::after(double seconds, std::function<void()> call) {
    clock->after(seconds, this, [this, call = std::move(call)] { guard(call); });
}

void CardGambleMediator::playSound(std::string id, std::string key) {
    if (!id.empty()) dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, std::move(id), SoundOptions{.key = std::move(key)});
}

void CardGambleMediator::reportToAnalytics() {
    const std::string kind = gamble_type == "suit" ? "GAMBLE_SUIT" : "GAMBLE_COLOR";
    const auto track = [&](const char* what, const char* key, std::int64_t number) {
        dispatch<AnalyticsEvent>(
            AnalyticsEvent::MAKE_TRACKING_CALLS, kind + what,
            Value::record({{"machineName", config->getMessageByID(text(room->entry()["name_id"]))}, {key, number}}));
    };
    // With a stake of 100 and two turns that brought 200 and 400, timesBet is 2, coinsBet 100 and
    // coinsWon 400. The spin event covers the last turn alone: 200 used, 400 gained. A lost game
    // stops after the bet.
    track("", "timesBet", counter);
    track("_BET", "coinsBet", view().stake);
    if (currentWin == 0) return;
    track("_WIN", "coinsWon", currentWin);
    dispatch<VerticaAnalyticsEvent>(VerticaAnalyticsEvent::ROOM_SPIN,
                                    Value::record({{"from_where", "ROOM" + room->id()},
                                                   {"spin_type", kind},
                                                   {"coins_used", currentTotalBet},
                                                   {"coins_gained", currentWin}}));
}

} // namespace zumo
