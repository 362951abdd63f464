#pragma once

#include "runtime/display/Button.h"
#include "slots/toolkit/Vistrel.h"

namespace zumo {

/// What a button says when it is pressed.
class ButtonEvent final : public TriggerEvent {
public:
    ButtonEvent(EventType type, bool isLongPress, bool isLongPressTouchEnd)
        : TriggerEvent(type), isLongPress(isLongPress), isLongPressTouchEnd(isLongPressTouchEnd) {}
    const bool isLongPress;         ///< it was held for the long-press time, or still is
    const bool isLongPressTouchEnd; ///< the release after a long press that has already been told
};

/// The game's push button. With long press on, holding it triggers once when the time has come, and once more at the
/// release.
class VistrelButton : public Vistrel<Button> {
public:
    /// On the own channel, as a ButtonEvent. The tree hears Button::TRIGGERED with the same event class.
    static constexpr EventType TRIGGERED{"VistrelButton.triggered"};

    /// Without any texture it is a white rectangle.
    explicit VistrelButton(Ref<Texture> up = nullptr, std::string text = "", Ref<Texture> down = nullptr,
                           Ref<Texture> disabled = nullptr);

    void setEnabled(bool enabled) override;

    /// The time after which a press is a long one. It triggers by itself then only when `enabled`.
    void setLongPress(bool enabled, double seconds = 1) {
        _longPressEnabled = enabled;
        _longPressDelay = seconds;
    }
    /// Lets the press that is under way trigger again.
    void triggerAgain() { _triggered = false; }

protected:
    void press() override;
    void resetContents() override;
    void dispatchTrigger(Value data = {}) override;
    void onTouch(TouchEvent& event) override;

private:
    void onFrame(FrameEvent& event);

    Ref<Texture> _disabled;
    double _longPressDelay = 1;
    double _held = 0; ///< seconds of the present press
    bool _longPressEnabled = false;
    bool _triggered = false; ///< by the present press
};

} // namespace zumo
