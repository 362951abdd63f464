/*
 * Shows a background and an optional label inside one contents sprite, and turns touches into
 * triggers. In onTouch() a touch that begins calls press(), and one that ends while the button is
 * pressed calls resetContents() and then dispatchTrigger(). Slipping too far, cancelling,
 * disabling or leaving the stage clears the pressed state, so the end of that touch triggers
 * nothing.
 */
#include "runtime/display/Button.h"

namespace zumo {

namespace {
/// How far a finger may slip off a button and still press it.
constexpr double dragMargin = 50;
} // namespace

Button::Button(Ref<Texture> up, std::string text, Ref<Texture> down)
    : _up(std::move(up)),
      _down(std::move(down)),
      _contents(make<Sprite>()),
      _background(make<Image>(_up)),
      _firstText(std::move(text)) {
    setTouchGroup(true);
    setHandCursor(true);
}

void Button::postConstruct() {
    Sprite::addChild(_contents);
    _contents->addChild(_background);
    if (!_firstText.empty()) setText(std::exchange(_firstText, {}));
    addListener(TouchEvent::TOUCH, this, &Button::onTouch);
}

TextField& Button::label() {
    if (!_label) {
        _label = make<TextField>(_background->size().width, _background->size().height);
        _contents->addChild(_label);
    }
    return *_label;
}

void Button::setText(std::string text) {
    // Empty text makes no label, but clears one that is there.
    if (_label || !text.empty()) label().setText(std::move(text));
}

void Button::setEnabled(bool enabled) {
    if (enabled == _enabled) return;
    _enabled = enabled;
    _contents->setAlpha(enabled ? 1 : alphaWhenDisabled);
    resetContents();
}

void Button::press() {
    _pressed = true;
    _background->setTexture(_down ? _down : _up);
    double scale = _down ? 1 : downScale;
    _contents->setScale(scale);
    // Keeps the shrunk contents centred: at scale 0.9 a width of 200 shifts them by 0.05 * 200 =
    // 10.
    _contents->setPosition((1 - scale) / 2 * _background->size().width, (1 - scale) / 2 * _background->size().height);
}

void Button::resetContents() {
    _pressed = false;
    _background->setTexture(_up);
    _contents->setPosition(0, 0);
    _contents->setScale(1);
}

void Button::forgetPress() {
    if (_pressed) resetContents();
}

void Button::dispatchTrigger(Value data) { dispatch<TriggerEvent>(TRIGGERED, std::move(data)); }

void Button::onTouch(TouchEvent& event) {
    auto* touch = event.on(*this);
    if (!touch || !_enabled) return;
    if (touch->phase == TouchPhase::began && !_pressed) {
        press();
    } else if (touch->phase == TouchPhase::moved && _pressed) {
        // After this reset, coming back does not press the button again; that takes a new touch.
        if (!boundsIn(root()).grown(dragMargin).contains(touch->at)) resetContents();
    } else if (touch->phase == TouchPhase::ended && _pressed) {
        // Reset first, so that listeners find the button at rest.
        resetContents();
        dispatchTrigger();
    } else if (touch->phase == TouchPhase::cancelled) {
        forgetPress();
    }
}

} // namespace zumo
