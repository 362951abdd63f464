/*
 * Turns a swipe or tap on the wheel into a call to swiped, and spins when its owner says so.
 * startSpin repeats full-speed stages until a place to stop is known, runOut then brakes at the
 * slice, and stopped is called after a short pause. ticked sounds along the way. While the wheel
 * is busy setArrowState(false) keeps fingers off, and the owner has to switch it on again.
 */
#include "slots/operator/CloverWheel.h"

#include "runtime/core/Chance.h"
#include "runtime/motion/Tween.h"
#include "runtime/vector/TextField.h"
#include "slots/core/Formats.h"

#include <numbers>

namespace zumo {

namespace {
constexpr double slice = 360.0 / StPatrickWheel::slices;
// With 0.15 left out at either side, a stop falls in the middle 0.7 of a slice.
constexpr double edge = 0.15; ///< of a slice, on both sides, where the wheel never stops
} // namespace

StPatrickWheel::StPatrickWheel(vec::Clip& art, const Value& config, Clock& clock)
    : _clock(&clock), _wheel(art.find<vec::Sprite>("wheel_mc")), _arrow(art.find<vec::Sprite>("arrow_anim")) {
    // Later code uses the wheel, the arrow and its first child without asking, so their absence
    // ends here.
    if (!_wheel || !_arrow || _arrow->children().empty()) throw std::runtime_error("the art has no wheel");
    write(config);
    _arrow->setMouseEnabled(false);
    _arrow->setMouseChildren(false);
    _wheel->setMouseChildren(false);
    _wheel->setButtonMode(true);
}

void StPatrickWheel::postConstruct() {
    _wheel->addListener(vec::MouseEvent::PRESS, this, &StPatrickWheel::onPress);
    setArrowState(true);
}

void StPatrickWheel::write(const Value& config) {
    for (int i = 0; i < slices; ++i) {
        auto& prize = config[i];
        if (text(prize["type"]) == "jackpot") continue; // a surprise
        // Texts are found by slice and by place in the value list; those without a field are
        // passed over.
        for (std::size_t n = 0; n < prize["value"].size(); ++n)
            if (auto* field = _wheel->find<vec::TextField>(fmt::format("tf_{}_value{}_tf", i, n)))
                field->setText(coolFormat(number(prize["value"][n], 0)));
    }
}

/// In degrees, clockwise from the right.
int StPatrickWheel::angleOf(Point at) const {
    // Measured in the parent, because the wheel's own coordinates turn with it. A point straight
    // above the centre gives -90, which becomes 270.
    auto local = _wheel->parent()->toLocal(at);
    auto angle = static_cast<int>(
        std::lround(std::atan2(local.y - _wheel->y(), local.x - _wheel->x()) * 180 / std::numbers::pi));
    return angle < 0 ? angle + 360 : angle;
}

void StPatrickWheel::onPress(vec::MouseEvent& event) {
    _touched = angleOf(event.at);
    _pressedAt = event.at;
    // The finger may leave the wheel.
    auto& stage = *_wheel->stage();
    stage.addListener(vec::MouseEvent::MOVE, this, &StPatrickWheel::onMove);
    stage.addListener(vec::MouseEvent::RELEASE, this, &StPatrickWheel::onRelease);
}

void StPatrickWheel::onMove(vec::MouseEvent& event) {
    // Moves without a press, or after the touch was given up, count for nothing.
    if (!_touched) return;
    auto angle = angleOf(event.at);
    // Carries a swipe across the right side: from 350 to 10 becomes 370, which is 20 degrees
    // forward and not 340 back.
    if (*_touched > 270 && angle < 90) angle += 360;
    auto moved = angle - *_touched;
    // Backward is no swipe. A step back across the right side, from 5 to 355, shows as 350 and is
    // caught by the first test. _pressedAt stays, so the release may still count as a tap.
    if (moved > 300 || moved < -10) return _touched.reset();
    // Enough to spin without waiting for the release; ask forgets the touch, so that the release
    // does not ask twice.
    if (moved > 15) ask();
}

/// A finger that has hardly moved was a tap.
void StPatrickWheel::onRelease(vec::MouseEvent& event) {
    constexpr double still = 12;
    if (_pressedAt && std::hypot(event.at.x - _pressedAt->x, event.at.y - _pressedAt->y) < still) return ask();
    forgetTouch();
}

void StPatrickWheel::ask() {
    forgetTouch();
    if (swiped) swiped();
}

void StPatrickWheel::forgetTouch() {
    _touched.reset();
    _pressedAt.reset();
}

void StPatrickWheel::setArrowState(bool shown) {
    _wheel->setMouseEnabled(shown);
    forgetTouch();
    // An older hint would go on moving the same arrow against the new one.
    if (_hint) _hint->stop();
    auto arrow = _arrow->children().front();
    arrow->setAlpha(shown ? 1 : 0);
    if (!shown) return;
    auto from = [this, arrow](double degrees) {
        return [this, arrow, degrees] {
            if (degrees < 0) arrow->setAlpha(0);
            _arrow->setRotation(degrees);
        };
    };
    auto sweep = make<Timeline>(this);
    sweep->call(from(-105));
    sweep->then(tween(this, _arrow, 0.4, ease::linear).rotation(305)).with(tween(this, arrow, 0.4).alpha(1));
    sweep->then(tween(this, _arrow, 0.6, ease::linear).rotation(5));
    sweep->then(tween(this, _arrow, 0.6, ease::linear).rotation(65)).with(tween(this, arrow, 0.6).alpha(0));
    sweep->wait(0.3);
    sweep->setRepeat(Motion::forever);
    sweep->start(*_clock);
    _hint = sweep;
}

// Clears the last place to stop, so setStopPosition has to be called after this.
void StPatrickWheel::startSpin() {
    setArrowState(false);
    _stop.reset();
    runStage();
}

/// At full speed, until somebody knows where to stop.
void StPatrickWheel::runStage() {
    // Nine turns in 3 seconds. An answer that comes in between waits for the end of the stage.
    turn(9 * 360, 3, ease::linear, [this] {
        // Nine full turns look the same as none, so nothing jumps, and the next turn starts from
        // 0.
        _wheel->setRotation(0);
        _stop ? runOut() : runStage();
    });
}

// If slices were 30 degrees wide, slice 2 with a chance of 0.5 would give 360 - 64.5 - 11 = 284.5,
// which leaves the pointer about 2.5 slices along.
void StPatrickWheel::runOut() {
    // Slices lie clockwise, and so the wheel turns against them to bring one below the pointer.
    const double place =
        *_stop == noPrize ? 360 : 360 - (*_stop + edge) * slice - std::ceil(chance() * slice * (1 - 2 * edge));
    // Three more full turns leave room to brake, at one second for each turn on average.
    const double degrees = 3 * 360 + place;
    turn(degrees, degrees / 360, ease::circOut, [this] {
        _clock->after(0.3, this, [this] {
            if (ticked) ticked();
            if (stopped) stopped();
        });
    });
}

void StPatrickWheel::turn(double degrees, double seconds, Ease ease, std::function<void()> done) {
    // Zero makes the first step tick at once.
    _lastTickAt = 0;
    animate(*_clock, this, _wheel, seconds, ease)
        .rotation(degrees)
        .onStep(&StPatrickWheel::tick)
        .onEnd(std::move(done));
}

/// Every 30 degrees, as far as an ear can tell them apart.
void StPatrickWheel::tick() {
    auto place = static_cast<int>(std::lround(_wheel->rotation() / 30));
    // At three turns a second a new place comes each 0.028 seconds; the limit of 0.05 drops those
    // that follow too closely.
    if (_lastTickAt > 0 && (place == _lastTick || _clock->now() - _lastTickAt <= 0.05)) return;
    _lastTick = place;
    _lastTickAt = _clock->now();
    if (ticked) ticked();
}

// Nudges the wheel 65 degrees forward and back to where it was, in 0.45 seconds. The arrow stays
// off until the owner calls setArrowState(true).
void StPatrickWheel::showNotEnoughClover() {
    setArrowState(false);
    const auto from = _wheel->rotation();
    auto show = [this, from](double moved) { _wheel->setRotation(from + moved); };
    animate(*_clock, this, _wheel, 0.2, ease::linear).number(0, 65, show).onEnd([this, show] {
        animate(*_clock, this, _wheel, 0.25, ease::linear).number(65, 0, show);
    });
}

void StPatrickWheel::glowSlice(int number, std::function<void()> done) {
    auto* won = _wheel->find<vec::Sprite>(fmt::format("p{}_mc", number));
    // The owner waits for done, so it is called even without a slice to light up.
    if (!won) return done();
    // Above its neighbours, but below the hub.
    _wheel->setChildIndex(won, static_cast<std::size_t>(slices) - 1);
    auto* light = won->childNamed("light");
    if (light) {
        light->setVisible(true);
        light->setAlpha(1);
        // Fades for as long as the slice takes to grow and shrink, 0.2 and 2 seconds.
        animate(*_clock, this, light, 2.2).alpha(0);
    }
    animate(*_clock, this, won, 0.2).scale(1.15).onEnd([this, won, done = std::move(done)] {
        animate(*_clock, this, won, 2).scale(1).onEnd(done);
    });
}

} // namespace zumo
