#pragma once

#include "runtime/display/DisplayObject.h"
#include "runtime/display/Overlay.h"
#include "runtime/vector/Sprite.h"

namespace zumo {
class KeyEvent;
}

namespace zumo::vec {

class TextField;

/// What the pointer did, sent to the deepest object under it and up to the stage.
class MouseEvent final : public Event {
public:
    static constexpr EventType PRESS{"mouseDown"};
    static constexpr EventType RELEASE{"mouseUp"}; ///< wherever the press was
    static constexpr EventType CLICK{"click"};     ///< pressed and released on the same object
    static constexpr EventType MOVE{"mouseMove"};
    static constexpr EventType OVER{"mouseOver"};
    static constexpr EventType OUT{"mouseOut"};

    MouseEvent(EventType type, Point at, std::uint64_t milliseconds)
        : Event(type, true), at(at), milliseconds(milliseconds) {}
    Point at; ///< in stage coordinates
    std::uint64_t milliseconds;
};

/// The root of the classic tree, measured in pixels of the window. Where nothing else is hit, the stage itself is.
class Stage final : public Sprite, public Overlay {
public:
    void advance(double seconds) override;
    void draw(Batch& batch) override;
    void pointer(const PointerEvent& event) override;
    bool wantsHandCursor() const override;
    bool isPressedGone() const override;

    /// The text field that gets what is typed.
    void setFocus(TextField* field);
    /// Hears the keys of the program. Codes are those of SDL.
    void listenTo(EventDispatcher& program);

private:
    using Sprite::draw;
    void gather(Sprite& sprite);
    void send(DisplayObject* target, EventType type, const PointerEvent& event);
    void point(DisplayObject* target, const PointerEvent& event);
    void onKey(KeyEvent& event);
    void onText(KeyEvent& event);

    Ref<FrameEvent> _frameEvent = make<FrameEvent>(ENTER_FRAME, 0.0);
    std::vector<Ref<DisplayObject>> _inFrame; ///< kept for its memory
    Weak<DisplayObject> _over;
    Weak<DisplayObject> _pressed;
    Weak<DisplayObject> _pressedLast; ///< also after the release
    bool _hitsNothing = true;         ///< with the last press
    Weak<TextField> _focus;
};

} // namespace zumo::vec
