/*
 * Plays a guessing game in rounds between the server, the mediator and the screen. A button closes
 * the screen and sends the guess; the answer updates the right board, the win and the rung, and
 * says whether the guess was right. A second later the hostess carries the number to the left
 * board, and the end of her animation opens the buttons again. When no rounds are left or the
 * player collects, the end call is made, and its answer fills the summary. The screen decides
 * nothing itself: numbers, verdicts and rounds come from the server.
 */
#include "slots/machines/guessing/HiLo.h"

#include "runtime/motion/Tween.h"
#include "slots/core/Formats.h"
#include "slots/machines/guessing/Sounds.h"
#include "slots/shell/Backdrop.h"
#include "spriter/SpriterMCFactory.h"

namespace zumo {

namespace {
// What the screen says: before a guess, after a right and after a wrong one.
constexpr std::string_view question = "M_80", right = "M_81", wrong = "M_82";

/// Messages break their lines with a backslash and an "n".
std::string addNewLinesToText(std::string text) {
    // Each pass makes the text one character shorter, so the loop comes to an end: a text of 8
    // characters with one such break ends up with 7.
    for (std::size_t at; (at = text.find("\\n")) != std::string::npos;) text.replace(at, 2, "\n");
    return text;
}
} // namespace

void BonusGameHilo::initGameScreen(const Ref<Texture>& background, const AnimationsPool& pictures, Clock& clock) {
    auto& places = vo().assets["coordinates"];
    auto& record = vo().trigger->initData;
    add<Backdrop>(background, Backdrop::drawnOut);

    const Color ink = 0x5A2410;
    _left = addText("boardTextLeft", "IFC_LOS_BANDITOS", ink);
    _left->setText(text(record["number_to_show"]));
    _hostess = SpriterMCFactory::generateInstance(HOSTESS, number(places["values"]["spriterScale"], 1));
    auto& place = places["animContainer"]["ladyAnim"];
    _hostess->setPosition(number(place[0], 0), number(place[1], 0));
    _hostess->setTouchable(false);
    addChild(_hostess);
    // Added after the hostess, so that the number is drawn above the card she carries.
    _right = addText("boardTextRight", "IFC_LOS_BANDITOS", ink);
    _right->setText("?");

    addButton(pictures, "bns1_collect", "collect_btn", ON_COLLECT, "");
    addButton(pictures, "bns1_lower", "lower_btn", ON_SELECT, "low");
    addButton(pictures, "bns1_higher", "higher_btn", ON_SELECT, "high");

    _rung = addPart(pictures, "pays_glow");
    _won = addText("paysWin", "SADDLEBB", 0xFFF4B0);
    _feedback = addText("feedBack", "SADDLEBB", 0xFFFFFF);
    auto digits = pictures.getAnimationModel(vo().asset("range"));
    if (!digits) throw std::runtime_error("it has no digits");
    _guesses = add<DigitalNumberSprite>(digits->textures);
    auto& guesses = places["numsContainer"]["sym_roundsLeft"];
    _guesses->setPosition(number(guesses[0], 0), number(guesses[1], 0));
    // The first record has the same fields as later answers. The win, the guesses and the rung
    // must exist by now, since show writes to all three.
    show(record);

    // Only the scale pulses. moveWithCard sets position, rotation and alpha, so the two do not get
    // in each other's way.
    animate(clock, this, _right, 0.7, ease::quadInOut).scale(1.12).repeat(Motion::forever).yoyo();
    // Hidden before the hostess is waited for; the other way round, a callback that came at once
    // would be undone.
    setVisible(false);
    _hostess->whenReady([this, &clock] {
        prepareHostess();
        setVisible(true);
        setAlpha(0);
        animate(clock, this, 0.3, ease::linear).alpha(1);
    });
}

Ref<TextField> BonusGameHilo::addText(const char* place, const char* font, Color color) {
    auto& box = vo().assets["coordinates"]["textContainer"][place];
    const double width = number(box[2], 0), height = number(box[3], 0);
    auto field = add<TextField>(width, height, "", TextStyle{.font = font, .size = number(box[4], 0), .color = color});
    field->setAutoFit(true);
    field->setTouchable(false);
    // The box gives a corner, but the field turns and grows about its middle: a box at 100, 50 of
    // 200 by 80 gets its pivot at 100, 40 and its position at 200, 90. moveWithCard relies on this
    // too.
    field->setPivot(width / 2, height / 2);
    field->setPosition(number(box[0], 0) + width / 2, number(box[1], 0) + height / 2);
    return field;
}

Ref<Animation> BonusGameHilo::addPart(const AnimationsPool& pictures, const char* animation, const char* place) {
    auto part = pictures.getAnimation(vo().asset(animation));
    if (!part) throw std::runtime_error(fmt::format("there is no picture of {}", animation));
    part->stop();
    auto& at = vo().assets["coordinates"]["animContainer"][place];
    // A place that the settings lack becomes 0, 0. The rung is added without a place, as show
    // moves it.
    part->setPosition(number(at[0], 0), number(at[1], 0));
    addChild(part);
    return part;
}

void BonusGameHilo::addButton(const AnimationsPool& pictures, const char* animation, const char* place, EventType says,
                              const char* guess) {
    auto button = addPart(pictures, animation, place);
    // The guess is kept as a bare pointer, so it has to outlive the button; the callers pass
    // literals.
    button->addListener(Button::TRIGGERED, this, [this, says, guess](Event&) { dispatchNativeEvent(says, guess); });
    _buttons.push_back(button);
}

void BonusGameHilo::prepareHostess() {
    _hostess->setAnimationByName("bns1_hilo_anim_char", false);
    _hostess->setLoop(false);
    _hostess->addListener(SpriterMC::COMPLETE, this, [this](Event&) {
        // Usually the number is down by now. If the frame for it never came, it still reaches the
        // left board before the player may guess again.
        putDown();
        setOpen(true);
    });
    auto& card = vo().assets["coordinates"]["values"]["ladyTextAnim"];
    // The first entry names the object in the rig that is the card, and the third, read in
    // moveWithCard, the frame at which the number is put down.
    if (auto* walk = _hostess->currentAnimation())
        walk->addObjAnimCallback(static_cast<int>(whole(card[0])), this, {this, &BonusGameHilo::moveWithCard});
}

void BonusGameHilo::moveWithCard(const spriter::DrawnObject& card) {
    auto& picture = *_hostess->textures()[static_cast<std::size_t>(card.file)];
    // The middle of the card's picture goes through the card's matrix and then the hostess's,
    // which gives a place on this screen. A picture of 120 by 80 starts from 60, 40.
    _right->setPosition(_hostess->matrix() * (card.matrix * Point{picture.width() / 2, picture.height() / 2}));
    // The angle of the card's own x axis: with a = 0 and b = 1 it is a quarter turn.
    _right->setRotation(std::atan2(card.matrix.b, card.matrix.a));
    _right->setAlpha(card.alpha);
    // At or after that frame, in case the exact one is skipped.
    if (_hostess->currentFrame() >= whole(vo().assets["coordinates"]["values"]["ladyTextAnim"][2])) putDown();
}

void BonusGameHilo::putDown() {
    // Called for every later frame of the card and again at the end, but works once for each
    // carryNumber. A second run would copy the question mark to the left board.
    if (!std::exchange(_carrying, false)) return;
    _left->setText(_right->text());
    _right->setText("?");
    say(_question);
}

void BonusGameHilo::show(const Value& answer) {
    _won->setText(formatUint(whole(answer["bonus_wins"])));
    _guesses->setText(text(answer["rounds_left"]));
    // The highest rung comes first.
    auto& places = vo().assets["coordinates"]["values"]["paysGlowXY"];
    auto rung = static_cast<std::size_t>(whole(answer["pays_index"]));
    // An index beyond the ladder, or a negative one, leaves the glow where it was.
    if (rung >= places.size()) return;
    _rung->setCurrentFrame(static_cast<int>(rung));
    // The index counts from the lowest rung and the places from the highest: with 5 places, rung 1
    // takes the place at index 3.
    auto& place = places[places.size() - 1 - rung];
    _rung->setPosition(number(place[0], 0), number(place[1], 0));
}

void BonusGameHilo::showNext(const Value& number) { _right->setText(formatUint(whole(number))); }
void BonusGameHilo::say(const std::string& line) { _feedback->setText(line); }

void BonusGameHilo::carryNumber(std::string question) {
    _question = std::move(question);
    // Set before she starts, as putDown does nothing without it. The question waits in _question
    // until the number is down.
    _carrying = true;
    _hostess->play();
}

void BonusGameHilo::setOpen(bool open) {
    setTouchable(open);
    for (auto& button : _buttons) button->setEnabled(open);
}

void BonusGameHiloMediator::init() {
    // Loaded under the name by which initGameScreen asks for the rig.
    loadRig(BonusGameHilo::HOSTESS, text(vo().assets["scml_asset_ids"]["lady_anim"]), "range");
    loadPicture(vo().asset("bg_asset_id"), [this](auto& background) { _background = background; });
    listenToView(BonusGameHilo::ON_SELECT, &BonusGameHiloMediator::onSelect);
    listenToView(BonusGameHilo::ON_COLLECT, &BonusGameHiloMediator::onCollect);
}

void BonusGameHiloMediator::showIntro() {
    // All guesses were made before the game was cut off: only the end is missing.
    if (whole(initData()["rounds_left"]) <= 0) return makeGameEndCall();
    playSound(sound::SALOON_INTRO, "bonus_intro");
    BonusGameMediator::showIntro("introContent", Value::record());
}

void BonusGameHiloMediator::onIntroComplete() {
    playLoop(sound::SALOON_MUSIC, "bonus_bg_loop", 0.3);
    // Has to come before say, since it makes the field that the message goes into.
    screen().initGameScreen(_background, room->animations(), *clock);
    screen().say(addNewLinesToText(config->getMessageByID(question)));
}

void BonusGameHiloMediator::onSelect(GameEvent& event) {
    guard([&] {
        const bool high = text(event.data()) == "high";
        // Closed before the call goes out, so that one round cannot send two guesses.
        screen().setOpen(false);
        start();
        makeGameStartCall(Value::record({{"guess_type", event.data()}}));
        playSound(high ? sound::GUESS_HIGHER : sound::GUESS_LOWER, high ? "bet_up" : "bet_down");
    });
}

void BonusGameHiloMediator::gameStartCallListener(const Value& answer) {
    const bool success = whole(answer["success"]) == 1;
    screen().showNext(answer["number_to_show"]);
    screen().show(answer);
    screen().say(addNewLinesToText(config->getMessageByID(success ? right : wrong)));
    playSound(success ? sound::GUESS_RIGHT : sound::GUESS_WRONG, success ? "bet_win" : "bet_loss");
    // Leaves a second to read the verdict. Whether it was the last round is worked out now and
    // kept by value, because the answer is only a reference. The buttons stay closed on both ways:
    // the hostess's end opens them.
    after(1, [this, isLast = whole(answer["rounds_left"]) <= 0] {
        if (isLast) return onCollect();
        screen().carryNumber(addNewLinesToText(config->getMessageByID(question)));
    });
}

// Reached from the button and, after the last round, from the timer in gameStartCallListener.
void BonusGameHiloMediator::onCollect() {
    guard([this] {
        screen().setOpen(false);
        endGame();
        makeGameEndCall();
    });
}

void BonusGameHiloMediator::gameEndCallListener(const Value& answer) {
    // Touches nothing of the screen: showIntro can go straight to the end call, and then
    // initGameScreen has never run.
    stopSound("bonus_bg_loop");
    playSound(sound::SALOON_END, "bonus_result");
    const auto won = whole(answer["bonusActualWins"]);
    showSummary("summaryContent", Value::record({{"winnings", won},
                                                 {"totalWin", "You Won " + formatUint(won)},
                                                 {"bonusWins", whole(answer["bonusWins"])},
                                                 {"betPerLine", whole(answer["bet_per_line"])}}));
}

void BonusGameHiloMediator::tidyUp() {
    // The loop is stopped here too, for a game that is left before its end call is answered. The
    // sound of the result is not in the list, so it is not cut off here.
    for (auto* key : {"bonus_intro", "bonus_bg_loop"}) stopSound(key);
}

} // namespace zumo
