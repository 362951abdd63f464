/*
 * Steps a hidden clip through its frames and copies the place, scale and alpha of its named child
 * onto this sprite. Frame events advance the clip by elapsed time; follow() then copies the
 * result, also after a jump to a frame.
 */
#include "slots/toolkit/VistrelSyncAnimator.h"

#include "runtime/core/Log.h"

namespace zumo {

VistrelSyncAnimator::VistrelSyncAnimator(Ref<vec::Clip> clip, bool loop, std::string_view part, double framesPerSecond)
    : _clip(std::move(clip)), _part(_clip->childNamed(part)), _frameTime(1 / framesPerSecond), _loop(loop) {
    if (!_part) log::error("VistrelSyncAnimator", "the clip has no part {}", part);
}

void VistrelSyncAnimator::postConstruct() {
    addListener(ENTER_FRAME, this, &VistrelSyncAnimator::onFrame);
    gotoAndPlay(1);
}

void VistrelSyncAnimator::gotoAndPlay(int frame) {
    _clip->gotoAndStop(frame);
    follow();
    play();
}

void VistrelSyncAnimator::gotoAndStop(int frame) {
    _clip->gotoAndStop(frame);
    follow();
    stop();
}

void VistrelSyncAnimator::onFrame(FrameEvent& event) {
    if (!_playing) return;
    // Time left over stays in _due: at 24 frames a second, 0.1 s gives two steps and keeps about
    // 0.017 s for the next event.
    for (_due += event.seconds; _due >= _frameTime && _playing; _due -= _frameTime) {
        _clip->gotoAndStop(currentFrame() < totalFrames() ? currentFrame() + 1 : 1);
        if (!_loop && currentFrame() == totalFrames()) stop();
    }
    follow();
}

void VistrelSyncAnimator::follow() {
    if (!_part) return;
    setPosition(_part->x(), _part->y());
    setScaleX(_part->scaleX());
    setScaleY(_part->scaleY());
    setAlpha(_part->alpha());
    if (_followRotation) setRotationDegree(_part->rotation());
}

} // namespace zumo
