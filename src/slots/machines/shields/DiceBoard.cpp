/*
 * Plays a bonus round in which a die moves the player round a ring of spots, staging results that
 * come from the server. A click makes the board dispatch ROLL, the mediator asks for the answer
 * and hands it to stopSpin(), and a chain of callbacks takes over: die, steps, arrival, new lap,
 * sight or card, and endSpin(), which unlocks the button unless the game is over. The links share
 * _answer, _spot and the running sums. initView() must come before initAnims(), and both before a
 * roll. What differs between the two games sits in boardThemes.
 */
#include "slots/machines/shields/DiceBoard.h"

#include "runtime/motion/Timeline.h"
#include "runtime/motion/Tween.h"
#include "runtime/vector/Stage.h"
#include "slots/core/Formats.h"
#include "slots/debug/DebugControls.h"
#include "slots/machines/shields/Shields.h"
#include "slots/machines/shields/Sounds.h"

namespace zumo {

namespace {
// One row per game. installDiceBoards() registers a game for each row, so another board of the
// same build needs a row here. The sounds need an entry for each name that hear() is given,
// because the mediator looks them up with at(), which throws on an unknown one.
struct BoardTheme {
    std::string_view game;
    std::string_view music, summary;
    double volume;                    ///< of the music
    // A spot shows passed while he walks over it, goes back to idle as he leaves, shows visited
    // while a sight plays, and rests on taken.
    int idle, passed, taken, visited; ///< frames of a spot; the last one while its sight comes to life
    double answerTakes;               ///< until the die has heard of it, in seconds
    std::map<std::string_view, std::string_view> sounds; ///< by what is to be heard
};

const BoardTheme boardThemes[] = {
    {.game = ".roadtrip.jackPotJourney.BonusGameJackPotJourney",
     .music = sound::COAST_MUSIC,
     .summary = sound::COAST_END,
     .volume = 1,
     .idle = 3,
     .passed = 1,
     .taken = 2,
     .visited = 4,
     .answerTakes = 0.5,
     .sounds = {{"spin", sound::COAST_DIE},
                {"path", sound::COAST_SHIELD_SWELLS},
                {"jackpot", sound::COAST_SHIELD_LANDS},
                {"others", sound::COAST_ARRIVAL},
                {"card flip", sound::COAST_CARD},
                {"coin", sound::COAST_COINS},
                {"2x", sound::COAST_ARRIVAL}}},
    {.game = ".gotham.midtownMoney.BonusGameMidtownMoney",
     .music = sound::FOG_MUSIC,
     .summary = sound::FOG_END,
     .volume = 0.2,
     .idle = 1,
     .passed = 2,
     .taken = 3,
     .visited = 1,
     .answerTakes = 0.3,
     .sounds = {{"spin", sound::FOG_DIE},
                {"path", sound::FOG_STEPS},
                {"jackpot", sound::FOG_PURSE_LANDS},
                {"others", sound::FOG_PURSE_SWELLS},
                {"card flip", sound::FOG_CARD},
                {"coin", sound::FOG_COINS},
                {"2x", sound::FOG_DOUBLE}}},
};
const BoardTheme& boardTheme(const BonusGameDataVO& vo) { return lineOf(boardThemes, &BoardTheme::game, vo.game); }

// Stands in when the record gives no positive total_spot.
constexpr int usualSpots = 24;
constexpr int symbolTurnsUp = 15; ///< the card's frame from which the next sight is on it
} // namespace

// Reads the position first, since initSpots() sizes the road by it and the marker is shown only at
// spot 0. The button stays locked until initAnims().
void BonusGameDiceBoard::initView(Clock& clock) {
    _clock = Ref<Clock>(&clock);
    auto& record = vo().trigger->initData;
    _spot = static_cast<int>(whole(record["current_position"]));
    _lastLap = whole(record["lap"]);
    initSpots();
    _marker = part(*_board, "start_blink_mc");
    _marker->setVisible(_spot == 0);

    _die = part(*_board, "spinner_mc");
    _turning = part(*_die, "spinStart_mc");
    _stopped = part(*_die, "spinEnd_mc");
    _die->gotoAndStop(1);
    _die->setVisible(false);
    _button = Ref<vec::Clip>(_board->find<vec::Clip>("spinBtn_mc"));
    // Other missing parts are replaced by empty ones, but without this one no roll could ever be
    // started, so the setup ends here.
    if (!_button) throw std::runtime_error("its board has nothing to roll with");
    _button->setMouseChildren(false);
    _button->addListener(vec::MouseEvent::PRESS, this, [this](Event&) { _button->gotoAndStop(2); });
    for (auto let : {vec::MouseEvent::RELEASE, vec::MouseEvent::OUT})
        _button->addListener(let, this, [this](Event&) {
            // A click locks the button on frame 3. An OUT that comes afterwards must not put it
            // back on frame 1.
            if (_button->mouseEnabled()) _button->gotoAndStop(1);
        });
    _button->addListener(vec::MouseEvent::CLICK, this, [this](Event&) { startSpin(); });
    setReady(false);

    _card = part(*_board, "mystery_card_mc");
    _cardText = part<vec::TextField>(*_card, "message");
    // turnCard() centres some messages, so the art's own alignment is remembered for those that
    // need it back.
    _cardAlign = _cardText->vertical();
    _nextSight = part(*_card, "sym_mc");
    _nextSight->setVisible(false);
    _flying = part(*_board, "flyText_mc");
    _flyingText = part<vec::TextField>(*_flying, "textField");
    _flying->setVisible(false);

    _gained = part<vec::TextField>(*_board, "bonus_txt");
    _total = part<vec::TextField>(*_board, "total_bonus_txt");
    _totalNow = whole(record["total_bonus"]);
    _total->setText(formatUint(_totalNow));
    initJackpot();
    _bar = part(*_board, "messageBar_mc");
    _message = part<vec::TextField>(*_bar, "messageBar_txt");
    _message->setAlign(_message->style().align, Align::center);
    _bar->setAlpha(0);
    say(text(record["game_message"][0]));
}

template<class T>
Ref<T> BonusGameDiceBoard::part(const vec::Sprite& whole, std::string_view name) const {
    auto* found = whole.find<T>(name);
    return found ? Ref<T>(found) : make<T>();
}

void BonusGameDiceBoard::initSpots() {
    auto& record = vo().trigger->initData;
    const auto paths = part(*_board, "paths_mc");
    const auto count = whole(record["total_spot"]);
    // Index 0 is the start, so 24 spots need 25 entries. A saved position beyond the count widens
    // the list, 30 making it 31, because here() uses at() and would throw.
    _spots.resize(static_cast<std::size_t>(std::max<std::int64_t>(count > 0 ? count : usualSpots, _spot)) + 1);
    _spots[0] = make<vec::Clip>();
    for (int spot = 1; spot < std::ssize(_spots); ++spot) {
        auto& clip = _spots[static_cast<std::size_t>(spot)];
        clip = part(*paths, fmt::format("path{}_mc", spot));
        clip->gotoAndStop(boardTheme(vo()).idle);
        if (!isIn("jackpot_positions", spot)) continue;
        Ref<vec::Clip> mystery(paths->find<vec::Clip>(fmt::format("path{}a_mc", spot)));
        // Without a second clip in the art, the spot keeps its first one throughout.
        if (!mystery) continue;
        mystery->gotoAndStop(boardTheme(vo()).idle);
        // Once the jackpot has been won, its place is like others.
        const bool isMystery = isIn("mystery_positions", spot) || whole(record["jackpot_win"]) > 0;
        clip->setVisible(!isMystery);
        mystery->setVisible(isMystery);
        if (isMystery) clip = mystery;
        // Kept even while the jackpot is still to be won, as winJackpot() swaps it in later.
        _mysteries[spot] = mystery;
    }
    const auto badges = part(*_board, "xx_mc");
    for (auto& sight : record["attraction_positions"].items()) {
        const auto spot = static_cast<int>(whole(sight));
        auto badge = part(*badges, fmt::format("xx_{}", spot));
        // The frame number is the multiplier itself. isNewLap() reads it back to tell whether a
        // badge is up to date.
        part(*badge, "multiplier_mc")->gotoAndStop(static_cast<int>(whole(record["lap_bonus_multiplier"])));
        _badges.emplace_back(spot, badge);
    }
}

/// The more digits, the smaller they may have to be.
void BonusGameDiceBoard::initJackpot() {
    auto& record = vo().trigger->initData;
    const auto jackpot = whole(record["total_jackpot"]);
    _jackpot = part<vec::TextField>(*_board, "bonus_jackpot_txt");
    _won = part<vec::TextField>(*_board, "jackpot_win_txt");
    _jackpot->setText(formatUint(jackpot));
    _won->setText(formatUint(whole(record["jackpot_win"])));
    // The minimum is the fallback for a jackpot that no step exceeds. If the steps were 1,000 at
    // size 40 and 100,000 at size 30, a jackpot of 5,000 would get 30, and one of exactly 100,000
    // the minimum. The first match counts, so the steps must run from small to large.
    auto size = number(vo().assets["jackpot_txt_min_size"], 0);
    auto& sizes = vo().assets["jackpot_txt_size"].items();
    const auto fits = [&](auto& step) { return whole(step["val"]) > jackpot; };
    if (auto step = std::ranges::find_if(sizes, fits); step != sizes.end()) size = number((*step)["fontSize"], size);
    // With neither a step nor a minimum the size is 0, and the art's own size stays.
    if (size > 0) _jackpot->setFontSize(size);
}

bool BonusGameDiceBoard::isIn(const char* spots, int spot) const {
    auto& all = vo().trigger->initData[spots].items();
    return std::ranges::any_of(all, [&](auto& one) { return whole(one) == spot; });
}

void BonusGameDiceBoard::initAnims() {
    if (_spot > 0) {
        here().gotoAndStop(boardTheme(vo()).taken);
        glow(here());
    } else {
        _marker->play();
    }
    // The record of a finished game goes straight to the end, and the button stays locked as
    // initView() left it.
    if (whole(vo().trigger->initData["game_end"]) != 0) return void(dispatchNativeEvent(END_GAME));
    setReady(true);
}

// Frame 1 is the button at rest, 2 pressed, 3 locked.
void BonusGameDiceBoard::setReady(bool ready) {
    _button->setMouseEnabled(ready);
    _button->setButtonMode(ready);
    _button->gotoAndStop(ready ? 1 : 3);
    if (ready) part(*_button, "glow_mc")->play();
}

// Locks first, so that a second click cannot start another roll. _isAnswered is cleared before
// ROLL goes out, or the flag of the last roll would stop the die too early. The die starts turning
// without waiting for the answer.
void BonusGameDiceBoard::startSpin() {
    setReady(false);
    _isAnswered = false;
    _gainedNow = 0;
    _gained->setText("0");
    _flying->setVisible(false);
    say(text(vo().trigger->initData["game_message"][2]));
    _die->gotoAndStop(1);
    _die->setVisible(true);
    dispatchNativeEvent(ROLL);
    turnDie(1, 0.035, 1);
}

void BonusGameDiceBoard::stopSpin(const Value& answer) {
    const auto rolled = whole(answer["spin_result"]);
    // Checked before _answer is replaced, so a wrong result never reaches the walk.
    if (rolled < 1 || rolled > 6) throw std::runtime_error("the die has no such face");
    _answer = answer.clone();
    // However quick the answer is, the die goes on at full speed for at least this long.
    _clock->after(boardTheme(vo()).answerTakes, this, [this] { _isAnswered = true; });
}

/// Once it knows the answer, the die slows down, and turns at least once more before it rests on the face.
void BonusGameDiceBoard::turnDie(int frame, double pause, int round) {
    _turning->gotoAndStop(frame);
    // While the die is fast only odd frames sound; once it slows down, each one does.
    if (_isAnswered || frame % 2 == 1) hear("spin");
    const auto last = _turning->totalFrames();
    const auto face = _turning->frameNamed(text(_answer["spin_result"]));
    // Rounds count only from the answer on. Say the die has six frames and learns the answer on
    // frame 5. A face on frame 4 stops it in round 2, after 5, 6, 1, 2, 3. A face on frame 2 has
    // to wait for round 3, because frames 1 to 3 come so soon after the turn of the round. If no
    // frame bears the name of the result, the last one is taken.
    if (_isAnswered && round > (frame > 3 ? 1 : 2) && frame == (face > 0 ? face : last)) return stopDie();
    // From 0.035 seconds the pauses grow to 0.05, 0.065, 0.08 and so on.
    if (_isAnswered) pause += 0.015;
    const bool isRound = frame >= last;
    _clock->after(pause, this,
                  [=, this] { turnDie(isRound ? 1 : frame + 1, pause, round + (isRound && _isAnswered)); });
}

void BonusGameDiceBoard::stopDie() {
    // The resting clip takes over the frame number, so both clips must hold the faces in the same
    // order.
    _stopped->gotoAndStop(_turning->currentFrame());
    _die->gotoAndStop(2);
    glow(*_stopped, [this] { walk(static_cast<int>(whole(_answer["spin_result"]))); });
}

// Serves the die's result and a card's move_ahead alike. With 0 or less he arrives where he
// already stands. The sight he leaves plays alongside the first step and is not waited for.
void BonusGameDiceBoard::walk(int spots) {
    _marker->setVisible(false);
    if (spots <= 0) return arrive();
    if (isSight()) play(here().find<vec::Clip>("attraction_mc"));
    step(spots - 1);
}

/// On to the next spot, and to so many behind it.
void BonusGameDiceBoard::step(int left) {
    auto& theme = boardTheme(vo());
    here().gotoAndStop(theme.idle);
    // Behind the last spot the road goes on at 1, since 0 is only the start. On 24 spots a roll of
    // 3 from 23 runs step(2), step(1) and step(0), over 24 and 1 to 2.
    _spot = _spot + 1 < std::ssize(_spots) ? _spot + 1 : 1;
    hear("path");
    // The last spot skips the passed frame and its glow, as arrive() decides how it looks.
    if (left == 0) return arrive();
    here().gotoAndStop(theme.passed);
    glow(here(), [this, left] { step(left - 1); });
}

void BonusGameDiceBoard::arrive() {
    // A card that moves him on leads here a second time within one roll, and the message is not
    // said again.
    if (!_isDriven) say(text(_answer["bonus_message"]), true);
    if (!isSight()) return standStill();
    here().gotoAndStop(boardTheme(vo()).visited);
    _flyingText->setText("+ " + formatUint(whole(_answer["actual_bonus"])));
    if (auto* from = here().parent(), *to = _flying->parent(); from && to) {
        // The spot and the flying text may have different parents, so the position goes by way of
        // global coordinates.
        const auto at = to->toLocal(from->toGlobal(here().position()));
        _flying->setPosition(at.x, at.y);
    }
    _flying->setVisible(true);
    _flying->setScale(0);
    animate(*_clock, this, _flying, 0.3, ease::quadOut).scale(1.5);
    // On its first frame the sight is at rest, and nobody there.
    play(here().find<vec::Clip>("attraction_mc"), 2, [this] { standStill(); });
}

void BonusGameDiceBoard::standStill() {
    here().gotoAndStop(boardTheme(vo()).taken);
    hear(isIn("jackpot_positions", _spot) && !isIn("mystery_positions", _spot) ? "jackpot" : "others");
    glow(here(), [this] { settle(); });
}

void BonusGameDiceBoard::settle() {
    // When a lap begins this runs twice: showLap() brings the badges up to date and calls back,
    // and by then isNewLap() finds no old badge and lets the turn go on.
    if (isNewLap()) return showLap();
    // A card that takes him on takes him to a sight.
    if (_isDriven || isSight()) return visitSight();
    turnCard();
}

/// A lap that begins only behind the card which takes him on is shown there.
bool BonusGameDiceBoard::isNewLap() const {
    if (whole(_answer["game_end"]) != 0 || whole(_answer["lap"]) == _lastLap) return false;
    const auto multiplier = static_cast<int>(whole(_answer["lap_bonus_multiplier"]));
    const auto isOld = [&](auto& badge) {
        const auto shown = part(*badge.second, "multiplier_mc");
        // The badges themselves remember whether the lap was shown. The clamp is needed for a
        // multiplier above the clip's frame count: unclamped it could not equal the frame shown,
        // and settle() and showLap() would call each other without end.
        return shown->currentFrame() != std::clamp(multiplier, 1, shown->totalFrames());
    };
    if (std::ranges::none_of(_badges, isOld)) return false;
    // Whoever crosses the start ends on a spot no higher than his roll: from 22 with a 5 on 24
    // spots he stops on 3, and 3 <= 5. From 10 with a 3 he stands on 13, so a new lap must come
    // from the card and waits for _isDriven.
    const bool hasPassedStart = _spot <= whole(_answer["spin_result"]);
    return _isDriven || whole(_answer["move_ahead"]) == 0 || hasPassedStart;
}

void BonusGameDiceBoard::showLap() {
    const auto multiplier = whole(_answer["lap_bonus_multiplier"]);
    auto line = text(vo().trigger->initData["game_message"][3]);
    // Only the first placeholder is filled in; a line without one is said as it is.
    if (auto at = line.find("%d%"); at != std::string::npos) line.replace(at, 3, fmt::to_string(multiplier));
    say(line, true);
    hear("2x");
    double delay = 0;
    for (auto& [sight, badge] : _badges) {
        _clock->after(delay, this, [this, badge = badge, multiplier] {
            part(*badge, "multiplier_mc")->gotoAndStop(static_cast<int>(multiplier));
            badge->setVisible(true);
        });
        delay += 0.25;
    }
    // Three badges change at 0, 0.25 and 0.5 seconds, and settle() follows at 1. It has to come
    // after the last change, or isNewLap() would still find an old badge.
    _clock->after(delay + 0.25, this, [this] { settle(); });
}

/// A sight of a later lap pays more, and each share is seen.
void BonusGameDiceBoard::visitSight() {
    if (whole(_answer["lap_bonus_multiplier"]) <= 1) return gain(whole(_answer["bonus"]), [this] { endSpin(); });
    // Say he has 100, actual_bonus is 20 and total_bonus 140. The first gain leads to 120, the
    // badge plays, and the second adds 140 - 120 = 20. _totalNow is therefore read inside the
    // callback, when it already holds the first share.
    gain(whole(_answer["actual_bonus"]), [this] {
        auto badge = std::ranges::find(_badges, _spot, &std::pair<int, Ref<vec::Clip>>::first);
        play(badge == _badges.end() ? nullptr : badge->second.get(),
             [this] { gain(whole(_answer["total_bonus"]) - _totalNow, [this] { endSpin(); }); });
    });
}

void BonusGameDiceBoard::turnCard() {
    const bool takesOn = text(_answer["type"]) == "move";
    _cardText->setText(text(_answer["card_message"]));
    _cardText->setAlign(_cardText->style().align, takesOn ? _cardAlign : Align::center);
    hear("card flip");
    if (takesOn) _card->addListener(vec::Clip::ENTER_FRAME, this, [this](Event&) { showNextSight(); });
    play(_card.get(), [this] {
        // Needed for a card that ends before the frame at which showNextSight() removes the
        // listener itself.
        _card->removeListeners(vec::Clip::ENTER_FRAME, this);
        _nextSight->setVisible(false);
        playCard();
    });
}

void BonusGameDiceBoard::showNextSight() {
    if (_card->currentFrame() < symbolTurnsUp) return;
    // Removed before the search, so the sight is looked for once per card, whether it is found or
    // not.
    _card->removeListeners(vec::Clip::ENTER_FRAME, this);
    auto& sights = vo().trigger->initData["attraction_positions"].items();
    const auto isNext = [&](auto& sight) { return looselyEqual(sight, _answer["current_position"]); };
    const auto next = std::ranges::find_if(sights, isNext);
    if (next == sights.end()) return;
    _nextSight->setVisible(true);
    // The frame is the sight's place in the list, counted from 1: the third entry shows frame 3.
    // The list and the art must keep the same order.
    _nextSight->gotoAndStop(static_cast<int>(next - sights.begin()) + 1);
    play(_nextSight->find<vec::Clip>("attraction_mc"));
}

void BonusGameDiceBoard::playCard() {
    const auto type = text(_answer["type"]);
    const auto coins = whole(_answer["bonus"]);
    if (type == "jackpot") return winJackpot();
    if (type == "move") {
        // Until endSpin() clears this, settle() pays out instead of turning a second card.
        _isDriven = true;
        return walk(static_cast<int>(whole(_answer["move_ahead"])));
    }
    // A card that brings nothing ends the roll without a sound or a count.
    if (coins == 0) return endSpin();
    if (type == "multiply") { // all that he has, and nothing that he rolled
        // gainInAll() makes no sound of its own, unlike gain().
        hear("coin");
        return gainInAll(coins, [this] { endSpin(); });
    }
    gain(coins, [this] { endSpin(); });
}

void BonusGameDiceBoard::winJackpot() {
    const auto won = whole(_answer["jackpot_win"]);
    hear("coin");
    // Both numbers run side by side for a second, and only the jackpot's count carries the game
    // on.
    count(_won, 0, won);
    count(_jackpot, won, 0, [this] {
        // Its place is an ordinary one from now on.
        here().setVisible(false);
        // From here on here() returns the ordinary clip for this spot. If the art has none, the
        // old clip stays in use.
        if (auto mystery = _mysteries.find(_spot); mystery != _mysteries.end())
            _spots[static_cast<std::size_t>(_spot)] = mystery->second;
        here().setVisible(true);
        here().gotoAndStop(boardTheme(vo()).taken);
        glow(here(), [this] { endSpin(); });
    });
}

void BonusGameDiceBoard::endSpin() {
    _isDriven = false;
    // The button is left locked, as no further roll may follow.
    if (whole(_answer["game_end"]) != 0)
        return void(_clock->after(0.8, this, [this] { dispatchNativeEvent(END_GAME); }));
    // Updated only now, because isNewLap() compares with the lap before this roll, also after a
    // card has moved him on.
    _lastLap = whole(_answer["lap"]);
    say(text(vo().trigger->initData["game_message"][1]));
    setReady(true);
}

void BonusGameDiceBoard::play(vec::Clip* clip, int from, const std::function<void()>& ended) {
    // The clip is rewound before ended runs: what follows may put the same clip on another frame,
    // and a later rewind would undo that.
    vec::playThrough(clip, from, this, [clip, ended] {
        if (clip) clip->gotoAndStop(1);
        if (ended) ended();
    });
}

void BonusGameDiceBoard::gain(std::int64_t coins, const std::function<void()>& ended) {
    hear("coin");
    count(_gained, _gainedNow, _gainedNow + coins);
    // The sums change at once while the numbers shown take a second to get there, so whatever is
    // gained next starts from the right figure.
    _gainedNow += coins;
    gainInAll(coins, ended);
}

void BonusGameDiceBoard::gainInAll(std::int64_t coins, const std::function<void()>& ended) {
    count(_total, _totalNow, _totalNow + coins, ended);
    _totalNow += coins;
}

void BonusGameDiceBoard::count(const Ref<vec::TextField>& text, std::int64_t from, std::int64_t to,
                               const std::function<void()>& ended) {
    animate(*_clock, this, text, 1, ease::linear)
        .number(static_cast<double>(from), static_cast<double>(to),
                [text = text.get()](double value) { text->setText(formatUint(std::llround(value))); })
        .onEnd([ended] {
            if (ended) ended();
        });
}

void BonusGameDiceBoard::say(const std::string& line, bool leaves) {
    // Lines of fewer than three characters count as nothing to say, and the present message stays.
    if (line.size() < 3) return;
    // Two timelines would pull at the same bar.
    if (_saying) _saying->stop();
    auto speech = make<Timeline>(this);
    speech->then(tween(this, _bar, 0.2).scale(1.3).alpha(0));
    // The text changes between fading out and coming back, while the bar cannot be seen.
    speech->call([this, line] {
        _message->setText(line);
        _bar->setScale(0);
    });
    speech->then(tween(this, _bar, 0.3).scale(1).alpha(1));
    if (leaves) speech->wait(3).then(tween(this, _bar, 0.2).scale(1.3).alpha(0));
    speech->start(*_clock);
    _saying = speech;
}

void BonusGameDiceBoardMediator::init() {
    loadBoard();
    listenToView(BonusGameDiceBoard::ROLL, &BonusGameDiceBoardMediator::roll);
    listenToView(BonusGameDiceBoard::PLAY_SOUND, [this](Event& event) {
        auto what = text(static_cast<GameEvent&>(event).data());
        playSound(std::string(boardTheme(vo()).sounds.at(what)), what);
    });
    listenToView(BonusGameDiceBoard::END_GAME, [this](Event&) {
        endGame();
        stopSound("bonus_bg_loop");
        makeGameEndCall();
    });
}

void BonusGameDiceBoardMediator::showIntro() {
    playLoop(std::string(boardTheme(vo()).music), "bonus_bg_loop", boardTheme(vo()).volume);
    const auto jackpot = whole(initData()["total_jackpot"]);
    if (jackpot == 0) return introPopupCallback(); // it was won before the game was cut off
    BonusBoardMediator::showIntro("Bonus_Intro", Value::record({{"jackpot", jackpot}}));
}

void BonusGameDiceBoardMediator::onIntroComplete() {
    // Fills the board before it is shown; initAnims() needs the spots made here.
    screen().initView(*clock);
    showBoard([this] { screen().initAnims(); });
    if (!environment->debug) return;
    const double unit = SlotViewConfig::unit();
    _tool = viewPort->flashDisplaysContainer->add<vec::Sprite>();
    _wishedDie = debug::addInput(*_tool, {5 * unit, 5 * unit, 40 * unit, 26 * unit}, 18 * unit);
}

/// A developer says what the die is to show; 0 leaves it to chance.
void BonusGameDiceBoardMediator::roll() {
    // The input exists only in debug mode, and without it the call goes out with no wish.
    if (!_tool) return makeGameStartCall();
    const auto wished = whole(Value(_wishedDie->text()));
    // A 4 is sent as 4, a 9 as 0.
    makeGameStartCall(Value::record({{"spin", wished >= 1 && wished <= 6 ? wished : 0}}));
}

void BonusGameDiceBoardMediator::tidyUp() {
    stopSound("bonus_bg_loop");
    if (_tool) _tool->cleanUp();
}

void BonusGameDiceBoardMediator::gameEndCallListener(const Value& answer) {
    // The popup's winnings are the sum, while its "win" line names the board's share alone: 300
    // from the board and a jackpot of 1,000 give winnings of 1,300 and the line "You Won 300".
    const auto board = whole(answer["bonusActualWins"]), jackpot = whole(answer["jackpotWins"]);
    playSound(std::string(boardTheme(vo()).summary), "summary_sound");
    // The names of the parts are the wrong way round, and so they are known.
    showSummary(jackpot > 0 ? "summary_noJackpot_mc" : "summary_mc",
                Value::record({{"winnings", board + jackpot},
                               {"bonusWins", whole(answer["bonusWins"])},
                               {"bonusActualWins", board},
                               {"betPerLine", whole(answer["bet_per_line"])},
                               {"jackpotWins", jackpot},
                               {"win", "You Won " + formatUint(board)}}));
    dispatch<RTEvents>(RTEvents::JACKPOT_BONUS_END, answer);
}

void installDiceBoards(BonusGames& games) {
    for (auto& theme : boardThemes) games.add<BonusGameDiceBoard, BonusGameDiceBoardMediator>(std::string(theme.game));
    games.addFiller(".roadtrip.jackPotJourney.BonusGameJackPotIntroPopupFormatter", {{{"jackpot", "jackpot"}}});
    // The second name of each pair is a key of the record that gameEndCallListener() hands to
    // showSummary(), so the two places must change together.
    games.addFiller(".roadtrip.jackPotJourney.BonusGameJackPotSummaryPopupFormatter",
                    {{{"bonusWins", "bonusWins"},
                      {"bet_per_line", "betPerLine"},
                      {"bonusActualWins", "bonusActualWins"},
                      {"jackpotWin", "jackpotWins"},
                      {"totalWin", "winnings"},
                      {"win", "win"}}});
}

} // namespace zumo
