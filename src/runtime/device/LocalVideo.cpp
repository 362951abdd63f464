/*
 * Shows one drawn clip over the whole window and reports through a callback whether it ran to its
 * end. play() builds the stage and its listeners, then the cross or the clip's completion leads to
 * end(), which takes everything down. A set _stage means that a showing is under way, and a second
 * play() is then refused.
 */
#include "runtime/device/LocalVideo.h"

#include "runtime/vector/Art.h"
#include "runtime/vector/Shape.h"

namespace zumo {

namespace {
constexpr int framesPerSecond = 30;
}

LocalVideo::~LocalVideo() {
    if (_stage) _program->removeOverlay(_stage.get());
}

void LocalVideo::play(std::function<void(bool)> ended) {
    auto file = _application.read("builtin/video.svg");
    if (_stage || !file) return ended(false);
    _ended = std::move(ended);
    auto art = vec::Art::read(*file, "builtin/video.svg");
    _stage = make<vec::Stage>();
    _screen = art->create();
    _stage->add<vec::Shape>(Rectangle{0, 0, 16384, 16384}, 0x000000);
    _stage->addChild(_screen);
    // Pictures may reach beyond the drawing board.
    _screen->setMask(make<vec::Shape>(Rectangle{0, 0, art->width(), art->height()}));
    _size = {art->width(), art->height()};
    fit();
    _program->addListener(Program::RESIZE, this, &LocalVideo::fit);
    _left = _screen->find<vec::TextField>("left_txt");
    _video = _screen->find<vec::Clip>("video");
    if (auto* close = _screen->find("close_btn"))
        close->addListener(vec::MouseEvent::CLICK, this, [this](Event&) { end(false); });
    _program->addOverlay(_stage.get());
    _program->setPointerGrab(_stage.get());
    // The stage is already up, so end() has to take it down before the caller hears.
    if (!_video) return end(false);
    _video->addListener(vec::Clip::COMPLETE, this, [this](Event&) { end(true); });
    _video->addListener(vec::DisplayObject::ENTER_FRAME, this, [this](Event&) { tellTime(); });
}

void LocalVideo::fit() {
    if (!_screen) return;
    const double width = _program->windowWidth(), height = _program->windowHeight();
    const auto scale = std::min(width / _size.x, height / _size.y);
    // The smaller ratio keeps the whole picture visible: 800 x 600 in a 1920 x 1080 window gets
    // 1.8 and starts at x = (1920 - 1440) / 2 = 240.
    _screen->setScale(scale);
    _screen->setPosition((width - _size.x * scale) / 2, (height - _size.y * scale) / 2);
}

void LocalVideo::tellTime() {
    if (!_left || !_video) return;
    // With 150 frames left this gives 6; the + 1 makes the last frame read 1, not 0.
    auto seconds = (_video->totalFrames() - _video->currentFrame()) / framesPerSecond + 1;
    _left->setText(fmt::format("Advertisement: your coins arrive in {} s", seconds));
}

void LocalVideo::end(bool whole) {
    if (!_stage) return;
    _program->setPointerGrab(nullptr);
    _program->removeOverlay(_stage.get());
    _stage->cleanUp();
    _stage = nullptr;
    _screen = nullptr;
    _video = nullptr;
    _left = nullptr;
    // Emptied before the call, so that the callback may start play() again.
    std::exchange(_ended, nullptr)(whole);
}

} // namespace zumo
