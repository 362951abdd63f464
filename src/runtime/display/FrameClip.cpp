/*
 * Steps an Image through a list of textures as advanceTime() is fed with seconds. _frame and
 * _shown together say where the film stands, and whatever changes _frame also puts the matching
 * texture in place. COMPLETE goes out in the middle of a step, so the loop reads its state afresh
 * after each dispatch.
 */
#include "runtime/display/FrameClip.h"

#include <stdexcept>

namespace zumo {

FrameClip::FrameClip(std::vector<Ref<Texture>> textures, double framesPerSecond)
    : Image(textures.empty() ? throw std::invalid_argument("a clip needs a texture") : textures.front()),
      _frames(std::move(textures)),
      _fps(framesPerSecond) {}

void FrameClip::stop() {
    _playing = false;
    setCurrentFrame(0);
}

void FrameClip::setCurrentFrame(int frame) {
    setTexture(_frames.at(static_cast<std::size_t>(frame)));
    _frame = frame;
    _shown = 0;
}

void FrameClip::removeFrame(int frame) {
    if (_frames.size() == 1) throw std::logic_error("a clip must keep one frame");
    // Called only for its throw: a negative number turns huge and fails too, before erase() runs.
    static_cast<void>(_frames.at(static_cast<std::size_t>(frame)));
    _frames.erase(_frames.begin() + frame);
    // With frame 2 of 3 showing, removing frame 0 gives 1, the same picture; removing frame 2
    // itself gives 1, the new last one.
    if (_frame > frame || _frame == static_cast<int>(_frames.size())) --_frame;
    setTexture(_frames[static_cast<std::size_t>(_frame)]);
}

void FrameClip::advanceTime(double seconds) {
    if (!_playing || !(_fps > 0)) return;
    Turn turn;
    Ref<FrameClip> keep(this);
    double frameTime = 1 / _fps;
    _shown += seconds;
    // A listener of COMPLETE may stop the clip, move it or change its frames.
    while (_playing && _shown + 1e-9 >= frameTime) {
        // At 10 frames a second, 0.25 s on a fresh frame moves two on and leaves 0.05.
        _shown -= frameTime;
        bool last = _frame + 1 >= static_cast<int>(_frames.size());
        if (last && !_loop) {
            _playing = false;
            _shown = 0;
        } else {
            _frame = last ? 0 : _frame + 1;
        }
        if (last && hasListener(COMPLETE)) dispatch(COMPLETE);
    }
    setTexture(_frames[static_cast<std::size_t>(_frame)]);
}

} // namespace zumo
