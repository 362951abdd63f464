/*
 * Shows the pictures of an `AnimationModel` as a still image, a button or a movie clip, whichever
 * the model calls for. The constructor makes that one display object, and `postConstruct` adds it
 * and applies the settings. At most one of `_clip` and `_button` is set, so calls meant for
 * another kind do nothing.
 */
#include "slots/toolkit/Animation.h"

namespace zumo {

Animation::Animation(const AnimationModel& model, double framesPerSecond) : _id(model.id), _settings(model.settings) {
    auto& textures = model.textures;
    if (textures.empty()) throw std::invalid_argument(fmt::format("animation {} has no pictures", _id));
    // Comes before the question whether it is a button, which needs a second picture; a button
    // model with only one becomes a plain image.
    if (textures.size() == 1)
        _display = make<VistrelImage>(textures[0]);
    else if (model.isButton())
        _display = _button =
            make<VistrelButton>(textures[0], "", textures[1], textures.size() > 2 ? textures[2] : nullptr);
    else
        _display = _clip = make<VistrelMovieClip>(textures, framesPerSecond);
    _display->setName(_id);
}

void Animation::postConstruct() {
    addChild(_display);
    auto forward = [this](Event& event) { dispatch(event); };
    // The clip is a child, so its COMPLETE is sent on for those who listen to the animation
    // itself.
    if (_clip) _clip->addListener(FrameClip::COMPLETE, this, forward);
    applySettings(_settings);
}

// Looks each setting up by name and passes over names that the table lacks. Flags are numbers too:
// anything but 0 is true.
void Animation::applySettings(const Value& settings) {
    using Set = void (*)(Animation&, double);
    static const std::unordered_map<std::string_view, Set> properties = {
        {"x", [](Animation& a, double v) { a.setX(v); }},
        {"y", [](Animation& a, double v) { a.setY(v); }},
        {"pivotX", [](Animation& a, double v) { a.setPivotX(v); }},
        {"pivotY", [](Animation& a, double v) { a.setPivotY(v); }},
        {"scale", [](Animation& a, double v) { a.setScale(v); }},
        {"scaleX", [](Animation& a, double v) { a.setScaleX(v); }},
        {"scaleY", [](Animation& a, double v) { a.setScaleY(v); }},
        {"width", [](Animation& a, double v) { a.setWidth(v); }},
        {"height", [](Animation& a, double v) { a.setHeight(v); }},
        {"rotation", [](Animation& a, double v) { a.setRotationDegree(v); }},
        {"alpha", [](Animation& a, double v) { a.setAlpha(v); }},
        {"visible", [](Animation& a, double v) { a.setVisible(v != 0); }},
        {"touchable", [](Animation& a, double v) { a.setTouchable(v != 0); }},
        {"loop", [](Animation& a, double v) { a.setLoop(v != 0); }},
        {"currentFrame", [](Animation& a, double v) { a.setCurrentFrame(static_cast<int>(v)); }},
        {"enabled", [](Animation& a, double v) { a.setEnabled(v != 0); }},
    };
    for (auto& [name, value] : settings.members())
        if (auto property = properties.find(name); property != properties.end())
            property->second(*this, number(value, 0));
}

void Animation::play() {
    if (_clip) _clip->play();
}
void Animation::stop() {
    if (_clip) _clip->pause();
}
void Animation::gotoAndPlay(int frame) {
    setCurrentFrame(frame);
    play();
}
void Animation::gotoAndStop(int frame) {
    stop();
    setCurrentFrame(frame);
}
void Animation::stopAt(int frame) {
    if (_clip) _clip->stopAt(frame);
}
// A clip of 8 pictures takes frames 0 to 7; any other number leaves it where it is.
void Animation::setCurrentFrame(int frame) {
    if (_clip && frame >= 0 && frame < static_cast<int>(_clip->frames().size())) _clip->setCurrentFrame(frame);
}
void Animation::setLoop(bool loop) {
    if (_clip) _clip->setLoop(loop);
}
void Animation::setEnabled(bool enabled) {
    if (_button) _button->setEnabled(enabled);
}
void Animation::forgetPress() {
    if (_button) _button->forgetPress();
}

// For a clip, null when the frame is out of range; for a button, always null. A still image gives
// its one picture whatever the frame, and the cast holds because no other kind is left.
Ref<Texture> Animation::getTexture(int frame) const {
    if (_clip) return frame >= 0 && frame < static_cast<int>(_clip->frames().size()) ? _clip->frames()[frame] : nullptr;
    return _button ? nullptr : static_cast<Image&>(*_display).texture();
}

} // namespace zumo
