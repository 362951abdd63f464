/*
 * Plays a bonus round of up to three turns of a prize wheel: the mediator asks the server where
 * each turn ends, and the view animates it. A press on the spin button sends the request and
 * starts the lever; the answer names a slice, the wheel runs down to it, and STOPPED lets the
 * mediator book the value, then offer another turn or end the game. initView has to run before the
 * view's other methods, and setWheelValues right after it, because they create the wheel and its
 * slices. Wins are counted in bets and multiplied by the bet for display.
 */
#include "slots/machines/tapping/BigSpin.h"

#include "runtime/motion/Timeline.h"
#include "runtime/motion/Tween.h"
#include "slots/core/Assets.h"
#include "slots/core/Formats.h"
#include "slots/machines/tapping/Layout.h"
#include "slots/machines/tapping/Sounds.h"
#include "slots/shell/Backdrop.h"
#include "slots/shell/Layout.h"
#include "spriter/SpriterMCFactory.h"

namespace zumo {

namespace {
constexpr std::size_t mostSpins = 3;
// In radians: with 16 slices one slice is pi / 8, or 22.5 degrees.
constexpr double round = 2 * std::numbers::pi, slice = round / BonusGameCOCBigSpin::slices;
constexpr double speed = 1.25 * std::numbers::pi; ///< a second, until the wheel runs down

// Pairs of x and y: the wheel's middle at 0, the pointer at 2, the lady at 4, the spin button at 6
// and the collect button at 8.
auto places() { return SlotViewConfig::row(SlotViewConfigRoomKeys::BONUS_GAME_COC_BIG_SPIN); }
// Five numbers for each entry of the Text enum, in its order: width, height, font size, x and y.
// Behind those 25 come the size of the slices' digits at 25 and their distance from the wheel's
// middle at 26.
auto textPlaces() { return SlotViewConfig::row(SlotViewConfigRoomKeys::BONUS_GAME_COC_BIG_SPIN_MEDIATOR); }
} // namespace

void BonusGameCOCBigSpin::initView(const Ref<Texture>& background, const AnimationsPool& pictures, Clock& clock) {
    _clock = Ref<Clock>(&clock);
    auto texturesOf = [&](const char* name) {
        auto model = pictures.getAnimationModel(text(vo().assets["assets"][name]));
        return model ? model->textures : std::vector<Ref<Texture>>();
    };
    // For pictures the game can't do without: a missing one throws, whereas addPart quietly leaves
    // its part out.
    auto picture = [&](const char* name) {
        auto textures = texturesOf(name);
        if (textures.empty()) throw std::runtime_error(fmt::format("there is no picture of {}", name));
        return textures[0];
    };
    auto at = places();
    // What others paint apart, ours have on the background and the wheel.
    auto addPart = [&](const char* name, double x, double y) {
        auto textures = texturesOf(name);
        if (textures.empty()) return;
        auto part = add<Image>(textures[0]);
        part->centerPivot();
        part->setPosition(x, y);
        part->setTouchable(false);
    };
    auto row = textPlaces();
    add<Backdrop>(background, Backdrop::drawnOut);
    // Uses the position of the bet text: bet is 2 in the enum, so these are entries 13 and 14.
    addPart("left_score_bg", row[5 * bet + 3], row[5 * bet + 4]);
    _wheel = add<Sprite>();
    _wheel->setPosition(at[0], at[1]);
    auto disc = _wheel->add<Image>(picture("wheel"));
    disc->centerPivot();
    // The disc's middle lies on the sprite's origin, so turning the sprite spins the wheel in
    // place. The slices are added to the same sprite and turn with it.
    disc->setPosition(0, 0);
    _sliceArt = texturesOf("wheel_slices");
    addPart("spin_text", at[0], at[1]);
    addPart("pointer_back", at[2], at[3]);
    _pointer = add<Image>(picture("pointer"));
    // The pointer hangs from a point a quarter down its height, and swings around that in turnTo.
    _pointer->setPivot(_pointer->width() / 2, _pointer->height() / 4);
    _pointer->setPosition(at[2], at[3]);
    _bust = picture("bust");

    _lady = SpriterMCFactory::generateInstance(LADY, SlotViewConfig::value(SlotViewConfigGlobalKeys::SPRITER_SCALE));
    _lady->setPosition(at[4], at[5]);
    _lady->setTouchable(false);
    addChild(_lady);
    playLady("breathing_front", "");
    addButton(pictures, "spin_button", 0, SPIN_CLICK);
    addButton(pictures, "takewin_button", 1, COLLECTWIN_CLICK);

    for (std::size_t i = 0; i < textCount; ++i) {
        auto box = row.subspan(5 * i, 5);
        _texts[i] = add<TextField>(
            box[0], box[1], "",
            TextStyle{.font = "FuturaCondensedExtraBold", .size = box[2], .color = i == score ? 0xFFF04Au : 0xFFFFFFu});
        _texts[i]->setAutoFit(true);
        _texts[i]->setTouchable(false);
        _texts[i]->centerPivot();
        _texts[i]->setPosition(box[3], box[4]);
    }
    setText(score, "0");
}

void BonusGameCOCBigSpin::addButton(const AnimationsPool& pictures, const char* name, std::size_t place,
                                    EventType says) {
    auto button = pictures.getAnimation(text(vo().assets["assets"][name]));
    if (!button) throw std::runtime_error(fmt::format("there is no {}", name));
    button->centerPivot();
    // Place 0 reads entries 6 and 7, place 1 reads 8 and 9. The same number indexes _buttons, on
    // which updateBtnsState relies.
    button->setPosition(places()[6 + 2 * place], places()[7 + 2 * place]);
    button->addListener(Button::TRIGGERED, this, [this, says](Event&) { dispatchNativeEvent(says); });
    addChild(button);
    _buttons[place] = button;
}

// The first call builds the slices and writes their digits; later calls only add covers. A 0 in
// the very first row is therefore written as a digit and covered by the next call, which offerSpin
// makes right away.
void BonusGameCOCBigSpin::setWheelValues(const Value& row) {
    const double size = textPlaces()[25], rim = textPlaces()[26];
    for (std::size_t i = 0; i < slices; ++i) {
        const auto value = whole(row[i]);
        if (_slices.size() <= i) {
            auto here = _wheel->add<Sprite>();
            here->setRotation(static_cast<double>(i) * slice);
            _slices.push_back(here);
            // Added before the digits, so that they lie on top of the art.
            addSliceArt(*here, i);
            // Up is negative y in the slice's own turned space, so each digit moves from the rim
            // inwards: for 25 the 2 stands at -rim and the 5 at -rim + 0.92 * size.
            double y = -rim;
            for (char digit : fmt::to_string(value)) { // from the rim to the middle
                auto field = here->add<TextField>(2 * size, 1.4 * size, std::string(1, digit),
                                                  TextStyle{.font = "FuturaCondensedExtraBold",
                                                            .size = size,
                                                            .color = 0xFFFFFF,
                                                            .outlineWidth = size / 7,
                                                            .outlineColor = 0x4A0A18});
                field->centerPivot();
                field->setPosition(0, y);
                y += size * 0.92;
            }
        } else if (value == 0 && _covered.insert(i).second) {
            auto cover = _slices[i]->add<Image>(_bust);
            cover->centerPivot();
            cover->setPosition(0, -rim + size * 0.4);
            cover->setScale(2);
            cover->setAlpha(0);
            animate(*_clock, this, cover, 0.5, ease::backOut).scale(1).alpha(1);
        }
    }
}

/// Its tip is in the middle of the wheel; a shorter one lies below its number.
void BonusGameCOCBigSpin::addSliceArt(Sprite& slice, std::size_t place) {
    if (_sliceArt.empty()) return;
    const auto& frames = vo().assets["slice_frames"];
    // Without a frame list, slice i takes picture i; the remainder below starts over when there
    // are fewer pictures than slices.
    const auto frame = static_cast<std::size_t>(frames.empty() ? place : whole(frames[place]));
    auto art = slice.add<Image>(_sliceArt[frame % _sliceArt.size()]);
    art->setPivot(art->width() / 2, art->height());
    const double size = textPlaces()[25], rim = textPlaces()[26];
    // Art shorter than rim + size is pushed outwards until its top reaches that distance. With rim
    // 200, size 40 and height 100, y is -140 and the top lies at -240; from height 240 on, y stays
    // 0.
    art->setY(std::min(0.0, art->height() - rim - size));
}

void BonusGameCOCBigSpin::updateBtnsState(bool canSpin, bool canCollect) {
    _buttons[0]->setEnabled(canSpin);
    _buttons[1]->setEnabled(canCollect);
}

void BonusGameCOCBigSpin::countScore(std::int64_t coins) {
    animate(*_clock, this, 0.8, ease::linear)
        .number(static_cast<double>(_shown), static_cast<double>(coins),
                [this](double now) { setText(score, formatUint(std::llround(now))); });
    // Set to the goal at once, so the next count starts from this sum and not from a number in
    // between.
    _shown = coins;
}

void BonusGameCOCBigSpin::playLady(const char* animation, const char* then) {
    const std::string next = then;
    _lady->removeListeners(this);
    _lady->setAnimationByName(animation, false);
    // An animation without a successor loops; one with a successor plays once, and its COMPLETE
    // starts the successor as a loop.
    _lady->setLoop(next.empty());
    _lady->setCurrentFrame(0);
    _lady->play();
    if (!next.empty())
        _lady->addListener(SpriterMC::COMPLETE, this, [this, next](Event&) { playLady(next.c_str(), ""); });
}

void BonusGameCOCBigSpin::playStars(const char* rig, double size, double aboveMiddle) {
    // The star rigs are optional: init loads them only if the assets name them, and without them
    // the game goes on with no stars.
    if (!SpriterMCFactory::has(rig)) return;
    auto stars =
        SpriterMCFactory::generateInstance(rig, SlotViewConfig::value(SlotViewConfigGlobalKeys::SPRITER_SCALE));
    stars->setTouchable(false);
    stars->setLoop(false);
    stars->setScale(size);
    stars->setPosition(places()[0], places()[1] - aboveMiddle);
    stars->addListener(SpriterMC::COMPLETE, stars.get(), &SpriterMC::cleanUp);
    addChild(stars);
    stars->play();
}

void BonusGameCOCBigSpin::turnTo(double angle) {
    // Slices are centred on multiples of their width, so the borders lie at the halves. Going from
    // 0.4 to 0.6 slices changes the rounded number from 0 to 1, and the pointer is knocked aside
    // once.
    if (std::floor(angle / slice + 0.5) != std::floor(_angle / slice + 0.5)) {
        // The previous swing may still be running and would fight over the rotation.
        stopMotionsOf(_pointer.get());
        _pointer->setRotation(-0.5);
        animate(*_clock, this, _pointer, 0.14).rotation(0);
        dispatchNativeEvent(POINTER_SWING);
    }
    // Kept without wrapping, so that the running motion and the border test above see a steadily
    // growing angle; only the drawn rotation is reduced to one turn.
    _angle = angle;
    _wheel->setRotation(std::fmod(angle, round));
}

void BonusGameCOCBigSpin::startRotationOfWheel() {
    playLady("lever_pulling", "breathing_profile");
    _clock->after(0.7, this, [this] {
        playStars(GLOW, 3, 0);
        // As long as nobody says where, it just goes on.
        constexpr double hours = 3600;
        _turning =
            animate(*_clock, this, hours, ease::linear).number(_angle, _angle + hours * speed, [this](double to) {
                turnTo(to);
            });
        // The answer may have come while the lever was still being pulled. Emptying _stop keeps it
        // from ending the next turn as well.
        if (auto slice = std::exchange(_stop, {})) runDown(*slice);
    });
}

void BonusGameCOCBigSpin::stopAt(std::size_t slice) {
    if (_turning)
        runDown(slice);
    else
        _stop = slice;
}

void BonusGameCOCBigSpin::runDown(std::size_t place) {
    // Needs a turning wheel. Clearing _turning also makes a stopAt during the next lever pull wait
    // in _stop again.
    std::exchange(_turning, nullptr)->stop();
    // Slice i is under the pointer when the wheel stands at -i * slice. The two added rounds keep
    // the sum positive. For place 4 at angle 3 pi: 4 pi - pi / 2 - pi = 2.5 pi, which leaves pi /
    // 2.
    const double missing = std::fmod(2 * round - static_cast<double>(place) * slice - std::fmod(_angle, round), round);
    const double way = 2 * round + missing;
    // Begins as fast as it turned until now.
    animate(*_clock, this, 2 * way / speed, ease::quadOut)
        .number(_angle, _angle + way, [this](double to) { turnTo(to); })
        .onEnd([this] { dispatchNativeEvent(STOPPED); });
}

void BonusGameCOCBigSpin::showResult(std::size_t place, bool isWin) {
    playLady(isWin ? "Animation_smile" : "Animation_sad", "breathing_front");
    auto grow = make<Timeline>(this);
    grow->then(tween(this, _slices[place], 0.6, ease::backOut).scale(isWin ? 1.2 : 0.9));
    // The stars appear at the height of the digits, where the winning slice has stopped under the
    // pointer.
    if (isWin) grow->call([this] { playStars(SPARKLE, 1, textPlaces()[26]); });
    grow->wait(0.6);
    grow->then(tween(this, _slices[place], 0.4).scale(1));
    grow->start(*_clock);
}

void BonusGameCOCBigSpinMediator::init() {
    loadRig(BonusGameCOCBigSpin::LADY, text(vo().assets["scml_asset_ids"]["lady_anim"]), "coc_bigspin");
    for (auto [name, rig] : {std::pair(BonusGameCOCBigSpin::GLOW, "win_anim"),
                             std::pair(BonusGameCOCBigSpin::SPARKLE, "wheel_stop_sparkle_anim")})
        if (auto& asset = vo().assets["scml_asset_ids"][rig]; present(asset)) loadRig(name, text(asset), "coc_bigspin");
    loadPicture(text(vo().assets["assets"]["bg"]), [this](auto& background) { _background = background; });
    listenToView(BonusGameCOCBigSpin::SPIN_CLICK, &BonusGameCOCBigSpinMediator::onSpin);
    listenToView(BonusGameCOCBigSpin::COLLECTWIN_CLICK, &BonusGameCOCBigSpinMediator::collectWin);
    listenToView(BonusGameCOCBigSpin::STOPPED, &BonusGameCOCBigSpinMediator::onRotationComplete);
    view().nativeDispatcher().addListener(BonusGameCOCBigSpin::POINTER_SWING, this,
                                          [this](Event&) { playSound(sound::GREAT_WHEEL_TICKS, "wheelSpin"); });
    // Turns that were made before the game was cut off still count. Servers that don't tell them begin anew.
    if (auto& left = initData()["choices_left"]; present(left))
        _spinsCount = mostSpins - static_cast<std::size_t>(std::clamp<std::int64_t>(whole(left), 0, mostSpins));
    _totalWinValue = whole(initData()["bonus_wins"]);
    // Also needed when showIntro goes straight to the end, since no turn's answer sets it then and
    // the summary depends on it.
    _isConsolation = whole(initData()["is_consolation"]) == 1;
}

void BonusGameCOCBigSpinMediator::showIntro() {
    if (_spinsCount == mostSpins) return makeGameEndCall(); // only the end is missing
    playSound(sound::GREAT_WHEEL_INTRO, "bonus_intro");
    BonusGameMediator::showIntro("Bonus_Intro", Value::record());
}

void BonusGameCOCBigSpinMediator::onIntroComplete() {
    playLoop(sound::GREAT_WHEEL_MUSIC, "bonus_bg_loop", 0.3);
    screen().initView(_background, room->animations(), *clock);
    // The digits come from the first row even when the game resumes later; offerSpin then covers
    // what is 0 in the current row.
    screen().setWheelValues(initData()["display"][0]);
    screen().countScore(_totalWinValue * bet());
    offerSpin();
}

void BonusGameCOCBigSpinMediator::offerSpin() {
    // _spinsCount is below mostSpins here, as both showIntro and onRotationComplete end the game
    // at three.
    screen().setWheelValues(initData()["display"][_spinsCount]);
    screen().setText(BonusGameCOCBigSpin::message, _totalWinValue > 0 ? "TAKE WIN OR SPIN AGAIN!" : "SPIN THE WHEEL");
    screen().updateBtnsState(true, _totalWinValue > 0);
}

void BonusGameCOCBigSpinMediator::onSpin() {
    guard([this] {
        // Both buttons go off before the request, so that a second tap can't ask for another turn
        // or collect during this one.
        screen().updateBtnsState(false, false);
        screen().setText(BonusGameCOCBigSpin::message, "");
        start();
        // The server counts turns from 1, _spinsCount from 0.
        makeGameStartCall(Value::record({{"level", _spinsCount + 1}}));
        screen().startRotationOfWheel();
    });
}

void BonusGameCOCBigSpinMediator::gameStartCallListener(const Value& answer) {
    _stopPosition = static_cast<std::size_t>(whole(answer["win_position"]));
    // The position later indexes both the row of values and the slices. A negative one becomes
    // huge in the cast and is refused too.
    if (_stopPosition >= BonusGameCOCBigSpin::slices) throw std::runtime_error("the wheel has no such slice");
    _isConsolation = whole(answer["is_consolation"]) == 1;
    screen().stopAt(_stopPosition);
}

void BonusGameCOCBigSpinMediator::onRotationComplete() {
    guard([this] {
        // Read before the count goes up, because the row belongs to the turn just finished. A
        // consolation counts as 0 whatever the slice shows.
        const auto value = _isConsolation ? 0 : whole(initData()["display"][_spinsCount][_stopPosition]);
        // A 0 wipes out everything won so far: 20 and then 15 make 35, but 20 and then 0 leave 0.
        _totalWinValue = value > 0 ? _totalWinValue + value : 0;
        ++_spinsCount;
        playSound(value > 0 ? sound::GREAT_WHEEL_WIN : sound::GREAT_WHEEL_BUST, value > 0 ? "bonus_win" : "bonus_loss");
        screen().showResult(_stopPosition, value > 0);
        after(0.8, [this, value] {
            screen().setText(BonusGameCOCBigSpin::award, formatUint(value));
            screen().setText(BonusGameCOCBigSpin::bet, "x " + formatUint(bet()));
            screen().setText(BonusGameCOCBigSpin::product, formatUint(value * bet()));
            screen().countScore(_totalWinValue * bet());
            playSound(room->sound("coin_loop"), "coinTally");
        });
        const bool isOver = value == 0 || _spinsCount == mostSpins;
        // Leaves time for the slice's animation, about 1.6 seconds, and the score, which counts
        // from 0.8 to 1.6. A bust or the third turn collects without a tap.
        after(3, [this, isOver] { isOver ? collectWin() : offerSpin(); });
    });
}

void BonusGameCOCBigSpinMediator::collectWin() {
    guard([this] {
        playSound(sound::GREAT_WHEEL_END, "bonus_result");
        screen().updateBtnsState(false, false);
        screen().setText(BonusGameCOCBigSpin::message, "");
        endGame();
        makeGameEndCall();
    });
}

// The summary shows the sums from the server's answer, not the total counted here.
void BonusGameCOCBigSpinMediator::gameEndCallListener(const Value& answer) {
    showSummary(
        _isConsolation ? "Bonus_Summarry_Fail" : "Bonus_Summarry_Win",
        Value::record(
            {{"winnings", whole(answer["bonusActualWins"])}, {"reward", whole(answer["bonusWins"])}, {"bet", bet()}}));
}

void installBigSpin(BonusGames& games) {
    games.add<BonusGameCOCBigSpin, BonusGameCOCBigSpinMediator>(".coc.BonusGameCOCBigSpin");
    // The intro popup has no fields to fill, which matches the empty record that showIntro passes.
    games.addFiller(".coc.BonusGameCOCIntroPopupFormater", {});
    games.addFiller(
        ".coc.BonusGameCOCSummaryPopupFormater",
        {{{"reward_txt", "reward"}, {"bet_txt", "bet"}, {"bonus1_txt", "winnings"}, {"bonus_txt", "winnings"}}});
}

} // namespace zumo
