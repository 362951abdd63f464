/*
 * Holds the behaviour of the small views: a film that is moved on by each frame event, an object
 * pressed as a whole, a line made of a disc and a turned rectangle, and a bar that crops its
 * picture.
 */
#include "slots/toolkit/Vistrel.h"

namespace zumo {

VistrelMovieClip::VistrelMovieClip(std::vector<Ref<Texture>> textures, double framesPerSecond, bool isPlaying)
    : Vistrel<FrameClip>(std::move(textures), framesPerSecond) {
    if (!isPlaying) pause();
}

void VistrelMovieClip::postConstruct() { addListener(ENTER_FRAME, this, &VistrelMovieClip::onFrame); }

void VistrelMovieClip::advanceTime(double seconds) {
    // stopAt() counts from 1 and currentFrame() from 0: stopAt(5) pauses while currentFrame() is
    // 4. The mark is cleared, so the film can be played on from there.
    if (_stopFrame == currentFrame() + 1) {
        _stopFrame = -1;
        pause();
    }
    FrameClip::advanceTime(seconds);
}

void VistrelInteractiveObject::postConstruct() {
    setHandCursor(true);
    addListener(TouchEvent::TOUCH, this, &VistrelInteractiveObject::onTouch);
}

void VistrelInteractiveObject::setEnabled(bool enabled) {
    _enabled = enabled;
    setHandCursor(enabled);
}

void VistrelInteractiveObject::onTouch(TouchEvent& event) {
    auto* touch = event.on(*this);
    if (!touch || !_enabled) return;
    if (touch->phase == TouchPhase::began) _isDown = true;
    // The touch must have begun here and end over the object. An end outside clears _isDown
    // without a trigger.
    if (touch->phase == TouchPhase::ended && std::exchange(_isDown, false) && hitTest(touch->in(*this))) trigger();
}

void VistrelInteractiveObject::trigger() {
    dispatch<GameEvent>(TRIGGERED);
    dispatchNativeEvent(TRIGGERED);
}

void VistrelLine::lineTo(double toX, double toY) {
    // Measured from the present position, so moveTo() comes first. From (0, 0) to (30.7, 40.2)
    // gives 30 and 40, a length of 50.
    double dx = std::trunc(toX - x()), dy = std::trunc(toY - y());
    auto cap = add<Image>(Texture::disc(_color, _thickness));
    cap->setPosition(-_thickness / 2, -_thickness / 2);
    add<Quad>(std::round(std::hypot(dx, dy)), _thickness, _color)->setY(-_thickness / 2);
    setRotation(std::atan2(dy, dx));
}

void VistrelProgressBar::setRatioH(double ratio) {
    _ratioH = std::clamp(ratio, 0.0, 1.0);
    show();
}

void VistrelProgressBar::setRatioV(double ratio) {
    _ratioV = std::clamp(ratio, 0.0, 1.0);
    show();
}

void VistrelProgressBar::show() {
    auto& texture = *_image->texture();
    double hidden = 1 - _ratioV;
    // The lower part is shown: at a ratio of 0.25 a picture 200 high starts at 150, is 50 high and
    // uses its texture from 0.75 to 1. The corner at the left below is {0, 1} for every ratio and
    // needs no change.
    _image->setY(texture.height() * hidden);
    _image->setSize(texture.width() * _ratioH, texture.height() * _ratioV);
    _image->setCorner(Image::leftAbove, {0, hidden});
    _image->setCorner(Image::rightAbove, {_ratioH, hidden});
    _image->setCorner(Image::rightBelow, {_ratioH, 1});
}

} // namespace zumo
