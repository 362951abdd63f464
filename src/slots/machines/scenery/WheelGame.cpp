/*
 * Plays a bonus game in which a tap turns a wheel whose stopping place the server has already
 * drawn. The mediator holds the turn being played in _turn, and the first one comes with the
 * initial data. While the wheel turns it asks for the following turn, keeps that in _next, and
 * then stops the wheel at the place of the current one. After the win has been shown, _next moves
 * up and the player is invited again, or the game ends when no turn is pending.
 */
#include "slots/machines/scenery/WheelGame.h"

#include "runtime/motion/Tween.h"
#include "slots/core/Formats.h"
#include "slots/machines/scenery/Layout.h"
#include "slots/machines/scenery/Sounds.h"

namespace zumo {

namespace {
namespace Room = SlotViewConfigRoomKeys;
constexpr double circle = 2 * std::numbers::pi;
constexpr double speed = circle * 400 / 360; ///< a second, until the server has answered
constexpr double slowsDown = 6;              ///< seconds
constexpr int places = 24;
} // namespace

void BonusGameWOFWheelSpin::initView(const SlotRoom& room) {
    _wheelContainer = add<VistrelInteractiveObject>();
    _wheelTopContainer = add<VistrelSprite>();
    _wheelTopContainer->setTouchable(false);
    // The container turns, about the wheel's middle.
    auto place = SlotViewConfig::row(Room::WOF_BONUS_WHEEL_SPIN_POS);
    // addPart() has put the wheel at its place on the screen, but here the container carries that
    // offset. Without the reset it would count twice, 440 + 440 = 880.
    addPart(*_wheelContainer, room, "wheel", 6)->setPosition(0, 0);
    _wheelContainer->setPosition(place[6], place[7]);
    _arrow = addPart(*_wheelTopContainer, room, "arrow", 2);
    addPart(*_wheelTopContainer, room, "wheel_top", 4);
    addPart(*_wheelTopContainer, room, "pointer", 0);
    _pointerGlow = addPart(*_wheelTopContainer, room, "pointer_glow", 0);
    _pointerGlow->setAlpha(0);
    _message = addText({place[11], place[12]}, place[8], place[9], place[10], 0xFFFFFF);
    auto left = SlotViewConfig::row(Room::WOF_SPINS_LEFT_POS);
    _spinsLeft = addText({left[0], left[1]}, left[2], left[3] * 1.3, left[3], 0xFFD84A);
}

Ref<Image> BonusGameWOFWheelSpin::addPart(Sprite& layer, const SlotRoom& room, const char* asset, std::size_t place) {
    auto texture = room.picture(vo().asset(asset));
    if (!texture) throw std::runtime_error(fmt::format("there is no picture of its {}", asset));
    auto part = layer.add<Image>(texture);
    part->centerPivot();
    auto row = SlotViewConfig::row(Room::WOF_BONUS_WHEEL_SPIN_POS);
    part->setPosition(row[place], row[place + 1]);
    return part;
}

Ref<TextField> BonusGameWOFWheelSpin::addText(Point middle, double width, double height, double size, Color color) {
    auto field = _wheelTopContainer->add<TextField>(
        width, height, "", TextStyle{.font = "FuturaCondensedExtraBold", .size = size, .color = color});
    field->setAutoFit(true);
    field->centerPivot();
    field->setPosition(middle);
    return field;
}

void BonusGameWOFWheelSpin::showSpinsLeft(std::int64_t spins) { _spinsLeft->setText(fmt::to_string(spins)); }

void BonusGameWOFWheelSpin::dimPointer() {
    // The blinking repeats forever and would set the alpha again, so it is stopped first.
    stopMotionsOf(_pointerGlow.get());
    _pointerGlow->setAlpha(0);
}

void BonusGameWOFWheelSpin::invite(Clock& clock) {
    dimPointer();
    auto run = make<Timeline>(this);
    // Each round leaves the arrow turned once and faded out, so the next one begins by resetting
    // it. A round takes 0.9 + 0.5 = 1.4 seconds.
    run->call([this] {
        _arrow->setRotation(0);
        _arrow->setAlpha(1);
    });
    run->then(tween(this, _arrow, 0.9, ease::linear).rotation(circle));
    run->then(tween(this, _arrow, 0.5, ease::linear).alpha(0));
    run->setRepeat(Motion::forever);
    run->start(clock);
    _inviting = run;
    _wheelContainer->setEnabled(true);
}

void BonusGameWOFWheelSpin::turn(Clock& clock) {
    _wheelContainer->setEnabled(false);
    if (_inviting) _inviting->stop();
    _arrow->setAlpha(0);
    const double from = _wheelContainer->rotation();
    // At 400 degrees a second one turn takes 0.9 seconds. The jump back at each repeat is a full
    // circle and cannot be seen.
    _turning = animate(clock, this, _wheelContainer, circle / speed, ease::linear)
                   .rotation(from + circle)
                   .repeat(Motion::forever);
}

void BonusGameWOFWheelSpin::stopAt(std::int64_t position, Clock& clock, Callback<> stopped) {
    if (_turning) _turning->stop();
    // As far as it rolls at this speed, and on to the place.
    const double from = _wheelContainer->rotation(), rolls = from + speed * slowsDown / 2,
                 place = circle * static_cast<double>(position % places) / places;
    // Ease-out starts at twice its mean speed, so 400 * 6 / 2 = 1200 degrees would take over the
    // wheel's speed exactly. The target is the next time the place comes round after that:
    // position 5 is at 75 degrees, (1200 - 75) / 360 = 3.125 is rounded up to 4, and from 0 the
    // wheel rolls to 1515.
    const double to = place + circle * std::ceil((rolls - place) / circle);
    animate(clock, this, _wheelContainer, slowsDown, ease::quadOut).rotation(to).onEnd([this, place, stopped, &clock] {
        // The same angle without the whole turns, so the rotation does not grow from one turn to
        // the next.
        _wheelContainer->setRotation(place);
        animate(clock, this, _pointerGlow, 0.25, ease::linear).alpha(1).repeat(Motion::forever).yoyo();
        stopped();
    });
}

BonusGameWOFWheelSpinMediator::Turn::Turn(const Value& record)
    : pending(whole(record["feature_pending_count"])),
      position(whole(record["wheel_position"])),
      value(whole(record["wheel_value"])),
      win(whole(record["spin_win"])) {}

void BonusGameWOFWheelSpinMediator::init() {
    screen().initView(*room);
    _turn.emplace(initData());
    listeners().listen(screen().wheel(), VistrelInteractiveObject::TRIGGERED, &BonusGameWOFWheelSpinMediator::onTap);
}

void BonusGameWOFWheelSpinMediator::showIntro() {
    playSound(sound::BIG_WHEEL_INTRO, "bonus_intro");
    // pending leaves out the turn at hand: with 2 pending the player has 3.
    BonusGameMediator::showIntro("Bonus_Intro_respin", Value::record({{"free_spins", text(_turn->pending + 1)}}));
}

void BonusGameWOFWheelSpinMediator::introPopupCallback() {
    playSound(sound::BIG_WHEEL_COMES, "bonus_transition");
    dispatch<SceneryEvent>(SceneryEvent::ENTERED_BONUS_GAME);
    after(3, [this] { BonusGameMediator::introPopupCallback(); });
}

void BonusGameWOFWheelSpinMediator::invite() {
    screen().say("Spin The Wheel");
    screen().showSpinsLeft(_turn->pending + 1);
    screen().invite(*clock);
}

void BonusGameWOFWheelSpinMediator::onTap() {
    guard([this] {
        start();
        screen().turn(*clock);
        screen().showSpinsLeft(_turn->pending);
        // When more turns follow, the wheel runs on until gameStartCallListener() has the answer.
        // The last turn has nothing to fetch and is stopped at once.
        if (_turn->pending > 0) return makeGameStartCall();
        stop();
    });
}

void BonusGameWOFWheelSpinMediator::gameStartCallListener(const Value& answer) {
    _next.emplace(answer);
    stop();
}

void BonusGameWOFWheelSpinMediator::stop() {
    // This is the place of _turn. The answer that has just come in belongs to the turn after it.
    screen().stopAt(_turn->position, *clock, guarded(&BonusGameWOFWheelSpinMediator::onStopped));
}

void BonusGameWOFWheelSpinMediator::onStopped() {
    screen().say(formatUint(whole(initData()["bet_per_line"])) + " X " + formatUint(_turn->value));
    after(3, [this] { screen().say("Won " + formatUint(_turn->win)); });
    after(6, [this] { checkForNextSpin(); });
}

void BonusGameWOFWheelSpinMediator::checkForNextSpin() {
    if (_turn->pending <= 0) return makeGameEndCall();
    // _next is filled by now: with turns pending, the wheel is not stopped before the answer is
    // stored.
    _turn = _next;
    invite();
}

void BonusGameWOFWheelSpinMediator::gameEndCallListener(const Value& answer) {
    playSound(sound::BIG_WHEEL_END, "bonus_result");
    screen().dimPointer();
    showTotal("respin_summary_mc", answer);
}

void BonusGameWOFWheelSpinMediator::summaryPopupCallback() {
    screen().hideWheel();
    dispatch<SceneryEvent>(SceneryEvent::LEFT_BONUS_GAME);
    after(2, [this] { BonusGameMediator::summaryPopupCallback(); });
}

void BonusGameWOFWheelSpinMediator::tidyUp() {
    // These are the keys used with playSound() above; a sound under a new key has to be added here
    // to be stopped too.
    for (auto* key : {"bonus_intro", "bonus_transition", "bonus_result"}) stopSound(key);
}

} // namespace zumo
