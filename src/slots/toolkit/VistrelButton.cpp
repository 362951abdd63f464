/*
 * Adds long presses and a picture for the disabled state to the base button. press() starts a
 * count of seconds that runs on ENTER_FRAME until resetContents(), and dispatchTrigger() compares
 * it with the delay.
 */
#include "slots/toolkit/VistrelButton.h"

namespace zumo {

VistrelButton::VistrelButton(Ref<Texture> up, std::string text, Ref<Texture> down, Ref<Texture> disabled)
    : Vistrel<Button>(up ? std::move(up) : Texture::filled(0xFFFFFF, 100, 40), std::move(text), std::move(down)),
      _disabled(std::move(disabled)) {
    alphaWhenDisabled = 1;
}

void VistrelButton::setEnabled(bool enabled) {
    Button::setEnabled(enabled);
    setTouchable(enabled);
    if (_disabled) background().setTexture(enabled ? upTexture() : _disabled);
}

void VistrelButton::press() {
    Button::press();
    _held = 0;
    addListener(ENTER_FRAME, this, &VistrelButton::onFrame);
}

void VistrelButton::resetContents() {
    Button::resetContents();
    // _held keeps its value, so a trigger at the release can still tell a long press.
    removeListener(ENTER_FRAME, this, &VistrelButton::onFrame);
}

void VistrelButton::onFrame(FrameEvent& event) {
    // True only in the frame that crosses the delay, so holding on triggers once.
    bool wasLong = _held >= _longPressDelay;
    _held += event.seconds;
    if (_longPressEnabled && !wasLong && _held >= _longPressDelay) dispatchTrigger();
}

void VistrelButton::onTouch(TouchEvent& event) {
    Button::onTouch(event);
    // Reset after the base has handled the touch, as a trigger sent in there still needs the flag.
    if (!pressed()) _triggered = false;
}

void VistrelButton::dispatchTrigger(Value) {
    bool released = !pressed();
    bool again = std::exchange(_triggered, true);
    // While the button is held a second trigger is dropped; at the release it passes, marked by
    // `again`.
    if (again && !released) return;
    bool isLong = _held >= _longPressDelay;
    dispatch<ButtonEvent>(Button::TRIGGERED, isLong, again);
    dispatchNativeEvent<ButtonEvent>(TRIGGERED, isLong, again);
}

} // namespace zumo
