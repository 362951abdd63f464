/*
 * Plays a script of poses on a sprite and its children. The constructor turns the whole script
 * into frames, so a missing one is found there and not during play. After that _frame, counted
 * from 1, is the position: the goto methods set it, ENTER_FRAME moves it on while _playing is set,
 * and render() puts the poses of that frame on the objects.
 */
#include "slots/toolkit/ScriptAnimator.h"

#include "runtime/core/Json.h"
#include "runtime/vector/Clip.h"

namespace zumo {

// Alpha and rotation fall back to 0 and are applied in every frame, so an entry without "a" hides
// its object. Position and scale stay unset when left out, and the object keeps its own.
ScriptAnimator::Pose::Pose(const Value& entry) : alpha(number(entry["a"], 0)), rotation(number(entry["r"], 0)) {
    auto read = [&](const char* name) {
        double value = number(entry[name]);
        return std::isnan(value) ? std::optional<double>() : value;
    };
    x = read("x");
    y = read("y");
    scaleX = read("sX");
    scaleY = read("sY");
    for (auto& filter : entry["fl"].items()) {
        if (text(filter["type"]) != "glow") continue;
        filters.push_back(vec::Glow{.color = static_cast<Color>(whole(filter["c"])) & 0xFFFFFF,
                                    .alpha = number(filter["a"], 1),
                                    .blurX = number(filter["bX"], 0),
                                    .blurY = number(filter["bY"], 0),
                                    .strength = number(filter["s"], 1),
                                    .quality = static_cast<int>(whole(filter["q"])),
                                    .inner = looselyEqual(filter["i"], 1),
                                    .knockout = looselyEqual(filter["k"], 1)});
    }
}

void ScriptAnimator::Pose::apply(vec::DisplayObject& object) const {
    if (x) object.setX(*x);
    if (y) object.setY(*y);
    if (scaleX) object.setScaleX(*scaleX);
    if (scaleY) object.setScaleY(*scaleY);
    object.setAlpha(alpha);
    object.setRotation(rotation);
    // An empty list is set as well when the object still has filters, or the glow of an earlier
    // frame would stay.
    if (!filters.empty() || !object.filters().empty()) object.setFilters(filters);
}

ScriptAnimator::ScriptAnimator(Ref<vec::Sprite> sprite, const Value& script, int totalFrames, double step,
                               bool moveSprite)
    : _sprite(std::move(sprite)), _step(step), _moveSprite(moveSprite) {
    for (int number = 1; number <= totalFrames; ++number) {
        auto& entry = script[std::to_string(number)];
        if (!entry.isRecord()) throw DataError(fmt::format("the animation script has no frame {}", number));
        auto& frame = _frames.emplace_back(Frame{Pose(entry), {}, text(entry["currentFrameLabel"])});
        for (auto& child : entry["ch"].items()) frame.children.emplace_back(child);
    }
    if (_frames.empty()) throw DataError("an animation script needs a frame");
    setMouseEnabled(false);
    setMouseChildren(false);
}

void ScriptAnimator::postConstruct() {
    if (_moveSprite) addChild(_sprite);
    addListener(ENTER_FRAME, this, &ScriptAnimator::onEnterFrame);
}

// With 10 frames, 10 % 11 stays 10, while 11 % 11 is 0 and is lifted to 1. Negative numbers end at
// 1, too.
void ScriptAnimator::setFrame(int frame) { _frame = std::max(1, std::max(frame, 0) % (totalFrames() + 1)); }

void ScriptAnimator::gotoAndPlay(int frame) {
    setFrame(frame);
    render();
    play();
}

void ScriptAnimator::gotoAndStop(int frame) {
    setFrame(frame);
    stop();
    render();
}

void ScriptAnimator::playTimes(int times, Callback<> done) {
    _timesLeft = std::max(times, 1);
    _done = std::move(done);
    gotoAndPlay(1);
}

void ScriptAnimator::onEnterFrame() {
    if (!_playing) return;
    // Only while playTimes() has rounds left; otherwise the last frame is held.
    if (_timesLeft > 0 && _frame == totalFrames()) _frame = 1; // another round
    // The frame is turned back into a count of shown frames and the next count is multiplied by
    // the step, so fractions do not add up: a step of 1.5 gives 1, 3, 5, 6, 8.
    double shown = std::floor(_frame / _step + 0.5);
    int next = static_cast<int>(std::floor((shown + 1) * _step + 0.5));
    // Steps below a half must get on as well.
    _frame = std::min(std::max(next, _frame + 1), totalFrames());
    render();
    if (_frame < totalFrames()) return;
    dispatch(LOOP_COMPLETE);
    if (_timesLeft > 0 && --_timesLeft == 0) {
        stop();
        // Emptied before the call, so the callback may start playTimes() again with a new one.
        std::exchange(_done, {})();
    }
}

void ScriptAnimator::render() {
    if (!_sprite) return;
    auto& frame = _frames[_frame - 1];
    if (_moveSprite) frame.sprite.apply(*_sprite);
    auto& children = _sprite->children();
    // Goes as far as the shorter list; children without a pose are left alone.
    for (std::size_t i = 0; i < std::min(children.size(), frame.children.size()); ++i) {
        frame.children[i].apply(*children[i]);
        if (auto clip = cast<vec::Clip>(children[i])) clip->gotoAndStop(_frame);
    }
}

void ScriptAnimator::cleanUp() {
    stop();
    // render() checks for this, so a late gotoAndPlay() touches no object.
    _sprite = nullptr;
    Sprite::cleanUp();
}

} // namespace zumo
