#pragma once

#include "runtime/core/Value.h"
#include "runtime/display/Sprite.h"
#include "runtime/display/TextField.h"
#include "runtime/display/Touch.h"

namespace zumo {

/// Something was pressed and released, with what there is to say about it.
class TriggerEvent : public Event {
public:
    explicit TriggerEvent(EventType type, Value data = {}, bool bubbles = true)
        : Event(type, bubbles), data(std::move(data)) {}
    Value data;
};

/// A picture with a text that is pressed. It triggers when a touch that began on it ends on it or close by.
class Button : public Sprite {
public:
    static constexpr EventType TRIGGERED{"triggered"}; ///< a TriggerEvent

    /// Without a texture for the pressed state, the button shrinks a little while it is held.
    explicit Button(Ref<Texture> up, std::string text = "", Ref<Texture> down = nullptr);
    void postConstruct() override;

    bool enabled() const { return _enabled; }
    virtual void setEnabled(bool enabled);
    bool pressed() const { return _pressed; }
    /// The touch that is on it turned out to be for something else: its end triggers nothing.
    void forgetPress();

    const Ref<Texture>& upTexture() const { return _up; }

    /// Made when it is first asked for.
    TextField& label();
    void setText(std::string text);

    /// How large the contents are while pressed, and how visible while disabled.
    double downScale = 0.9;
    double alphaWhenDisabled = 0.5;

protected:
    virtual void onTouch(TouchEvent& event);
    /// Shows the pressed look.
    virtual void press();
    /// Back to the look at rest.
    virtual void resetContents();
    virtual void dispatchTrigger(Value data = {});
    void onRemovedFromStage() override { forgetPress(); }

    Image& background() const { return *_background; }
    /// Holds background and text.
    Sprite& contents() const { return *_contents; }

private:
    Ref<Texture> _up;
    Ref<Texture> _down;
    Ref<Sprite> _contents;
    Ref<Image> _background;
    Ref<TextField> _label;
    std::string _firstText;
    bool _enabled = true;
    bool _pressed = false;
};

} // namespace zumo
